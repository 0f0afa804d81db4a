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
              .farArm = {14, 62 + 2 * breath},
              .nearLeg = {-7, 0},
              .farLeg = {8, -5},
              .weapon = 232,
              .rise = 0.8 * breath,
              .wind = 3,
              .flutter = time};
    if (look.weapon == "spear" || look.weapon == "staff" || look.weapon == "axe") {
        pose.nearArm = {-22 + breath, 4};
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
    pose.weapon = (pose.weapon > 180 ? 250 : pose.weapon < 0 ? -38 : 60) + 6 * wave(time);
    pose.lean = 6;
    pose.rise = -2.5 + 2.5 * wave(2 * time + 0.25);
    pose.wind = 12;
    pose.flutter = 2 * time;
    return pose;
}

constexpr Pose woundUp{{-150, -30}, {40, 60}, {-18, -6}, {20, -22}, -50, -9, -3, 0, 0.3};
constexpr Pose lunging{{78, 8}, {-50, 20}, {-36, -4}, {48, -52}, 100, 15, -14, 16, 0.8};
constexpr Pose summoning{{-62, -22}, {118, 34}, {-10, -8}, {22, -38}, -55, -4, 7, 15, 1};
constexpr Pose recoiling{{26, 40}, {52, 44}, {-12, -16}, {24, -10}, 150, -17, -4, -9, 0.4};
constexpr Pose lying{{-8, 20}, {20, 30}, {4, -8}, {14, -22}, 170, -3, 0, -2, 1, 86};
} // namespace

Pose Pose::during(const std::string& action, double time, const Look& look) {
    if (action == "stand") return standing(time, look);
    if (action == "walk") return walking(time, look);

    const Pose rest = standing(0, look);
    const auto thereAndBack = [&](const Pose& pose, double from, double to) {
        return mix(rest, pose, ramp(-0.1, from, time) * ramp(1.1, to, time));
    };
    if (action == "strike")
        return time < 0.3 ? mix(rest, woundUp, ramp(-0.1, 0.3, time))
                          : mix(woundUp, lunging, ramp(0.3, 0.55, time));
    if (action == "cast") return thereAndBack(summoning, 0.35, 0.75);
    if (action == "flinch") return thereAndBack(recoiling, 0.2, 0.5);
    if (action == "fall") return mix(recoiling, lying, ramp(0, 0.75, time));
    throw std::runtime_error("there is no action \"" + action + "\"");
}
