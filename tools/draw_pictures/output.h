// Draws pictures and sheets into their files. Both throw when a recipe is wrong or a file cannot be written.
#pragma once

#include "catalogue.h"

// PNG data, whatever the name ends in.
void writePicture(const std::filesystem::path& file, const Picture& picture);

// The list of the frames, and their texture, which lies in the same folder.
void writeSheet(const std::filesystem::path& file,
                const std::filesystem::path& texture,
                const Pictures& frames);
