#include "ResourcesManager/ResourcesManager.h"

#include "Utility/ZipArchive.h"
#include "engine/files.h"

#include <algorithm>

ResourcesManager* ResourcesManager::sharedInstance() {
    static ResourcesManager instance;
    return &instance;
}

bool ResourcesManager::uncompress(const std::string& zipName) {
    const auto belowResources = [](const std::string& entry) {
        constexpr std::string_view root = "Resources/";
        const auto start = entry.find(root);
        return start != entry.npos ? entry.substr(start + root.size()) : "";
    };
    const bool unpacked = uncompressZip(Files::fullPath(zipName), Files::writableFolder(), belowResources);
    Files::forgetLookups();
    return unpacked;
}

void ResourcesManager::uncompressRes() {
    std::vector<std::string> paths = Files::searchPaths();
    if (std::ranges::count(paths, Files::writableFolder()) == 0) paths.push_back(Files::writableFolder());
    Files::setSearchPaths(paths);
}
