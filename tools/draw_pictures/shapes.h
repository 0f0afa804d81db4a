// The things that are drawn from outlines in the descriptions: swords, pills, arrows, hats.
#pragma once

#include "canvas.h"
#include "recipe.h"

// What a shape's parts mean by the colours "main" and "second".
struct Tints {
    Colour main = palette::gold;
    Colour second = palette::cinnabar;
    bool flat = false; // a silhouette, all in the main colour
};

void useShapes(const std::map<std::string, Recipe>& shapes); // once, before anything is painted

// In the shape's own coordinates. Throws when there is no such shape.
void drawShape(Canvas& canvas, const std::string& name, const Tints& tints, double lineWidth = 1.6);

// Fits the square from 0 to 100, in which emblems are drawn, into the box.
void drawEmblem(Canvas& canvas, const std::string& name, Box box, const Tints& tints);

// Colour as a brush leaves it: lighter where the light falls, pooling at the edge, with an ink line round it.
void wash(Canvas& canvas, const Path& outline, Colour colour, double lineWidth);

// For knowing when to redraw: the shapes that a recipe names, and those that figures are made of.
std::string shapesWritten(const Recipe& recipe);
std::string figureShapesWritten();
