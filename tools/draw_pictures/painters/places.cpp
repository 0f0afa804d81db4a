// The places of the missions: a country as a map shows it, the landmarks on such a map, and the tower.
#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "painters.h"
#include "patterns.h"
#include "scenery.h"

using namespace palette;

namespace {

using Route = std::vector<Point>;

// Measures to points a tenth of each straight leg apart, not to the leg itself, so the result can
// come out a little too long: on a leg of 100 they lie 10 apart, and a spot 20 away may read as
// 20.6. A route of fewer than two points gives 1e9, which counts as far from everything.
double distanceFrom(const Route& route, Point at) {
    double nearest = 1e9;
    for (size_t leg = 1; leg < route.size(); ++leg)
        for (double part = 0; part <= 1; part += 0.1)
            nearest = std::min(nearest, (mix(route[leg - 1], route[leg], part) - at).length());
    return nearest;
}

Colour waterOf(const Mood& mood) { return mix(rgb(0x6fa3b8), mood.distance, 0.35); }

void drawPlain(Canvas& canvas, const Mood& mood, double seed) {
    const Colour bare = mix(mood.mist, paper, 0.45), grown = mix(mood.foot, mood.leaves, 0.2);
    for (int y = 0; y < canvas.height; ++y)
        for (int x = 0; x < canvas.width; ++x) {
            // The noise runs nearly twice as fast down the picture as across it, which makes the
            // patches broad and flat, like ground seen at a slant. The share of `grown` goes from
            // 0.14 to 0.56, so neither colour stands pure.
            const double growth = ramp(0.35, 0.75, noise(x * 0.2 + seed, y * 0.38 + seed));
            canvas.setPixel(x, y, mix(bare, grown, 0.14 + 0.42 * growth));
        }
}

void drawRiver(Canvas& canvas, const Mood& mood, const Route& river, Dice dice) {
    const Path course = Path::through(river);
    canvas.stroke(course, mood.mist.faded(0.55), 52);
    canvas.stroke(course, mix(waterOf(mood), mood.ink, 0.35).faded(0.7), 35);
    canvas.stroke(course, waterOf(mood), 32);
    canvas.stroke(course, waterOf(mood).lighter(0.25), 16);
    for (const Point bend : river) {
        const Point at = bend + Point{dice.between(-12, -4), 0};
        canvas.fill(Path::brush({at, at + Point{7, -2}, at + Point{14, 0}}, 1.8), white.faded(0.8));
    }
}

void drawRoad(Canvas& canvas, const Mood& mood, const Route& road) {
    const Path way = Path::through(road);
    canvas.stroke(way, mix(ochre, mood.ink, 0.45).faded(0.75), 17);
    canvas.stroke(way, mix(ochre, paper, 0.5), 14);
    canvas.stroke(way, paper.faded(0.8), 5);
}

// Ranges, groves and hamlets, wherever they are in nobody's way. They grow smaller with the distance.
void drawCountryside(Canvas& canvas, const Mood& mood, const Route& road, const Route& river, Dice dice) {
    const Box box = canvas.box();
    // The rows run from the top down, so that nearer things are painted over farther ones; nothing
    // else here settles who covers whom. The last rows lie below the picture, and only the tops of
    // what stands there reach into it.
    for (double y = 40; y < box.h + 70; y += 9) {
        for (int tries = 0; tries < 5; ++tries) {
            const Point at{dice.between(0, box.w), y};
            const double size = 0.7 + 0.45 * y / box.h, height = dice.between(70, 135) * size;
            // A mountain is judged by its middle, half its height above the foot. One of height
            // 100 needs 62 to the river and 137 to the road.
            const Point body = at - Point{0, height / 2};
            const double room = std::min(distanceFrom(road, body) - 75, distanceFrom(river, body));

            if (room > height * 0.62 && noise(at.x * 0.16, y * 0.2) > 0.44) {
                Peak{at,
                     height * dice.between(0.6, 0.9),
                     height,
                     dice.between(0.55, 0.95),
                     dice.between(0, 256)}
                    .draw(canvas, mood);
            } else if (std::min(distanceFrom(road, at) - 20, distanceFrom(river, at)) < 38) {
                // Smaller things are judged by their foot. They keep 58 from the middle of the
                // road and 38 from that of the river, whose banks reach out to 26.
                continue;
            } else if (dice.chance(0.08)) {
                drawHall(canvas, mood, at, 26 * size, 1, 0.2);
            } else if (dice.chance(0.6)) {
                const auto drawTree = dice.chance(0.7) ? drawPine : drawBlossomTree;
                // The lean is thrown in a statement of its own, because C++ leaves open in which
                // order a call evaluates its arguments, and the same dice go into that call.
                const double lean = dice.between(-12, 12);
                drawTree(canvas, mood, at, 40 * size, lean, dice);
            }
        }
    }
}

void drawBoat(Canvas& canvas, const Mood& mood, Point at, double length) {
    const Canvas::Scope scope(canvas);
    canvas.place(at, length / 60);
    const Path sail = Path::parse("M-2 -8 L-2 -58 Q22 -46 24 -12 Z");
    canvas.fill(sail, mix(cinnabar, paper, 0.25));
    canvas.stroke(Path::parse("M-2 -4 L-2 -62 M-2 -46 L14 -44 M-2 -34 L20 -32 M-2 -21 L23 -21"), mood.ink, 1);
    canvas.fill(Path::parse("M-32 -10 Q0 -1 32 -12 Q24 4 0 4 Q-24 4 -32 -10 Z"), mix(mood.ink, ochre, 0.3));
}

void drawWall(Canvas& canvas, const Mood& mood, Point ground, double length) {
    const Box face{ground.x - length / 2, ground.y - 34, length, 34};
    Path wall = Path::rounded(face);
    for (double x = face.x; x < face.right() - 4; x += 14) wall.add(Path::rounded({x, face.y - 6, 8, 7}));
    const Colour stone = mix(mood.foot, paper, 0.35);
    // The outline goes under the filling, which hides its inner half and the seams where the
    // battlements sink 1 into the wall.
    canvas.stroke(wall, mood.ink.faded(0.8), 2);
    canvas.fill(wall, Paint::downwards(face, {stone, stone.darker(0.3)}));
    canvas.fill(Path::rounded({ground.x - 11, ground.y - 26, 22, 37}, 11), mood.ink);
}

void drawStairs(Canvas& canvas, const Mood& mood, Point foot, double height) {
    for (double up = 0; up < height; up += 5) {
        const double width = 34 - 22 * up / height, x = foot.x + 16 * wave(up / height * 0.9);
        const Path step = Path::rounded({x - width / 2, foot.y - up - 5, width, 5});
        canvas.fill(step, paper);
        canvas.stroke(step, mood.ink.faded(0.6), 0.8);
    }
}

void drawPart(Canvas& canvas, const Mood& mood, const std::string& written, Dice dice) {
    std::string part;
    Point at;
    double size = 0;
    int storeys = 1;
    // A part is written as a name, x, y, a size and perhaps a number of storeys, as in "hall 120
    // 200 60 3". Numbers missing at the end stay 0.
    std::istringstream words(written);
    words >> part >> at.x >> at.y >> size;
    // Read into a variable of its own, since a failed read may put 0 into its target, and then the
    // default of 1 would be lost.
    if (int given; words >> given) storeys = given;

    // The foot sinks a quarter of the size below `at` and the summit rises one size above it: with
    // a size of 80 the mountain is 100 tall, and 20 of that lie below.
    if (part == "peak")
        Peak{at + Point{0, size * 0.25}, size * 0.62, size * 1.25, 1, dice.between(0, 256)}.draw(canvas,
                                                                                                 mood);
    else if (part == "hall") drawHall(canvas, mood, at, size, storeys, 0);
    else if (part == "pine") {
        const double lean = dice.between(-15, 15);
        drawPine(canvas, mood, at, size, lean, dice);
    } else if (part == "blossom") {
        const double lean = dice.between(-12, 12);
        drawBlossomTree(canvas, mood, at, size, lean, dice);
    } else if (part == "bamboo") drawBamboo(canvas, mood, at, size, dice);
    else if (part == "boat") drawBoat(canvas, mood, at, size);
    else if (part == "wall") drawWall(canvas, mood, at, size);
    else if (part == "stairs") drawStairs(canvas, mood, at, size);
    else if (part == "water")
        canvas.fill(Path::ellipse(at, size / 2, size / 8),
                    Paint::radial(at, size / 2, {waterOf(mood).lighter(0.3), waterOf(mood).darker(0.1)}));
    else if (part == "smoke")
        canvas.fill(
            Path::brush({at, at + Point{-7, -size / 3}, at + Point{9, -size * 0.66}, at + Point{2, -size}},
                        size / 4),
            slate.faded(0.55));
    else throw std::runtime_error("there is no \"" + part + "\" to build a landmark of");
}

// A storey's parts, in its own 600 × 321.

void drawLattice(Canvas& canvas, Box opening, Colour wood) {
    canvas.fill(Path::rounded(opening), Paint::downwards(opening, {gold.lighter(0.5), gold.darker(0.05)}));
    Path bars = Path::rounded(opening);
    for (int bar = 1; bar < 4; ++bar) bars.move(opening.at(bar / 4.0, 0)).line(opening.at(bar / 4.0, 1));
    for (double y = opening.y + 17; y < opening.bottom() - 4; y += 17)
        bars.move({opening.x, y}).line({opening.right(), y});
    canvas.stroke(bars, wood.darker(0.35), 2);
    canvas.stroke(Path::rounded(opening), wood.darker(0.2), 5);
}

void drawFront(Canvas& canvas, Colour wall, Colour wood) {
    const Box front{120, 0, 360, 321};
    canvas.fill(Path::rounded(front),
                Paint::downwards(front, {wall.darker(0.7), wall.darker(0.35), wall, wall}));
    for (const double x : {152.0, 388.0}) drawLattice(canvas, {x, 136, 60, 85}, wood);

    // The door runs on to 352, past the lower edge of the storey, to keep its lower rounding out
    // of sight. The balcony, drawn later, covers it from 285 down.
    const Box door{248, 132, 104, 220};
    canvas.fill(Path::rounded(door, 50), Paint::downwards(door, {ink, mix(ink, gold, 0.45), gold}));
    canvas.stroke(Path::rounded(door, 50), wood.darker(0.25), 6);
    for (const double x : {120.0, 224.0, 358.0, 462.0}) {
        const Box post{x, 0, 18, 321};
        canvas.fill(Path::rounded(post),
                    Paint::sideways(post, {wood.darker(0.25), wood.lighter(0.12), wood.darker(0.4)}));
    }
    canvas.fill(Path::rounded({112, 88, 376, 18}), wood.darker(0.35));
    canvas.stroke(Path::rounded({112, 92, 376, 10}), gold.faded(0.7), 1);
}

void drawEaves(Canvas& canvas, Colour tiles) {
    const Path roof =
        Path::parse("M108 0 H492 C510 36 550 52 594 38 Q572 78 510 78 H90 Q28 78 6 38 C50 52 90 36 108 0 Z");
    canvas.fill(roof, Paint::flowing({0, 0}, {0, 78}, {tiles.darker(0.35), tiles.lighter(0.15), tiles}));
    {
        // A block of its own, so that the clip ends before the gilded edge and the lanterns, which
        // reach outside the roof.
        const Canvas::Scope scope(canvas);
        canvas.clip(roof);
        // The lines spread from the ridge to the eaves. The outermost start 191 from the middle at
        // 300, close to the ridge's ends at 108 and 492, and finish 290 from it, so the 0.66
        // belongs to the shape of `roof`.
        for (double aside = -290; aside <= 290; aside += 14.5)
            canvas.stroke(
                Path().move({300 + aside * 0.66, 0}).bend({300 + aside * 0.76, 50}, {300 + aside, 80}),
                tiles.darker(0.55).faded(0.7),
                2);
    }
    canvas.stroke(Path::parse("M594 38 Q572 78 510 78 H90 Q28 78 6 38"), gold.darker(0.15), 4);

    for (const double x : {52.0, 548.0}) {
        const Point lantern{x, 122};
        canvas.stroke(Path().move({x, 72}).line({x, 160}), ink, 1.5);
        canvas.fill(Path::circle(lantern, 44), Paint::radial(lantern, 44, {gold.faded(0.5), gold.faded(0)}));
        canvas.fill(Path::ellipse(lantern, 16, 20),
                    Paint::radial(lantern, 20, {gold, cinnabar.lighter(0.15), cinnabar}));
        for (const double y : {100.0, 140.0}) canvas.fill(Path::rounded({x - 8, y, 16, 4}), gold.darker(0.2));
    }
}

// Its railing is open in the middle, where the hero stands.
void drawBalcony(Canvas& canvas, Colour wood) {
    for (const double from : {76.0, 394.0}) {
        Path rails = Path::rounded({from, 246, 130, 6}).add(Path::rounded({from, 268, 130, 4}));
        // At 30.5 apart the fifth post starts at 122 and, being 8 wide, ends flush with the rail
        // at 130.
        for (double x = from; x < from + 130; x += 30.5) rails.add(Path::rounded({x, 238, 8, 52}, 2));
        canvas.stroke(rails, ink.faded(0.7), 2);
        canvas.fill(rails, wood.lighter(0.05));
    }
    const Box floor{68, 285, 464, 22}, brackets{96, 307, 408, 14};
    canvas.fill(Path::rounded(brackets), wood.darker(0.55));
    canvas.fill(Path::rounded(floor, 3), Paint::downwards(floor, {paper, mix(paper, slate, 0.55)}));
    canvas.stroke(Path::rounded(floor, 3), ink.faded(0.7), 1.5);
}

} // namespace

void painters::land(Canvas& canvas, const Recipe& recipe) {
    const Mood& mood = Mood::named(recipe.text("mood", "day"));
    const Box box = canvas.box();
    Dice dice(hashOf(recipe.text("seed")));

    // The road runs along the feet of the landmarks, and the river between the two.
    const std::vector<double> stops = recipe.numbers("stops", 4);
    const auto footOf = [&](int stop) {
        // Stops count upwards from the lower left of a picture of 960 × 640, while y here grows
        // downwards, and the foot lies 40 below the stop. A stop at 480, 360 lands in the exact
        // middle.
        return box.at(stops[2 * stop] / 960, 1 - (stops[2 * stop + 1] - 40) / 640);
    };
    const Point first = footOf(0), second = footOf(1), ford = mix(first, second, 0.5);
    // The two points beside the ford mirror each other, so the straight leg between them passes
    // through the ford itself. The road runs steadily to the right only if the second stop lies
    // more than 140 to the right of the first.
    const Route road = {{-20, first.y + 70},
                        {first.x * 0.45, first.y - 10},
                        first,
                        {ford.x - 70, first.y + (first.y - ford.y) * 0.1},
                        {ford.x + 70, second.y + (second.y - ford.y) * 0.1},
                        second,
                        {(second.x + box.w) / 2, second.y + 30},
                        {box.w + 20, second.y - 60}};
    // Where the road climbs to the right the river falls to the right, and the other way round, so
    // that they cross instead of running side by side.
    const double lean = first.y > second.y ? 1 : -1;
    Route river;
    // `bend % 2` keeps its sign: it is -1 for odd bends above the ford, 1 for those below and 0
    // for even ones. The middle bend is therefore the ford, and the river reaches 420 up and down
    // from it.
    for (int bend = -5; bend <= 5; ++bend)
        river.push_back(ford + Point{lean * bend * 52 + (bend % 2) * dice.between(20, 50), bend * 84.0});

    drawPlain(canvas, mood, dice.between(0, 256));
    // The river and the countryside take the dice by value, so the number of throws they make does
    // not change the seed of the mist.
    drawRiver(canvas, mood, river, dice);
    drawRoad(canvas, mood, road);
    drawCountryside(canvas, mood, road, river, dice);
    drawMist(canvas, mood.mist.faded(0.85), 10, 110, dice.between(0, 256));
    canvas.grain(0.05);
}

void painters::landmark(Canvas& canvas, const Recipe& recipe) {
    const Mood& mood = Mood::named(recipe.text("mood", "day"));
    const Box box = canvas.box();
    const Box isle = box.part(0.05, 0.66, 0.9, 0.28);

    canvas.fill(Path::ellipse(isle.centre() + Point{0, 5}, isle.w / 2, isle.h / 2),
                mix(mood.foot, mood.ink, 0.55));
    canvas.fill(Path::ellipse(isle.centre(), isle.w / 2, isle.h / 2),
                Paint::downwards(isle, {mood.foot, mix(mood.foot, mood.mist, 0.7)}));
    uint64_t seed = hashOf(recipe.text("seed"));
    // Each part gets dice of its own, so a change within one leaves the others as they are, but a
    // part put in between shifts the seeds of those after it. Later parts are painted over earlier
    // ones.
    for (const std::string& part : split(recipe.text("parts"), ','))
        drawPart(canvas, mood, part, Dice(++seed));
    if (recipe.has("glow")) canvas.halo(recipe.colour("glow", gold), 7);
}

void painters::storey(Canvas& canvas, const Recipe& recipe) {
    const Colour wood = recipe.colour("colour", cinnabar);
    // The order matters: the eaves cover the top of the wall, and the balcony covers the feet of
    // the posts and the door.
    drawFront(canvas, recipe.colour("wall", paper), wood);
    drawEaves(canvas, recipe.colour("tiles", slate));
    drawBalcony(canvas, wood);
}
