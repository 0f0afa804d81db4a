// Zip packages for tests to download.
#pragma once

#include <map>
#include <string>

using FileSet = std::map<std::string, std::string>; // names and bytes

std::string zipOf(const FileSet& entries);
