// What a resource update has to fetch, and whether a fetched library may be trusted. Only CheckResLayer uses
// it.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace UpdateList {

struct Entry {
    std::string digest; // MD5, in capitals
    std::string name;   // from the resources' root, with its slash
};

// A list is two words that mean nothing here, and then a digest and a name for each file. Answers those of
// the server's that neither the last complete list nor the device has, and those that were no good; nothing
// when the list is cut off, or names a file outside the resources.
std::optional<std::vector<Entry>> outdated(const std::string& serverList, const std::string& localList);

// By Ed25519, with the deployment's "library_public_key".
bool isSignedByPublisher(std::string_view bytes, std::string_view signature);

} // namespace UpdateList
