/*
 * Reads typed values out of the recipe's texts at each request and throws when one does not fit.
 * has(), number() and colour() all go through text(), which is why an empty value counts as absent
 * everywhere.
 */
#include "recipe.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

std::string Recipe::text(const std::string& key, const std::string& otherwise) const {
    const auto found = values.find(key);
    return found == values.end() || found->second.empty() ? otherwise : found->second;
}

double Recipe::number(const std::string& key, double otherwise) const {
    return has(key) ? numbers(key, 1)[0] : otherwise;
}

std::vector<double> Recipe::numbers(const std::string& key, size_t count) const {
    std::string list = text(key);
    std::ranges::replace(list, ',', ' ');
    std::istringstream in(list);
    std::vector<double> read;
    for (double number = 0; in >> number;) read.push_back(number);
    // Reading stops at the end or at the first thing that is no number, and only eof() tells them
    // apart: "5 wide" yields one number but is refused.
    if (read.size() != count || !in.eof())
        throw std::runtime_error(key + "=\"" + text(key) + "\" should be " + std::to_string(count) +
                                 " number(s)");
    return read;
}

Colour Recipe::colour(const std::string& key, Colour otherwise) const {
    return has(key) ? colourNamed(text(key)) : otherwise;
}

std::string Recipe::written() const {
    std::string all;
    // The map is sorted by key, so the order in which values were set does not matter; that of the
    // layers does.
    for (const auto& [key, value] : values) all += key + '=' + value + '\n';
    for (const Recipe& layer : layers) all += '(' + layer.written() + ')';
    return all;
}
