// The game's one palette: ink, paper, gold, and the few mineral colours of a painter's box.
#pragma once

#include <string>

struct Colour {
    double r = 0, g = 0, b = 0, a = 1;

    constexpr Colour faded(double opacity) const { return {r, g, b, a * opacity}; }
    Colour lighter(double part) const; // towards warm white
    Colour darker(double part) const;  // towards a cool black, as shadows are
};

constexpr Colour rgb(int hex) { return {(hex >> 16) / 255.0, (hex >> 8 & 255) / 255.0, (hex & 255) / 255.0}; }

constexpr Colour mix(Colour from, Colour to, double part) {
    return {from.r + (to.r - from.r) * part,
            from.g + (to.g - from.g) * part,
            from.b + (to.b - from.b) * part,
            from.a + (to.a - from.a) * part};
}

namespace palette {
constexpr Colour none{0, 0, 0, 0};
constexpr Colour black = rgb(0x07080c);
constexpr Colour ink = rgb(0x1a1f29);
constexpr Colour slate = rgb(0x33404f);
constexpr Colour paper = rgb(0xefe5cf);
constexpr Colour white = rgb(0xfffcf4);
constexpr Colour gold = rgb(0xdcb46c);
constexpr Colour cinnabar = rgb(0xb23a2e);
constexpr Colour jade = rgb(0x4f9c84);
constexpr Colour ochre = rgb(0xb98d58);
constexpr Colour rose = rgb(0xe592a0);
} // namespace palette

// A colour of the palette, "q0" to "q6" for a quality, or "#rrggbb". "gold+30" is lighter by 30 %, "gold-30"
// darker, "gold/30" has 30 % of its opacity. Throws when there is no such colour.
Colour colourNamed(const std::string& name);

// Applies such endings ("+30", "-20/50") to a colour.
Colour varied(Colour colour, const std::string& endings);
