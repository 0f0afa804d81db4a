/*
 * Turns the notice's XML into a flat list of lines to draw. Each PHASE under the root lends its
 * colour and size to its LINE elements, whose text is cut to a byte limit, broken by counted width
 * and cut again. The pieces are views into the parsed document, so they are copied into strings
 * before it goes.
 */
#include "LoginLayer/BulletinText.h"

#include <tinyxml2.h>

#include <algorithm>

namespace {

constexpr int usualSize = 20, largestSize = 100;
constexpr std::size_t longestText = 1023, longestLine = 511;

bool continuesCharacter(char byte) { return (byte & 0xC0) == 0x80; }

// At most so many bytes, and no half character.
std::string_view cutAt(std::string_view text, std::size_t bytes) {
    while (bytes > 0 && bytes < text.size() && continuesCharacter(text[bytes])) --bytes;
    return text.substr(0, bytes);
}

// A line ends when it has used up its units: one for a letter, one and a half for a Chinese character. A word
// that would be cut there goes to the next line.
std::vector<std::string_view> breakText(std::string_view text, int budget) {
    std::vector<std::string_view> lines;
    if (text.empty()) return lines;

    float units = 0;
    for (std::size_t end = 0; end < text.size();) {
        const std::size_t start = end++;
        while (end < text.size() && continuesCharacter(text[end])) ++end;
        const bool isWide = end - start >= 3;
        units += isWide ? 1.5f : 1;
        // The character that reaches the budget stays on the line. Width 400 at size 20 gives 32
        // units: 32 letters, or 22 Chinese characters, since 21 make only 31.5.
        if (units < budget) continue;

        const std::size_t space = text.rfind(' ', end);
        // Going back to a space is worth it only in the second half of the line; an earlier one
        // would leave the line too short, so the word is split instead.
        if (!isWide && end < text.size() && space != text.npos && space > end / 2) end = space + 1;
        lines.push_back(text.substr(0, end));
        text.remove_prefix(end);
        end = 0;
        units = 0;
    }
    lines.push_back(text);
    return lines;
}

void readParagraph(const tinyxml2::XMLElement& paragraph,
                   float width,
                   std::vector<bulletin_text_node>& lines) {
    const auto channel = [&](const char* name) {
        return static_cast<std::uint8_t>(paragraph.IntAttribute(name));
    };
    Color color{channel("colorR"), channel("colorG"), channel("colorB")};
    if (color == Colors::black) color = Colors::white; // it names none; and black could not be read
    const int given = paragraph.IntAttribute("fontSize");
    // A missing, zero or negative size becomes 20, which also keeps the division for the budget
    // below from zero.
    const int size = given > 0 ? std::min(given, largestSize) : usualSize;

    for (auto* line = paragraph.FirstChildElement("LINE"); line; line = line->NextSiblingElement("LINE")) {
        const char* const text = line->Attribute("text");
        for (const std::string_view piece :
             breakText(cutAt(text ? text : "", longestText), width * 1.6f / size))
            lines.push_back({color, size, std::string(cutAt(piece, longestLine))});
    }
}

} // namespace

std::optional<std::vector<bulletin_text_node>> readBulletin(std::string_view xml, float width) {
    tinyxml2::XMLDocument document;
    if (document.Parse(xml.data(), xml.size()) != tinyxml2::XML_SUCCESS || !document.RootElement()) return {};

    std::vector<bulletin_text_node> lines;
    for (auto* child = document.RootElement()->FirstChildElement(); child;
         child = child->NextSiblingElement()) {
        if (child->Name() == std::string_view("PHASE")) readParagraph(*child, width, lines);
        // The gap takes the height of the first line, or the usual one while there is none.
        lines.push_back({.fontSize = lines.empty() ? usualSize : lines.front().fontSize});
    }
    return lines;
}
