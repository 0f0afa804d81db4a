// What every test starts with: a process of its own, the packed resources in the search paths, an empty
// writable folder that goes when the test ends, a clock that stands until it is stepped, seeded chance, and
// UTC as local time. The log goes into a file of its own, which stays when the test fails.
#pragma once

#include <string>
#include <string_view>

// Puts a file into the writable folder, which is searched before the resources. Answers its full path.
std::string writeFile(const std::string& name, std::string_view bytes);

// The lines of the test that have led here, innermost first, each after a line feed. A failure shows them by
// itself, but an exception must take them along.
std::string testLines();

// The full path of one of the build's programs.
std::string programPath(const std::string& name);

// For a command line, whatever characters the folders have in their names.
std::string shellWord(std::string_view word);
