// What the two languages of a table owe each other.
#pragma once

#include <set>
#include <string>

// The English of what has no Chinese, or whose Chinese has English left in it. Throws a std::runtime_error
// when the tables that were made of the source differ in anything but words.
std::set<std::string>
untranslatedTexts(const std::string& source, const std::string& english, const std::string& chinese);
