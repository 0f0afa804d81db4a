// The one file in which the world outlives the server, for its owner's eyes only. What becomes of its fields
// when the records change is told at the top of Role.h.
#pragma once

#include "localserver/World.h"

namespace Server {

class SaveFile {
public:
    // Without a path, nothing is kept. Throws when another server has the file.
    explicit SaveFile(std::string path);
    ~SaveFile();
    SaveFile(const SaveFile&) = delete;

    // No file leaves the world as it is. One that is damaged throws, so that it is never written over.
    void load(SavedWorld& world);

    bool save(SavedWorld& world); // writes only what has changed; a failure is logged

private:
    void keepCopy(const std::string& because) const;

    const std::string path;
    int lock = -1;
    std::string written;
};

} // namespace Server
