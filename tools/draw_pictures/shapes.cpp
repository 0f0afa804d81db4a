/*
 * Draws named shapes by walking through the layers of their recipes, each layer being one part.
 * drawShape() places every copy of a part and drawPart() paints it, which may lead back into
 * drawShape() for a nested shape. All lookups go through the map given to useShapes(), so that
 * call has to come first. The last two functions gather the same recipes as text instead of
 * painting them.
 */
#include "shapes.h"

#include <stdexcept>

namespace {
// Only the address is kept, so the map must outlive all drawing.
const std::map<std::string, Recipe>* known = nullptr;

Colour colourOf(const std::string& name, const Tints& tints) {
    if (name.starts_with("main")) return varied(tints.main, name.substr(4));
    if (name.starts_with("second")) return varied(tints.second, name.substr(6));
    return colourNamed(name);
}

void drawPart(Canvas& canvas, const Recipe& part, const Tints& tints, double lineWidth) {
    // The nested shape inherits the placement, tints and line width. Its parts must not lead back
    // to the same shape, or the recursion would not end.
    if (part.has("shape")) return drawShape(canvas, part.text("shape"), tints, lineWidth);

    Path path = Path::parse(part.text("d"));
    const auto colour = [&](const char* key) {
        return tints.flat ? tints.main : colourOf(part.text(key), tints);
    };
    // With a glyph, the outline is not drawn: its bounds give the letters their height and the
    // centre they are moved to.
    if (part.has("glyph")) {
        const Box box = path.bounds();
        path = Canvas::letters(part.text("glyph"), box.h);
        canvas.place(box.centre() - path.bounds().centre());
    }
    // The first of fill, line and wash that applies wins. A flat part without the first two is
    // filled plainly, because wash() would shade it.
    if (part.has("fill")) canvas.fill(path, colour("fill"));
    else if (part.has("line")) canvas.stroke(path, colour("line"), part.number("width", lineWidth));
    else if (tints.flat) canvas.fill(path, tints.main);
    else wash(canvas, path, colourOf(part.text("wash", "main"), tints), lineWidth);
}

// The second shift acts on the points first, taking the middle (50, 50) to the origin, so that
// turning and scaling leave it in place.
void turnAboutMiddle(Canvas& canvas, double degrees, double scale) {
    canvas.place({50, 50}, scale, degrees);
    canvas.place({-50, -50});
}
} // namespace

void useShapes(const std::map<std::string, Recipe>& shapes) { known = &shapes; }

void wash(Canvas& canvas, const Path& outline, Colour colour, double lineWidth) {
    const Box box = outline.bounds();
    canvas.fill(outline,
                Paint::flowing(
                    box.at(0.75, 0), box.at(0.25, 1), {colour.lighter(0.28), colour, colour.darker(0.24)}));
    canvas.stroke(outline, colour.darker(0.72), lineWidth);
}

void drawShape(Canvas& canvas, const std::string& name, const Tints& tints, double lineWidth) {
    const auto shape = known->find(name);
    if (shape == known->end()) throw std::runtime_error("there is no shape \"" + name + "\"");

    for (const Recipe& part : shape->second.layers) {
        // With around=4 and mirror there are eight copies: 0 and 1 share the turn of 0 degrees, 2
        // and 3 that of 90, and the odd ones are mirrored.
        const int around = int(part.number("around", 1)), sides = part.has("mirror") ? 2 : 1;
        for (int copy = 0; copy < around * sides; ++copy) {
            const Canvas::Scope scope(canvas);
            if (copy % sides == 1) {
                // Takes x to 100 - x. It comes before the move and the turn so that these are
                // mirrored as well.
                canvas.place({100, 0});
                canvas.stretch(-1, 1);
            }
            if (part.has("move")) canvas.place({part.numbers("move", 2)[0], part.numbers("move", 2)[1]});
            turnAboutMiddle(
                canvas, part.number("turn") + 360.0 * (copy / sides) / around, part.number("scale", 1));
            drawPart(canvas, part, tints, lineWidth);
        }
    }
}

void drawEmblem(Canvas& canvas, const std::string& name, Box box, const Tints& tints) {
    const Canvas::Scope scope(canvas);
    canvas.place(box.centre(), box.shorter() / 100);
    canvas.place({-50, -50});
    // The scale shrinks lines too. For a box 40 wide, 80 / 40 = 2 units at a scale of 0.4 come out
    // 0.8 thick; from about 53 upwards the 1.5 applies.
    drawShape(canvas, name, tints, std::max(1.5, 80 / box.shorter()));
}

// Follows nested shapes and layers all the way down, so a change in a deeply nested shape alters
// the result. Names that are not known add nothing.
std::string shapesWritten(const Recipe& recipe) {
    std::string all;
    for (const char* key : {"emblem", "shape"})
        if (const auto shape = known->find(recipe.text(key)); shape != known->end())
            all += shape->second.written() + shapesWritten(shape->second);
    for (const Recipe& layer : recipe.layers) all += shapesWritten(layer);
    return all;
}

std::string figureShapesWritten() {
    std::string all;
    // A colon in the name marks the shapes that count here.
    for (const auto& [name, shape] : *known)
        if (name.find(':') != std::string::npos) all += shape.written() + shapesWritten(shape);
    return all;
}
