// The little language in which one line describes a family of pictures.
#pragma once

#include "recipe.h"

#include <optional>

struct Member {
    std::string name;
    std::vector<std::string> parts; // what each {…} or * stood for
};

// "a_{x,y}{1..3}" gives "a_x1" to "a_y3".
std::vector<Member> expand(const std::string& pattern);

// The parts of the name that the pattern's stars stand for, if it fits.
std::optional<std::vector<std::string>> match(const std::string& pattern, const std::string& name);

// Puts in $name, and $(name), which may go on with whole-number arithmetic from left to right: $(ID/100%10).
// Variables that do not exist are empty, or 0 in arithmetic.
std::string substitute(const std::string& text, const Values& variables);

// Of "red|green|blue" the one with that index, counting round and round.
std::string alternative(const std::string& text, size_t index);

// Whether all of "item_id=40000..49999 item_type=1,2" holds.
bool holds(const std::string& conditions, const Values& variables);

std::vector<std::string> split(const std::string& text, char separator);
