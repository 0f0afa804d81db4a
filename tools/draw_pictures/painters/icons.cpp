// A shape as a picture: by itself, on a tile of its quality's colour, or on a round medal.
#include "painters.h"
#include "shapes.h"

using namespace palette;

namespace {
// The recipe's emblem, or else its glyph, with a shadow of its own.
void addSubject(Canvas& canvas, const Recipe& recipe, Box box, Colour tint) {
    // The halo has to follow the subject alone. Drawn straight onto the tile or the medal, it
    // would go by everything already there.
    Canvas subject(canvas.width, canvas.height);
    if (recipe.has("emblem"))
        drawEmblem(subject,
                   recipe.text("emblem"),
                   box,
                   {tint, recipe.colour("second", cinnabar), recipe.has("flat")});
    // Over an emblem the glyph is smaller and white, so that it can be read; alone it takes the
    // tint and most of the box.
    if (recipe.has("glyph"))
        writeText(subject,
                  recipe.text("glyph"),
                  box.inset(box.w * (recipe.has("emblem") ? 0.3 : 0.1)),
                  recipe.has("emblem") ? white : tint);
    // A glow is centred, while a shadow falls 1 lower. The division is between whole numbers: a
    // width of 64 gives 2, one of 112 gives 4.
    subject.halo(recipe.colour("glow", black.faded(0.6)),
                 std::max(2, canvas.width / 28),
                 {0, recipe.has("glow") ? 0.0 : 1.0});
    canvas.draw(subject);
}
} // namespace

void painters::emblem(Canvas& canvas, const Recipe& recipe) {
    addSubject(canvas, recipe, canvas.box().inset(recipe.number("margin", 2)), recipe.colour("tint", gold));
}

void painters::icon(Canvas& canvas, const Recipe& recipe) {
    const Colour colour = recipe.colour("colour", slate);
    const Box box = canvas.box();
    const Path tile = Path::rounded(box, recipe.text("form") == "pill" ? box.w / 2 : 5);
    canvas.fill(tile,
                Paint::radial(box.at(0.5, 0.45),
                              box.w * 0.72,
                              {mix(colour, slate, 0.15), mix(colour, ink, 0.6), mix(colour, black, 0.86)}));
    canvas.grain(0.07);

    std::vector<Point> ring; // drawn in one breath, as a calligrapher would
    // Twelve points from 110 to 440 degrees make 330 of the circle's 360. The gap of 30 is near
    // the bottom, because angles grow clockwise from the right.
    for (int degrees = 110; degrees <= 440; degrees += 30)
        ring.push_back(box.centre() + polar(degrees, box.w * 0.39));
    canvas.fill(Path::brush(ring, box.w * 0.07), colour.lighter(0.5).faded(0.2));

    // A round tile has no corners to hold the subject's, so the inset is larger there.
    addSubject(canvas,
               recipe,
               box.inset(box.w * (recipe.text("form") == "pill" ? 0.13 : 0.07)),
               recipe.colour("tint", colour.lighter(0.2)));
    const Point sparks[] = {{0.2, 0.2}, {0.82, 0.7}, {0.32, 0.12}, {0.86, 0.24}};
    // There are four places in the list, and the limit keeps the index within it. Each spark is
    // smaller than the last, from 0.085 of the width down to 0.049.
    for (int i = 0; i < std::min(4.0, recipe.number("sparks")); ++i)
        canvas.fill(
            Path::star(box.at(sparks[i].x, sparks[i].y), 4, box.w * (0.085 - 0.012 * i), box.w * 0.014),
            white.faded(0.9));
    // Half its width inside the edge, the line is not cut by the picture.
    canvas.stroke(Path::rounded(box.inset(0.75), recipe.text("form") == "pill" ? box.w / 2 : 4.5),
                  colour.lighter(0.15).faded(0.7),
                  1.5);
}

void painters::medallion(Canvas& canvas, const Recipe& recipe) {
    const Colour colour = recipe.colour("colour", slate), metal = recipe.colour("line", gold);
    const Box box = canvas.box();
    const double radius = box.shorter() / 2 - 4;
    // Measured from the top by the shorter side, so a tall picture keeps room below. At 100 by 120
    // the disc ends at 96 and the caption begins at 91, just over its lower rim.
    const Point centre{box.w / 2, box.shorter() / 2};
    const Path disc = Path::circle(centre, radius);
    if (!recipe.has("hollow")) {
        canvas.fill(disc,
                    Paint::radial(centre - Point{0, radius * 0.3},
                                  radius * 1.4,
                                  {colour.lighter(0.15), colour.darker(0.2), colour.darker(0.7)}));
        canvas.grain(0.04);
    }
    canvas.stroke(disc, black.faded(0.8), 4.4);
    canvas.stroke(disc, gilding(box, metal), 2.6);
    if (radius > 22) canvas.stroke(Path::circle(centre, radius - 4.5), metal.faded(0.4), 1);
    canvas.halo(black.faded(0.5), 2, {0, 1});

    // Half the side of the subject's square. At 0.78 the square's corners are 1.1 radii from the
    // centre, so only a shape that keeps out of them stays on the disc; up to 0.7 the whole square
    // fits.
    const double reach = radius * recipe.number("reach", 0.78);
    addSubject(canvas,
               recipe,
               {centre.x - reach, centre.y - reach, 2 * reach, 2 * reach},
               recipe.colour("tint", gold.lighter(0.2)));
    if (recipe.has("text")) {
        const Box caption = box.part(0.01, 0.76, 0.98, 0.22);
        canvas.fill(Path::rounded(caption, caption.h / 2), ink.darker(0.4).faded(0.85));
        writeText(canvas,
                  recipe.text("text"),
                  caption.part(0.04, 0.05, 0.92, 0.9),
                  gold.lighter(0.6),
                  Canvas::Face::Sans);
    }
}
