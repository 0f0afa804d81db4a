// A plainer counter than QzRollNumEx, with the same kind of strip: each digit slides straight to its new
// value. Nothing in the game uses it.
#pragma once

#include "engine/sprite.h"

class QzUINumber : public Sprite {
public:
    static QzUINumber* create(SpriteFrame* strip); // null for null

    void setNumber(unsigned digit);

private:
    float digitHeight() const { return strip->fullSize.height / 10; }
    void slide(float seconds);
    void showBand();

    Ref<SpriteFrame> strip;
    float shown = 0, goal = 0; // from the strip's top
};

class QzRollNum : public Node {
public:
    // Grows to the left of its position. A spacing of 0 is the strip's width. Null without the picture.
    static QzRollNum* create(const std::string& strip, float spacing = 0, unsigned digitCount = 6);

    void setNumber(unsigned number);

private:
    std::vector<Ref<QzUINumber>> digits; // from the right
};
