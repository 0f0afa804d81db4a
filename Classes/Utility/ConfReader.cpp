/*
 * Reads XML tables into typed values. loadTable() opens a document and passes its root to a
 * visitor, which walks down through children() and fetches attributes with find(). The parsers in
 * Conf turn that raw text into numbers, lists and shapes, and they answer zeros or shorter lists
 * for malformed input instead of failing. Readers hold bare pointers into the document, and
 * loadTable() holds that document only until the visitor returns, so neither a reader nor a text
 * from find() may be kept longer.
 */
#include "Utility/ConfReader.h"

#include "Utility/XmlEncrypt.h"
#include "engine/files.h"
#include "engine/log.h"

#include <libxml/tree.h>

#include <cstdlib>
#include <cstring>

namespace {

constexpr auto digits = "0123456789";
constexpr auto digitsAndMinus = "0123456789-";

const char* plain(const xmlChar* text) { return reinterpret_cast<const char*>(text); }

// Most names differ in their first letter, and this runs for every attribute of every field.
bool sameName(const xmlChar* name, const char* wanted) {
    return *plain(name) == *wanted && std::strcmp(plain(name), wanted) == 0;
}

std::string contentOf(const xmlNode* node) {
    // libxml2 hands out a copy that the caller has to free. It can be null, from which no
    // std::string may be built.
    xmlChar* text = xmlNodeGetContent(node);
    std::string content = text ? plain(text) : "";
    xmlFree(text);
    return content;
}

} // namespace

// Text after the number is ignored: "12abc" gives 12, "abc" gives 0. Forms that are narrower cast
// the result, so "300" read as a u8 becomes 44.
std::int64_t Conf::parseInteger(const char* text) { return std::strtoll(text, nullptr, 10); }

float Conf::parseFloat(const char* text) { return static_cast<float>(std::strtod(text, nullptr)); }

std::string Conf::parseText(std::string_view text, std::size_t capacity) {
    if (text.size() <= capacity) return std::string(text);
    // The cut moves back until the first byte left out begins a character. With a capacity of 31
    // and a three-byte character at bytes 30 to 32, it moves from 31 to 30 and drops that
    // character whole. Reading text[capacity] is in range because the text is longer than that
    // here.
    const auto isInside = [&](std::size_t at) {
        return (text[at] & 0xC0) == 0x80;
    }; // a character of several bytes
    while (capacity > 0 && isInside(capacity)) --capacity;
    const std::string cut(text.substr(0, capacity));
    logLine("a table's text is too long, and ends with \"%s\"", cut.c_str());
    return cut;
}

std::vector<i32> Conf::parseIntList(const char* text, std::size_t capacity) {
    std::vector<i32> numbers;
    while (*text && numbers.size() < capacity) {
        char* end;
        const auto number = std::strtoll(text, &end, 10);
        if (end != text) numbers.push_back(static_cast<i32>(number));
        // Jumps to the next digit, past any minus: "-5,-3" gives -5 and 3. If nothing was read,
        // the text did not start with a digit, so the loop still moves on.
        text = end + std::strcspn(end, digits);
    }
    return numbers;
}

std::size_t Conf::parseFloatList(const char* text, std::span<float> slots) {
    std::size_t count = 0;
    while (*text && count < slots.size()) {
        const bool negative = *text == '-';
        // The minus is taken off by hand so that the loop advances. strtof() reads nothing from
        // "-,3", and the search below stops at a minus, so it would stay there forever.
        if (negative) ++text;
        char* end;
        const float number = std::strtof(text, &end);
        if (end != text) slots[count++] = negative ? -number : number;
        text = end + std::strcspn(end, digitsAndMinus);
    }
    return count;
}

void Conf::parseCommaList(const char* text, std::span<i32> slots) {
    for (i32& slot : slots) {
        // Skips a whole run of commas: "4,,7" fills two slots with 4 and 7. A piece that is no
        // number still uses its slot, as 0.
        text += std::strspn(text, ",");
        if (!*text) return;
        slot = static_cast<i32>(parseInteger(text));
        text += std::strcspn(text, ",");
    }
}

// The array starts out zeroed, so a coordinate that the text lacks is 0: "3" gives x 3 and y 0.
Point Conf::Syntax<Point>::parse(const char* text) {
    const auto [x, y] = Syntax<float[2]>::parse(text);
    return {x, y};
}

Size Conf::Syntax<Size>::parse(const char* text) {
    const auto [width, height] = Syntax<float[2]>::parse(text);
    return {width, height};
}

Rect Conf::Syntax<Rect>::parse(const char* text) {
    const auto [x, y, width, height] = Syntax<float[4]>::parse(text);
    return {x, y, width, height};
}

bool ConfReader::is(const char* name) const { return sameName(node->name, name); }

std::vector<ConfReader> ConfReader::children(const char* name) const {
    std::vector<ConfReader> found;
    // Blanks and comments between tags are nodes too, hence the test of the type. Grandchildren
    // are not searched.
    for (const xmlNode* child = node->children; child; child = child->next)
        if (child->type == XML_ELEMENT_NODE && (!name || sameName(child->name, name)))
            found.emplace_back(child);
    return found;
}

std::string ConfReader::content() const { return contentOf(node); }

const char* ConfReader::find(const char* attribute) const {
    for (const xmlAttr* property = node->properties; property; property = property->next) {
        if (!sameName(property->name, attribute)) continue;
        const xmlNode* value = property->children;
        // An empty attribute has no child node. Answering "" keeps it apart from an absent one, so
        // it satisfies a required field.
        if (!value) return "";
        if (value->type == XML_TEXT_NODE && !value->next) return plain(value->content);

        // A value with entities of the document's own comes in pieces. Its dictionary keeps the whole.
        const std::string whole = contentOf(reinterpret_cast<const xmlNode*>(property));
        return plain(xmlDictLookup(node->doc->dict, BAD_CAST whole.c_str(), -1));
    }
    return nullptr;
}

void ConfReader::logMissing(const char* attribute) { logLine("xml parse error: prop=%s", attribute); }

bool loadTable(const std::string& path,
               bool scrambled,
               TableMessages messages,
               const std::function<bool(ConfReader root)>& visitor) {
    const std::string fullPath = Files::fullPath(scrambled ? path : XmlEncrypt::storedName(path));
    const auto document = XmlEncrypt::getXmlDocPtr(fullPath, scrambled);
    if (!document) {
        logLine("%s", messages.unreadable);
        return false;
    }
    // A visitor's false is passed on without a message from here.
    if (const xmlNode* root = xmlDocGetRootElement(document.get())) return visitor(ConfReader(root));

    if (messages.rootless) logLine("%s", messages.rootless);
    else logLine("xmlDocGetRootElement %s error!", fullPath.c_str());
    return false;
}
