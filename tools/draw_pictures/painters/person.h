// A jointed figure in robes, turned three quarters to the right. It stands on the origin and is 200 units
// tall; the walker in the town and the portrait on a card are this one drawing at different sizes.
#pragma once

#include "canvas.h"
#include "recipe.h"

struct Look {
    Colour robe, lining, sash, hair, skin;
    std::string hairStyle, beard, hat, weapon; // shapes "hair:…", "beard:…", "hat:…", "weapon:…"; or "none"
    bool woman, fierce, armoured, beast;
    double build; // 1 is slender

    explicit Look(const Recipe& recipe); // what the recipe leaves open follows from its seed
};

// Angles are degrees forwards from hanging straight down; the lower one counts from the upper.
struct Limb {
    double upper = 0, lower = 0;
};

inline Point hanging(double degrees, double length) { return polar(90 - degrees, length); }

struct Pose {
    Limb nearArm, farArm, nearLeg, farLeg;
    double weapon = 0; // degrees forwards from upright
    double lean = 0, rise = 0;
    double wind = 0;    // how far cloth and hair trail behind
    double flutter = 0; // turns of their ripple
    double toppled = 0; // degrees backwards, about the waist

    // "stand", "run" or one of the motions in poses.cpp, at a time from 0 to 1.
    static Pose during(const std::string& action, double time, const Look& look);
};

constexpr Point faceCentre{4, -168}, beastFaceCentre{66, -104};

void drawPerson(Canvas& canvas, const Look& look, const Pose& pose, double lineWidth);

// On four legs and 130 units tall, moved by the same poses. Its fur has the colour of the robe.
void drawBeast(Canvas& canvas, const Look& look, const Pose& pose, double lineWidth);
