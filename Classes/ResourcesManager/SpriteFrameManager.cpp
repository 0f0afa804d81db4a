/*
 * Picks where a sheet is loaded from: "pic/" in the writable folder, or the plain name for the
 * search paths.
 */
#include "ResourcesManager/SpriteFrameManager.h"

#include "engine/files.h"
#include "engine/pictures.h"

void SpriteFrameManager::addSpriteFrameWithFile(const std::string& file, PathType pathType) {
    if (pathType == PathType::writable) Pictures::loadSheet(Files::writableFolder() + "pic/" + file);
    if (pathType == PathType::searchPaths) Pictures::loadSheet(file);
}
