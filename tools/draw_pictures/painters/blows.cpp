// What a blow leaves in the air, and on its victim. The origin is the middle of the fighter, who faces right;
// a trail fills the `area` that the blow hits.
#include "brushwork.h"
#include "painters.h"
#include "shapes.h"

#include <stdexcept>

using namespace palette;

namespace {
// One moment of a blow. Nothing is carried over from frame to frame: each is painted anew from
// `progress`, and the functions below turn that into where a trail begins and ends, how thick it
// is and how far its motes are.
struct Blow : Brushwork {
    Box area;
    double progress;
    double struck; // the progress at which the weapon has done

    // Starts below 0, so the first frame already shows some trail, and is complete shortly before
    // the hit: with `struck` at 0.4, at a progress of 0.34.
    double head() const { return ramp(-0.5, 0.85, progress / struck); }
    // The trail's end sets off at 0.7 of `struck`, while the weapon still moves, and does not
    // quite catch up with the head, so a sliver is left in the last frame.
    double tail() const { return 0.97 * ramp(struck * 0.7, 1.12, progress); }
    double force() const { return ramp(1.2, struck, progress); } // 1 while it hits, then ever less
    // Fast at first, then slower: half the time covers 0.75 of the way.
    double flown() const { return 1 - std::pow(1 - progress, 2); }
    double floor() const { return area.bottom(); }

    // Motes that the weapon throws off as it passes.
    void shed(const Sweep& sweep, int count, double size = 20) {
        for (int i = 0; i < count; ++i) {
            // Each mote has its own stretch of the sweep, so they do not clump: with 7 of them,
            // number 3 lies between 0.44 and 0.56. The dice are thrown before the test below, so a
            // mote that is not out yet uses up its numbers too and the others keep their course.
            const double part = (i + dice.between(0.1, 0.9)) / count, out = dice.between(-0.1, 0.3),
                         own = dice.between(0.6, 1.2), spin = dice.between(-200, 200);
            // Motes start a little inside the outer edge and drift outwards or inwards from there
            // as `out` has it.
            if (part < head())
                mote(sweep.at(part, 0.86 + out * flown()), size * own * force(), spin * (0.3 + progress));
        }
    }

    void swing(const Sweep& sweep, double width) {
        // A thinner echo inside the main stroke. It is shorter at both ends and drawn first, so
        // the main stroke lies over it.
        crescent({sweep.centre, sweep.radii * 0.62, sweep.from, sweep.to, sweep.tilt},
                 0.2 + 0.8 * tail(),
                 head() * 0.9,
                 width * 0.2 * force());
        crescent(sweep, tail(), head(), width * force());
        shed(sweep, 7);
    }

    void speedLines(double from, double to, int count) {
        for (int i = 0; i < count; ++i) {
            // One line to a row, the rows spread from 0.18 to 0.9 of the area's height.
            const double y = area.at(0, 0.18 + 0.72 * (i + dice.between(0.2, 0.8)) / count).y;
            const double start = std::lerp(from, to, dice.between(0, 0.3) + 0.5 * tail()),
                         end = std::lerp(from, to, dice.between(0.75, 1) * head());
            const double width = dice.between(4, 8);
            // Early on, the end can still lie behind the start; such a line is left out, but its
            // mote is drawn all the same.
            if (end > start) streak({{start, y}, {end, y}}, width * force());
            mote({start - 30 * flown(), y + dice.between(-20, 20) * flown()},
                 20 * force(),
                 300 * progress + 70 * i);
        }
    }

    // The ground bursts along the whole area.
    void eruption(double height) {
        // One spike for every 26 units of width: 7 for an area 200 wide.
        const int count = int(area.w / 26);
        for (int i = 0; i < count; ++i) {
            const double x = area.at((i + 0.5) / count, 0).x, tall = height * dice.between(0.45, 1);
            // Upright in the middle and leaning outwards to the sides: at the right edge -58
            // degrees before the dice have their say.
            const double degrees = -90 + x / area.right() * 32 + dice.between(-10, 10);
            // Leaves the ground free where the fighter stands.
            if (std::abs(x) < 45) continue;
            spike({x, floor() + 4}, degrees, tall * ramp(0.1, struck, progress), 22 * force());
            // The mote flies along its spike's direction, in the end half as far again as the
            // spike is tall.
            mote(Point{x, floor()} + polar(degrees, tall * 1.5 * flown()),
                 17 * force(),
                 400 * progress + 50 * i);
        }
    }
};

// Lets a recipe ask for "none" without an exception.
void nothing(Blow&) {}

// Before the blow

// A foe's warning: a ring closes on a glint above his head.
void tell(Blow& now) {
    const Point at{14, now.area.y - 2};
    // Closes from 49 to about 5. The two arcs of 160 degrees leave gaps of 20, by which one sees
    // the ring turn.
    const double radius = 44 * (1.12 - now.progress);
    now.glow(at, 30 + 14 * now.progress, 0.7 * now.progress);
    for (const double from : {0.0, 180.0})
        now.crescent(
            {at, {radius, radius}, from + 200 * now.progress, from + 200 * now.progress + 160}, 0, 1, 6);
    now.star(at, 4, 10 + 22 * now.progress, 4 + 3 * now.progress, -90 + 90 * now.progress);
}

void gather(Blow& now) {
    now.glow({}, 80, 0.5 * now.progress);
    for (int i = 0; i < 9; ++i) {
        // Streaks point at the middle and move in by 60. The dice add less than the 40 degrees
        // between two of them, so they do not cross.
        const double degrees = i * 40 + now.dice.between(0, 25),
                     far = now.dice.between(110, 150) - 60 * now.progress;
        now.streak({polar(degrees, far), polar(degrees, far - 40)}, 5);
    }
}

// Trails

void arc(Blow& now) {
    // Angles grow clockwise, as y points down: this stroke starts above and a little behind the
    // fighter and comes down in front of him. Its radius ends it at the area's right edge.
    now.swing({{0, -10}, {now.area.right(), now.area.h * 0.6}, -125, 50}, now.area.right() * 0.24);
}

// The stroke of `arc` the other way: from low in front to above the head.
void rising(Blow& now) {
    now.swing({{0, -22}, {now.area.right(), now.area.h * 0.62}, 58, -105}, now.area.right() * 0.24);
}

void gust(Blow& now) {
    for (int i = 1; i <= 3; ++i) {
        // The fronts end at 0.48, 0.74 and 1 of the area's right side, and start at somewhat over
        // 0.7 of that. The centre lies one radius behind, so `reach` is where the front is.
        const double reach = now.area.right() * (0.22 + 0.26 * i) * (0.7 + 0.3 * now.head());
        const Sweep wave{{reach - 70, -14}, {70, now.area.h * (0.16 + 0.12 * i)}, -80, 80};
        now.crescent(wave, now.tail() * 0.6, 1, (8 + 7 * i) * now.force());
        now.shed(wave, i + 1);
    }
}

void lance(Blow& now) {
    const double tip = now.area.right() * (0.6 + 0.52 * now.head());
    // Drawn from the tip backwards, because a spike is widest near its foot: so the thick part
    // leads. It ends 46 in front of the middle, and shrinks towards the tip as the tail follows.
    now.spike({tip, -6}, 180, (tip - 46) * (1 - now.tail()), 30 * now.force());
}

void thrust(Blow& now) {
    const double tip = now.area.right() * (0.6 + 0.5 * now.head());
    // The same arc above and below, mirrored by `side`; both run towards the tip.
    for (const double side : {-1.0, 1.0}) {
        const Point radii{tip - 30, now.area.h * 0.4};
        now.crescent({{30, -6}, radii, side * 80, side * 14}, now.tail(), 1, 11 * now.force());
        for (int i = 0; i < 3; ++i) {
            const Point at{tip * now.dice.between(0.4, 0.95), side * now.dice.between(30, 80) * now.flown()};
            now.mote(at, 19 * now.force(), 90 - side * 50);
        }
    }
    lance(now);
}

void dive(Blow& now) {
    // The ground must burst before the canvas is turned, or it would slant with the thrust.
    now.eruption(now.area.h * 0.62);
    now.canvas.place({0, -12}, 1, 24);
    thrust(now);
}

void claws(Blow& now) {
    for (int i = 0; i < 3; ++i)
        now.crescent({{0, -10}, {now.area.right() - 24 * i, now.area.h * 0.56 - 14 * i}, -85, 55},
                     now.tail(),
                     now.head(),
                     13 * now.force());
}

void fangs(Blow& now) {
    // The jaws close from both sides until 6 is left between them and the middle line.
    const double gape = 6 + 30 * (1 - now.head());
    now.canvas.place({now.area.right() - 44, -12}, 0.8);
    for (const double side : {-1.0, 1.0}) {
        // The first and the last tooth are the long ones. The rows are shifted by 8 against each
        // other, so the teeth do not meet point to point.
        for (int i = 0; i < 4; ++i)
            now.spike({19 * i + side * 4, side * (gape + 28)}, -90 * side, i % 3 ? 24 : 36, 14 * now.force());
        now.streak({{-20, side * (gape + 16)}, {28, side * (gape + 34)}, {78, side * (gape + 18)}},
                   11 * now.force());
    }
}

void ring(Blow& now) {
    // Stops at 1 when the weapon has done; after that the ring turns on slowly through the 90
    // degrees of `progress` alone.
    const double round = std::min(1.0, now.progress / now.struck);
    // The points serve as pairs here: how far down the area the ring lies, and its size.
    for (const auto [height, size] : {Point{0.04, 0.6}, {0.7, 1}}) {
        // The angle of the ring's head, with 320 degrees of trail behind it. The small ring is 80
        // degrees ahead of the large one.
        const double lead = 130 + 420 * round + 90 * now.progress + 200 * (1 - size);
        const Sweep sweep{{0, now.area.at(0, height).y},
                          Point{now.area.right(), 44} * size,
                          lead - 320,
                          lead,
                          22 * (size - 0.86)};
        now.crescent(sweep, now.tail() * 0.8, 1, 54 * size * now.force());
        for (int i = 0; i < 12 * size; ++i) {
            // Counted from the head backwards, so the motes get smaller towards the tail: the
            // twelfth of the large ring has a part of 0.21.
            const double part = 1 - i / 14.0, own = now.dice.between(0.75, 1.25),
                         lean = now.dice.between(-30, 30);
            const Point at = sweep.at(part) - Point{0, 10 + 50 * own * now.tail()};
            // Keeps motes from covering the fighter. Whether one is hidden changes from frame to
            // frame, so its dice must be thrown before this test.
            if (std::abs(at.x) > 36) now.mote(at, 42 * own * size * part * now.force(), lean + at.x * 0.2);
        }
    }
}

void quake(Blow& now) {
    now.swing({{0, 0}, {now.area.right() * 0.86, now.area.h * 0.78}, -140, 30}, 42);
    now.eruption(now.area.h * 0.5);
}

void stamp(Blow& now) { now.eruption(now.area.h * 0.75); }

void rush(Blow& now) {
    now.speedLines(-now.area.right() - 40, -30, 6);
    const Point radii{now.area.right() * 0.85, now.area.h * 0.52};
    // One wave above and one below. Each runs 12 degrees past the middle line, so they cross in
    // front of the fighter.
    for (const double from : {-100.0, 100.0}) {
        const Sweep wave{{now.area.right() * 0.2, -10}, radii, from, -from * 0.12};
        now.crescent(wave, now.tail(), 1, 26 * now.force());
        now.shed(wave, 6, 26);
    }
}

void bull(Blow& now) {
    now.speedLines(-now.area.right() - 40, -30, 7);
    // The scale below does not fall under 0.55, so fading force alone would not make the shape go
    // away; it vanishes here, at a scale of 0.73.
    if (now.force() < 0.3) return;
    const Canvas::Scope scope(now.canvas);
    now.canvas.place({now.area.right() * (0.45 + 0.15 * now.head()), -14}, 0.55 + 0.6 * now.force());
    now.glow({}, 90, 0.7);
    drawShape(now.canvas, "spirit:bull", {now.colour, white}, 2.4);
}

void flurry(Blow& now) {
    for (int i = 0; i < 4; ++i) {
        // The four strokes are the four pairings of slant and bow. A wide area makes them flatter:
        // 26 degrees at a width of 200, the full 38 up to about 136.
        const double way = i % 2 ? 1 : -1, bow = i < 2 ? 1 : -1,
                     tilt = way * std::min(38.0, 5200 / now.area.w);
        const Point centre = now.area.centre() + Point{26, 26 * bow};
        const Sweep sweep{centre, {now.area.w * 0.6, 50}, -165 * bow, -15 * bow, tilt};
        // Each stroke starts later than the one before: the last appears once the head is past 0.3
        // and is complete at 0.97.
        now.crescent(sweep, now.tail(), std::min(1.0, now.head() * 1.5 - i * 0.15), 20 * now.force());
        now.shed(sweep, int(now.area.w / 55), 23);
    }
}

// A river rises under the thrust, and breaks at its tip.
void surf(Blow& now) {
    for (int i = 1; i <= 4; ++i) {
        // Grows with the square of i, so the waves swell towards the tip: from 0.055 to 0.58 of
        // the area's height.
        const double height = now.area.h * (0.02 + 0.035 * i * i) * (0.5 + 0.5 * now.head());
        // From the foot over the back and the crest to the front, which stays open like a breaking
        // wave.
        const Sweep wave{
            {now.area.right() * (0.42 * i - 0.92), now.floor() - height}, {height * 0.7, height}, 95, 350};
        now.crescent(wave, now.tail() * 0.9, 0.5 + 0.5 * now.head(), (10 + 9 * i) * now.force());
        now.shed(wave, i + 1);
    }
    lance(now);
}

void peaks(Blow& now) {
    // Rises until the weapon has done; the root then lets the peaks sink more slowly than the
    // force.
    const double grown = ramp(0, now.struck, now.progress) * std::sqrt(now.force());
    // Pairs of place and height. The tallest comes first, so the lower ones stand in front of it.
    for (const auto [across, tall] : {Point{0.66, 1.45}, {0.88, 1}, {0.42, 0.8}}) {
        const Canvas::Scope scope(now.canvas);
        now.canvas.place({now.area.right() * across, now.floor() + 4}, now.area.h * tall / 100);
        // The origin is on the floor now, so stretching the height alone makes the peak grow out
        // of the ground.
        now.canvas.stretch(1, grown);
        drawShape(now.canvas, "spirit:peak", {slate.lighter(0.12), now.colour}, 1.4);
    }
    now.eruption(now.area.h * 0.4);
}

void lightning(Blow& now) {
    // The origin is the middle of the canvas, so half its height up is the upper edge when nothing
    // is zoomed: the bolt comes from there, not from the top of the area.
    const double x = now.area.right() * 0.66, top = -now.canvas.height / 2.0;
    // Dice of its own, seeded by the progress in hundredths: the bolt jumps between frames, yet
    // the same moment looks the same each time, and the shared dice are left alone.
    Dice flicker(uint64_t(now.progress * 100));
    now.glow({x, now.floor() - 30}, 110, 0.7 * now.force());
    now.streak({{x, now.floor() + 6}, {x, top + 4}}, 84 * now.force(), 0.7);
    for (const double side : {-1.0, 1.0}) {
        Path bolt;
        for (int i = 0; i <= 7; ++i)
            bolt.line({x + side * (14 + i * 9 + (i % 2) * flicker.between(14, 40)),
                       std::lerp(top + 30, now.floor(), i / 7.0)});
        // The wider dark line goes first and shows as an edge of 2.25 on either side of the bright
        // one.
        now.canvas.stroke(bolt, now.colour.darker(0.66), 10 * now.force());
        now.canvas.stroke(bolt, colourNamed("yellow+40"), 5.5 * now.force());
    }
    now.eruption(now.area.h * 0.36);
}

// Where a missile sets out.
void release(Blow& now) {
    for (const double size : {1.0, 0.6}) {
        // Much higher than wide, like a ring that is seen almost from its edge. It grows while it
        // moves from 50 towards 100.
        const Sweep ring{{50 + 50 * size * now.flown(), -14},
                         Point{18, 52} * (size * (0.5 + 0.6 * now.flown())),
                         -200,
                         150};
        now.crescent(ring, now.tail(), 1, 12 * now.force());
        now.shed(ring, 3);
    }
}

// On the victim

void spark(Blow& now) {
    for (int i = 0; i < 8; ++i) {
        const double degrees = i * 45 + now.dice.between(-16, 16),
                     reach = now.area.right() * (i % 4 ? now.dice.between(0.45, 0.7) : 1);
        // The foot moves out while the length shrinks by almost as much, so the tip nearly holds
        // its place and the spike empties from the middle.
        now.spike(polar(degrees, reach * 0.8 * now.tail()),
                  degrees,
                  reach * (now.head() - 0.7 * now.tail()),
                  15 * now.force());
        if (i % 2) now.mote(polar(degrees + 20, reach * 1.2 * now.flown()), 18 * now.force(), degrees + 90);
    }
}

// Swells with the head and shrinks with the force; its slim rays are turned off the axes.
void flash(Blow& now) { now.star({}, 4, now.area.right() * now.head() * now.force(), 11 * now.force(), -70); }

void blast(Blow& now) {
    // The burst and its ring widen, while the star on top shrinks with the force and uncovers the
    // sparks. The three arcs overlap by 10 degrees, which closes the ring.
    const double radius = now.area.right() * (0.4 + 0.6 * now.flown());
    now.glow({}, radius, 0.8 * now.force());
    for (const double from : {0.0, 120.0, 240.0})
        now.crescent({{}, Point{0.8, 0.8} * radius, from, from + 130}, now.tail(), 1, 16 * now.force());
    spark(now);
    now.star({}, 9, radius * 0.62 * now.force(), radius * 0.36 * now.force());
}

const std::map<std::string, void (*)(Blow&)> kinds{
    {"none", nothing}, {"tell", tell},     {"gather", gather},       {"arc", arc},         {"rising", rising},
    {"gust", gust},    {"thrust", thrust}, {"claws", claws},         {"fangs", fangs},     {"ring", ring},
    {"quake", quake},  {"stamp", stamp},   {"rush", rush},           {"bull", bull},       {"flurry", flurry},
    {"surf", surf},    {"peaks", peaks},   {"lightning", lightning}, {"release", release}, {"spark", spark},
    {"dive", dive},    {"flash", flash},   {"blast", blast}};
} // namespace

void painters::blow(Canvas& canvas, const Recipe& recipe) {
    const auto kind = kinds.find(recipe.text("kind"));
    if (kind == kinds.end()) throw std::runtime_error("there is no blow \"" + recipe.text("kind") + "\"");

    // Without an area, the trail fills the canvas but for a margin of 10, shifted so that the
    // origin is in its middle.
    Box area = canvas.box().inset(10);
    area.x = -area.w / 2;
    area.y = -area.h / 2;
    if (recipe.has("area")) { // as the tables have it, with y upwards
        const auto given = recipe.numbers("area", 4);
        // The lower edge becomes the upper one: a y of -20 with a height of 100 reaches up to 80,
        // so here it starts at -80 and ends at 20.
        area = {given[0], -given[1] - given[3], given[2], given[3]};
    }
    // Setting up the Brushwork moves the canvas's origin to its middle, which the area and all the
    // kinds count from.
    Blow now{{canvas, recipe}, area, recipe.progress(), recipe.number("struck", 0.4)};
    kind->second(now);
}
