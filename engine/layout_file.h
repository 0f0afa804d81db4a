// A layout as data: written as XML, shipped packed. layout.h makes nodes of it.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// In XML the kind is the element's name, and the properties are its attributes.
struct LayoutNode {
    std::string kind;
    std::map<std::string, std::string> properties;
    std::vector<LayoutNode> children;

    bool operator==(const LayoutNode&) const = default;

    static std::optional<LayoutNode> fromXml(std::string_view xml, std::string* error = nullptr);

    std::string pack() const;
    static std::optional<LayoutNode>
    unpack(std::string_view bytes); // nothing for what pack() has not written
};
