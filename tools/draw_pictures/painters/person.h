// A jointed figure in robes, turned three quarters to the right. It stands on the origin and is 200 units
// tall; the walker in the town and the portrait on a card are this one drawing at different sizes.
#pragma once

#include "canvas.h"
#include "recipe.h"

struct Look {
    Colour robe, lining, sash, hair, skin, cape; // most have `none` for a cape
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
    double twist = 0;   // at 1 the near shoulder has come round to the front
    double step = 0;    // of the whole body, forwards
    double turn = 0;    // degrees about its upright axis
    double strain = 0;  // at 1 a bow is drawn, and a beast's jaws gape
    double toppled = 0; // degrees backwards, about the waist
    double flutter = 0; // turns of the ripple in cloth and hair

    static Pose standing(double time, const Look& look);
    static Pose of(const Recipe& recipe, const Look& look); // in this frame of its `action`
};

constexpr double thighLength = 44, shinLength = 42;
constexpr Point faceCentre{4, -168}, beastFaceCentre{66, -104};

void drawPerson(Canvas& canvas, const Look& look, const Pose& pose, double lineWidth);

// On four legs and 130 units tall, moved by the same poses: the arms are its forelegs. Its fur has the
// colour of the robe.
void drawBeast(Canvas& canvas, const Look& look, const Pose& pose, double lineWidth);
