// Draws pictures and sheets into their files. Both throw when a recipe is wrong or a file cannot be written.
#pragma once

#include "catalogue.h"

// PNG data, whatever the name ends in.
void writePicture(const std::filesystem::path& file, const Picture& picture);

// The list of frames under that name, and their texture beside it.
void writeSheet(const std::filesystem::path& file, const Pictures& frames);

std::filesystem::path textureOf(std::filesystem::path sheet);
