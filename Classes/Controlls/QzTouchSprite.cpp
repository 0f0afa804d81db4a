/*
 * Judges a swipe only when the finger lifts, by how far it has gone along the chosen axis.
 */
#include "Controlls/QzTouchSprite.h"

#include <cmath>

QzTouchSprite* QzTouchSprite::create(const std::string& picture, bool horizontal, int priority) {
    auto* const sprite = made<QzTouchSprite>(picture, priority);
    if (sprite) sprite->horizontal = horizontal;
    return sprite;
}

void QzTouchSprite::touchEnded(const Touch& touch) {
    const Point drag = touch.location - touch.start;
    const float along = horizontal ? drag.x : drag.y;
    // A drag of {80, -90} on a horizontal sprite counts as 80 to the right; the other axis is
    // ignored.
    if (getEnable() && isUnder(touch) && std::abs(along) > Touch::dragDistance) onSwipe(this, along > 0);
}
