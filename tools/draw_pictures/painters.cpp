/*
 * Paints a picture from its recipe. The outermost size comes from the recipe, but a layer is
 * painted at the size of its box, by the same function calling itself, and then laid on its
 * parent's canvas. The order is fixed: painter, layers, state, and at last flip, turn and opacity
 * on a second canvas. An unknown painter or state throws.
 */
#include "painters.h"

#include <stdexcept>

namespace {
using namespace painters;

const std::map<std::string, Painter*> byName{
    {"window", window},
    {"plate", plate},
    {"button", button},
    {"slot", slot},
    {"bar", bar},
    {"strip", strip},
    {"swash", swash},
    {"divider", divider},
    {"solid", solid},
    {"emblem", emblem},
    {"icon", icon},
    {"medallion", medallion},
    {"lettering", lettering},
    {"digits", digits},
    {"seal", seal},
    {"placeholder", placeholder},
    {"landscape", landscape},
    {"ground", ground},
    {"deck", deck},
    {"water", water},
    {"grass", grass},
    {"prop", prop},
    {"land", land},
    {"landmark", landmark},
    {"storey", storey},
    {"figure", figure},
    {"portrait", portrait},
    {"glow", glow},
    {"rays", rays},
    {"spinner", spinner},
    {"effect", effect},
    {"blow", blow},
    {"missile", missile},
    {"thing", thing},
};

Colour lit(Colour colour) {
    return {colour.r * 1.25 + 0.07, colour.g * 1.25 + 0.06, colour.b * 1.2 + 0.03, colour.a};
}

// Squeezes the range at both ends: black becomes 0.06 and white 0.96, with a trace more blue.
Colour greyed(Colour colour) {
    const double grey = 0.06 + 0.3 * colour.r + 0.5 * colour.g + 0.1 * colour.b;
    return {grey, grey, grey + 0.015, colour.a};
}

void applyState(Canvas& canvas, const std::string& state) {
    if (state != "light" && state != "grey") throw std::runtime_error("there is no state \"" + state + "\"");
    const auto change = state == "light" ? lit : greyed;
    for (int y = 0; y < canvas.height; ++y)
        for (int x = 0; x < canvas.width; ++x) canvas.setPixel(x, y, change(canvas.pixel(x, y)));
}

Canvas paintSized(const Recipe& recipe, int width, int height) {
    Canvas canvas(width, height);
    if (recipe.has("painter")) {
        const auto painter = byName.find(recipe.text("painter"));
        if (painter == byName.end())
            throw std::runtime_error("there is no painter \"" + recipe.text("painter") + "\"");
        const Canvas::Scope scope(canvas);
        painter->second(canvas, recipe);
    }
    for (const Recipe& layer : recipe.layers) {
        const auto box =
            layer.has("box") ? layer.numbers("box", 4) : std::vector<double>{0, 0, 1.0 * width, 1.0 * height};
        // Position does not count here, just the size.
        const bool isWhole = int(box[2]) == width && int(box[3]) == height;
        // What is painted so far is cut to the outline before the frame is drawn, so the frame
        // itself stays whole.
        if (const auto frame = isWhole ? frameOutline(layer, canvas.box()) : std::nullopt)
            canvas.keepOnly(*frame);
        canvas.draw(paintSized(layer, int(box[2]), int(box[3])), {box[0], box[1]});
    }
    if (recipe.has("state")) applyState(canvas, recipe.text("state"));
    if (!recipe.has("flip") && !recipe.has("turn") && !recipe.has("opacity")) return canvas;

    // The finished picture is drawn as one flat image, so that with opacity its layers do not show
    // through each other.
    Canvas result(width, height);
    {
        const Canvas::Scope scope(result);
        // Turning and mirroring happen about the middle, hence the corner half a size back: (-100,
        // -50) for 200 by 100.
        result.place(result.box().centre(), 1, recipe.number("turn"));
        result.stretch(recipe.text("flip") == "x" ? -1 : 1, recipe.text("flip") == "y" ? -1 : 1);
        result.draw(canvas, result.box().at(-0.5, -0.5), recipe.number("opacity", 1));
    }
    return result;
}
} // namespace

Canvas paint(const Recipe& recipe) {
    const auto size = recipe.numbers("size", 2);
    return paintSized(recipe, int(size[0]), int(size[1]));
}

Paint gilding(Box box, Colour metal) {
    return Paint::downwards(
        box, {metal.lighter(0.55), metal.lighter(0.1), metal.darker(0.12), metal.darker(0.28)});
}
