// How people and beasts move: key poses, and the motions and moves that lead through them.
#include "chance.h"
#include "person.h"

#include <stdexcept>

namespace {
Limb mix(Limb from, Limb to, double part) {
    return {std::lerp(from.upper, to.upper, part), std::lerp(from.lower, to.lower, part)};
}

// Takes the numbers straight from one pose to the other, as they are written. `flutter` is not in
// the list: it runs with `part`, so cloth and hair ripple even between two equal poses, as in
// "fall". A new field of `Pose` has to be added here by hand, or it drops to its default in mixed
// poses.
Pose mix(const Pose& from, const Pose& to, double part) {
    Pose pose;
    for (const auto limb : {&Pose::nearArm, &Pose::farArm, &Pose::nearLeg, &Pose::farLeg})
        pose.*limb = mix(from.*limb, to.*limb, part);
    for (const auto value : {&Pose::weapon,
                             &Pose::lean,
                             &Pose::rise,
                             &Pose::wind,
                             &Pose::twist,
                             &Pose::step,
                             &Pose::turn,
                             &Pose::strain,
                             &Pose::toppled})
        pose.*value = std::lerp(from.*value, to.*value, part);
    pose.flutter = part * 0.7;
    return pose;
}

// Between blows nothing goes the long way round.
Pose mixDirectly(Pose from, const Pose& to, double part) {
    // Shifts the starting angle by whole turns until it is within 180 of the goal. At the end of
    // "slash" a blade goes from 150 to the -128 of standing: the difference of 278 becomes -82, so
    // it starts from -210 and has 82 degrees to go. A `turn` of 360 becomes 0 in the same way, and
    // nobody spins back after "wide".
    for (const auto angle : {&Pose::weapon, &Pose::turn})
        from.*angle = to.*angle + std::remainder(from.*angle - to.*angle, 360);
    return mix(from, to, part);
}

// Lowers the body by as much as its bent legs are short, so that `rise` counts from the ground.
Pose planted(Pose pose) {
    const auto depth = [](Limb leg) {
        return (hanging(leg.upper, thighLength) + hanging(leg.upper + leg.lower, shinLength)).y;
    };
    // The foot that hangs lower carries the body; straight legs would reach 44 + 42 = 86. In
    // "buried" the near foot hangs 36 below the hip and the far one 46, so the body sinks by 40
    // and the far foot meets the ground.
    pose.rise -= thighLength + shinLength - std::max(depth(pose.nearLeg), depth(pose.farLeg));
    return pose;
}

Pose walking(double time, const Look& look) {
    // The thigh swings between -23 and 31. The knee only bends backwards, from -8 to -54 at most,
    // and only while its own wave is above 0. The lead of 0.32 puts that bend into the thigh's
    // swing forwards, where the foot has to clear the ground.
    const auto leg = [](double turn) {
        return Limb{4 + 27 * wave(turn), -8 - 46 * std::max(0.0, wave(turn + 0.32))};
    };
    Pose pose = Pose::standing(0, look);
    pose.nearLeg = leg(time);
    pose.farLeg = leg(time + 0.5);
    // Two dips in each turn, one for the step of either leg, and lowest when the legs are furthest
    // apart.
    pose.rise = -2.5 + 2.5 * wave(2 * time + 0.25);
    pose.wind = 12;
    pose.flutter = 2 * time;
    if (look.beast) {
        // Legs that stand diagonally opposite move together, as in a trot.
        pose.nearArm = pose.farLeg;
        pose.farArm = pose.nearLeg;
        return pose;
    }
    // Each arm swings against the leg of its own side. A forearm that standing holds up, at 112
    // with a fan, scroll or flute, stays up at 100; otherwise it hangs at 26.
    pose.nearArm = {-16 - 16 * wave(time), pose.nearArm.lower > 90 ? 100.0 : 26};
    pose.farArm = {10 + 24 * wave(time), 48};
    // Goes by the angle that standing has given: -128 becomes -110, the -7 of a spear, staff or
    // axe becomes -38, and the 58 of a fan becomes 60.
    pose.weapon = look.weapon == "bow" ? 20 : (pose.weapon < -90 ? -110 : pose.weapon < 0 ? -38 : 60);
    pose.weapon += 6 * wave(time);
    pose.lean = 6;
    return pose;
}

// clang-format off
const std::map<std::string, Pose> keyPoses{
    //              near arm     far arm      near leg    far leg   weapon lean rise wind twist step turn strain toppled
    {"crouched",  {{-30, 20},   {30, 40},    {30, -84},  {56, -90}, -110,  22, -28,   5}},
    {"soaring",   {{-58, -10},  {64, 30},    {-8, -36},  {52, -88}, -110,   5,   0,   9}},
    {"reeling",   {{26, 40},    {52, 44},    {-12, -16}, {24, -10},  150, -20,  -4,  -9,  0,   -8,   0,  0.4}},
    {"thrown",    {{40, 30},    {70, 30},    {10, -30},  {34, -30},  140, -12, -30, -10,  0,    0,   0,  0.6,  68}},
    {"lying",     {{-8, 20},    {20, 30},    {4, -8},    {14, -22},  170,  -3, -86,  -2,  0,    0,   0,  0,    86}},
    {"tucked",    {{30, 70},    {50, 70},    {70, -120}, {84, -125}, -60,  48, -40,   6}},

    // From here on `rise` is the height of the feet. With a blade:
    {"raised",    {{195, 35},   {60, 40},    {-14, -26}, {26, -14},  -78, -14,   0,   0, -0.1, -10}},
    {"cut",       {{98, 0},     {-55, -10},  {-44, 0},   {62, -62},   88,  20,   0,  20,  1,    22}},
    {"spent",     {{38, 0},     {-75, -10},  {-46, 0},   {68, -74},  150,  28,   0,   8,  1,    24}},
    {"trailing",  {{-35, -12},  {62, 50},    {-34, -24}, {58, -84},  226,  26,   0,   6,  0,     4}},
    {"ripped",    {{112, 10},   {-45, -10},  {-30, -6},  {24, -14},   52,  -4,   8,  18,  1,    20}},
    {"skyward",   {{190, 12},   {70, 10}  ,  {-8, -20},  {52, -84},  -16, -13,  14,   6, -0.3,  16}},
    {"high",      {{192, 28},   {178, 36},   {-6, -70},  {56, -96},  -92, -16,  30,  -4, -0.2,  -2}},
    {"low",       {{100, 4},    {92, 14},    {-34, -52}, {80, -88},   72,  34,   0,  22,  0.8,  26}},
    {"buried",    {{84, 0},     {76, 10},    {-34, -56}, {84, -94},   78,  40,   0,   4,  0.8,  26}},

    // With a fan:
    {"veiled",    {{14, 112},   {-40, -20},  {-8, -34},  {18, -8},   -24, -10,   0,   2,  0.3,  -8}},
    {"flicked",   {{116, -4},   {-66, -14},  {-52, -22}, {26, -30},   66,  22,   0,  22,  1,    24}},
    {"poised",    {{128, -10},  {-52, -24},  {-70, -40}, {14, -16},   42,  28,   0,  12,  1,    24}},
    {"curtsy",    {{-56, -14},  {50, 76},    {10, -78},  {52, -92},  244,  20,   0,   4,  0,     2}},
    {"crane",     {{108, 18},   {-82, -16},  {-4, -4},   {84, -104},  38,  -4,  14,  18,  1,    18}},
    {"wings",     {{206, 10},   {110, 20},   {-6, -10},  {72, -112}, -26, -12,  18,   7, -0.2,  14}},
    {"tiptoe",    {{172, 30},   {70, 80},    {-3, -4},   {48, -108}, -30,  -5,  14,   8,  0,     0, -150}},
    {"swooping",  {{124, 0},    {-84, -10},  {-62, -4},  {76, -84},   62,  32,   0,  26,  1,    28}},

    // With a pole:
    {"drawn",     {{-64, 62},   {44, 34},    {-10, -48}, {36, -18},   96,  -8,   0,   2, -0.2, -14}},
    {"lunging",   {{104, 2},    {-30, 96},   {-50, 0},   {66, -66},   74,  17,   0,  22,  1,    26}},
    {"holding",   {{86, 14},    {-24, 92},   {-46, 0},   {62, -66},   80,  13,   0,   8,  0.9,  24}},
    {"dipped",    {{-24, 40},   {36, 30},    {-24, -44}, {54, -70},  124,  10,   0,   4,  0,    -4}},
    {"heaved",    {{96, 34},    {10, 90},    {-34, -4},  {36, -28},   52,  -4,   0,  18,  1,    20}},
    {"hoisted",   {{100, 40},   {30, 96},    {-20, -14}, {24, -12},    8, -13,   0,   5,  0.8,  14}},
    {"vaulting",  {{214, -10},  {84, 30},    {-24, -84}, {70, -104}, 112,  -6,  44,  -4, -0.3,  -6}},
    {"driven",    {{96, 0},     {-40, 100},  {-58, -10}, {80, -88},   76,  32,   0,  26,  1,    30}},

    // With anything:
    {"coiled",    {{52, 96},    {-50, 40},   {-22, -44}, {44, -70},  -70,  12,   0,  -4,  0.9}},
    {"wide",      {{92, 0},     {-90, -4},   {-32, -4},  {38, -32},   88,   3,   3,  28,  1,     0, 360}},
    {"chambered", {{-40, 70},   {60, 80},    {36, -100}, {4, -16},  -120,   8,   0,   0}},
    {"kicking",   {{-84, -10},  {70, 80},    {104, -4},  {-6, -36}, -104, -26,  26,  24,  0,     6, 360}},
    {"braced",    {{-54, 30},   {44, 92},    {-36, -34}, {64, -96},  230,  30,   0,  -3,  0,   -14}},
    {"charging",  {{-38, -14},  {92, 70},    {-58, -12}, {62, -84},  222,  44,   5,  34,  0,    18}},
    {"gathering", {{204, 10},   {130, 30},   {-10, -8},  {16, -12},  -12, -11,   4,  -3,  0,    -6}},
    {"calling",   {{74, 20},    {100, 6},    {-34, -4},  {44, -44},   42,  12,   0,  20,  0.4,  12}},
    {"aiming",    {{-104, 196}, {88, 4},     {-22, -8},  {26, -16},    0,  -4,   0,   2,  0,    -2,   0,  1}},
    {"loosed",    {{-96, 20},   {92, 0},     {-22, -8},  {26, -16},    6,  -7,   0,  12,  0,    -6,   0, -1}},

    // A beast's, whose `rise` is that of its body, and whose `twist` stretches the neck:
    {"cowering",  {{-34, 150},  {-24, 140},  {30, -90},  {38, -96},    0,  11, -40,  22,  1,   -22,   0,  0.35}},
    {"springing", {{62, 30},    {50, 50},    {-52, -20}, {-42, -30},   0, -13,  26,  30,  1,    44,   0,  1}},
    {"biting",    {{26, 4},     {14, 6},     {-36, -20}, {-22, -30},   0,   8,  -6,  14,  1,    52}},
    {"rearing",   {{50, -70},   {62, -60},   {22, -30},  {30, -34},    0, -38,  26,  -6,  0,   -14,   0,  0.9}},
    {"pinning",   {{34, 30},    {24, 40},    {-30, -10}, {-20, -16},   0,  15, -14,  34,  1,    30,   0,  0.8}},
};

// In both tables "" is standing.
const std::map<std::string, std::pair<std::string, std::string>> motions{
    {"jump", {"crouched", "soaring"}}, {"fall", {"soaring", "soaring"}}, {"land", {"crouched", ""}},
    {"hurt", {"reeling", "reeling"}},  {"fly", {"reeling", "thrown"}},   {"lie", {"lying", "lying"}},
    {"rise", {"lying", ""}},           {"roll", {"tucked", "tucked"}},
};

// A move gives three actions: "slash_begin" winds up, "slash_hit" stretches, "slash_end" follows through.
struct Move {
    // The strings are names of key poses. `after` is where "begin" starts from: "upcut" has "cut",
    // the pose in which "slash_hit" stops, so the one can follow the other without a jump.
    std::string after, woundUp, stretched, followedThrough;
};
const std::map<std::string, Move> moves{
    {"slash",   {"",        "raised",    "cut",       "spent"}},
    {"upcut",   {"cut",     "trailing",  "ripped",    "skyward"}},
    {"smash",   {"",        "high",      "low",       "buried"}},
    {"flick",   {"",        "veiled",    "flicked",   "poised"}},
    {"flutter", {"flicked", "curtsy",    "crane",     "wings"}},
    {"swoop",   {"crane",   "tiptoe",    "swooping",  "poised"}},
    {"thrust",  {"",        "drawn",     "lunging",   "holding"}},
    {"heave",   {"holding", "dipped",    "heaved",    "hoisted"}},
    {"dive",    {"heaved",  "vaulting",  "driven",    "driven"}},
    {"spin",    {"",        "coiled",    "wide",      "wide"}},
    {"kick",    {"",        "chambered", "kicking",   "coiled"}},
    {"charge",  {"",        "braced",    "charging",  "trailing"}},
    {"cast",    {"",        "gathering", "calling",   "calling"}},
    {"shoot",   {"",        "aiming",    "loosed",    "loosed"}},
    {"bite",    {"",        "cowering",  "springing", "biting"}},
    {"pounce",  {"",        "rearing",   "pinning",   "biting"}},
};
// clang-format on

Pose keyPose(const std::string& name, const Look& look) {
    // Standing is taken at time 0 and for this look, so that moves start and end in the stance
    // that goes with the weapon. For a name that is not in the table `at` throws
    // `std::out_of_range`.
    return name.empty() ? Pose::standing(0, look) : keyPoses.at(name);
}

Pose during(const Move& move, const std::string& phase, double progress, const Look& look) {
    const Pose woundUp = keyPose(move.woundUp, look), stretched = keyPose(move.stretched, look);
    // The wind-up is reached early and held, for that is what the other side has to see.
    if (phase == "begin") return mixDirectly(keyPose(move.after, look), woundUp, ramp(-0.2, 0.85, progress));
    // The stretch is complete after 0.625 of the hit, or after a quarter of it in a spin. This
    // needs `mix`, as a blow has to sweep the way the table says: in "flutter" the weapon goes
    // from 244 down to 38, and `mixDirectly` would send it round the other side.
    if (phase == "hit") {
        const bool spins = stretched.turn != 0;
        Pose pose = mix(woundUp, stretched, std::min(1.0, progress * (spins ? 4 : 1.6)));
        // Spreads the turn evenly over the whole hit, where mixing alone would finish it in the
        // first quarter. Halfway through, "wide" has turned 180 of its 360.
        if (spins) pose.turn = stretched.turn * progress;
        return pose;
    }
    if (phase != "end") throw std::runtime_error("a move has no \"" + phase + "\"");
    // The follow-through is held for about the first third. The ramp ends at 1.2, so at progress 1
    // the figure is still a little short of standing.
    return mixDirectly(keyPose(move.followedThrough, look), keyPose("", look), ramp(0.34, 1.2, progress));
}
} // namespace

Pose Pose::standing(double time, const Look& look) {
    const double breath = wave(time);
    Pose pose{.nearArm = {-14 + breath, 10},
              .farArm = {8, 112 + 3 * breath},
              .nearLeg = {-7, 0},
              .farLeg = {8, -5},
              .weapon = -128,
              .rise = 0.8 * breath,
              .wind = 3,
              .flutter = time};
    // Asked before the weapons, so a beast stands on all fours whatever its look names. A weapon
    // that none of the branches knows keeps the -128 from above, pointing backwards and down.
    if (look.beast) {
        pose.nearArm = pose.nearLeg;
        pose.farArm = pose.farLeg;
    } else if (look.weapon == "bow") {
        pose.farArm = {16, 34 + 2 * breath};
        pose.weapon = 14;
    } else if (look.weapon == "spear" || look.weapon == "staff" || look.weapon == "axe") {
        pose.nearArm = {-22 + breath, 4};
        pose.farArm = {14, 20 + 2 * breath};
        pose.weapon = -7;
    } else if (look.weapon == "fan" || look.weapon == "scroll" || look.weapon == "flute") {
        pose.nearArm = {-12, 112 + 2 * breath};
        pose.farArm = {12, 14};
        pose.weapon = 58 + 5 * breath;
    } else if (look.weapon == "none") {
        pose.nearArm = {-10, 84 + breath};
        pose.farArm = {12, -62};
    }
    return pose;
}

Pose Pose::of(const Recipe& recipe, const Look& look) {
    const std::string action = recipe.text("action", "stand");
    if (action == "stand") return standing(recipe.time(), look);
    if (action == "run" || action == "walk") return walking(recipe.time(), look);

    if (const auto motion = motions.find(action); motion != motions.end()) {
        const auto& [from, to] = motion->second;
        // Where both names are the same the body holds still and only the flutter goes on. These
        // poses are not passed through `planted`, so their `rise` has to allow for bent legs
        // already, as the -28 of "crouched" does.
        Pose pose = mixDirectly(keyPose(from, look), keyPose(to, look), ramp(0, 1.1, recipe.progress()));
        // Negative, as `toppled` counts backwards: the body rolls forwards, once round for each
        // unit of time.
        if (action == "roll") pose.toppled = -360 * recipe.time();
        return pose;
    }

    // Without a "_" this is `npos`. The whole action is then looked up as the move, and since
    // `npos + 1` wraps round to 0 it is also taken as the phase, so a plain "slash" ends in the
    // error about phases.
    const size_t joint = action.find('_');
    const auto move = moves.find(action.substr(0, joint));
    if (move == moves.end()) throw std::runtime_error("there is no action \"" + action + "\"");
    const Pose pose = during(move->second, action.substr(joint + 1), recipe.progress(), look);
    // Planting comes after the mixing and uses the legs of this very frame. Key poses planted
    // beforehand would let the feet sink or float in between, because the depth of a foot does not
    // change evenly with the angles of its leg.
    return look.beast ? pose : planted(pose);
}
