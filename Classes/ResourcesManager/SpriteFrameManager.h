// Loads a sheet that was downloaded, or one that came with the game. Nothing in the game uses it today.
#pragma once

#include <string>

namespace SpriteFrameManager {

enum class PathType { writable = 1, searchPaths };

void addSpriteFrameWithFile(const std::string& file, PathType pathType);

} // namespace SpriteFrameManager
