// What stands on a battlefield to be broken or stepped on. Its emblem is fitted to its `body`.
#include "chance.h"
#include "painters.h"
#include "shapes.h"

using namespace palette;

namespace {
constexpr Point heart{52, 54}; // of the emblem's square: where it is struck
constexpr int pieces = 7;

// From the heart outwards, between one piece and the next.
std::vector<Point> crack(int number) {
    Dice dice(number % pieces + 1);
    const double degrees = 360.0 * (number % pieces) / pieces + dice.between(-12, 12);
    std::vector<Point> points{heart};
    for (const double distance : {14, 28, 44, 110})
        points.push_back(heart + polar(degrees + dice.between(-13, 13), distance));
    return points;
}

// The pieces fly apart, and come to lie on the ground.
void shatter(Canvas& canvas, const std::string& emblem, const Tints& tints, double progress) {
    Dice dice(7);
    for (int i = 0; i < pieces; ++i) {
        std::vector<Point> outline = crack(i);
        const std::vector<Point> next = crack(i + 1);
        const Point middle = mix(outline[2], next[2], 0.5);
        outline.insert(outline.end(), next.rbegin(), next.rend());

        const Point rest{heart.x + (middle.x - heart.x) * dice.between(1.8, 2.8), dice.between(84, 94)};
        const Point at{std::lerp(middle.x, rest.x, std::sqrt(progress)),
                       std::lerp(middle.y, rest.y, progress * progress) -
                           dice.between(8, 34) * wave(progress / 2)};
        const Canvas::Scope scope(canvas);
        canvas.place(at, 1 - 0.45 * progress, dice.between(-120, 120) * progress);
        canvas.place(middle * -1);
        canvas.clip(Path::polygon(outline));
        drawShape(canvas, emblem, tints);
    }
}

// How far spikes stand out of their board. They show their tips and tremble before they strike.
double risen(const std::string& action, double progress) {
    if (action == "thrust_begin") return 0.3 + 0.08 * wave(progress * 2.5 + 0.25);
    if (action == "thrust_hit") return 1;
    if (action == "thrust_end") return 1 - 0.8 * progress;
    return 0.16;
}
} // namespace

void painters::thing(Canvas& canvas, const Recipe& recipe) {
    const std::string emblem = recipe.text("emblem"), action = recipe.text("action", "stand");
    const Tints tints{recipe.colour("tint", gold), recipe.colour("second", cinnabar)};
    const auto body = recipe.numbers("body", 2);
    const double scale = std::max(body[0], body[1]) / 94;
    canvas.place(canvas.box().centre() + Point{0, body[1] / 2}, scale, action == "hurt" ? 5 : 0);
    canvas.place({-50, -95});

    if (action == "fly") return shatter(canvas, emblem, tints, recipe.progress());
    if (action == "lie") return shatter(canvas, emblem, tints, 1);
    if (recipe.has("blades")) {
        const Canvas::Scope scope(canvas);
        canvas.clip(Path::rounded({0, 0, 100, 90}));
        canvas.place({0, 62 * (1 - risen(action, recipe.progress()))});
        drawShape(canvas, recipe.text("blades"), tints);
    }
    drawShape(canvas, emblem, tints);
    for (int i = 0; action == "hurt" && i < pieces; ++i) {
        const std::vector<Point> points = crack(i);
        canvas.fill(Path::brush({points.begin(), points.begin() + 3}, 3.2, 0.9), black.faded(0.85));
    }
}
