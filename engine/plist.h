// Property lists in their XML form: what sheets and particle files are written in.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A dictionary with its entries, or a single value of any kind as its text.
struct Plist {
    std::string key; // under which it stands in the dictionary above
    std::string text;
    std::vector<Plist> entries;

    // The file's outermost dictionary. A file that is missing or no property list is one log line and
    // nothing.
    static std::optional<Plist> load(const std::string& file);

    const Plist* find(std::string_view key) const; // the first, or null
    std::vector<float> numbers() const;            // "1.5" or "3, 4"; none unless all of them are finite
};
