/*
 * Shows each digit through a sprite that is a window one digit high onto a strip of ten. setNumber
 * hands the decimal digits out from the right, and each sprite then slides on its own timer until
 * it is at its goal.
 */
#include "Controlls/QzRollNum.h"

#include "Controlls/Placement.h"
#include "engine/pictures.h"
#include "engine/timers.h"

#include <algorithm>

QzUINumber* QzUINumber::create(SpriteFrame* strip) {
    if (!strip) return nullptr;
    auto* const digit = new QzUINumber;
    digit->strip = strip;
    digit->showBand();
    return digit;
}

void QzUINumber::setNumber(unsigned digit) {
    // Expects 0 to 9, as a larger digit would lie below the strip. On a strip 400 high, 7 gives
    // 280.
    goal = float(digit) * digitHeight();
    schedule(this, &QzUINumber::slide, every(0.03));
}

void QzUINumber::slide(float seconds) {
    constexpr float speed = 150;
    // Moves at most one step, about 4.5 at this timer's pace, and lands exactly on the goal, which
    // the comparison below relies on.
    shown = std::clamp(goal, shown - speed * seconds, shown + speed * seconds);
    showBand();
    if (shown == goal) unschedule(this, &QzUINumber::slide);
}

void QzUINumber::showBand() { setFrame(strip->part({0, shown, strip->fullSize.width, digitHeight()})); }

QzRollNum* QzRollNum::create(const std::string& picture, float spacing, unsigned digitCount) {
    SpriteFrame* const strip = Pictures::find(picture);
    if (!strip) return nullptr;
    if (spacing == 0) spacing = strip->fullSize.width;

    auto* const counter = new QzRollNum;
    for (int k = 0; k < int(digitCount); ++k) {
        QzUINumber* const digit =
            place(counter, QzUINumber::create(strip), {float(-k) * spacing, 0}, Anchor::right);
        digit->tag = k;
        counter->digits.emplace_back(digit);
    }
    return counter;
}

void QzRollNum::setNumber(unsigned number) {
    // Digits without a place are dropped, and spare places show 0: with six, 1234567 shows 234567.
    for (QzUINumber* digit : digits) {
        digit->setNumber(number % 10);
        number /= 10;
    }
}
