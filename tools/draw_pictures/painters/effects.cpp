// Light: still, and as the frames of effects. An effect is drawn in a square from -100 to 100.
#include "chance.h"
#include "painters.h"
#include "shapes.h"

#include <stdexcept>

using namespace palette;

namespace {
// One frame of an effect. What happens once is driven by `swell` and `eased`; what goes on without
// end uses whole waves, or `ownTime` for each spark, so that the last frame leads back to the
// first.
struct Moment {
    Canvas& canvas;
    double time;
    Colour colour;
    Dice dice; // the same in every frame, so that each spark keeps its course

    // Full between 0.2 and 0.55. Both ramps reach past the ends of the time, so the first and the
    // last frame still show a little.
    double swell() const { return ramp(-0.08, 0.2, time) * ramp(1.05, 0.55, time); } // of what happens once
    // Quick at first: at half the time, 0.875 of the way is done.
    double eased() const { return 1 - std::pow(1 - time, 3); }
    // Throws the dice, so it must be called equally often and in the same order in each frame. The
    // remainder wraps it round: at 0.7, a spark with an offset of 0.6 is at 0.3.
    double ownTime() { return std::fmod(time + dice.between(0, 1), 1); } // of one spark of an endless effect

    void light(Point at, double radius, double strength) const {
        canvas.fill(Path::circle(at, radius),
                    Paint::radial(at,
                                  radius,
                                  {colour.lighter(0.85).faded(strength),
                                   colour.faded(strength * 0.5),
                                   colour.faded(strength * 0.14),
                                   colour.faded(0)}));
    }

    void spark(Point at, double size, double strength) const {
        light(at, size * 1.3, strength * 0.8);
        canvas.fill(Path::star(at, 4, size, size * 0.17), colour.lighter(0.8).faded(strength));
    }

    // From a wide faint band to a narrow bright one, each laid over the last, which gives a
    // glowing edge.
    void streak(const std::vector<Point>& points, double width, double strength) const {
        canvas.fill(Path::brush(points, width * 2.2), colour.faded(strength * 0.22));
        canvas.fill(Path::brush(points, width), colour.faded(strength * 0.85));
        canvas.fill(Path::brush(points, width * 0.4), colour.lighter(0.85).faded(strength));
    }

    void arc(double radius, double from, double sweep, double width, double strength) const {
        std::vector<Point> points;
        // Seven points, a sixth of the sweep apart, are joined to one brush stroke.
        for (int i = 0; i <= 6; ++i) points.push_back(polar(from + sweep * i / 6, radius));
        streak(points, width, strength);
    }

    void ring(double radius, double width, double strength) const {
        canvas.stroke(Path::circle({}, radius), colour.faded(strength * 0.3), width * 3);
        canvas.stroke(Path::circle({}, radius), colour.lighter(0.55).faded(strength), width);
    }
};

void burst(Moment& now) {
    // The light spreads while it fades, and the ring around it thins out to nothing at the end.
    now.light({}, 45 + 50 * now.eased(), now.swell() * (1 - now.time * 0.6));
    now.ring(12 + 76 * now.eased(), 3.5 * (1 - now.time), now.swell() * 0.8);
    for (int i = 0; i < 14; ++i) {
        const double out = now.dice.between(55, 90) * (0.25 + 0.75 * now.eased());
        const Point end = polar(i * 360.0 / 14 + now.dice.between(-10, 10), out);
        // A streak's inner end moves from 0.15 to 0.95 of its length, so it burns away outwards.
        if (i % 2) now.streak({end * (0.15 + 0.8 * now.time), end}, 4, now.swell());
        else now.spark(end, now.dice.between(5, 9), now.swell());
    }
}

void circle(Moment& now) { // a magic circle on the ground, with motes rising from it
    {
        // Just the circle is flattened to lie on the ground; the scope ends before the motes,
        // which keep their shape.
        const Canvas::Scope scope(now.canvas);
        now.canvas.place({0, 48});
        now.canvas.stretch(1, 0.36);
        now.light({}, 98, 0.75 + 0.15 * wave(now.time));
        now.ring(84, 2.5, 0.9);
        now.ring(52, 1.5, 0.8);
        // Eight groups of marks, 45 degrees apart, turn by 45 in all, so at the end each stands
        // where its neighbour began.
        for (int i = 0; i < 8; ++i)
            for (const double radius : {61.0, 68.0, 75.0}) now.arc(radius, 45 * (i + now.time), 27, 3, 0.9);
    }
    for (int i = 0; i < 16; ++i) {
        const double own = now.ownTime();
        // Rises from 52 to -73. The strength is zero at both ends of a mote's time, which hides
        // its jump back to the ground.
        const Point at{now.dice.between(-70, 70), 52 - 125 * own};
        if (i % 2) now.streak({at, at + Point{0, 26}}, 2, wave(own / 2) * 0.7);
        else now.spark(at, 6, wave(own / 2));
    }
}

void pillar(Moment& now) {
    for (int i = 0; i < 12; ++i) {
        // The beams grow from the ground at 76 up to between -40 and -95.
        const double x = now.dice.between(-36, 36), top = 70 - now.dice.between(110, 165) * now.eased();
        now.streak({{x, 76}, {x, top}}, now.dice.between(3, 9), now.swell() * 0.55);
        now.spark({x * 1.7, top + 12}, 6, now.swell());
    }
    // Three flat rings climb to different heights. The higher they go, the less they widen: to
    // radii of 72, 58 and 44.5.
    for (const double lift : {0.0, 55.0, 110.0}) {
        const Canvas::Scope scope(now.canvas);
        now.canvas.place({0, 70 - lift * now.eased()});
        now.canvas.stretch(1, 0.28);
        now.light({}, 80, now.swell() * 0.5);
        now.ring(30 + (42 - lift * 0.25) * now.eased(), 3, now.swell());
    }
}

void swirl(Moment& now) {
    now.light({}, 80, 0.7 + 0.15 * wave(now.time));
    for (int arm = 0; arm < 6; ++arm) {
        std::vector<Point> points;
        // Each point lies 32 degrees behind the last and 15 farther out, which makes a spiral. The
        // turn of 120 degrees is two arms and not one, because thick and thin arms alternate.
        for (int i = 0; i < 6; ++i) points.push_back(polar(arm * 60 + now.time * 120 - i * 32, 14 + i * 15));
        now.streak(points, arm % 2 ? 3 : 7, 0.8);
    }
}

void sparkle(Moment& now) {
    for (int i = 0; i < 12; ++i) {
        const double own = now.ownTime();
        // The size is zero at the start and the end of a spark's own time, so it is not seen to
        // jump.
        const double size = now.dice.between(7, 15) * wave(own / 2), out = now.dice.between(25, 74);
        now.spark(polar(i * 30 + now.dice.between(0, 20), out) - Point{0, own * 10}, size, 1);
    }
}

void border(Moment& now) { // two lights that chase each other round a square
    for (int i = 0; i < 60; ++i) {
        // Even and odd spots belong to the two lights; each has a head and 29 fainter spots, 3
        // degrees apart, behind it.
        const int behind = i / 2;
        // Half a turn is enough for an endless loop, since each light then stands where the other
        // began.
        const Point way = polar(now.time * 180 + i % 2 * 180 - behind * 3, 1);
        // Pushes the circle out to a square with soft corners: 78 to the right, and about (73.6,
        // 73.6) on the diagonal.
        const Point at = way * (78 / std::pow(std::pow(way.x, 12) + std::pow(way.y, 12), 1.0 / 12));
        if (behind == 0) now.spark(at, 16, 1);
        else now.light(at, 15 - behind * 0.3, 0.85 - behind / 36.0);
    }
}

void ripples(Moment& now) {
    // Half a cycle apart, so that one ring is at its strongest when the other begins anew.
    for (const double delay : {0.0, 0.5}) {
        const double own = std::fmod(now.time + delay, 1);
        now.ring(25 + 62 * own, 6 - 4 * own, wave(own / 2));
    }
}

void slash(Moment& now) {
    now.canvas.place({-25, 0}, 1, -12);
    // Flattens the circle on which the arcs lie, after the tilt, so the whole stroke leans.
    now.canvas.stretch(1.15, 0.8);
    for (int i = 0; i < 3; ++i)
        now.arc(92 - i * 15, -115 + 110 * now.eased(), 95 + 25 * i, 15 - i * 5, now.swell());
}

void bolt(Moment& now) { // flies to the right
    for (int i = 0; i < 7; ++i) {
        // The strands are spread evenly about the middle and draw together at the front, where
        // just 0.3 of their distance is left; the tails swing, each in its own time.
        const double y = (i - 3) * 7, own = now.ownTime();
        now.streak({{62, y * 0.3}, {15, y}, {-60 - 30 * wave(own), y * 0.7 + 5 * wave(own + 0.25)}},
                   8 - std::abs(i - 3) * 1.6,
                   0.8);
    }
    // Drawn last, so that the light covers the place where the strands meet.
    now.light({48, 0}, 48, 1);
}

void flame(Moment& now) {
    now.light({0, 30}, 68, 0.8);
    for (int i = 0; i < 14; ++i) {
        // Each tongue climbs from 70 to 0 in its own time, and is faint at both ends of it.
        const double own = now.ownTime(), x = now.dice.between(-42, 42), y = 70 - 70 * own;
        // Bends inwards on its way up, and the outer tongues are shorter: at 40 from the middle
        // the tip is 20 lower.
        now.streak({{x, y},
                    {x * 0.9 + 8 * wave(own), y - 30},
                    {x * 0.6 - 6 * wave(own), y - 78 + std::abs(x) * 0.5}},
                   15 * (1 - own * 0.6),
                   wave(own / 2) * 0.8);
    }
}

void smoke(Moment& now) {
    for (int i = 0; i < 16; ++i) {
        // Steps of 137 degrees, close to the golden angle, spread the puffs evenly without lining
        // them up in spokes.
        const Point at = polar(i * 137, now.dice.between(8, 52) * (0.3 + 0.7 * now.eased()));
        const double radius = now.dice.between(26, 44);
        const Colour colour = now.colour.faded(now.swell() * 0.6);
        now.canvas.fill(Path::circle(at, radius),
                        Paint::radial(at, radius, {colour, colour.faded(0.6), colour.faded(0)}));
    }
}

void sword(Moment& now) { // hovers, to be ridden
    // Bobs by one whole wave, so the loop closes.
    now.canvas.place({0, 2 * wave(now.time)});
    for (int i = 0; i < 8; ++i) {
        // The streaks run backwards from 50 to -40, which makes the still sword seem to fly to the
        // right.
        const double own = now.ownTime(), x = 50 - 90 * own, y = now.dice.between(-11, 13);
        now.streak({{x, y}, {x - 25, y + 2}, {x - 55, y}}, 3, wave(own / 2) * 0.8);
    }
    now.streak({{-70, 0}, {98, 0}}, 14, 0.5);
    // Scaled and turned by a quarter, to lie along the glow that was drawn before it. No scope is
    // needed, as nothing follows.
    now.canvas.place({-52, 0}, 1.6, 90);
    drawShape(now.canvas, "weapon:sword", {now.colour, now.colour}, 0.6);
}

const std::map<std::string, void (*)(Moment&)> effects{{"burst", burst},
                                                       {"circle", circle},
                                                       {"pillar", pillar},
                                                       {"swirl", swirl},
                                                       {"sparkle", sparkle},
                                                       {"border", border},
                                                       {"ripples", ripples},
                                                       {"slash", slash},
                                                       {"bolt", bolt},
                                                       {"flame", flame},
                                                       {"smoke", smoke},
                                                       {"sword", sword}};

// Makes the canvas reach from -100 to 100 both ways whatever its shape. Width and height are
// scaled apart, so a canvas of 400 by 100 stretches by 2 and 0.5, and circles become ellipses.
void fitSquare(Canvas& canvas) {
    canvas.place(canvas.box().centre());
    canvas.stretch(canvas.width / 200.0, canvas.height / 200.0);
}
} // namespace

void painters::glow(Canvas& canvas, const Recipe& recipe) {
    const Colour colour = recipe.colour("colour", gold);
    fitSquare(canvas);
    // The hollow kind is clear in the middle and full at the rim; 140 is about the distance from
    // the middle to a corner.
    if (recipe.has("hollow"))
        canvas.fill(
            Path::rounded({-100, -100, 200, 200}),
            Paint::radial(
                {}, 140, {colour.faded(0), colour.faded(0), colour.faded(0), colour.faded(0.5), colour}));
    else
        canvas.fill(
            Path::circle({}, 100),
            Paint::radial(
                {},
                100,
                {colour, colour.faded(0.85), colour.faded(0.5), colour.faded(0.15), colour.faded(0)}));
}

void painters::rays(Canvas& canvas, const Recipe& recipe) {
    // Borrowed for its drawing functions. Neither the time nor the dice matter, as what is called
    // on it uses neither.
    const Moment still{canvas, 0, recipe.colour("colour", gold), Dice(0)};
    fitSquare(canvas);
    Path beams;
    // Beams of 3 and 9 degrees take turns, 15 degrees apart.
    for (int i = 0; i < 24; ++i)
        beams.add(Path::polygon(
            {{}, polar(i * 15 - (i % 2 ? 1.5 : 4.5), 100), polar(i * 15 + (i % 2 ? 1.5 : 4.5), 100)}));
    canvas.fill(
        beams,
        Paint::radial(
            {},
            100,
            {still.colour.lighter(0.7), still.colour.lighter(0.2).faded(0.7), still.colour.faded(0)}));
    still.light({}, 90, 0.9);
    // Comes last, so that it softens the beams and the light together.
    canvas.blur(2);
}

void painters::spinner(Canvas& canvas, const Recipe& recipe) {
    const Moment still{canvas, 0, recipe.colour("colour", gold), Dice(0)};
    fitSquare(canvas);
    canvas.fill(Path::circle({}, 96), black.faded(0.55));
    // Two arcs of 140 degrees leave gaps of 40 between them, so a turn of the picture can be seen.
    for (const double from : {0.0, 180.0}) still.arc(78, from, 140, 9, 1);
    drawEmblem(canvas, "taiji", {-62, -62, 124, 124}, {});
}

void painters::effect(Canvas& canvas, const Recipe& recipe) {
    const auto found = effects.find(recipe.text("kind"));
    if (found == effects.end())
        throw std::runtime_error("there is no effect \"" + recipe.text("kind") + "\"");
    // The seed is a text from the recipe and not the time, so the same sparks come back in each
    // frame.
    Moment now{canvas, recipe.time(), recipe.colour("colour", gold), Dice(hashOf(recipe.text("seed")))};
    // The sword takes one scale for both directions, by the width, so that a canvas which is not
    // square does not distort it.
    if (found->first == "sword") canvas.place(canvas.box().centre(), canvas.width / 200.0);
    else fitSquare(canvas);
    found->second(now);
}
