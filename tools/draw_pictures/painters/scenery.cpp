/*
 * Paints the parts of a landscape onto a Canvas: mountains and mist pixel by pixel, trees, plants,
 * a hall and birds as filled or stroked paths. A Mood, found by name, supplies the colours, and
 * mixing them towards its mist or distance sets a thing further back. Blossom tree, willow and
 * snag share one recursive limb grower that reports through a callback where something may grow;
 * the pine builds its own trunk. Helpers take the dice by reference, so the order of the draws
 * shapes the picture. Y grows downwards, so -90 degrees points up.
 */
#include "scenery.h"

#include <map>
#include <stdexcept>

using namespace palette;

namespace {
// The order is that of Mood's fields, which the braces fill by position. As these are plain ints,
// two swapped arguments would still compile.
constexpr Mood
mood(int sky, int mist, int distance, int summit, int foot, int ink, int sun, int leaves, int blossom) {
    return {rgb(sky),
            rgb(mist),
            rgb(distance),
            rgb(summit),
            rgb(foot),
            rgb(ink),
            rgb(sun),
            rgb(leaves),
            rgb(blossom)};
}

// clang-format off
const std::map<std::string, Mood> moods{
    //              sky       mist      distance  summit    foot      ink       sun       leaves    blossom
    {"day",    mood(0xcfd8c8, 0xf2ead5, 0x8fa9ab, 0x2a6675, 0x9fb187, 0x17262d, 0xd0523c, 0x2f5a4c, 0xe89aa6)},
    {"dawn",   mood(0xe2c6a6, 0xf6e9d2, 0xa9a0a8, 0x35586f, 0xbfa983, 0x1d2230, 0xcf4632, 0x36544c, 0xe88c98)},
    {"spring", mood(0xc8dcd6, 0xf4eedc, 0x9bb9b2, 0x347f70, 0xb4c187, 0x1b2f2c, 0xf0b784, 0x477a4e, 0xf0a3b4)},
    {"autumn", mood(0xe3cfa0, 0xf3e6c6, 0xb5a58f, 0x6b5a48, 0xd0a05c, 0x2a201c, 0xc8482e, 0x6a5a2e, 0xd0552c)},
    {"dusk",   mood(0x6f5a7c, 0xeab98c, 0x94708a, 0x35304f, 0x9a6666, 0x191528, 0xfbe3b0, 0x2a2a40, 0xe27d7d)},
    {"night",  mood(0x121a2c, 0x4d647e, 0x2c3d58, 0x101c2c, 0x274552, 0x070b13, 0xf6edcf, 0x0f2229, 0xc3a6c4)},
    {"snow",   mood(0xaebbc8, 0xf0f0ec, 0xa9b6c6, 0xf4f6f6, 0x71859b, 0x232c3b, 0xfbf4e2, 0x30474d, 0xcc3e3e)},
    {"ink",    mood(0xe4d9c0, 0xf0e7d2, 0xb0ada2, 0x363b40, 0x9b998c, 0x14161b, 0xc44634, 0x262d2e, 0xc9483e)},
    {"fire",   mood(0x24131a, 0xb8532e, 0x63282a, 0x1c1016, 0x55221f, 0x0c070a, 0xf6c068, 0x1a1012, 0xf29a3e)},
};
// clang-format on

// A limb that wanders on, calling `tip` wherever something grows on it.
template <class Tip>
void growLimb(Canvas& canvas,
              Colour bark,
              Point from,
              double degrees,
              double length,
              double width,
              int forks,
              Dice& dice,
              Tip& tip) {
    // Four points: the base and three steps, each turned up to 26 degrees from the limb's own
    // direction, so the wobble does not add up.
    std::vector<Point> limb{from};
    for (int i = 0; i < 3; ++i)
        limb.push_back(limb.back() + polar(degrees + dice.between(-26, 26), length / 3));
    canvas.fill(Path::brush(limb, width, 0.98), bark);
    // The last two generations report their three points beyond the base. With forks 3 those are 9
    // + 27 limbs, hence 108 calls; with forks 2 they are 3 + 9 limbs and 36 calls.
    if (forks < 2)
        for (size_t i = 1; i < limb.size(); ++i) tip(limb[i]);
    for (int i = 0; forks > 0 && i < 3; ++i) {
        // For i = 0, 1, 2 the side is -1, a small random value and 1: one child turns off each way
        // and the middle one nearly carries on. The first leaves lower down, at limb[1].
        const double bend = dice.between(22, 56), side = i - 1 ? i - 1 : dice.between(-0.4, 0.4);
        growLimb(canvas,
                 bark,
                 limb[i == 0 ? 1 : 2],
                 degrees + bend * side,
                 length * 0.68,
                 width * 0.5,
                 forks - 1,
                 dice,
                 tip);
    }
}

// What holds a trunk of that width, and hides its cut.
void drawRoots(Canvas& canvas, Colour bark, Point at, double width) {
    // Each root starts 0.7 widths up inside the trunk and ends 0.55 widths below its foot, so the
    // blunt end of the trunk is covered.
    for (const double reach : {-1.7, -0.5, 0.6, 1.6})
        canvas.fill(Path::brush({at - Point{0, width * 0.7},
                                 at + Point{reach * width * 0.5, width * 0.1},
                                 at + Point{reach * width, width * 0.55}},
                                width * 0.75,
                                0.98),
                    bark);
}

template <class Tip>
void growTree(Canvas& canvas,
              Colour bark,
              Point root,
              double degrees,
              double length,
              double width,
              int forks,
              Dice& dice,
              Tip& tip) {
    drawRoots(canvas, bark, root, width);
    growLimb(canvas, bark, root, degrees, length, width, forks, dice, tip);
}

void drawNeedles(Canvas& canvas, const Mood& mood, Point at, double width, Dice& dice) {
    for (int i = 0; i < 7; ++i) {
        const Point tuft = at + Point{dice.between(-0.75, 0.75) * width, dice.between(-0.14, 0.08) * width};
        canvas.fill(Path::ellipse(tuft - Point{0, width * 0.08}, width * 0.42, width * 0.16),
                    mood.leaves.faded(0.42));
        // Below a width of 9 the faint ellipses alone stand for the foliage. drawPine passes 0.15
        // and 0.12 of its height, so its needles go at heights under 60 and 75.
        if (width < 9) continue;
        Path needles;
        // From -172 to -7 degrees in steps of 15 makes twelve needles, a fan over the upper half,
        // flattened by shortening y.
        for (double degrees = -172; degrees < 0; degrees += 15) {
            const double length = width * dice.between(0.3, 0.42);
            const Point reach = polar(degrees + dice.between(-5, 5), length);
            needles.move(tuft).line(tuft + Point{reach.x, reach.y * 0.72});
        }
        canvas.stroke(needles, mix(mood.leaves, mood.ink, 0.65).faded(0.75), std::max(0.5, width * 0.018));
    }
}

// In units of the hall's width, with the eaves at the origin.
void drawRoof(Canvas& canvas, Colour tiles, Colour ridge, double rise) {
    // The eave tips at y = -0.075 lie above the middle of the eaves at 0.015, which turns the
    // corners up. The side curves follow rise, so low and steep roofs share this outline.
    const Path roof = Path()
                          .move({-0.68, -0.075})
                          .curve({-0.5, -0.04}, {-0.4, -rise * 0.5}, {-0.34, -rise})
                          .line({0.34, -rise})
                          .curve({0.4, -rise * 0.5}, {0.5, -0.04}, {0.68, -0.075})
                          .bend({0.62, 0.015}, {0.46, 0.015})
                          .line({-0.46, 0.015})
                          .bend({-0.62, 0.015}, {-0.68, -0.075})
                          .close();
    canvas.fill(roof, Paint::flowing({0, -rise}, {0, 0}, {tiles.lighter(0.18), tiles}));
    {
        // The tile lines overshoot: at x = 0.6 the upper end is at 0.372, while the ridge stops at
        // 0.34. The clip trims them, and its scope ends before the ridge is drawn, whose horns
        // stand above the roof.
        const Canvas::Scope scope(canvas);
        canvas.clip(roof);
        // The bound is 0.61 so that rounding in the repeated sum cannot drop the line at 0.6.
        for (double x = -0.6; x < 0.61; x += 0.04)
            canvas.stroke(
                Path().move({x * 0.62, -rise}).bend({x * 0.72, -0.04}, {x, 0.02}), ridge.faded(0.5), 0.006);
    }
    canvas.stroke(roof, ridge, 0.009);
    canvas.stroke(Path()
                      .move({-0.39, -rise - 0.035})
                      .bend({-0.36, -rise}, {-0.28, -rise})
                      .line({0.28, -rise})
                      .bend({0.36, -rise}, {0.39, -rise - 0.035}),
                  ridge,
                  0.02);
}
} // namespace

// The reference points into the constant table, so it stays valid while the program runs. That
// table is filled at start-up, so other files' static initialisers must not call this.
const Mood& Mood::named(const std::string& name) {
    const auto found = moods.find(name);
    if (found == moods.end()) throw std::runtime_error("there is no mood \"" + name + "\"");
    return found->second;
}

// Gives the y of the outline at x, smaller being higher. draw() uses it for the silhouette, the
// slope and the moss, so that they agree. halfWidth must not be zero.
double Peak::ridgeAt(double x) const {
    const double across = (x - foot.x) / halfWidth;
    // Shifts the summit off the middle. The last factor is zero at both ends, so the foot keeps
    // its width.
    const double skewed = std::abs(across + 0.3 * (noise(seed, seed) - 0.5) * (1 - across * across));
    // 1 at the summit, 0 from the edge outwards; halfway, 0.75 to the power 2.2 is about 0.53. The
    // max keeps a negative base from pow, which would return NaN.
    const double dome = std::pow(std::max(0.0, 1 - skewed * skewed), 2.2);
    const double shoulders = noise(across * 50 + seed, seed * 3) - 0.5;
    const double ledges =
        ramp(0.38, 0.62, noise(across * 95 + seed * 5, seed)) - 0.5; // cliffs between terraces
    // Sampled by distance, not by share of the width as above, so crags keep their size on wide
    // and narrow peaks.
    const double crags = noise((x - foot.x) * 0.55, seed) - 0.5;
    // Shoulders weigh more down the slopes. Ledges vanish at the summit, where skewed is 0, and at
    // the edge, where dome is 0. Crags are damped below a height of 300, or they would swamp a
    // small peak.
    return foot.y -
           height *
               (dome * (0.94 + 0.6 * shoulders * (0.3 + skewed)) + 0.2 * ledges * skewed * std::sqrt(dome)) +
           crags * (4 + 6 * nearness) * std::min(1.0, height / 300);
}

void Peak::draw(Canvas& canvas, const Mood& mood) const {
    // At nearness 0 both are the distance colour, so a far peak keeps one hue from top to foot.
    const Colour high = mix(mood.distance, mood.summit, nearness),
                 low = mix(mood.distance, mood.foot, nearness);
    const double summit = foot.y - height;
    for (int x = std::max(0, int(foot.x - halfWidth)); x < std::min<double>(canvas.width, foot.x + halfWidth);
         ++x) {
        const double ridge = ridgeAt(x), aside = x - foot.x;
        // The cosine of the slope, which turns a drop below the ridge into a distance from its
        // line: on a slope of 1, 10 pixels down count as about 7. Without it the ink line would
        // look thinner on steep flanks.
        const double flatness = 1 / std::hypot(1, (ridgeAt(x + 1) - ridgeAt(x - 1)) / 2);
        const double pressure = 0.35 + noise(aside * 1.3, seed + 9);
        for (int y = std::max(0, int(ridge)); y < std::min<double>(canvas.height, foot.y); ++y) {
            // down is 0 at the summit's level and 1 at the foot. Where the noise lifts the ridge
            // above that level it is negative, hence the max further down.
            const double depth = (y + 1 - ridge) * flatness, down = (y - summit) / height;
            const double cloud = noise(aside * 0.22 + seed, y * 0.5) - 0.5;
            // The first factor smooths the edge: on level ground a ridge at 100.3 gives pixel 100
            // an opacity of 0.7. The second dissolves the lower slopes, and its inner ramp stills
            // the cloud noise at the foot, so that no hard edge shows there.
            const double opacity =
                std::min(depth, 1.0) * ramp(1, 0.42, down + cloud * 0.5 * ramp(1, 0.8, down));
            if (opacity < 0.004) continue;

            // Creases fan out from the summit as water would run.
            const double fall = aside / (halfWidth * (0.3 + std::max(down, 0.0))) * 62 + cloud * 15 + seed;
            // facing compares noise 2.5 units apart and so acts as the slope of the fold. Positive
            // values are shaded through crease, negative ones lightened by the mix with mist.
            const double fold = noise(fall, y * 0.13), facing = noise(fall + 2.5, y * 0.13) - fold;
            // A thin line where the fold's noise crosses 0.5, plus shade on one flank: a facing of
            // 0.1 adds 0.26, and the cap of 0.4 is reached at about 0.154.
            const double crease =
                ramp(0.022, 0, std::abs(fold - 0.5)) * 0.3 + std::clamp(facing * 2.6, 0.0, 0.4);
            // A sharp line over a wide wash, both strongest at the ridge. With pressure 1 the sum
            // is 0.97 at depth 0 and about 0.17 at depth 10.
            const double contour = pressure * 0.75 / (1 + depth * depth * 0.2) + 0.22 / (1 + depth * 0.07);

            Colour colour = mix(high, low, ramp(0.08, 0.75, down + (fold - 0.5) * 0.7));
            // Squaring nearness holds the ink back on far peaks: 12 % of it at 0, 34 % at 0.5, the
            // full amount at 1.
            colour = mix(
                colour, mood.ink, std::min(1.0, (crease + contour) * (0.12 + 0.88 * nearness * nearness)));
            colour = mix(colour,
                         mood.mist,
                         std::clamp(ramp(0.45, 1, down) * 0.5 - std::min(facing, 0.0) * nearness, 0.0, 1.0));
            canvas.dab(x, y, colour.faded(opacity * (0.62 + 0.38 * std::min(1.0, nearness * 2.5))));
        }
    }

    // The seed's fraction is dropped here, so 3.2 and 3.7 roll the same moss, though on different
    // ridges.
    Dice dice{uint64_t(seed)};
    // The count follows the peak's size: a halfWidth of 280 gives 20 clumps at a height of 300 or
    // more, and 10 at 150.
    for (int clump = 0; nearness > 0.45 && clump < halfWidth * std::min(1.0, height / 300) / 14; ++clump) {
        const double at = foot.x + dice.between(-0.55, 0.55) * halfWidth;
        for (int dot = 0; dot < 5; ++dot) {
            const double x = at + dice.between(-7, 7), y = ridgeAt(x) + dice.between(-2, 5),
                         size = dice.between(1, 2.6) * nearness;
            // Moss goes over the finished pixels, so it must fade by itself towards the foot, or
            // dots would float in the mist.
            canvas.fill(Path::ellipse({x, y}, size * 1.5, size),
                        mix(mood.leaves, mood.ink, 0.6)
                            .faded(0.7 * nearness * ramp(0.75, 0.35, (y - summit) / height)));
        }
    }
}

void drawMist(Canvas& canvas, Colour colour, double y, double thickness, double seed) {
    for (int row = std::max(0, int(y - thickness)); row < std::min<double>(canvas.height, y + thickness);
         ++row) {
        const double density = ramp(1, 0, std::abs(row - y) / thickness);
        // The width of the canvas spans 256 units of noise at any size, so wisps scale with the
        // picture. Density also lifts the noise, which closes the middle rows and leaves the edges
        // torn.
        for (int x = 0; x < canvas.width; ++x)
            canvas.dab(x,
                       row,
                       colour.faded(density * ramp(0.3,
                                                   0.75,
                                                   noise(x * 256.0 / canvas.width + seed, row * 1.1 + seed) +
                                                       0.2 * density)));
    }
}

void drawPine(Canvas& canvas, const Mood& mood, Point root, double height, double lean, Dice dice) {
    std::vector<Point> trunk{root};
    // The lean is strongest at the root and eases upwards: with lean 20 the steps head for -64
    // degrees first and -79 last, before the wobble. The boughs below index the seven points made
    // here.
    for (int i = 0; i < 6; ++i)
        trunk.push_back(trunk.back() +
                        polar(-90 + lean * (1.3 - i * 0.15) + dice.between(-20, 20), height / 6));
    const Colour bark = mix(mood.ink, ochre, 0.14);
    canvas.fill(Path::brush(trunk, height * 0.065, 0.98), bark);
    drawRoots(canvas, bark, root, height * 0.065);
    for (int i = 2; i <= 6; ++i) {
        const double side = (i % 2 == 0) == (lean > 0) ? 1 : -1;
        // Boughs shorten upwards and reach further on the leaning side. At height 100 and a
        // positive lean, bough 2 goes 40.9 to the right and bough 3 goes 19.9 to the left. At i =
        // 7 the bracket would turn negative.
        const double reach = height * (0.5 - 0.072 * i) * (side * lean > 0 ? 1.15 : 0.7) * side;
        const Point elbow = trunk[i] + Point{reach * 0.5, height * dice.between(-0.04, 0.02)},
                    end = trunk[i] + Point{reach, height * 0.03};
        canvas.fill(Path::brush({trunk[i], elbow, end}, height * 0.022, 0.95), bark);
        drawNeedles(canvas, mood, end, height * 0.15, dice);
        drawNeedles(canvas, mood, elbow - Point{0, height * 0.025}, height * 0.12, dice);
    }
}

void drawBlossomTree(Canvas& canvas, const Mood& mood, Point root, double height, double lean, Dice dice) {
    // Twigs are gathered first and decorated once growTree returns, so the flowers lie over the
    // whole tree and not under later limbs.
    std::vector<Point> twigs;
    auto note = [&](Point at) { twigs.push_back(at); };
    growTree(
        canvas, mix(mood.ink, ochre, 0.12), root, -90 + lean, height * 0.58, height * 0.06, 3, dice, note);
    for (const Point twig : twigs) {
        canvas.fill(Path::circle(twig, height * 0.07),
                    Paint::radial(twig, height * 0.07, {mood.blossom.faded(0.22), mood.blossom.faded(0)}));
        for (int i = 0; i < 4; ++i) {
            const double out = dice.between(0, height * 0.05);
            const Point at = twig + polar(dice.between(0, 360), out);
            const Colour colour = mood.blossom.lighter(dice.between(0, 0.55)).faded(0.9);
            canvas.fill(Path::circle(at, height * dice.between(0.005, 0.012)), colour);
        }
    }
}

void drawWillow(Canvas& canvas, const Mood& mood, Point root, double height, Dice dice) {
    std::vector<Point> twigs;
    auto note = [&](Point at) { twigs.push_back(at); };
    growTree(canvas, mix(mood.ink, ochre, 0.2), root, -86, height * 0.66, height * 0.085, 2, dice, note);
    for (const Point twig : twigs) {
        for (int strand = 0; strand < 3; ++strand) {
            // A fifth of the twig's distance from the root is added, so strands swing outwards on
            // either side.
            const double out = (twig.x - root.x) * 0.2 + dice.between(-0.09, 0.09) * height;
            // The drop is 30 to 70 % of the twig's height above the root, which ends a strand
            // before the ground.
            const double fall = (root.y - twig.y) * dice.between(0.3, 0.7);
            canvas.fill(Path::brush({twig,
                                     twig + Point{out * 0.7, fall * 0.1},
                                     twig + Point{out, fall * 0.5},
                                     twig + Point{out - 5, fall}},
                                    height * 0.016,
                                    0.3),
                        mood.leaves.lighter(dice.between(0, 0.4)).faded(0.8));
        }
    }
}

void drawSnag(Canvas& canvas, const Mood& mood, Point root, double height, Dice dice) {
    // The grower calls its callback regardless, so an empty one is what leaves the branches bare.
    auto nothingGrows = [](Point) {};
    growTree(
        canvas, mix(mood.ink, ochre, 0.18), root, -96, height * 0.6, height * 0.085, 3, dice, nothingGrows);
}

void drawReeds(Canvas& canvas, const Mood& mood, Point root, double height, Dice dice) {
    for (int reed = 0; reed < 26; ++reed) {
        const Point foot = root + Point{dice.between(-0.6, 0.6) * height, 0};
        const double length = height * dice.between(0.5, 1);
        const Point tip = foot + polar(dice.between(-98, -72), length);
        const Point middle = mix(foot, tip, 0.5) - Point{height * 0.03, 0};
        const Colour green = mood.leaves.lighter(dice.between(0, 0.3));
        // Stroke widths and the offsets of leaf and plume are fixed; height governs length, spread
        // and bow.
        canvas.fill(Path::brush({foot, middle, tip}, 2.4, 0.9), green);
        canvas.fill(Path::brush({middle, middle + Point{13, -13}, middle + Point{28, -9}}, 3.4), green);
        canvas.fill(Path::brush({tip + Point{-1, 4}, tip + Point{5, -9}, tip + Point{17, -14}}, 6.5),
                    ochre.lighter(0.35));
    }
}

void drawBamboo(Canvas& canvas, const Mood& mood, Point root, double height, Dice dice) {
    for (int cane = 0; cane < 5; ++cane) {
        // The share of mist falls from 0.45 for the first cane to 0.01 for the last, so those
        // painted on top look nearer.
        const Colour colour = mix(mood.leaves, mood.mist, 0.45 - cane * 0.11);
        Point at = root + Point{dice.between(-0.12, 0.12) * height, 0};
        const double bend = dice.between(-2.6, 2.6), length = height * dice.between(0.09, 0.125);
        for (int joint = 0; joint < 8; ++joint) {
            // The turn grows joint by joint, so the cane arches: at bend 2.6 the eighth joint is
            // 18.2 degrees off upright.
            const Point next = at + polar(-90 + bend * joint, length);
            // Stopping at 88 % leaves a gap that reads as the node.
            canvas.stroke(
                Path().move(at).line(mix(at, next, 0.88)), colour, height * (0.016 - joint * 0.0014));
            at = next;
            for (int leaf = 0; joint > 2 && leaf < 5; ++leaf) {
                const Point stalk = at + Point{dice.between(-0.05, 0.05), dice.between(-0.03, 0.02)} * height;
                const double out = height * dice.between(0.07, 0.12);
                const Point reach = polar(dice.between(5, 175), out);
                canvas.fill(Path::brush({stalk, stalk + Point{reach.x * 0.55, reach.y * 0.35}, stalk + reach},
                                        height * 0.017,
                                        0.4),
                            colour.faded(0.9));
            }
        }
    }
}

void drawHall(Canvas& canvas, const Mood& mood, Point ground, double width, int storeys, double haze) {
    // Haze 0 keeps a colour and 1 turns it into mist. The shadows below are scaled by 1 - haze
    // too, so a distant hall loses contrast.
    const auto seen = [&](Colour colour) { return mix(colour, mood.mist, haze); };
    const Colour wall = seen(mix(paper, mood.mist, 0.6).darker(0.08)),
                 post = seen(mix(cinnabar, mood.ink, 0.3)), line = seen(mood.ink);
    const Canvas::Scope scope(canvas);
    // From here one unit is the hall's width, and each later place() builds on the one before.
    canvas.place(ground, width);
    canvas.fill(Path::rounded({-0.56, -0.05, 1.12, 0.06}), seen(mix(mood.distance, mood.ink, 0.3)));
    canvas.place({0, -0.05});
    for (int storey = 0; storey < storeys; ++storey) {
        const double high = storey == 0 ? 0.36 : 0.27;
        const Box front{-0.45, -high, 0.9, high};
        canvas.fill(Path::rounded(front),
                    Paint::downwards(front, {wall.darker(0.45 * (1 - haze)), wall, wall}));
        for (int bay = 0; bay < 3; ++bay) {
            const bool door = bay == 1 && storey == 0;
            // The door reaches from 0.76 of the wall's height to the floor; a window has the same
            // top but stops at 0.3.
            const Box opening{-0.395 + 0.3 * bay, -high * 0.76, 0.19, high * (door ? 0.76 : 0.46)};
            canvas.fill(Path::rounded(opening),
                        seen(door ? mix(mood.ink, cinnabar, 0.25) : mix(gold, mood.sun, 0.2)));
            Path lattice = Path::rounded(opening);
            for (const double part : {0.25, 0.5, 0.75})
                lattice.move(opening.at(part, 0))
                    .line(opening.at(part, 1))
                    .move(opening.at(0, part))
                    .line(opening.at(1, part));
            canvas.stroke(lattice, post.darker(0.3 * (1 - haze)), 0.006);
        }
        // The columns are centred at -0.45, -0.15, 0.15 and 0.45: on the wall's ends and between
        // the openings.
        for (int column = 0; column < 4; ++column)
            canvas.fill(Path::rounded({-0.465 + 0.3 * column, -high, 0.03, high}), post);
        for (const double x : {-0.54, 0.54}) {
            canvas.stroke(Path().move({x, -high}).line({x, -high + 0.15}), line, 0.004);
            canvas.fill(Path::ellipse({x, -high + 0.08}, 0.028, 0.036), seen(cinnabar.lighter(0.12)));
        }
        // drawRoof expects the eaves at the origin, so it moves to the top of the wall first.
        canvas.place({0, -high});
        const double rise = storey == storeys - 1 ? 0.24 : 0.13;
        drawRoof(canvas, seen(mix(slate, mood.ink, 0.4)), line, rise);
        // Goes on to the ridge and shrinks, so the next storey stands on this roof at 0.8 of its
        // size. Two storeys rise to 0.05 + 0.36 + 0.13 + 0.8 * (0.27 + 0.24), about 0.95 of the
        // width.
        canvas.place({0, -rise}, 0.8);
    }
}

void drawBirds(Canvas& canvas, Colour colour, Point at, double size, Dice dice) {
    for (int bird = 0; bird < 6; ++bird) {
        // Each bird is placed from the one before, in steps that shrink with size, so the flock
        // trails off to the right. The sixth is about 0.66 of the first.
        at = at + Point{dice.between(1.4, 3.4), dice.between(-1.6, 1)} * size;
        const double lift = dice.between(0.15, 0.7);
        for (const double side : {-1.0, 1.0})
            canvas.fill(
                Path::brush({at, at + Point{side * 0.45, -lift * 0.8} * size, at + Point{side, -lift} * size},
                            size * 0.2,
                            0.9),
                colour);
        size *= 0.92;
    }
}
