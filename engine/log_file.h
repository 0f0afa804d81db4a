// Where people play, the log goes into a file, and they see only what went wrong.
#pragma once

#include <string>

// One line of the log, which standard error gets in any case.
[[gnu::format(printf, 1, 2)]] void logFault(const char* format, ...);

// From now on, instead of to standard error, and also what is captured. At so many bytes the file becomes
// FILE.old, and a new one begins.
void keepLogIn(const std::string& file, long longest = 1 << 20);
