/*
 * Draws the strokes from which blows are composed. Most end in `shape`, which lays the dark edge,
 * the colour and the heart over each other in that order. Strokes that have become too small are
 * skipped, so a caller can let a width run down to nothing without asking. The constructor moves
 * the canvas's origin to its middle and leaves it there.
 */
#include "brushwork.h"

#include "shapes.h"

using namespace palette;

// Takes the point on a unit circle first, then scales it along two axes that are turned by `tilt`.
// Parts beyond 0 and 1 simply continue the ellipse.
Point Sweep::at(double part, double shrunk) const {
    const Point round = polar(std::lerp(from, to, part), shrunk), along = polar(tilt, 1);
    return centre + along * (round.x * radii.x) + along.across() * (round.y * radii.y);
}

Brushwork::Brushwork(Canvas& canvas, const Recipe& recipe)
    : canvas(canvas), colour(recipe.colour("colour", gold)), dice(hashOf(recipe.text("seed"))),
      motes(recipe.text("motes", "none")) {
    canvas.place(canvas.box().centre(), recipe.number("zoom", 1));
}

void Brushwork::shape(const Path& outline, const Path& heart) const {
    // The fill covers the inner half of this line, so 1.6 of it remains outside.
    canvas.stroke(outline, colour.darker(0.66), 3.2);
    canvas.fill(outline, colour);
    canvas.fill(heart, colour.lighter(0.88));
}

void Brushwork::streak(const std::vector<Point>& points, double width, double start) const {
    if (width > 1) shape(Path::brush(points, width, start), Path::brush(points, width * 0.4, start));
}

void Brushwork::star(Point centre, int rays, double outer, double inner, double turn) const {
    if (outer < 3) return;
    shape(Path::star(centre, rays, outer, inner, turn),
          Path::star(centre, rays, outer * 0.66, inner * 0.6, turn));
}

void Brushwork::spike(Point foot, double degrees, double length, double width) const {
    if (width < 1.5 || length < 4) return;
    const Point tip = foot + polar(degrees, length), side = (tip - foot).across() * (width / 2);
    // The widest place is at 22 hundredths of the length, near the foot.
    const Point belly = mix(foot, tip, 0.22);
    shape(Path::polygon({foot, belly + side, tip, belly - side}),
          Path::polygon({foot, belly + side * 0.45, mix(foot, tip, 0.7), belly - side * 0.45}));
}

void Brushwork::glow(Point centre, double radius, double strength) const {
    canvas.fill(
        Path::circle(centre, radius),
        Paint::radial(centre,
                      radius,
                      {colour.lighter(0.6).faded(strength), colour.faded(strength / 2), colour.faded(0)}));
}

void Brushwork::crescent(const Sweep& sweep, double tail, double head, double width) const {
    // Also catches a tail that has overtaken the head.
    if (head - tail < 0.02 || width < 1) return;
    const auto band = [&](double thickness) {
        constexpr int steps = 28;
        // The outer edge fills the list from the front and the inner edge from the back, so that
        // together they run once round: step 0 sets the points 0 and 57.
        std::vector<Point> outline(2 * (steps + 1));
        for (int i = 0; i <= steps; ++i) {
            const double along = double(i) / steps;
            const Point outer = sweep.at(std::lerp(tail, head, along)), inwards = sweep.centre - outer;
            // Zero at both ends and thickest at about 0.69 of the way. The limit of 0.7 keeps the
            // inner edge from reaching the centre, however thick the band.
            const double depth = std::min(thickness * wave(std::pow(along, 1.9) / 2), inwards.length() * 0.7);
            outline[i] = outer;
            outline[outline.size() - 1 - i] = outer + inwards * (depth / inwards.length());
        }
        return Path::polygon(outline);
    };
    canvas.fill(band(width * 1.7), colour.faded(0.3));
    shape(band(width));
    // All the bands share the outer edge, so the light gathers there and the colour shows on the
    // inside.
    canvas.fill(band(width * 0.62), colour.lighter(0.42));
    canvas.fill(band(width * 0.3), colour.lighter(0.92));
}

void Brushwork::mote(Point at, double size, double degrees) const {
    if (motes == "none" || size < 4) return;
    const Canvas::Scope scope(canvas);
    canvas.place(at, size / 20, degrees);
    // The line is widened by as much as the canvas is scaled down: the edge stays 1.3 thick at any
    // size.
    drawShape(canvas, "mote:" + motes, {colour, colour.lighter(0.75)}, 26 / size);
}
