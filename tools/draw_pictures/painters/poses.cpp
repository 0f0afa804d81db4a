#include "chance.h"
#include "person.h"

#include <stdexcept>

namespace {
Limb mix(Limb from, Limb to, double part) {
    return {std::lerp(from.upper, to.upper, part), std::lerp(from.lower, to.lower, part)};
}

Pose mix(const Pose& from, const Pose& to, double part) {
    Pose pose;
    for (const auto limb : {&Pose::nearArm, &Pose::farArm, &Pose::nearLeg, &Pose::farLeg})
        pose.*limb = mix(from.*limb, to.*limb, part);
    for (const auto value :
         {&Pose::weapon, &Pose::lean, &Pose::rise, &Pose::wind, &Pose::flutter, &Pose::toppled})
        pose.*value = std::lerp(from.*value, to.*value, part);
    return pose;
}

Pose standing(double time, const Look& look) {
    const double breath = wave(time);
    Pose pose{.nearArm = {-14 + breath, 10},
              .farArm = {8, 112 + 3 * breath},
              .nearLeg = {-7, 0},
              .farLeg = {8, -5},
              .weapon = -128,
              .rise = 0.8 * breath,
              .wind = 3,
              .flutter = time};
    if (look.weapon == "spear" || look.weapon == "staff" || look.weapon == "axe" || look.weapon == "bow") {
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

Pose walking(double time, const Look& look) {
    const auto leg = [](double turn) {
        return Limb{4 + 27 * wave(turn), -8 - 46 * std::max(0.0, wave(turn + 0.32))};
    };
    Pose pose = standing(0, look);
    pose.nearLeg = leg(time);
    pose.farLeg = leg(time + 0.5);
    pose.nearArm = {-16 - 16 * wave(time), pose.nearArm.lower > 90 ? 100.0 : 26};
    pose.farArm = {10 + 24 * wave(time), 48};
    pose.weapon = (pose.weapon < -90 ? -110 : pose.weapon < 0 ? -38 : 60) + 6 * wave(time);
    pose.lean = 6;
    pose.rise = -2.5 + 2.5 * wave(2 * time + 0.25);
    pose.wind = 12;
    pose.flutter = 2 * time;
    return pose;
}

// clang-format off
const std::map<std::string, Pose> keyPoses{
    //             near arm     far arm     near leg    far leg   weapon lean rise wind flutter toppled
    {"raised",   {{-150, -30}, {40, 60},   {-18, -6},  {20, -22},  -50,  -9,  -3,   0, 0.3}},
    {"cut",      {{48, 8},     {-50, 20},  {-36, -4},  {48, -52},  128,  15, -14,  16, 0.8}},
    {"drawn",    {{-62, 96},   {70, 20},   {-22, -14}, {22, -20},   90,  -6,  -5,   2, 0.2}},
    {"lunging",  {{96, 6},     {-60, 10},  {-42, -2},  {56, -62},   76,  14, -19,  18, 0.9}},
    {"high",     {{188, 20},   {150, 30},  {-8, -30},  {34, -60},  -70, -12,  14,  -3, 0.4}},
    {"low",      {{52, 10},    {40, 10},   {-30, -40}, {66, -84},   92,  30, -29,  12, 1}},
    {"wide",     {{-84, -6},   {84, 8},    {-28, -6},  {30, -24},  -84,   0,  -8,  20, 0.5}},
    {"calling",  {{-62, -22},  {118, 34},  {-10, -8},  {22, -38},  -55,  -4,   7,  15, 1}},
    {"crouched", {{-30, 20},   {30, 40},   {30, -84},  {56, -90}, -110,  22, -28,   5, 0.2}},
    {"soaring",  {{-58, -10},  {64, 30},   {-8, -36},  {52, -88}, -110,   5,   0,   9, 0.6}},
    {"reeling",  {{26, 40},    {52, 44},   {-12, -16}, {24, -10},  150, -17,  -4,  -9, 0.4}},
    {"thrown",   {{40, 30},    {70, 30},   {10, -30},  {34, -30},  140, -12, -20, -10, 0.7, 55}},
    {"lying",    {{-8, 20},    {20, 30},   {4, -8},    {14, -22},  170,  -3, -86,  -2, 1,   86}},
    {"tucked",   {{30, 70},    {50, 70},   {70, -120}, {84, -125}, -60,  48, -40,   6, 0}},
};

// From one key pose to another; "" is standing.
const std::map<std::string, std::pair<std::string, std::string>> motions{
    {"jump", {"crouched", "soaring"}}, {"fall", {"soaring", "soaring"}}, {"land", {"crouched", ""}},
    {"hurt", {"reeling", "reeling"}},  {"fly", {"reeling", "thrown"}},   {"lie", {"lying", "lying"}},
    {"rise", {"lying", ""}},           {"roll", {"tucked", "tucked"}},
    {"slash_begin", {"", "raised"}},   {"slash_hit", {"raised", "cut"}},     {"slash_end", {"cut", ""}},
    {"thrust_begin", {"", "drawn"}},   {"thrust_hit", {"drawn", "lunging"}}, {"thrust_end", {"lunging", ""}},
    {"smash_begin", {"", "high"}},     {"smash_hit", {"high", "low"}},       {"smash_end", {"low", ""}},
    {"spin_begin", {"", "wide"}},      {"spin_hit", {"wide", "lunging"}},    {"spin_end", {"lunging", ""}},
    {"cast_begin", {"", "drawn"}},     {"cast_hit", {"drawn", "calling"}},   {"cast_end", {"calling", ""}},
};
// clang-format on
} // namespace

Pose Pose::during(const std::string& action, double time, const Look& look) {
    if (action == "stand") return standing(time, look);
    if (action == "run" || action == "walk") return walking(time, look);

    const auto motion = motions.find(action);
    if (motion == motions.end()) throw std::runtime_error("there is no action \"" + action + "\"");
    const auto key = [&](const std::string& name) {
        return name.empty() ? standing(0, look) : keyPoses.at(name);
    };
    // The last drawing of a motion comes well before time 1, and should show where it leads.
    Pose pose = mix(key(motion->second.first), key(motion->second.second), ramp(-0.35, 0.7, time));
    if (action == "roll") pose.toppled = -360 * time;
    return pose;
}
