// Turns a table source with its lists, loops and templates into the plain XML that the game reads, in one of
// its languages. assets/config/README.md describes the form. A fault throws a std::runtime_error that names
// file and line.
#pragma once

#include "Formula.h"

#include <deque>
#include <filesystem>
#include <tinyxml2.h>

class Expander {
public:
    explicit Expander(bool chinese) : chinese(chinese) {}

    // Answers the expanded document. Its lists and templates stay known to the files that follow.
    std::string expandFile(const std::filesystem::path& path);

private:
    using Element = tinyxml2::XMLElement;

    struct Source {
        std::filesystem::path path;
        tinyxml2::XMLDocument document;
    };

    void expandChildren(const Element& source, Element& target, Names& names);
    void expand(const Element& source, Element& target, Names& names);
    void readList(const Element& source);
    std::vector<Names> rowsOf(const Element& loop, const Names& names) const;
    void bindAttributes(const Element& source, const Names& visible, Names& names) const;
    void copyElement(const Element& source, Element& target, const Names& names);

    const bool chinese;
    std::deque<Source> sources; // templates point into them
    Lists lists;
    std::map<std::string, const Element*, std::less<>> templates;
    std::map<std::string, const Element*> rows; // of the file, by name and id
};
