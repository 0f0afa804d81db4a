// The one file in which the world outlives the server, for its owner's eyes only. Every field stands under
// its name: one that the file lacks starts out empty, one that is no longer known is skipped.
#pragma once

#include "localserver/World.h"

namespace Server {

class SaveFile {
public:
    explicit SaveFile(std::string path) : path(std::move(path)) {} // without a path, nothing is kept

    // No file leaves the world as it is. One that is damaged throws, so that it is never written over.
    void load(SavedWorld& world);

    bool save(SavedWorld& world); // writes only what has changed; a failure is logged

private:
    const std::string path;
    std::string written;
};

} // namespace Server
