// What flies, to the right; and what fills the sky of a fight. All of them repeat.
#include "brushwork.h"
#include "painters.h"
#include "shapes.h"

#include <stdexcept>

using namespace palette;

namespace {
// Adds the clock of the loop to the brushes. A flight closes its loop when its picture at time 1
// matches the one at time 0, so turns and waves are chosen to come round.
struct Flight : Brushwork {
    double time;

    // Gives a particle its own place in the loop: time 0.7 and a draw of 0.5 wrap to 0.2. The
    // number and order of draws must not depend on time, or particles would jump between frames.
    double ownTime() { return std::fmod(time + dice.between(0, 1), 1); }

    void wake(double from, double length, double spread, int count) {
        for (int i = 0; i < count; ++i) {
            // Spreads the trails evenly: a count of 4 and a spread of 34 give y of -25.5, -8.5,
            // 8.5 and 25.5. Trails slide back and shrink as own grows, so the jump back to 0
            // happens when they are thinnest.
            const double own = ownTime(), y = spread * (2 * (i + 0.5) / count - 1);
            streak({{from - length * own * 0.4, y}, {from - length * (0.5 + own * 0.5), y}},
                   6 * (1 - own) + 1);
            mote({from - length * own, y + dice.between(-9, 9)}, 20 * (1 - own), -90);
        }
    }

    void spirit(const std::string& name, Point at, double scale, double degrees) const {
        const Canvas::Scope scope(canvas);
        canvas.place(at, scale, degrees);
        // The width is divided by the scale because the canvas multiplies it again; lines stay 2
        // wide at any size.
        drawShape(canvas, name, {colour, white}, 2 / scale);
    }
};

void arrow(Flight& now) {
    now.streak({{10, 0}, {-66, 0}}, 9, 0.6);
    // Puts the point 50, 50 of the drawing on the origin, as 0.76 * 50 = 38. The streak comes
    // before it because the canvas stays moved.
    now.canvas.place({-38, -38}, 0.76);
    drawShape(now.canvas, "arrow_shaft", {}, 2.4);
}

void fireball(Flight& now) {
    now.glow({}, 44, 0.7);
    // The middle tongue is drawn last, over the other two, and reaches back to -70 where they stop
    // at -54. Thirds of a loop keep their flicker apart.
    for (const double side : {-1.0, 1.0, 0.0}) {
        const double flicker = 7 * wave(now.time + side / 3);
        now.streak(
            {{8, side * 10}, {-24, side * 17 + flicker}, {-70 + 16 * std::abs(side), side * 12 - flicker}},
            22,
            0.8);
    }
    now.shape(Path::circle({4, 0}, 20), Path::circle({7, 0}, 12));
}

void wheel(Flight& now) {
    now.wake(-30, 70, 34, 4);
    for (const double third : {0.0, 120.0, 240.0}) {
        // A third of a turn per loop is enough: at time 1 each blade stands where the next one
        // began.
        const double degrees = third + 120 * now.time;
        now.crescent({{}, {58, 58}, degrees, degrees + 110}, 0, 1, 13);
        now.spirit("weapon:fan", {}, 1.25, degrees);
    }
    now.star({}, 6, 12, 6);
}

void crescent(Flight& now) {
    now.wake(-20, 80, 56, 5);
    for (const double size : {0.62, 1.0}) {
        const Point radii = Point{70, 78 + 3 * wave(now.time)} * size;
        // Two halves make one blade, from -95 to 28.5 degrees and from 95 to -28.5, and overlap at
        // the front. The smaller size is centred at x -49, the larger at -30.
        for (const double from : {-95.0, 95.0})
            now.crescent({{-80 + 50 * size, 0}, radii, from, -from * 0.3}, 0, 1, 30 * size);
    }
}

void dragon(Flight& now) {
    std::vector<Point> spine;
    // The factor 0 for the first point pins the neck beside the head, while the swing grows from
    // 10 at the second point to 24 at the last. Subtracting the time sends the wave towards the
    // tail.
    for (int i = 0; i <= 8; ++i)
        spine.push_back({40.0 - 24 * i, (i ? 8 + 2.0 * i : 0) * wave(i / 5.5 - now.time)});
    now.glow({40, 0}, 60, 0.7);
    for (int i = 1; i < 8; ++i) now.spike(spine[i], -130, 36 - 2 * i, 15);
    for (const int i : {2, 5}) now.spirit("weapon:claws", spine[i] + Point{4, 8}, 0.8, 140);
    now.streak(spine, 32, 0.75);
    now.spirit("spirit:dragon", {48, -2}, 0.95, 5 * wave(now.time));
}

void bolt(Flight& now) {
    now.glow({10, 0}, 44, 0.7);
    now.wake(-10, 80, 18, 2);
    now.spike({48, 0}, 180, 140, 28);
}

// Round, for what follows its thrower is turned every way.
void whirl(Flight& now) {
    for (int i = 0; i < 4; ++i) {
        // A quarter turn per loop brings each of the four arms to the place of the next. Petals
        // take the same angle, so they fit at the seam as well.
        const double degrees = 90 * (i + now.time);
        const Sweep sweep{{}, {112, 112}, degrees, degrees + 75};
        now.crescent(sweep, 0, 1, 11);
        for (int petal = 0; petal < 4; ++petal)
            now.mote(sweep.at(petal / 3.5, petal % 2 ? 1.08 : 0.8), 15 + 4 * petal, degrees + 70 * petal);
    }
}

// Three of them, which keep pace with a boat.
void cranes(Flight& now) {
    for (const auto& [at, size] :
         {std::pair{Point{40, -190}, 1.0}, {{-50, -150}, 0.8}, {{-84, -215}, 0.62}}) {
        const double beat = wave(now.time + size * 2);
        const Canvas::Scope scope(now.canvas);
        now.canvas.place(at + Point{0, 3 * beat}, size);
        now.spirit("spirit:crane", {}, 1, 0);
        // Stretched only after the body is drawn, so just the wing folds. A beat below about -0.31
        // makes the factor negative and turns the wing over.
        now.canvas.stretch(1, 0.25 + 0.8 * beat);
        now.spirit("spirit:wing", {}, 1, 0);
    }
}

// Over the whole picture.
void blizzard(Flight& now) {
    // The turns below do not end where they began, so the swell thins arcs and flakes towards both
    // ends of the loop to soften the jump.
    const double reach = now.canvas.width * 0.55,
                 swell = ramp(-0.1, 0.2, now.time) * ramp(1.05, 0.7, now.time);
    for (int i = 0; i < 5; ++i) {
        const double degrees = 72 * i + 400 * now.time, radius = reach * (0.25 + 0.15 * i);
        now.crescent({{}, {radius, radius * 0.42}, degrees, degrees + 140, -10}, 0, 1, 16 * swell);
    }
    for (int i = 0; i < 130; ++i) {
        // Flakes near the middle circle faster: at 0.15 out they turn 473 degrees in a loop, at 1
        // only 186.
        const double out = now.dice.between(0.15, 1),
                     degrees = now.dice.between(0, 360) + 260 * now.time / (0.4 + out);
        const Sweep orbit{{}, {reach, reach * 0.5}, degrees, degrees, -10};
        now.mote(orbit.at(0, out * (0.7 + 0.4 * now.time)), now.dice.between(8, 17) * swell, degrees * 2);
    }
}

// A band of lines that meets itself at both ends.
void speed(Flight& now) {
    const Box box = now.canvas.box();
    for (int i = 0; i < 9; ++i) {
        const double y = box.h * (i - 4) / 10.5, x = now.dice.between(-0.5, 0.5) * box.w;
        const double length = now.dice.between(0.3, 0.7) * box.w, width = now.dice.between(2, 7);
        // The copy one width to the left carries on what leaves at the right. In a box 100 wide a
        // streak from 30 to 90 is cut at 50, and its copy from -70 to -10 enters at -50.
        for (const double at : {x, x - box.w}) now.streak({{at, y}, {at + length, y}}, width);
        // Motes have no second copy, so 0.85 pulls them in from the ends.
        now.mote({x * 0.85, y * 0.8 + 6}, 13, 90);
    }
}

// The recipe's kind is looked up here, so a new flight needs an entry as well as a function. An
// unknown kind throws before anything is drawn.
const std::map<std::string, void (*)(Flight&)> flights{{"arrow", arrow},
                                                       {"fireball", fireball},
                                                       {"wheel", wheel},
                                                       {"crescent", crescent},
                                                       {"dragon", dragon},
                                                       {"bolt", bolt},
                                                       {"whirl", whirl},
                                                       {"cranes", cranes},
                                                       {"speed", speed},
                                                       {"blizzard", blizzard}};
} // namespace

void painters::missile(Canvas& canvas, const Recipe& recipe) {
    const auto kind = flights.find(recipe.text("kind"));
    if (kind == flights.end())
        throw std::runtime_error("there is no missile \"" + recipe.text("kind") + "\"");
    // The inner braces fill the Brushwork base, the last value the time.
    Flight now{{canvas, recipe}, recipe.time()};
    kind->second(now);
}
