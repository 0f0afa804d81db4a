// Reading the project: its files, and the names of pictures that stand in them.
#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

std::string contentsOf(const std::filesystem::path& file); // empty if it cannot be read

// In alphabetical order, from all depths; a folder that does not exist has none.
std::vector<std::filesystem::path> filesIn(const std::filesystem::path& folder,
                                           const std::set<std::string>& endings);

// Every text in double quotes, in the folder's XML and C++ files, that is the whole name of a picture or a
// sheet.
std::set<std::string> namesUsedIn(const std::filesystem::path& folder);

// Whether a file of that name would lie inside the folder that it is written to.
bool staysInside(const std::string& name);
