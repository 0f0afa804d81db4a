// Unpacks archives that come from outside. Any thread may use it.
#pragma once

#include <functional>
#include <stop_token>
#include <string>

// Makes the folders on the way too; only their owner may write into them. True when it is there afterwards.
bool createDirectory(const std::string& path);

// Answers the name that an entry gets below the folder, or nothing to leave it out. Folders end in a slash.
using EntryRenamer = std::function<std::string(const std::string& entry)>;

// Stops at the first failure, which is logged; a name that would leave the folder is one. The entries before
// it stay.
bool uncompressZip(const std::string& archivePath,
                   const std::string& folder,
                   const EntryRenamer& rename,
                   std::stop_token stop = {});
