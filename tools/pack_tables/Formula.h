// The arithmetic between the braces of a table source. assets/config/README.md describes it.
// Whatever cannot be worked out throws a std::runtime_error that says why.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

using Names = std::map<std::string, std::string, std::less<>>;

// Hand-written rows under named columns; the first column is a row's key.
struct List {
    std::string keyColumn;
    std::vector<Names> rows;
};
using Lists = std::map<std::string, List, std::less<>>;

// The text with every {formula} replaced by its value.
std::string fillIn(std::string_view text, const Names& names, const Lists& lists);

// Whether a formula, written without braces, comes out other than 0.
bool holds(std::string_view formula, const Names& names, const Lists& lists);
