// The shake of a battle's map: up and down about where it was, while its x stays free for scrolling.
#pragma once

#include "engine/action.h"

class CCShark : public CustomAction<CCShark> {
public:
    static CCShark* create(double seconds, int shakes, float amplitude, bool decaying) {
        return new CCShark(seconds, shakes, amplitude, decaying);
    }

private:
    CCShark(double seconds, int shakes, float amplitude, bool decaying)
        : CustomAction(seconds), shakes(shakes), amplitude(amplitude), decaying(decaying) {}

    void start() override;
    void update(float t) override;

    int shakes;
    float amplitude;
    bool decaying;
    float startY = 0;
};
