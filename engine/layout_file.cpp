#include "engine/layout_file.h"

#include <tinyxml2.h>

#include <cstdint>

// The packed form is a mark, the root, and a check word over both. A node is its kind, a count and that many
// properties (name and value), a count and that many children. Numbers are 32 bits, little-endian; a text is
// its length and its bytes.

namespace {

constexpr std::string_view fileMark = "LAY1";
constexpr int deepest = 64;

std::uint32_t checkWord(std::string_view bytes) {
    std::uint32_t hash = 2166136261; // FNV-1a
    for (const unsigned char byte : bytes) hash = (hash ^ byte) * 16777619;
    return hash;
}

void put(std::string& bytes, std::uint32_t number) {
    for (int shift = 0; shift < 32; shift += 8) bytes += char(number >> shift);
}

void put(std::string& bytes, const std::string& text) {
    put(bytes, text.size());
    bytes += text;
}

void put(std::string& bytes, const LayoutNode& node) {
    put(bytes, node.kind);
    put(bytes, node.properties.size());
    for (const auto& [name, value] : node.properties) {
        put(bytes, name);
        put(bytes, value);
    }
    put(bytes, node.children.size());
    for (const LayoutNode& child : node.children) put(bytes, child);
}

bool take(std::string_view& bytes, std::uint32_t& number) {
    if (bytes.size() < 4) return false;
    number = 0;
    for (int at = 3; at >= 0; --at) number = number << 8 | static_cast<unsigned char>(bytes[at]);
    bytes.remove_prefix(4);
    return true;
}

bool take(std::string_view& bytes, std::string& text) {
    std::uint32_t length;
    if (!take(bytes, length) || length > bytes.size()) return false;
    text = bytes.substr(0, length);
    bytes.remove_prefix(length);
    return true;
}

bool take(std::string_view& bytes, LayoutNode& node, int depth) {
    std::uint32_t count;
    if (depth > deepest || !take(bytes, node.kind) || !take(bytes, count)) return false;
    for (std::string name; count > 0; --count) {
        if (!take(bytes, name) || !take(bytes, node.properties[name])) return false;
    }
    if (!take(bytes, count)) return false;
    for (; count > 0; --count) {
        if (!take(bytes, node.children.emplace_back(), depth + 1)) return false;
    }
    return true;
}

LayoutNode fromElement(const tinyxml2::XMLElement& element) {
    LayoutNode node{element.Name()};
    for (auto* attribute = element.FirstAttribute(); attribute; attribute = attribute->Next())
        node.properties[attribute->Name()] = attribute->Value();
    for (auto* child = element.FirstChildElement(); child; child = child->NextSiblingElement())
        node.children.push_back(fromElement(*child));
    return node;
}

} // namespace

std::optional<LayoutNode> LayoutNode::fromXml(std::string_view xml, std::string* error) {
    tinyxml2::XMLDocument document;
    if (document.Parse(xml.data(), xml.size()) == tinyxml2::XML_SUCCESS && document.RootElement())
        return fromElement(*document.RootElement());
    if (error) *error = document.Error() ? document.ErrorStr() : "there is no element";
    return std::nullopt;
}

std::string LayoutNode::pack() const {
    std::string bytes(fileMark);
    put(bytes, *this);
    put(bytes, checkWord(bytes));
    return bytes;
}

std::optional<LayoutNode> LayoutNode::unpack(std::string_view bytes) {
    if (!bytes.starts_with(fileMark)) return std::nullopt;
    std::string_view rest = bytes.substr(fileMark.size());
    LayoutNode root;
    std::uint32_t check;
    if (!take(rest, root, 0) || !take(rest, check) || !rest.empty()) return std::nullopt;
    if (check != checkWord(bytes.substr(0, bytes.size() - 4))) return std::nullopt;
    return root;
}
