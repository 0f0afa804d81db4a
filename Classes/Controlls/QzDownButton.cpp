/*
 * Repeats onTouchBegin while the button is held, through a timer that touchDown() sets anew with a
 * shorter wait each time and endPress() stops.
 */
#include "Controlls/QzDownButton.h"

#include "engine/timers.h"

#include <algorithm>

QzDownButton* QzDownButton::create(const std::string& normal, const std::string& light, int priority) {
    return made<QzDownButton>(normal, light, "", priority);
}

void QzDownButton::touchBegin() {
    if (!onTouchBegin) return;
    showPressed();
    schedule(this, &QzDownButton::touchDown, every(interval));
    onTouchBegin(this);
}

void QzDownButton::touchDown() {
    if (!getEnable()) return endPress(); // its handler has reached a limit
    // From a new button the waits run 0.5, 0.35, 0.245, 0.1715, about 0.12, then stay at 0.1.
    interval = std::max(interval * 0.7, 0.1);
    schedule(this, &QzDownButton::touchDown, every(interval));
    onTouchBegin(this);
}

void QzDownButton::endPress() {
    unschedule(this, &QzDownButton::touchDown);
    showResting();
}
