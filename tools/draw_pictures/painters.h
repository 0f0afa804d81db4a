// The painters. Each fills the canvas that it is given as its recipe says; assets/pictures/README.md lists
// their parameters. A new one is declared here and entered in the table of painters.cpp.
#pragma once

#include "canvas.h"
#include "recipe.h"

#include <optional>

// A whole picture: its painter, its layers, then what any picture may ask for (state, opacity, flip, turn).
Canvas paint(const Recipe& recipe);

using Painter = void(Canvas& canvas, const Recipe& recipe);

namespace painters {
Painter window, plate, button, slot, bar, strip, swash, divider, solid; // painters/furniture.cpp
Painter emblem, icon, medallion;                                        // painters/icons.cpp
Painter lettering, digits, seal, placeholder;                           // painters/lettering.cpp
Painter landscape, ground, deck, water, grass, prop;                    // painters/landscapes.cpp
Painter land, landmark, storey;                                         // painters/places.cpp
Painter figure, portrait;                                               // painters/portraits.cpp
Painter glow, rays, spinner, effect;                                    // painters/effects.cpp
Painter blow, missile;                                                  // painters/blows.cpp, missiles.cpp
Painter thing;                                                          // painters/things.cpp
} // namespace painters

// Gilded letters with a dark edge, as large as fits the box.
void writeText(
    Canvas& canvas, const std::string& text, Box box, Colour colour, Canvas::Face face = Canvas::Face::Serif);

// Of a layer that frames the picture: it cuts off what sticks out from behind it.
std::optional<Path> frameOutline(const Recipe& layer, Box picture);
Paint gilding(Box box, Colour metal = palette::gold);
