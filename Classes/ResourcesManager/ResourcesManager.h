// The door to the game's resources. It has no state of its own.
#pragma once

#include <string>

class ResourcesManager {
public:
    static ResourcesManager* sharedInstance();

    // Unpacks an archive of the search paths into the writable folder; a name counts from its "Resources/".
    static bool uncompress(const std::string& zipName);
    static void uncompressRes(); // lets what was unpacked be found
};
