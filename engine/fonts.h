// The shape of texts. One font with Chinese glyphs serves all font names, those with "Bold" in them in its
// bold cut, so a text has the same size on every machine. Broken UTF-8 is harmless.
#pragma once

#include "engine/image.h"

#include <string>
#include <string_view>
#include <vector>

namespace Fonts {

inline constexpr auto regular = "Arial";
inline constexpr auto bold = "Arial-BoldMT";

// Cheap enough to be asked after every character. A width other than 0 wraps: at spaces, and Chinese between
// any two characters. A line is as high as lineHeight(); an empty text has no size.
Size measure(std::string_view text, const std::string& font, float size, float width = 0);
float lineHeight(float size);
bool has(char32_t character); // else an empty box would stand for it

// What labels are made of.

struct Line {
    std::string_view text; // a piece of the text that was broken
    float width = 0;
};
std::vector<Line> breakLines(std::string_view text, const std::string& font, float size, float width = 0);

// The picture of one line, in its alpha. The middle of capitals and of Chinese lies `middle` pixels from its
// top.
struct Lettering {
    Image image;
    float middle = 0;
};
Lettering draw(std::string_view line, const std::string& font, float pixelSize);

} // namespace Fonts
