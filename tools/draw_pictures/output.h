// Draws pictures and sheets into their files. Both throw when a recipe is wrong or a file cannot be written.
#pragma once

#include "catalogue.h"

// PNG data, whatever the name ends in.
void writePicture(const std::filesystem::path& file, const Picture& picture);

// The list of the frames, and in the same folder the file with their textures: one PNG after the other, so
// that the game decodes only those that it shows.
void writeSheet(const std::filesystem::path& file,
                const std::filesystem::path& textureFile,
                const Pictures& frames);
