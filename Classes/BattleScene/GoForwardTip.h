// The arrow at the right of the screen that blinks while the next fight waits further on.
#pragma once

#include "engine/sprite.h"

class GoForwardTip : public Sprite {
public:
    static GoForwardTip* create() { return new GoForwardTip; }

    bool enabled = true; // the tutorial has pointers of its own

    void updateGoForwardsTipPos(bool wanted); // each frame; its parent is the world

private:
    GoForwardTip();

    void showGoForwardsTip();

    bool shown = false;
};
