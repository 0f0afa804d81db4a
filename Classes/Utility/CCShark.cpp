/*
 * Swings the target's y in a sine about the height that start() stores, so start() must precede
 * update().
 */
#include "Utility/CCShark.h"

#include "engine/node.h"

#include <cmath>

void CCShark::start() { startY = target->position.y; }

void CCShark::update(float t) {
    const double phase = 6.28 * shakes * t;
    // When decaying, the divisor grows from 1 to 1 + amplitude as t goes from 0 to 1.
    const double swing = decaying ? std::sin(phase * (1 - t / 2)) / (1 + amplitude * t) : std::sin(phase);
    target->position.y = static_cast<float>(startY + amplitude * swing);
}
