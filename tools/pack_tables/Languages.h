// What the two languages of a table owe each other.
#pragma once

#include <string>
#include <vector>

// The English of each text that has no Chinese, or whose Chinese has English left in it; a text is named
// once. Throws a std::runtime_error when the tables differ in anything but words.
std::vector<std::string> untranslatedTexts(const std::string& english, const std::string& chinese);
