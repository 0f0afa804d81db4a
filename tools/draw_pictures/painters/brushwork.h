// The strokes that a fight's effects are made of. They must be seen on snow and at dusk alike, so each has a
// dark edge, a full colour and a white heart; and it ends by growing thin, not pale.
#pragma once

#include "canvas.h"
#include "chance.h"
#include "recipe.h"

// A part of an ellipse, from one angle to another.
struct Sweep {
    Point centre, radii;
    double from, to;
    double tilt = 0;

    Point at(double part, double shrunk = 1) const;
};

class Brushwork {
public:
    Brushwork(Canvas& canvas, const Recipe& recipe);

    Canvas& canvas;
    Colour colour;
    Dice dice; // the same in every frame, so that each mote keeps its course

    void shape(const Path& outline, const Path& heart = {}) const;
    void streak(const std::vector<Point>& points, double width, double start = 0.1) const;
    void star(Point centre, int rays, double outer, double inner, double turn = -90) const;
    void spike(Point foot, double degrees, double length, double width) const;
    void glow(Point centre, double radius, double strength) const;

    // The stretch of a sweep from `tail` to `head`, both parts of it; it is widest just behind the head.
    void crescent(const Sweep& sweep, double tail, double head, double width) const;

    // One of the recipe's `motes`, if it has any: a shape "mote:…", which points upwards.
    void mote(Point at, double size, double degrees) const;

private:
    std::string motes;
};
