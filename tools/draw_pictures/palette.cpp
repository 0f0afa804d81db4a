/*
 * Turns a written colour into a Colour. colourNamed splits the text at the first sign, plainColour
 * resolves the front part by table, hex digits or quality number, and varied applies the endings
 * from left to right.
 */
#include "palette.h"

#include <algorithm>
#include <map>
#include <sstream>
#include <stdexcept>

namespace {
using namespace palette;

const std::map<std::string, Colour> colours{
    {"none", none},
    {"black", black},
    {"ink", ink},
    {"slate", slate},
    {"paper", paper},
    {"white", white},
    {"gold", gold},
    {"cinnabar", cinnabar},
    {"jade", jade},
    {"ochre", ochre},
    {"rose", rose},
    {"grey", rgb(0x8b9099)},
    {"steel", rgb(0xc3d0da)},
    {"wood", rgb(0x74492f)},
    {"indigo", rgb(0x34548a)},
    {"azure", rgb(0x5b9fc4)},
    {"teal", rgb(0x2f6b70)},
    {"moss", rgb(0x6f8f4e)},
    {"plum", rgb(0x6d4077)},
    {"amber", rgb(0xc9812f)},
    {"skin", rgb(0xf6dcc2)},
    {"yellow", rgb(0xf7d94c)},
    {"green", rgb(0x4db757)},
    {"blue", rgb(0x3d8bea)},
    {"purple", rgb(0xa257e0)},
    {"orange", rgb(0xf58c24)},
    {"red", rgb(0xe63a32)},
};

// Indexed by quality, 0 to 6. Each name must also be a key of the table above, or at() throws.
const char* const qualities[] = {"grey", "steel", "green", "blue", "purple", "orange", "red"};

Colour plainColour(const std::string& name) {
    if (auto found = colours.find(name); found != colours.end()) return found->second;
    if (name.size() == 7 && name[0] == '#') return rgb(std::stoi(name.substr(1), nullptr, 16));
    // Numbers above 6 are held at the last quality, so "q9" gives red.
    if (name.size() > 1 && name[0] == 'q' && std::isdigit(static_cast<unsigned char>(name[1])))
        return colours.at(qualities[std::min(std::stoi(name.substr(1)), 6)]);
    throw std::runtime_error("there is no colour \"" + name + "\"");
}
} // namespace

// White takes on this colour's own opacity first, so the mix leaves opacity unchanged.
Colour Colour::lighter(double part) const { return mix(*this, white.faded(a), part); }
Colour Colour::darker(double part) const { return mix(*this, Colour{0.03, 0.03, 0.08, a}, part); }

Colour varied(Colour colour, const std::string& endings) {
    std::istringstream in(endings);
    char sign = 0;
    // Reads a sign and a number in turn until either fails: "+30/50" lightens by 30 %, then halves
    // the opacity.
    for (int percent = 0; in >> sign >> percent;) {
        const double part = percent / 100.0;
        colour = sign == '+' ? colour.lighter(part) : sign == '-' ? colour.darker(part) : colour.faded(part);
    }
    return colour;
}

Colour colourNamed(const std::string& name) {
    // Without a sign the search gives npos; the min turns that into the full length, leaving the
    // endings empty.
    const auto end = std::min(name.find_first_of("+-/"), name.size());
    return varied(plainColour(name.substr(0, end)), name.substr(end));
}
