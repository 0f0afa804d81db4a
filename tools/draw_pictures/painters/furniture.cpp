// What panels are built from. Ornaments keep to the corners and ends, so that all of it can be stretched.
#include "chance.h"
#include "painters.h"
#include "shapes.h"

#include <stdexcept>

using namespace palette;

namespace {
// Turns a form's name from a recipe into a closed path within the box. A name that is not listed
// throws, so a misspelt recipe stops the drawing and does not pass for a default.
Path outlineOf(const std::string& form, Box box) {
    const double half = box.h / 2;
    if (form == "round") return Path::rounded(box, std::min(7.0, box.shorter() / 4));
    if (form == "square") return Path::rounded(box);
    if (form == "pill") return Path::rounded(box, box.shorter() / 2);
    if (form == "notched") return Path::notched(box, std::min(8.0, box.shorter() / 6));
    if (form == "diamond")
        return Path::polygon({box.at(0.5, 0), box.at(1, 0.5), box.at(0.5, 1), box.at(0, 0.5)});
    // The shoulders have fixed sizes, 16 in from either side and 12 down, so a tab has to be wider
    // than 32 and higher than 12.
    if (form == "tab") {
        return Path()
            .move(box.at(0, 1))
            .line({box.x + 3, box.y + 12})
            .bend({box.x + 4, box.y}, {box.x + 16, box.y})
            .line({box.right() - 16, box.y})
            .bend({box.right() - 4, box.y}, {box.right() - 3, box.y + 12})
            .line(box.at(1, 1))
            .close();
    }
    if (form == "plaque") { // its ends are pointed like a bracket
        Path path;
        // The second pass is the first turned half round, because a negative side flips both in
        // and up. The path thus runs from the top right round the right tip to the bottom, and on
        // round the left tip to the top left.
        for (const double side : {1.0, -1.0}) {
            const Point tip = box.at(0.5 + side / 2, 0.5);
            const auto at = [&](double in, double up) { return tip - Point{in, up} * (half * side); };
            path.line(at(0.85, 1))
                .curve(at(0.2, 1), at(0.5, 0.25), tip)
                .curve(at(0.5, -0.25), at(0.2, -1), at(0.85, -1));
        }
        return path.close();
    }
    throw std::runtime_error("there is no form \"" + form + "\"");
}

// Draws once for each corner, with x and y pointing inwards from it.
template <class Draw> void inEachCorner(Canvas& canvas, Box box, Draw draw) {
    for (int corner = 0; corner < 4; ++corner) {
        // The scope has to sit inside the loop, or each corner would be placed and mirrored on top
        // of the one before. Corner 0 is top left, 1 top right, 2 bottom left, 3 bottom right.
        const Canvas::Scope scope(canvas);
        canvas.place(box.at(corner % 2, corner / 2));
        canvas.stretch(corner % 2 ? -1 : 1, corner / 2 ? -1 : 1);
        draw();
    }
}

// Strokes are centred on the outline and the clip leaves their inner halves. A depth of 12 gives
// widths from 4 to 24, which reach 2 to 12 inwards; all six overlap at the edge and one alone is
// left at full depth, so the shade thins out softly.
void darkenEdges(Canvas& canvas, const Path& outline, Colour shade, double depth) {
    const Canvas::Scope scope(canvas);
    canvas.clip(outline);
    for (int step = 1; step <= 6; ++step) canvas.stroke(outline, shade.faded(0.09), depth * step / 3);
}

// The emblem or the words that a plate or a button carries.
void addFace(Canvas& canvas, const Recipe& recipe, Box box) {
    const Colour tint = recipe.colour("tint", gold.lighter(0.45));
    if (recipe.has("emblem"))
        drawEmblem(canvas, recipe.text("emblem"), box.inset(box.shorter() * 0.2), {tint});
    if (recipe.has("text")) writeText(canvas, recipe.text("text"), box.part(0.12, 0.22, 0.76, 0.56), tint);
}
} // namespace

// Half the line's width is part of the inset because the line is centred on the outline.
// painters::plate works out the same inset again for its gradient and face, so the two have to
// change together.
static Path plateOutline(const Recipe& recipe, Box picture) {
    const double lineWidth = recipe.number("width", 1);
    return outlineOf(recipe.text("form", "round"),
                     picture.inset(1 + lineWidth / 2 + recipe.number("margin")));
}
static Path windowOutline(Box picture) { return Path::rounded(picture.inset(4), 5); }

// Answers the very path that the painter itself uses, so that what is fitted to it meets the
// painted edge. Other layers, a filled window among them, answer nothing.
std::optional<Path> frameOutline(const Recipe& layer, Box picture) {
    const std::string painter = layer.text("painter");
    if (painter == "window" && layer.has("hollow")) return windowOutline(picture);
    if (painter == "plate") return plateOutline(layer, picture);
    return std::nullopt;
}

void painters::window(Canvas& canvas, const Recipe& recipe) {
    const Colour colour = recipe.colour("colour", ink), metal = recipe.colour("line", gold);
    const Box box = canvas.box().inset(4);
    const Path outline = windowOutline(canvas.box());
    if (!recipe.has("hollow")) {
        canvas.fill(outline,
                    Paint::downwards(box, {mix(colour, slate, 0.5), mix(colour, slate, 0.15), colour}));
        if (recipe.has("scenery")) {
            // landscape fills its whole canvas, so it gets one of its own, where it can be cut to
            // the outline before it is laid over the window at 0.22.
            Canvas hills(canvas.width, canvas.height);
            landscape(hills, {{{"mood", "night"}, {"bare", "yes"}, {"seed", recipe.text("scenery")}}});
            hills.keepOnly(outline);
            canvas.draw(hills, {}, 0.22);
        }
        darkenEdges(canvas, outline, black, 12);
        canvas.grain(0.028);
    }
    canvas.stroke(Path::rounded(box.inset(1), 4), gilding(box, metal), 2);

    const double knot = recipe.number("corner", 32) / 32;
    const Box inner = box.inset(2.5 + std::round(5 * knot));
    const Colour thread = metal.faded(0.6);
    inEachCorner(canvas, inner, [&] {
        // Runs from the knot to the middle of each side, where the mirrored corner takes it up. It
        // comes before the stretch, as half a side is measured in unscaled units.
        canvas.stroke(
            Path().move({22 * knot, 0}).line({inner.w / 2, 0}).move({0, 22 * knot}).line({0, inner.h / 2}),
            metal.darker(0.5),
            1);
        canvas.stretch(knot, knot);
        canvas.stroke(Path::parse("M22 0 H12 V18 H6 V12 M0 22 V12 H18 V6 H12"), metal, 1.2 / knot);
        // Joins the loose ends of the two strands, at 6 12 and at 12 6, with a fainter thread.
        canvas.stroke(Path::parse("M6 12 V6 H12"), thread, 1.2 / knot);
        canvas.fill(Path::rounded({-1, -1, 5, 5}), metal.lighter(0.2));
    });
    canvas.halo(black.faded(0.7), 3);
}

void painters::plate(Canvas& canvas, const Recipe& recipe) {
    const Colour colour = recipe.colour("colour", black.faded(0.45));
    const double lineWidth = recipe.number("width", 1);
    const Box box = canvas.box().inset(1 + lineWidth / 2 + recipe.number("margin"));
    const Path outline = plateOutline(recipe, canvas.box());
    canvas.fill(outline, Paint::downwards(box, {colour.lighter(0.06), colour.darker(0.12)}));
    if (recipe.has("sunken")) darkenEdges(canvas, outline, black, 6);
    canvas.grain(0.022);
    canvas.stroke(outline, recipe.colour("line", gold.faded(0.4)), lineWidth);
    // The line's outer edge lies 1 + margin from the picture's edge, and the glow is given just
    // that much room. It comes before the face, so that the words are not part of what glows.
    if (recipe.has("glow")) canvas.halo(recipe.colour("glow", gold), int(recipe.number("margin")) + 1);
    addFace(canvas, recipe, box);
}

void painters::button(Canvas& canvas, const Recipe& recipe) {
    const Colour colour = recipe.colour("colour", cinnabar), metal = recipe.colour("line", gold);
    const std::string form = recipe.text("form", "notched");
    const Box box = canvas.box().inset(3);
    const Path outline = outlineOf(form, box);
    canvas.fill(
        outline,
        Paint::downwards(box, {colour.lighter(0.12), colour, colour.darker(0.2), colour.darker(0.36)}));
    darkenEdges(canvas, outline, colour.darker(0.8), 5);
    canvas.grain(0.025);
    // A second, finer line needs room: a box 34 high goes without, one of 35 has it.
    if (box.shorter() > 34) canvas.stroke(outlineOf(form, box.inset(4.5)), metal.faded(0.38), 1);
    // This dark line is wider than the gilded one laid over it, and shows 0.8 on either side.
    canvas.stroke(outline, black.faded(0.8), 3.4);
    canvas.stroke(outline, gilding(box, metal), 1.8);
    addFace(canvas, recipe, box);
    canvas.halo(black.faded(0.55), 2, {0, 1});
}

void painters::slot(Canvas& canvas, const Recipe& recipe) {
    const Colour colour = recipe.colour("colour", gold.darker(0.35));
    const Box box = canvas.box().inset(2 + recipe.number("margin"));
    const Path outline = Path::rounded(box, 6);
    if (!recipe.has("hollow")) {
        canvas.fill(outline,
                    Paint::radial(box.centre(), box.w * 0.7, {mix(ink, colour, 0.25), ink.darker(0.4)}));
        canvas.grain(0.025);
    }
    if (recipe.has("emblem")) {
        // On a canvas of its own the emblem can be faded as a whole when it is laid down.
        Canvas hint(canvas.width, canvas.height);
        drawEmblem(hint, recipe.text("emblem"), box.inset(box.w * 0.16), {.main = gold, .flat = true});
        canvas.draw(hint, {}, 0.26);
    }
    if (!recipe.has("glow")) canvas.stroke(outline, black.faded(0.85), 4);
    canvas.stroke(outline, gilding(box, colour), 2.2);
    inEachCorner(canvas, box, [&] {
        canvas.fill(Path::parse("M0 14 V6 Q0 0 6 0 H14 Q10 3.5 6.5 3.5 L7 7 3.5 6.5 Q3.5 10 0 14 Z"),
                    colour.lighter(0.35));
    });
    if (recipe.has("glow"))
        for (int radius : {2, 4}) canvas.halo(recipe.colour("glow", gold), radius);
}

void painters::bar(Canvas& canvas, const Recipe& recipe) {
    const Colour colour = recipe.colour("colour", jade);
    const Box box = canvas.box().inset(recipe.number("margin", 0));
    canvas.fill(
        Path::rounded(box, box.h / 2),
        Paint::downwards(box, {colour.lighter(0.45), colour, colour.darker(0.12), colour.darker(0.35)}));
    canvas.grain(0.04);
}

void painters::strip(Canvas& canvas, const Recipe& recipe) {
    const Box box = canvas.box();
    const auto fading = [&](Colour colour) {
        return Paint::sideways(
            box, {colour.faded(0), colour, colour, colour, colour, colour, colour, colour.faded(0)});
    };
    canvas.fill(Path::rounded(box), fading(recipe.colour("colour", ink.darker(0.4).faded(0.88))));
    canvas.grain(0.025);
    // Both lines are one pixel high and leave one pixel free outside them: at a height of 40 they
    // are rows 1 and 38.
    for (const double y : {1.0, box.h - 2})
        canvas.fill(Path::rounded({0, y, box.w, 1}), fading(recipe.colour("line", gold.faded(0.8))));
    addFace(canvas, recipe, box);
}

// One stroke of a broad brush that runs dry towards its end.
void painters::swash(Canvas& canvas, const Recipe& recipe) {
    const Colour colour = recipe.colour("colour", ink.faded(0.92));
    const double seed = recipe.number("seed") * 37;
    for (int y = 0; y < canvas.height; ++y) {
        for (int x = 0; x < canvas.width; ++x) {
            const double along = (x + 0.5) / canvas.width, across = (y + 0.5) / canvas.height * 2 - 1;
            // Noise that changes slowly along the stroke and quickly across it gives long streaks.
            // The same value later pushes the edges about, lightens the colour and decides where
            // the brush runs dry.
            const double bristle =
                noise(along * 9 + seed, across * 70) + 0.9 * noise(along * 22, y * 5 + seed) - 0.95;
            const double ragged = noise(along * 60, across * 14 + seed) + 0.4 * noise(x * 2, y * 3) - 0.7;
            // How far the pixel is inside the upper or lower edge, in pixels, and negative
            // outside. The middle of the stroke moves from 0.07 at the left to -0.07 at the right,
            // so it rises a little.
            const double toSide =
                (0.8 - std::abs(across + 0.14 * (along - 0.5)) - 0.26 * ragged + 0.12 * bristle) *
                canvas.height / 2;
            const double fromStart =
                (along - 0.035 - 0.07 * across * across + 0.035 * bristle) * canvas.width;
            // The bristle's pull grows with the way along, so streaks give out at different places
            // near the end. The second ramp brings all of them to nothing at the picture's right
            // edge, where they would otherwise be cut off.
            const double wet = ramp(0.9, 0.84, along + 0.36 * bristle * along + 0.1 * across * across) *
                               ramp(1, 0.96, along);
            canvas.dab(
                x,
                y,
                colour.lighter(0.04 + 0.09 * bristle).faded(ramp(0, 1.5, std::min(toSide, fromStart)) * wet));
        }
    }
    addFace(canvas, recipe, canvas.box());
}

void painters::divider(Canvas& canvas, const Recipe& recipe) {
    const Colour colour = recipe.colour("colour", gold);
    const Box box = canvas.box();
    const std::vector<Colour> fading{
        colour.faded(0), colour.faded(0.7), colour, colour.faded(0.7), colour.faded(0)};
    // A square picture counts as upright. Rounding down sets the line on whole pixels: in a height
    // of 7 it is row 3.
    if (box.w > box.h)
        canvas.fill(Path::rounded({0, std::floor(box.h / 2), box.w, 1}), Paint::sideways(box, fading));
    else canvas.fill(Path::rounded({std::floor(box.w / 2), 0, 1, box.h}), Paint::downwards(box, fading));
    if (box.shorter() >= 7)
        canvas.fill(Path::star(box.centre(), 2, box.shorter() / 2, box.shorter() / 2), colour.lighter(0.3));
}

void painters::solid(Canvas& canvas, const Recipe& recipe) {
    const Colour colour = recipe.colour("colour", none);
    // Without "to" both ends are the same colour and the fill is flat.
    canvas.fill(Path::rounded(canvas.box()),
                Paint::downwards(canvas.box(), {colour, recipe.colour("to", colour)}));
}
