// Files by name. A name is looked up in the search paths, in their order, and never leaves them; a full path
// counts only inside them or the writable folder. Folders end in a slash. Bytes travel as std::string.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Files {

std::string fullPath(const std::string& name); // empty when there is no such file
bool exists(const std::string& name);
std::optional<std::string> read(const std::string& name);

// What `make` makes of the file's full path. A download hides what was shipped, and may be damaged: if
// nothing comes of it, it is set aside and logged, and the file that it hid takes its place.
std::string hiddenBy(const std::string& path); // empty for what was shipped, and for what hides nothing
std::string uncover(const std::string& path);  // answers what it hid
template <class Make> auto load(const std::string& name, Make make) {
    std::string path = fullPath(name);
    auto made = make(path);
    while (!made && !hiddenBy(path).empty()) made = make(path = uncover(path));
    return made;
}

// A path that is not a full one counts from the resource folder; the empty one is that folder itself.
void setSearchPaths(const std::vector<std::string>& paths);
const std::vector<std::string>& searchPaths(); // at first only the resource folder
void forgetLookups();                          // after files have come or gone; new search paths do it too

std::string programFolder();
std::string resourceFolder(); // what the game was shipped with: at first "res" beside the program's folder
std::string writableFolder(); // settings and downloads; empty until the host has said where
void setResourceFolder(const std::string& folder);
void setWritableFolder(const std::string& folder); // makes it if need be

// The rest take paths as they are, and any thread may call them.

std::optional<std::string> readPath(const std::string& path);

// A crash leaves the old file or the new one, never a mixture. Makes the folders on the way. A secret is for
// its owner's eyes only.
bool writeSafely(const std::string& path, std::string_view bytes, bool secret = false);
void removeDrafts(const std::string& path); // that a crash has left; nobody may be writing the file

// Gives a damaged file another name, so that it is not written over, and answers it; empty when it cannot.
std::string setAside(const std::string& path);
bool wasSetAside(const std::string& name); // of any of that name in the search paths

// Whether a name from outside stays below the folder that it is appended to: no "..", root or backslash.
bool staysInside(std::string_view name);

} // namespace Files
