// Loads a sheet that was downloaded, or one that came with the game.
#pragma once

#include <string>

namespace SpriteFrameManager {

enum class PathType { writable = 1, searchPaths };

void addSpriteFrameWithFile(const std::string& file, PathType pathType);

} // namespace SpriteFrameManager
