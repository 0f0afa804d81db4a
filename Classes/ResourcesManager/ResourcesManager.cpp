/*
 * Gives one access point to the interface, unit and throw resources, and unpacks zipped resources
 * into the writable folder. Most calls are passed straight on to the singleton that holds the
 * data. initResources() has those singletons load their tables, so it belongs before the lookups.
 */
#include "ResourcesManager/ResourcesManager.h"

#include "Utility/ZipArchive.h"
#include "engine/files.h"

#include <algorithm>

ResourcesManager* ResourcesManager::sharedInstance() {
    // Made at the first call and kept until the program ends, so callers must not delete it.
    static ResourcesManager instance;
    return &instance;
}

bool ResourcesManager::initResources() {
    UIResources::sharedInstance()->initUIResources();
    UnitResource::sharedInstance()->loadUnitResouceFromFile();
    ThrowResource::sharedInstance()->initAllThrowResource();
    // The three loads are not checked, so true does not tell that they succeeded.
    return true;
}

const UIResourceInfo_t* ResourcesManager::getUIResourceWithID(u32 id) {
    return UIResources::sharedInstance()->getUIResourceWithID(id);
}

Sprite* ResourcesManager::createUISpriteWithID(u32 id) {
    return UIResources::sharedInstance()->createUISpriteWithID(id);
}

const UnitResource_t* ResourcesManager::getUnitResConf(u32 id) {
    return UnitResource::sharedInstance()->getUnitResConf(id);
}

Sprite* ResourcesManager::getUnitSprite(u32 id) { return UnitResource::sharedInstance()->getUnitSprite(id); }

std::optional<Animation> ResourcesManager::createAnimation(u32 id, kAnimationType kind) {
    return UnitResource::sharedInstance()->createAnimation(id, kind);
}

Action* ResourcesManager::createAnimate(u32 id, kAnimationType kind) {
    return UnitResource::sharedInstance()->createAnimate(id, kind);
}

const ThrowResource_t* ResourcesManager::getThrowConf(u32 id) {
    return ThrowResource::sharedInstance()->getConf(id);
}

Animation ResourcesManager::createThrowAnimation(const AttackEffectInfo_t& effect) {
    return ThrowResource::createAnimation(effect);
}

Action* ResourcesManager::createThrowAnimate(const AttackEffectInfo_t& effect) {
    return ThrowResource::createAnimate(effect);
}

bool ResourcesManager::uncompress(const std::string& zipName) {
    const auto belowResources = [](const std::string& entry) {
        // Drops all up to and including the first "Resources/": "pack/Resources/ui/a.png" becomes
        // "ui/a.png". An entry without that folder gets an empty name.
        constexpr std::string_view root = "Resources/";
        const auto start = entry.find(root);
        return start != entry.npos ? entry.substr(start + root.size()) : "";
    };
    const bool unpacked = uncompressZip(Files::fullPath(zipName), Files::writableFolder(), belowResources);
    // Needed even after a failure, since some files may have been written by then.
    Files::forgetLookups();
    return unpacked;
}

void ResourcesManager::uncompressRes() {
    std::vector<std::string> paths = Files::searchPaths();
    // Added at the end, so the folders already listed are searched before it, and only if missing,
    // so repeated calls do not lengthen the list.
    if (std::ranges::count(paths, Files::writableFolder()) == 0) paths.push_back(Files::writableFolder());
    Files::setSearchPaths(paths);
}
