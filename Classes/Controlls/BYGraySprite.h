// A picture that pulses between black and its own grey. Nothing in the game uses it.
#pragma once

#include "engine/sprite.h"

class BYGraySprite : public Sprite {
public:
    static BYGraySprite* create(const std::string& picture);

private:
    void update(float seconds);

    double time = 0;
};
