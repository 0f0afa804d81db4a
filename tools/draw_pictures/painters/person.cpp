/*
 * Draws a figure in side view from a Look, which says who it is, and a Pose, which holds its
 * angles and offsets. The Look constructor takes traits from the recipe and falls back on seeded
 * picks, a table of outfits or defaults that suit the kind. drawPerson sends beasts to drawBeast
 * and the rest to a Drawing made for that one call, which paints from back to front. Joints are
 * worked out from hanging angles, and cloth and hair share one wind and one ripple, so that
 * clothes follow the limbs and move together.
 */
#include "person.h"

#include "chance.h"
#include "shapes.h"

using namespace palette;

namespace {
// The pivot for toppling, turning and leaning. Heights are negative because y grows downward.
constexpr Point waist{0, -104};

// Keeps references to the canvas, look and pose, so it must not outlive them. draw() leaves the
// canvas moved; the Scope in drawPerson puts it back.
class Drawing {
public:
    Drawing(Canvas& canvas, const Look& look, const Pose& pose, double lineWidth)
        : canvas(canvas), look(look), pose(pose), line(lineWidth) {}

    void draw() {
        canvas.place(waist + Point{pose.step, -pose.rise}, 1, -pose.toppled);
        // Seen from the side it would be as thin as paper.
        const double facing = polar(pose.turn, 1).x;
        // Narrows the figure as it turns but stops at 0.45: a turn of 60 gives 0.725, 90 gives
        // 0.45 and 180 gives -1, the mirror image. copysign keeps the side that the body faces.
        canvas.stretch(std::copysign(0.45 + 0.55 * std::abs(facing), facing), 1);
        // Undoes the shift to the waist, so that the rest can use plain figure coordinates while
        // still turning about it.
        canvas.place(waist * -1);
        // The upper body is painted in two leaning groups, because legs and skirt stand between
        // them in depth and must not lean. The bow comes before the far arm so that the hand
        // closes over its grip.
        leaning([&] {
            if (look.cape.a > 0) cape();
            ribbons();
            looseHair();
            if (look.weapon == "bow") bow();
            arm(farShoulder(), pose.farArm, false);
        });
        leg(5, pose.farLeg);
        leg(-5, pose.nearLeg);
        skirt();
        leaning([&] {
            chest();
            belt();
            head();
            arm(nearShoulder(), pose.nearArm, true);
        });
    }

private:
    Canvas& canvas;
    const Look& look;
    const Pose& pose;
    const double line;

    // Turns only what the callback draws about the waist; the Scope then ends the lean. What is
    // drawn inside must use unleaned coordinates, or it would lean twice.
    template <class Draw> void leaning(Draw draw) {
        const Canvas::Scope scope(canvas);
        canvas.place(waist, 1, pose.lean);
        canvas.place(waist * -1);
        draw();
    }

    // The sway shared by cloth and hair: its strength is 1.2 in still air and 3.2 at a wind of 10
    // either way. A larger delay makes a point follow later, so that a wave seems to run along the
    // cloth.
    double ripple(double delay) const {
        return wave(pose.flutter - delay) * (1.2 + std::abs(pose.wind) * 0.2);
    }

    // A wide faint shadow with a thin darker crease on top of it.
    void fold(const std::vector<Point>& points, Colour cloth) {
        canvas.fill(Path::brush(points, 4), cloth.darker(0.6).faded(0.16));
        canvas.fill(Path::brush(points, line * 1.1), cloth.darker(0.7).faded(0.7));
    }

    // A piece of cloth with a border along one of its edges, and a cloud woven into it.
    void garment(const Path& outline, Colour colour, const Path& edge, Point cloud) {
        wash(canvas, outline, colour, 0);
        {
            // The clip keeps border, shading and cloud inside the cloth. It has to end before the
            // outline below, or half of that line would be cut away.
            const Canvas::Scope scope(canvas);
            canvas.clip(outline);
            canvas.stroke(outline, colour.darker(0.5).faded(0.16), 5);
            // Gold lies under a narrower band of sash colour, which leaves a gold rim of 0.9 on
            // each side. Where the edge runs along the outline, the clip removes the outer half.
            canvas.stroke(edge, gold, 8.4);
            canvas.stroke(edge, look.sash.darker(0.15), 6.6);
            canvas.place(cloud, 0.2);
            drawShape(canvas, "robe:cloud", {mix(colour, gold, 0.7).faded(0.8)});
        }
        canvas.stroke(outline, colour.darker(0.78), line);
    }

    // Something long and light that hangs from a point and is carried back by the wind.
    std::vector<Point> streaming(Point from, double length, double lightness, double delay = 0) const {
        // Returns five points, root first, a quarter of the length apart; callers pick them by
        // index. Wind of 10 and lightness 1 turn the first piece by -13 * 1.2 = -15.6 degrees
        // before the ripple, and negative is backwards. The added 3 gives cloth a slight trail
        // even in still air.
        std::vector<Point> points{from};
        constexpr double caught[] = {1.2, 0.6, 0.7, 1.6}; // by the wind, from root to tip
        for (int i = 1; i <= 4; ++i) {
            const double degrees =
                -(pose.wind + 3) * lightness * caught[i - 1] + ripple(delay + i * 0.2) * lightness * 1.3;
            points.push_back(points.back() + hanging(degrees, length / 4));
        }
        return points;
    }

    void cape() {
        // The outer edge is lighter than the inner one, 3.4 against 1.5, so wind opens the cape.
        // The outline goes down the outer edge, along the hem and back up the inner one.
        const auto outer = streaming({-17 * look.build, -144}, 122, 3.4, 0.1),
                   inner = streaming({10, -144}, 128, 1.5, 0.4);
        const Point dip = mix(outer.back(), inner.back(), 0.5) + Point{4, -12 + ripple(0.7)};
        const Path edge = Path().move(outer.back()).bend(dip, inner.back());
        garment(Path::through(outer).bend(dip, inner.back()).bend(inner[2], inner[0]).close(),
                look.cape,
                edge,
                outer[3] - Point{0, 14});
        fold({mix(outer[0], inner[0], 0.3), mix(outer[2], inner[2], 0.3), mix(outer[4], dip, 0.5)},
             look.cape);
    }

    void ribbons() {
        // The second ribbon is shorter and lighter, 55.5 long at 5.45 against 66 at 4.4, so the
        // two part in the wind.
        for (const double delay : {0.0, 0.35})
            wash(canvas,
                 Path::brush(streaming({-11, -104}, 66 - 30 * delay, 4.4 + 3 * delay, delay), 6, 0.5),
                 look.sash,
                 line);
    }

    void looseHair() {
        // Grey is judged by the red channel: the default for the old has 0.84, the other default
        // 0.11. It decides whether the fine strands are darker or lighter than the hair, so that
        // they show on both.
        const bool tail = look.hairStyle == "tail", grey = look.hair.r > 0.5;
        if (!tail && look.hairStyle != "long" && look.hairStyle != "loops") return;
        for (int lock = 0; lock < 4; ++lock) {
            // Locks of a tail share one root and get an extra point in front, back at the tie;
            // other styles start 4 apart. Later locks are shorter and stiffer, so the ends fan
            // out.
            auto points = streaming(tail ? Point{-19, -192} : Point{-13.0 + lock * 4, -174},
                                    84 - lock * 8,
                                    2.3 - lock * 0.4,
                                    lock * 0.12);
            if (tail) points.insert(points.begin(), {-6, -199});
            const Path outline = Path::brush(points, tail ? 12 : 17, 0.55);
            canvas.fill(outline, look.hair.darker(0.05 * lock));
            canvas.stroke(outline, look.hair.darker(0.6), line * 0.7);
            canvas.fill(Path::brush(points, 0.8), grey ? look.hair.darker(0.35) : look.hair.lighter(0.25));
        }
    }

    // An angle of 0 hangs straight down, and limb.lower counts from the line of the thigh: upper
    // 30 and lower -50 give a shin at -20. Skirt and legs both use these joints, which keeps the
    // cloth on the legs.
    Point kneeOf(double hip, Limb limb) const { return Point{hip, -92} + hanging(limb.upper, thighLength); }
    Point ankleOf(double hip, Limb limb) const {
        return kneeOf(hip, limb) + hanging(limb.upper + limb.lower, shinLength);
    }

    void leg(double hip, Limb limb) {
        // Stops 10 short of the ankle, along the shin, to leave room for the boot.
        const Path trousers = Path()
                                  .move({hip, -92})
                                  .line(kneeOf(hip, limb))
                                  .line(ankleOf(hip, limb) - hanging(limb.upper + limb.lower, 10));
        // The wider ink stroke goes underneath and shows as an outline of one line width on each
        // side.
        canvas.stroke(trousers, ink, 11 + 2 * line);
        canvas.stroke(trousers, look.lining.darker(0.25), 11);
        const Canvas::Scope scope(canvas);
        // Canvas turns run against hanging angles, hence the minus. With 0.8 the boot follows the
        // shin only in part and stays nearer to level.
        canvas.place(ankleOf(hip, limb), 1, -(limb.upper + limb.lower) * 0.8);
        drawShape(canvas, "robe:boot", {look.woman ? look.sash : slate.darker(0.3)}, line);
    }

    void skirt() {
        const Point nearAnkle = ankleOf(-5, pose.nearLeg), farAnkle = ankleOf(5, pose.farLeg);
        // The foremost knee, with room for its thickness; the front of the cloth is bent around
        // it.
        const double knee = std::max(kneeOf(-5, pose.nearLeg).x, kneeOf(5, pose.farLeg).x) + 11 * look.build;
        // Height of the hem in figure coordinates. A negative rise lowers the whole body, so the
        // hem is lifted by 0.6 of it: with a rise of -20 a hem of -17 becomes -29 and does not
        // sink into the ground.
        const double hem = (look.woman      ? -7
                            : look.armoured ? -30
                                            : -17) +
                           std::min(pose.rise, 0.0) * 0.6,
                     hip = 12.5 * look.build;
        const Point back{std::min(nearAnkle.x, farAnkle.x) * 0.6 - 19 * look.build - pose.wind * 0.9 +
                             ripple(0.3),
                         hem - pose.wind * 0.5};
        // The front stays at least 3 ahead of the knee, even when both feet are far back.
        const Point front{std::max(knee + 3, std::max(nearAnkle.x, farAnkle.x) * 0.7 + 14), hem - 1};
        // Runs from 0 at the back to 1 at the front; 1.02 reaches slightly beyond. raised lifts
        // the point, so that upper layers end above lower ones.
        const auto onHem = [&](double part, double raised) {
            return mix(back, front, part) + Point{0, 4 * wave(part / 2) + ripple(part * 1.5) * 0.6 - raised};
        };
        // Gives only the bottom edge, and from may be greater than to. Callers go on from its last
        // point up to the hips and close the shape.
        const auto panel = [&](double from, double to, double raised) {
            return Path::through({onHem(from, raised),
                                  onHem(std::lerp(from, to, 0.33), raised),
                                  onHem(std::lerp(from, to, 0.66), raised),
                                  onHem(to, raised)});
        };
        const Point leftHip{-hip, -106}, rightHip{hip, -106}, parting{5, -106};

        // The lining goes first and spans almost the whole hem. The robe panels end 8 and 6 higher
        // and leave a gap between 0.5 and 0.84, where it shows.
        wash(canvas,
             panel(0.04, 0.97, 0)
                 .bend({knee - 2, -66}, rightHip)
                 .line(leftHip)
                 .bend({-hip - 6, -66}, onHem(0.04, 0))
                 .close(),
             look.lining,
             line);
        for (const double part : {0.55, 0.66, 0.77})
            fold({{part * 12 - 2, -92}, mix({6, -92}, onHem(part, 0), 0.55) + Point{1, 0}, onHem(part, 1)},
                 look.lining.lighter(0.3));

        // The edge is hem and opening together, up to the parting. It is copied for the full
        // outline, because garment borders the edge alone and leaves the side at the hip plain.
        Path edge = panel(1.02, 0.84, 8).bend({knee * 0.6, -66}, parting);
        // The cloud at x 200 falls outside this narrow panel and is clipped away.
        garment(Path(edge).line(rightHip).bend({knee + 1, -66}, onHem(1.02, 8)).close(),
                look.robe.darker(0.1),
                edge,
                {200, 0});
        // The near panel comes second, to lie over the far one where they meet at the parting.
        edge = panel(0, 0.5, 6).bend({knee * 0.2, -62}, parting);
        garment(Path(edge).line(leftHip).bend({-hip - 8, -66}, onHem(0, 6)).close(),
                look.robe,
                edge,
                onHem(0.1, 30));
        for (const double part : {0.12, 0.3})
            fold({{-hip + part * 36, -100},
                  mix({-hip + part * 36, -100}, onHem(part, 0), 0.5) + Point{1.5, 0},
                  onHem(part, 14)},
                 look.robe);
    }

    void chest() {
        // The neck goes first, so that chest and collar cover its lower end.
        wash(canvas, Path::rounded({-2.5, -154, 10, 20}, 3), look.skin.darker(0.08), line * 0.7);
        const Canvas::Scope scope(canvas);
        // Widens the chest about x 2.5 instead of 0: with a build of 1.35 a point at 12.5 moves to
        // 16, while 2.5 stays put.
        canvas.place({2.5, 0});
        canvas.stretch(look.build, 1);
        canvas.place({-2.5, 0});
        drawShape(canvas, "robe:chest", {look.robe, look.lining}, line);
        drawShape(canvas, "robe:collar", {look.sash.darker(0.1), look.lining}, line * 0.8);
        if (look.armoured) drawShape(canvas, "robe:armour", {slate, look.sash}, line);
    }

    void belt() {
        const Canvas::Scope scope(canvas);
        canvas.stretch(look.build, 1);
        // The cord is drawn before the belt, which hides its upper end. The tassel starts at the
        // cord's last point with a later delay, so it swings after it.
        const auto cord = streaming({6, -102}, 26, 1.1, 0.5);
        canvas.stroke(Path::through(cord), cinnabar, 0.9);
        canvas.fill(Path::brush(streaming(cord.back(), 15, 1.6, 0.8), 3.4), cinnabar);
        wash(canvas, Path::circle(cord[3], 3.2), jade.lighter(0.35), line * 0.7);
        drawShape(canvas, "robe:belt", {look.sash}, line);
    }

    // Twist moves the shoulders in opposite directions: at 1 the near one goes from -14 to 8 and
    // the far one from 13 to -9, both times the build.
    Point nearShoulder() const { return {(-14 + 22 * pose.twist) * look.build, -137}; }
    Point farShoulder() const { return {(13 - 22 * pose.twist) * look.build, -138}; }

    static Point elbowOf(Point shoulder, Limb limb) { return shoulder + hanging(limb.upper, 26); }
    // The forearm angle counts from the upper arm, as in the legs. bow() relies on this for both
    // hands, so string, grip and drawn arms meet.
    static Point handOf(Point shoulder, Limb limb) {
        return elbowOf(shoulder, limb) + hanging(limb.upper + limb.lower, 27);
    }

    // The one weapon of the far hand: the near one draws its string.
    void bow() {
        const Point grip = handOf(farShoulder(), pose.farArm);
        // For a bow, pose.weapon is the direction of aim, and down runs along the bow at right
        // angles to it.
        const Point ahead = polar(pose.weapon, 1), down = ahead.across();
        // The tips fall back behind the grip as the string is pulled, from 12 at no strain to 24
        // at a strain of 1.
        const double bent = 12 + 12 * pose.strain;
        const Point top = grip - ahead * bent - down * 58, bottom = grip - ahead * bent + down * 58;
        // Above a strain of 0.2 the string is pulled to the near hand; below it the string runs
        // straight between the tips. The same limit decides further down whether there is an
        // arrow.
        const Point nock = pose.strain > 0.2 ? handOf(nearShoulder(), pose.nearArm) : mix(top, bottom, 0.5);
        canvas.stroke(Path().move(top).line(nock).line(bottom), ink.faded(0.8), 1);

        Path limbs;
        for (const Point tip : {top, bottom}) {
            const Point along = tip - (grip - ahead * bent);
            limbs.move(grip).curve(
                grip + along * 0.5 + ahead * 12, tip - along * 0.2, tip + along * 0.1 + ahead * 2);
        }
        canvas.stroke(limbs, ink, 3.4 + 2 * line);
        canvas.stroke(limbs, ochre.darker(0.2), 3.4);
        if (pose.strain <= 0.2) return;

        const Canvas::Scope scope(canvas);
        // Aims the arrow from the near hand at the grip and not along pose.weapon, so that it
        // rests on both hands whatever the arms do.
        canvas.place(nock, 1, std::atan2(grip.y - nock.y, grip.x - nock.x) * 180 / pi);
        // Brings the point 2, 50 of the arrow drawing onto the string.
        canvas.place({-2, -50});
        drawShape(canvas, "arrow_shaft", {}, line);
    }

    // armed marks the near arm, which holds the weapon, unless that is a bow, and wears the
    // lighter cloth. Weapon, hand, sleeve and pauldron follow in that order: the fist closes over
    // the handle and the sleeve covers the wrist.
    void arm(Point shoulder, Limb limb, bool armed) {
        const double degrees = limb.upper + limb.lower;
        const Point elbow = elbowOf(shoulder, limb), hand = handOf(shoulder, limb),
                    wrist = hand - hanging(degrees, 4);
        if (armed && look.weapon != "none" && look.weapon != "bow") {
            const Canvas::Scope scope(canvas);
            canvas.place(hand, 1, pose.weapon);
            drawShape(canvas, "weapon:" + look.weapon, {look.robe, look.sash}, line);
        }
        {
            const Canvas::Scope scope(canvas);
            canvas.place(hand, 1, -degrees);
            drawShape(
                canvas, armed || look.armoured ? "hand:fist" : "hand:pointing", {look.skin}, line * 0.7);
        }

        const Point behindUpper = (elbow - shoulder).across(), behindLower = (wrist - elbow).across();
        // The average of both sides lets the sleeve turn at the elbow without a step between its
        // two halves.
        const Point behindElbow = (behindUpper + behindLower) * 0.5;
        // How loosely the sleeve hangs. Its tip drops 15 * 21 / 20 = 15.75 for a woman, but only
        // 2.25 in armour; wind pushes a wide sleeve further too.
        const double drape = look.armoured ? 3 : look.woman ? 21 : 16;
        const Point cuff = wrist - behindLower * 5;
        const Point tip =
            wrist + behindLower * (4 + drape * 0.6) + Point{ripple(0.2) - pose.wind * 0.3, 15} * (drape / 20);
        const Path opening = Path().move(cuff).bend(mix(cuff, tip, 0.4) + hanging(degrees, 2), tip);
        // From the hanging tip the outline runs along the back to the elbow and shoulder, rounds
        // the shoulder and returns along the front. close() joins it to the cuff, where the
        // opening began.
        const Path sleeve = Path(opening)
                                .curve(tip + (elbow - wrist) * 0.5 + behindLower * (drape * 0.2),
                                       elbow + behindElbow * (9 + drape * 0.3) + Point{0, drape * 0.3},
                                       elbow + behindElbow * 9)
                                .line(shoulder + behindUpper * 6)
                                .curve(shoulder + behindUpper * 5 - hanging(limb.upper, 8),
                                       shoulder - behindUpper * 6 - hanging(limb.upper, 8),
                                       shoulder - behindUpper * 6)
                                .line(elbow - behindElbow * 6)
                                .close();
        const Colour cloth = armed ? look.robe.lighter(0.05) : look.robe.darker(0.14);
        garment(sleeve, cloth, opening, mix(elbow, tip, 0.5) - Point{10, 8});
        fold({elbow - behindElbow * 5, elbow + behindElbow * 1 + hanging(degrees, 4), mix(elbow, tip, 0.62)},
             cloth);
        if (look.armoured) {
            const Canvas::Scope scope(canvas);
            canvas.place(shoulder, 1, -limb.upper * 0.6);
            drawShape(canvas, "robe:pauldron", {slate}, line);
        }
    }

    void head() {
        const Canvas::Scope scope(canvas);
        // Takes back half of the lean: with a body at 20 degrees the head stands at 10. From here
        // on the coordinates count from the face.
        canvas.place(faceCentre, 0.92, -pose.lean * 0.5);
        const Tints hair{look.hair, look.sash};
        const bool bald = look.hairStyle == "bald";
        // These hats replace the hairstyle with the plain skull, so that no knot or loop pokes
        // through. looseHair() does not look at the hat, so long hair still hangs out below.
        const bool covered = look.hat == "straw" || look.hat == "helmet" || look.hat == "scholar";
        if (!bald) drawShape(canvas, covered ? "hair:skull" : "hair:" + look.hairStyle, hair, line);
        drawShape(canvas, "face:skin", {look.skin}, line * 0.8);
        drawShape(canvas,
                  look.fierce  ? "face:fierce"
                  : look.woman ? "face:woman"
                               : "face:man",
                  {look.hair, look.skin},
                  line);
        if (look.beard != "none") drawShape(canvas, "beard:" + look.beard, hair, line);
        // The front hair must follow skin, face and beard to fall over the forehead; the hat comes
        // last, over the hair.
        drawShape(canvas, bald ? "hair:bald" : look.woman ? "hair:parted" : "hair:swept", hair, line);
        if (!bald && look.hairStyle != "knot")
            canvas.fill(Path::brush(streaming({-14, -4}, look.woman ? 44 : 30, 0.7), 4, 0.9), look.hair);
        if (look.hat != "none") drawShape(canvas, "hat:" + look.hat, {look.robe, look.sash}, line);
    }
};
} // namespace

Look::Look(const Recipe& recipe) {
    using Choices = std::vector<const char*>;
    // Robe and sash that go together.
    static const std::pair<const char*, const char*> outfits[] = {{"indigo", "gold-15"},
                                                                  {"white-6", "azure-20"},
                                                                  {"cinnabar", "ink"},
                                                                  {"teal", "ochre"},
                                                                  {"plum", "rose"},
                                                                  {"slate", "cinnabar"},
                                                                  {"jade+15", "teal"},
                                                                  {"ochre", "wood"},
                                                                  {"rose+20", "plum"},
                                                                  {"azure+20", "indigo"},
                                                                  {"ink+8", "amber"},
                                                                  {"moss", "wood-20"}};
    // A value in the recipe wins and is not checked against the choices. Otherwise the seed and
    // the key together seed the dice, so adding a trait does not change the others. Repeating a
    // choice raises its odds: two of the six kinds are "man".
    const auto pick = [&](const char* key, const Choices& choices) {
        return recipe.text(key, Dice(hashOf(recipe.text("seed") + key)).oneOf(choices));
    };

    // 5 shares no factor with the 12 outfits, so 12 seeds in a row give 12 different ones: seed 1
    // takes entry 5, seed 2 entry 10, seed 12 entry 0 again. The seed must not be negative, as it
    // is cast to an unsigned type.
    const auto outfit = outfits[size_t(recipe.number("seed")) * 5 % std::size(outfits)];
    const std::string kind = pick("kind", {"man", "man", "woman", "woman", "elder", "warrior"});
    // "beast" and "brute" are not among the choices above, so they come only from a recipe that
    // names them.
    beast = kind == "beast";
    woman = kind == "woman";
    fierce = kind == "brute";
    // Brutes count as armoured too, which is why the choices below ask for fierce before armoured.
    armoured = fierce || kind == "warrior";
    const bool old = kind == "elder";
    build = recipe.number("build", woman ? 0.92 : fierce ? 1.35 : armoured ? 1.18 : 1.06);
    robe = colourNamed(recipe.text("robe", outfit.first));
    sash = colourNamed(recipe.text("sash", outfit.second));
    lining = recipe.colour("lining", fierce ? slate : paper.lighter(0.4));
    // Without a cape in the recipe this is none, and draw() skips a cape whose alpha is 0.
    cape = recipe.colour("cape", none);
    hair = recipe.colour("hairColour", old ? rgb(0xd5d6d8) : rgb(0x1d1c26));
    skin = recipe.colour("skin", mix(colourNamed("skin"), ochre, woman ? 0 : fierce ? 0.5 : 0.14));
    hairStyle = pick("hair",
                     woman    ? Choices{"loops", "buns", "long", "tail"}
                     : fierce ? Choices{"bald", "knot", "tail"}
                              : Choices{"knot", "tail", "long"});
    beard = pick("beard",
                 old      ? Choices{"long"}
                 : fierce ? Choices{"full", "none"}
                 : woman  ? Choices{"none"}
                          : Choices{"none", "none", "short"});
    hat = pick("hat",
               woman      ? Choices{"flower", "pin"}
               : fierce   ? Choices{"band", "mask", "none"}
               : armoured ? Choices{"band", "helmet"}
                          : Choices{"none", "none", "straw", "scholar"});
    // No list holds "bow" or "none": a recipe has to ask for an archer or for empty hands.
    weapon = pick("weapon",
                  woman      ? Choices{"fan", "sword", "flute"}
                  : old      ? Choices{"staff", "scroll"}
                  : armoured ? Choices{"spear", "sabre", "axe"}
                             : Choices{"sword", "sword", "fan"});
}

void drawPerson(Canvas& canvas, const Look& look, const Pose& pose, double lineWidth) {
    // Both branches may move the canvas freely; the caller gets it back as it was.
    const Canvas::Scope scope(canvas);
    if (look.beast) drawBeast(canvas, look, pose, lineWidth);
    else Drawing(canvas, look, pose, lineWidth).draw();
}
