// Mountains and water in soft layers, and the streets and paths that people walk on. Left and right edges
// meet, so that a picture can be repeated along a scrolling map.
#include "painters.h"
#include "patterns.h"
#include "scenery.h"
#include "shapes.h"

using namespace palette;

namespace {
// The same words give the same picture again. Callers add small numbers to it for dice that do not
// depend on one another's rolls.
uint64_t seedOf(const Recipe& recipe) { return hashOf(recipe.text("seed")); }

// Draws once more on the other side what reaches over an edge.
template <class Draw> void wrapping(const Canvas& canvas, double x, double reach, Draw draw) {
    // In a picture 1000 wide, something at 990 with a reach of 30 is drawn there and at -10, but
    // not at 1990. The reach must cover all that is drawn to either side, or a piece is missing at
    // the seam. What is drawn may run twice, so any rolls inside must come out alike both times.
    for (const double at : {x, x - canvas.width, x + canvas.width})
        if (at + reach > 0 && at - reach < canvas.width) draw(at);
}

// The dice are a copy, and the caller seeds them apart from those of the mountains. A sky with or
// without a sun therefore leaves the ranges behind it unchanged.
void drawSky(Canvas& canvas, const Mood& mood, bool withSun, Dice dice) {
    const Box box = canvas.box();
    canvas.fill(Path::rounded(box),
                Paint::downwards(box,
                                 {mood.sky,
                                  mix(mood.sky, mood.mist, 0.7),
                                  mood.mist,
                                  mood.mist,
                                  mix(mood.mist, mood.distance, 0.35)}));
    if (withSun) {
        // Rolled on a line of its own because C++ leaves open which argument of a call is worked
        // out first. Two rolls inside one call could change places with another compiler, and the
        // same seed would give another picture.
        const double down = dice.between(0.17, 0.24);
        const Point sun = box.at(dice.between(0.62, 0.78), down);
        const double radius = box.shorter() * 0.075;
        canvas.fill(
            Path::circle(sun, radius * 2.8),
            Paint::radial(sun, radius * 2.8, {mood.sun.faded(0.4), mood.sun.faded(0.12), mood.sun.faded(0)}));
        canvas.fill(Path::circle(sun, radius),
                    Paint::flowing(sun - Point{0, radius},
                                   sun + Point{0, radius},
                                   {mood.sun.faded(0.95), mood.sun.faded(0.7)}));
    }
    drawMist(canvas, mood.mist.faded(0.5), box.h * 0.25, box.h * 0.13, dice.between(0, 256));
}

// With a foot of 0.85, a height of 0.6 and a spacing of 0.36, a picture 640 high has feet near
// 544, peaks of about 384 before chance and valley change them, and one main peak for every 230 of
// its width.
struct Range {
    double foot, height, nearness, spacing; // as parts of the picture's height
    double valley;                          // how much lower the peaks are in the middle of the picture
};

// Answers the highest peak.
Peak drawRange(Canvas& canvas, const Mood& mood, const Range& range, Dice& dice) {
    const double unit = canvas.height;
    // Two at the least, and three entries for each with its spurs, so the list is not empty when
    // the end of this function looks into it.
    const int count = std::max(2, int(canvas.width / (range.spacing * unit)));
    std::vector<Peak> peaks;
    for (int i = 0; i < count; ++i) {
        // Each peak stays within its own share of the width, which spreads them evenly but not
        // regularly.
        const double across = (i + dice.between(0.1, 0.9)) / count;
        // The ramp is 1 up to 0.1 from the point 0.53 across and 0 from 0.36 on. A valley of 0.72
        // thus leaves 0.28 of the height in the middle and all of it at the sides.
        const double height = range.height * unit * dice.between(0.62, 1.1) *
                              (1 - range.valley * ramp(0.36, 0.1, std::abs(across - 0.53)));
        const Point foot{across * canvas.width, (range.foot + dice.between(-0.02, 0.02)) * unit};
        peaks.push_back({foot,
                         height * dice.between(0.32, 0.5) + unit * 0.07,
                         height,
                         range.nearness,
                         dice.between(0, 256)});
        for (const double side : {-1.0, 1.0}) { // each has lesser ones leaning on it
            // Both spurs start as copies of the main peak. For the left one it is the last entry;
            // for the right one the left spur has been added since, so it is the last but one.
            Peak spur = peaks[peaks.size() - (side < 0 ? 1 : 2)];
            spur.foot = spur.foot +
                        Point{side * spur.halfWidth * dice.between(0.2, 0.75), unit * dice.between(0, 0.03)};
            spur.height *= dice.between(0.4, 0.85);
            spur.halfWidth *= dice.between(0.6, 1.15);
            spur.seed = dice.between(0, 256);
            peaks.push_back(spur);
        }
    }
    // The highest are drawn first, so that lower ones stand in front of them and are not hidden.
    std::ranges::sort(peaks, std::greater{}, &Peak::height);
    // A copy, since the drawing moves the foot to the other side, while the search below needs the
    // places as they were rolled.
    for (Peak peak : peaks) {
        wrapping(canvas, peak.foot.x, peak.halfWidth, [&](double x) {
            peak.foot.x = x;
            peak.draw(canvas, mood);
        });
    }
    // Looks from the highest down for a peak between 0.1 and 0.9 of the width, because the hall
    // that landscape puts on it is not wrapped. The search stops before the last entry, so if none
    // fits it answers that one, the lowest, and there is always a peak to return.
    return *std::ranges::find_if(peaks.begin(), peaks.end() - 1, [&](const Peak& peak) {
        return std::abs(peak.foot.x / canvas.width - 0.5) < 0.4;
    });
}

void drawWater(Canvas& canvas, const Mood& mood, Dice dice) {
    const Box box = canvas.box();
    // Ripples are not wrapped. They start at 0.85 of the width at most and are up to 0.12 of the
    // height long, so they stay inside unless the picture is much narrower than high.
    for (int ripple = 0; ripple < box.w / 22; ++ripple) {
        const double down = dice.between(0.84, 0.99);
        const Point at = box.at(dice.between(0.1, 0.85), down);
        const double length = box.h * dice.between(0.03, 0.12);
        canvas.fill(Path::brush({at, at + Point{length / 2, -0.6}, at + Point{length, 0}}, 1.3),
                    mood.distance.darker(0.15).faded(0.5));
    }
    const Canvas::Scope scope(canvas);
    // The outline has its own size in a picture 640 high and grows with the picture.
    canvas.place(box.at(dice.between(0.45, 0.6), 0.89), box.h / 640);
    canvas.fill(Path::parse("M-26 -5 Q0 2 28 -7 Q20 4 0 4 Q-20 4 -26 -5 Z M-12 -1 Q-4 -15 7 -1 Z M14 -3 L16 "
                            "-14 18 -3 Z M11 -13 L16 -17 21 -13 Z B1.2 12 -16 22 -3 31 9"),
                mood.ink.faded(0.85));
}

// The tops of mountains make good boulders.
void drawRocks(Canvas& canvas, const Mood& mood, Point at, double height, Dice dice) {
    // The canvas ends at the ground and cuts off what is below. A peak's foot is 1.2 * tall below
    // it and its height is 2.2 * tall, so what shows is just tall: 0.9 rises to nine tenths of the
    // canvas.
    Canvas rocks(int(2 * height), int(height));
    for (const auto [across, tall] : {Point{0.45, 0.9}, {0.62, 0.55}, {0.3, 0.35}})
        Peak{{2 * height * across, height * (1 + 1.2 * tall)},
             height * 0.85 * tall,
             height * 2.2 * tall,
             0.9,
             dice.between(0, 256)}
            .draw(rocks, mood);
    // The point is the middle of the rocks' lower edge. Whole pixels keep the finished picture
    // from being blurred as it is laid down.
    canvas.draw(rocks, {std::round(at.x - height), std::round(at.y - height)});
}

constexpr double propUnit = 680; // at which a prop has the size of its outlines

void drawProp(Canvas& canvas, const std::string& name, Point at, double scale) {
    const Canvas::Scope scope(canvas);
    canvas.place(at, scale);
    drawShape(canvas, "prop:" + name, {}, 1.2);
}

// Built from back to front: the light, flames behind the roof, the hall, then smaller flames
// before it. The first flames are offset by parts of the width, the last stand 4 above the foot.
void drawBurningHall(Canvas& canvas, const Mood& mood, Point at, double width, Dice dice) {
    const Point heart = at - Point{0, width * 0.7};
    canvas.fill(Path::circle(heart, width * 0.8),
                Paint::radial(heart, width * 0.8, {mood.sun.faded(0.7), mood.blossom.faded(0)}));
    for (const double across : {-0.3, 0.28, -0.12, 0.08})
        drawProp(canvas, "flames", at + Point{across, -0.56} * width, dice.between(1.5, 2.8));
    drawHall(canvas, mood, at, width, 1, 0);
    for (const double across : {-0.42, -0.05, 0.36})
        drawProp(canvas, "flames", at + Point{across * width, -4}, dice.between(0.7, 1.2));
}

// Sizes are parts of the unit, so one number scales a whole roadside. A name that is not in the
// list is taken for a prop's. The dice are a copy, so whatever a thing rolls here does not shift
// the caller's later rolls.
void drawRoadside(
    Canvas& canvas, const Mood& mood, const std::string& thing, Point at, double unit, Dice dice) {
    if (thing == "hall") drawHall(canvas, mood, at, unit * dice.between(0.34, 0.4), 1, 0.1);
    else if (thing == "inn") drawHall(canvas, mood, at, unit * 0.34, 2, 0.08);
    else if (thing == "pagoda") drawHall(canvas, mood, at, unit * 0.24, 5, 0.25);
    else if (thing == "pine") {
        // Two declarations in a row are rolled in order, unlike two arguments of a call.
        const double lean = dice.between(-20, 20), height = unit * dice.between(0.33, 0.39);
        drawPine(canvas, mood, at, height, lean, dice);
    } else if (thing == "blossom") {
        const double lean = dice.between(-15, 15), height = unit * dice.between(0.34, 0.42);
        drawBlossomTree(canvas, mood, at, height, lean, dice);
    } else if (thing == "bamboo") drawBamboo(canvas, mood, at, unit * 0.42, dice);
    else if (thing == "rock") drawRocks(canvas, mood, at, unit * 0.2, dice);
    else if (thing == "willow") drawWillow(canvas, mood, at, unit * 0.38, dice);
    else if (thing == "snag") drawSnag(canvas, mood, at, unit * 0.3, dice);
    else if (thing == "reeds") drawReeds(canvas, mood, at, unit * 0.17, dice);
    else if (thing == "blaze") drawBurningHall(canvas, mood, at, unit * 0.36, dice);
    else drawProp(canvas, thing, at, unit / propUnit);
}

// Lays snow on whatever has open air above it.
void coverWithSnow(Canvas& canvas, int ground) {
    // Works down each column and counts the solid pixels since the last open one, so a ledge under
    // a gap gets snow of its own. The first solid pixel keeps its colour as an edge: with a
    // thickness of 5, the second to the fifth turn white. Rows from ground on are left alone, and
    // ground must not lie below the canvas.
    for (int x = 0; x < canvas.width; ++x) {
        const double thickness = 2 + 7 * noise(x * 1.5, 3);
        for (int y = 1, buried = 0; y < ground; ++y) {
            const Colour colour = canvas.pixel(x, y);
            buried = colour.a > 0.4 ? buried + 1 : 0;
            if (buried > 1 && buried < thickness + 1) canvas.setPixel(x, y, mix(colour, white, 0.92));
        }
    }
}

// What stands behind the fighters takes on the colour of the hour, and so keeps out of their way.
void veil(Canvas& canvas, const Mood& mood) {
    for (int y = 0; y < canvas.height; ++y) {
        for (int x = 0; x < canvas.width; ++x) {
            const Colour colour = canvas.pixel(x, y);
            // The colour mixed in is first made as clear as the pixel itself, so soft edges stay
            // soft. Empty pixels are passed over and stay empty.
            if (colour.a > 0) canvas.setPixel(x, y, mix(colour, mood.distance.faded(colour.a), 0.24));
        }
    }
}

void drawFence(Canvas& canvas, const Mood& mood, const std::string& fence, double y) {
    // The pieces are not wrapped, so only a width that divides by 240 keeps their step across the
    // seam.
    for (int x = 0; x < canvas.width; x += 240) drawProp(canvas, fence, {double(x), y}, 1);
    // This veils the whole canvas and not just the fence, a river behind it included. Hence the
    // fence is drawn before the earth or the planks, which must keep their colours.
    veil(canvas, mood);
}

// The river has to start at 0 and be as wide as the canvas, because the ripples wrap by the
// canvas's width.
void drawRiver(Canvas& canvas, const Mood& mood, Box river) {
    const Colour deep = mix(mood.summit, colourNamed("azure"), 0.5);
    canvas.fill(
        Path::rounded(river),
        Paint::downwards(river,
                         {mood.mist.faded(0), mix(mood.mist, deep, 0.5), mix(mood.mist, deep, 0.75), deep}));
    // Fixed dice: the ripples depend on the river's size and not on the recipe's seed.
    Dice dice(5);
    for (int ripple = 0; ripple < river.w * river.h / 900; ++ripple) {
        // Further down means nearer, so ripples grow longer and thicker there. They begin at 0.15,
        // below the part where the water fades into the mist.
        const double down = dice.between(0.15, 1), y = river.at(0, down).y,
                     length = 14 + 60 * down * dice.between(0.4, 1);
        wrapping(canvas, dice.between(0, river.w), length, [&](double x) {
            canvas.fill(Path::brush({{x, y}, {x + length / 2, y - 1.5}, {x + length, y}}, 1 + 1.4 * down),
                        ripple % 3 ? white.faded(0.6) : deep.darker(0.3).faded(0.5));
        });
    }
}

// Rows of slanting slabs that grow towards the viewer, and lose themselves in the grass at both sides.
void drawPaving(Canvas& canvas, const Mood& mood, Box road, Dice dice) {
    const Colour stone = mix(mood.mist, mix(mood.distance, ochre, 0.4), 0.3);
    double high = 9;
    // Rows grow by 1.12 each, 9 then 10.1 then 11.3, and stop at 0.84 of the road's depth, before
    // the grass of the near side.
    for (double y = road.y + 16; y < road.at(0, 0.84).y; y += high, high *= 1.12) {
        // A whole number of slabs fills the row, so that it closes on itself at the seam: at a
        // width of 1280 the first row has 35 of about 36.6.
        const int slabs = std::max(1, int(road.w / (high * 4)));
        const double wide = road.w / slabs, shift = dice.between(0, wide), down = (y - road.y) / road.h;
        for (int i = 0; i < slabs; ++i) {
            // The tone is rolled before a slab can be left out, so that a gap does not change the
            // slabs after it.
            const double tone = dice.between(0, 1), x = shift + i * wide;
            // Between 0.2 and 0.5 of the depth a slab gets the full 0.5 on top, and a noise of
            // 0.12 is enough to lay it. Towards either side that help fades, until the noise alone
            // must reach 0.62.
            const double trodden =
                noise(x * 512 / road.w, y * 0.8) + 0.5 * ramp(0, 0.2, down) * ramp(0.86, 0.5, down);
            if (trodden < 0.62) continue;
            // A slab reaches its width and its slant to the right of its place; twice the width
            // covers both.
            wrapping(canvas, x, 2 * wide, [&](double at) {
                const Canvas::Scope scope(canvas);
                canvas.place({at, y});
                const double slant = high * 0.8, chip = high * 0.22 * tone;
                const Path slab = Path::polygon({{slant + 2 + chip, 1},
                                                 {slant + wide - 2, 1},
                                                 {wide - 1 + chip, high - 1 - chip},
                                                 {wide - 2 - 2 * chip, high - 1},
                                                 {2, high - 1}});
                canvas.fill(slab, stone.darker(0.14 * tone).faded(0.25 + 0.5 * ramp(0.6, 1, trodden)));
                canvas.fill(Path::brush({{2, high - 1}, {wide - 3, high - 1}}, 0.8 + high * 0.04, 0.6),
                            mood.ink.faded(0.1 + 0.16 * tone));
            });
        }
    }
}

void drawBalustrade(Canvas& canvas, const Mood& mood, double y) {
    const Colour stone = mix(mood.mist, mood.distance, 0.4), line = mood.ink.faded(0.5);
    const int posts = std::max(1, canvas.width / 64);
    // The rails run 2 past both edges, which keeps the line round their ends out of the picture.
    Path rails = Path::rounded({-2, y - 30, canvas.width + 4.0, 5})
                     .add(Path::rounded({-2, y - 12, canvas.width + 4.0, 14}));
    canvas.fill(rails, stone.darker(0.1));
    canvas.stroke(rails, line, 0.8);
    for (int i = 0; i < posts; ++i) {
        // Posts stand in the middle of equal shares. At 1280 there are 20, the first at 32 and the
        // last at 1248, so the step across the seam is 64 as well.
        const double x = (i + 0.5) * canvas.width / posts;
        const Path post = Path::rounded({x - 3.5, y - 37, 7, 39}, 1).add(Path::circle({x, y - 41}, 4));
        canvas.fill(post, stone.lighter(0.2));
        canvas.stroke(post, line, 0.8);
    }
}

void drawGrass(Canvas& canvas, const Mood& mood, Point at, double height, Dice dice) {
    for (int blade = 0; blade < 7; ++blade) {
        const double length = height * dice.between(0.5, 1);
        // Angles from -140 to -40 point upwards, as y grows down. The middle point below has 0.6
        // of the rise but 0.3 of the lean, so a blade goes up first and then bends over.
        const Point reach = polar(dice.between(-140, -40), length), root = at + Point{blade - 3.0, 0};
        canvas.fill(Path::brush({root, root + Point{reach.x * 0.3, reach.y * 0.6}, root + reach},
                                1 + height * 0.045,
                                0.9),
                    mood.leaves.faded(0.75));
    }
}
} // namespace

// Paints from far to near, with mist between, and each part covers the last. The parts share one
// run of dice, so their order is part of the picture: the "near" layer by itself starts on fresh
// dice and has other mountains than "all" with the same seed.
void painters::landscape(Canvas& canvas, const Recipe& recipe) {
    const Mood& mood = Mood::named(recipe.text("mood", "day"));
    const std::string layer = recipe.text("layer", "all");
    const bool bare = recipe.has("bare");
    const Box box = canvas.box();
    Dice dice(seedOf(recipe));

    if (layer != "near") {
        drawSky(canvas, mood, !bare, Dice(seedOf(recipe) + 1));
        drawRange(canvas, mood, {0.62, 0.4, 0.05, 0.3, 0.2}, dice);
        drawRange(canvas, mood, {0.7, 0.42, 0.32, 0.36, 0.45}, dice);
        drawMist(canvas, mood.mist.faded(0.8), box.h * 0.6, box.h * 0.12, dice.between(0, 256));
        if (!bare) drawBirds(canvas, mood.ink.faded(0.7), box.at(0.5, 0.33), box.h / 75, dice);
    }
    if (layer != "far") {
        const Peak highest = drawRange(canvas, mood, {0.85, 0.6, 0.72, 0.36, 0.72}, dice);
        // The hall is set a little below the ridge so that it does not float, and the mist comes
        // after it.
        if (!bare)
            drawHall(canvas,
                     mood,
                     {highest.foot.x, highest.ridgeAt(highest.foot.x) + box.h * 0.012},
                     box.h * 0.042,
                     4,
                     0.1);
        drawMist(canvas, mood.mist.faded(0.75), box.h * 0.74, box.h * 0.1, dice.between(0, 256));
    }
    if (layer == "all" && !bare) {
        drawWater(canvas, mood, dice);
        for (const double side : {-1.0, 1.0}) {
            // The foot is far below the picture and only the top shows: the left crag rises to
            // 0.67 of the height, the right one to 0.79.
            const Peak crag{box.at(0.5 + side * 0.44, 1.3),
                            box.h * 0.48,
                            box.h * (0.57 - side * 0.06),
                            1,
                            dice.between(0, 256)};
            const double x = crag.foot.x - side * box.w * 0.03;
            const auto drawTree = side < 0 ? drawPine : drawBlossomTree;
            // The tree's foot is 10 below the ridge, and the crag is painted afterwards to cover
            // it.
            drawTree(canvas, mood, {x, crag.ridgeAt(x) + 10}, box.shorter() * 0.38, -side * 22, dice);
            crag.draw(canvas, mood);
        }
    }
    canvas.grain(0.04);
}

void painters::grass(Canvas& canvas, const Recipe& recipe) {
    // A copy, where other painters hold a reference, because its leaves are changed for this
    // picture alone.
    Mood mood = Mood::named(recipe.text("mood", "day"));
    mood.leaves = mix(mood.leaves, mood.ink, 0.6); // it stands against the light
    Dice dice(seedOf(recipe));
    // Whole numbers again: 1280 gives 5 clumps, and a picture narrower than 220 has none.
    for (int clump = 0; clump < canvas.width / 220; ++clump) {
        const double middle = dice.between(0, canvas.width);
        for (int tuft = 0; tuft < 5; ++tuft) {
            const double x = middle + dice.between(-45, 45), height = canvas.height * dice.between(0.4, 1);
            wrapping(canvas, x, height, [&](double at) {
                // The roots are 4 below the edge and out of sight. drawGrass takes the dice by
                // value, so both copies at a seam have the same blades.
                drawGrass(canvas, mood, {at, canvas.height + 4.0}, height, dice);
            });
        }
    }
}

void painters::ground(Canvas& canvas, const Recipe& recipe) {
    const Mood& mood = Mood::named(recipe.text("mood", "day"));
    const double depth = recipe.number("depth", 260);
    // The tallest things take 0.42 of the unit. With a height of 600 and a depth of 260 the unit
    // is 816 and they are 343 high, in the 350 above their feet.
    const double unit = std::min(880.0, 2.4 * (canvas.height - depth)); // the trees just fit
    const Box road{0, canvas.height - depth, double(canvas.width), depth};
    Dice dice(seedOf(recipe));

    // Eight more than its width, so that it runs on behind the earth, whose uneven edge would
    // otherwise leave gaps.
    if (const double wide = recipe.number("water"); wide > 0)
        drawRiver(canvas, mood, {0, road.y - wide, road.w, wide + 8});
    const std::string fence = recipe.text("fence", recipe.has("paved") ? "balustrade" : "none");
    if (fence == "balustrade") drawBalustrade(canvas, mood, road.y);
    else if (fence != "none") drawFence(canvas, mood, fence, road.y + 3);

    const Colour earth = recipe.colour("soil", mix(mix(mood.foot, mood.distance, 0.3), mood.mist, 0.58));
    const Colour wayside = recipe.colour("verge", mood.leaves);
    for (int x = 0; x < canvas.width; ++x) {
        // The width is always stretched over 256 steps of the noise, so a wider picture has
        // broader stains and not more of them.
        const double around = x * 256.0 / canvas.width, edge = road.y + 10 * (noise(around * 2, 5) - 0.5);
        for (int y = std::max(0, int(edge)); y < canvas.height; ++y) {
            const double down = (y - edge) / depth, stain = noise(around, y * 1.2) - 0.5;
            // Green is strongest at the far edge and gone by 0.14 of the depth, then comes back
            // from 0.62 on. The stain shifts both limits, so the worn middle has no straight
            // border.
            const double verge =
                ramp(0.14, 0, down + stain * 0.2) * 0.55 + ramp(0.62, 1.1, down + stain * 0.45) * 0.85;
            // The first row is only partly covered, which smooths the edge: with the edge at
            // 340.3, row 340 gets 0.7.
            canvas.dab(x, y, mix(earth.darker(0.1 + stain * 0.2), wayside, verge).faded(y + 1 - edge));
        }
    }
    if (recipe.has("paved")) drawPaving(canvas, mood, road, dice);

    const auto things = recipe.has("things") ? split(recipe.text("things"), ' ') : std::vector<std::string>{};
    for (size_t i = 0; i < things.size(); ++i) {
        // Each thing stands near the middle of an equal share: three on a road of 1200 put the
        // first between 180 and 220.
        wrapping(canvas, road.w * (i + dice.between(0.45, 0.55)) / things.size(), unit / 2, [&](double x) {
            const Point foot{x, road.y + 10};
            // Three thin ellipses over one another make a shadow that is darkest at the foot.
            for (const double reach : {0.12, 0.17, 0.22})
                canvas.fill(Path::ellipse(foot, unit * reach, unit * reach * 0.08), mood.ink.faded(0.07));
            // Fresh dice for each call, so that both copies at a seam are the same thing, and
            // changing one thing leaves the others as they were.
            drawRoadside(canvas, mood, things[i], foot, unit, Dice(seedOf(recipe) + i));
        });
    }

    for (int tuft = 0; tuft < road.w / 14; ++tuft) {
        // Tufts keep to the two sides of the road, four in ten at the far one, and leave the
        // walked part free.
        const double down = dice.chance(0.4) ? dice.between(0.03, 0.08) : dice.between(0.84, 1.04);
        wrapping(canvas, dice.between(0, road.w), 30, [&](double x) {
            drawGrass(canvas, mood, {x, road.at(0, down).y}, 13 + 26 * down, dice);
        });
    }
    canvas.grain(0.04);
}

void painters::deck(Canvas& canvas, const Recipe& recipe) {
    const double depth = recipe.number("depth", 260);
    const Box floor{0, canvas.height - depth, double(canvas.width), depth};
    const Colour wood = recipe.colour("soil", ochre);
    drawFence(canvas, Mood::named(recipe.text("mood", "day")), recipe.text("fence"), floor.y);

    Dice dice(seedOf(recipe));
    double high = 10;
    for (double y = floor.y; y < floor.bottom(); y += high, high *= 1.11) {
        // Three planks fill the width exactly and wrap round it. A shift for each row keeps the
        // joints from lining up.
        const double length = floor.w / 3, shift = dice.between(0, length);
        for (int plank = 0; plank < 3; ++plank) {
            const Colour colour =
                wood.darker(dice.between(0, 0.14) + 0.3 * ramp(0.45, 1, (y - floor.y) / depth));
            wrapping(canvas, shift + plank * length, length, [&](double x) {
                const Path outline = Path::rounded({x, y, length, high});
                canvas.fill(outline, colour);
                canvas.stroke(outline, wood.darker(0.6), 1);
            });
        }
    }
    if (recipe.has("hull")) {
        // The hull covers the lower 0.4 of the floor, so it has to come after the planks.
        const Box hull = floor.part(0, 0.6, 1, 0.4);
        canvas.fill(Path::rounded(hull), Paint::downwards(hull, {ink.lighter(0.14), black}));
        canvas.fill(Path::rounded(hull.part(0, 0, 1, 0.14)), cinnabar.darker(0.25));
        // Starting at half a step keeps the spacing even across the seam when the width divides by
        // 80.
        for (double x = 40; x < hull.w; x += 80)
            wash(canvas, Path::circle({x, hull.y + 26}, 4), gold.darker(0.2), 1);
    }
    canvas.grain(0.05);
}

void painters::water(Canvas& canvas, const Recipe& recipe) {
    const Mood& mood = Mood::named(recipe.text("mood", "day"));
    if (!recipe.has("crests")) return drawRiver(canvas, mood, canvas.box());

    for (const double row : {0.0, 1.0}) {
        const Colour colour = mix(mood.summit, colourNamed("azure"), 0.4 + 0.4 * row);
        // Waves are 140 wide and 120 apart, so neighbours overlap. Starting and ending outside the
        // picture leaves no gap at its edges; the front row is moved by half a step and covers the
        // feet of the one behind.
        for (double x = -120 + 60 * row; x < canvas.width + 120; x += 120) {
            const Canvas::Scope scope(canvas);
            canvas.place({x, 4 + 22 * row});
            wash(canvas,
                 Path::parse("M-70 70 V34 C-36 30 -30 0 0 0 C20 0 24 18 10 19 C18 34 44 36 70 34 V70 Z"),
                 colour,
                 1.4);
            canvas.fill(Path::parse("B5 -44 28 -22 9 0 4 13 12 B2.4 -40 40 -18 22 0 16"), white.faded(0.85));
        }
    }
}

void painters::prop(Canvas& canvas, const Recipe& recipe) {
    const Mood& mood = Mood::named(recipe.text("mood", "day"));
    const std::string thing = recipe.text("thing");
    const Point foot{canvas.width / 2.0, canvas.height - 16.0};
    // The name's hash goes into the seed, so different things with one seed do not share their
    // rolls. At this unit a plain prop is drawn at scale 1.
    drawRoadside(canvas, mood, thing, foot, propUnit, Dice(seedOf(recipe) + hashOf(thing)));
    // The snow ends 8 above the foot, and comes before the veil so that it takes on the hour's
    // colour too.
    if (recipe.has("snowy")) coverWithSnow(canvas, int(foot.y) - 8);
    veil(canvas, mood);
    canvas.grain(0.04);
}
