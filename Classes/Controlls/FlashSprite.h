// Two pictures that fade in and out for ever, the second a little after the first. Nothing in the game uses
// them.
#pragma once

#include "Controlls/QzBaseTouchSprite.h"

class FlashSprite : public Sprite {
public:
    // Around its position. `period` is one fading in and out.
    static FlashSprite*
    create(const std::string& first, const std::string& second, float period, float delay);
};

// A button with such a pair on it.
class FlashButton : public QzBaseTouchSprite {
public:
    static FlashButton* create(const std::string& picture,
                               const std::string& first,
                               const std::string& second,
                               float period,
                               float delay,
                               int priority); // null without `picture`
};
