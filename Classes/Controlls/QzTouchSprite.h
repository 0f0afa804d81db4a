// A picture that reports swipes along one axis, and lets its touches pass on to what lies behind. Nothing in
// the game uses it.
#pragma once

#include "Controlls/QzBaseTouchSprite.h"

class QzTouchSprite : public QzBaseTouchSprite {
public:
    QzTouchSprite() { swallowsTouches = false; }
    static QzTouchSprite* create(const std::string& picture, bool horizontal, int priority);

    Callback<Node*, bool> onSwipe; // true: to the right, or upwards
    bool horizontal = true;

    void touchEnded(const Touch& touch) override;
};
