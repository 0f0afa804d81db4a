// All that decides how one picture looks: its painter's parameters, and the layers that lie on top of it.
#pragma once

#include "palette.h"

#include <map>
#include <string>
#include <vector>

using Values = std::map<std::string, std::string>;

// A parameter that is absent or empty has its default; one that cannot be read throws.
struct Recipe {
    Values values;
    std::vector<Recipe> layers;

    bool has(const std::string& key) const { return !text(key).empty(); }
    std::string text(const std::string& key, const std::string& otherwise = "") const;
    double number(const std::string& key, double otherwise = 0) const;
    std::vector<double> numbers(const std::string& key, size_t count) const;
    Colour colour(const std::string& key, Colour otherwise) const;

    // How far an animation is. What repeats begins at 0 and stays below 1; what happens once ends at 1.
    double time() const { return number("frame") / number("frames", 1); }
    double progress() const { return (number("frame") + 1) / number("frames", 1); }

    std::string written() const; // the same for recipes that give the same picture
};
