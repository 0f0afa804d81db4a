/*
 * Spins a column of ten digits past a window for each decimal place. A wheel's position is a
 * fraction of a whole turn, from 0 up to but not including 1, and a tenth is one digit. setNumber
 * leads to rebuildNumbers, which gives each wheel one eased turn from wherever it stands, and
 * ScrollTextureBy feeds that turn to the wheel in small shares. The leftmost wheel's turn ends
 * with onFinished, which tells the delegate.
 */
#include "Controlls/QzRollNumEx.h"

#include "engine/actions.h"
#include "engine/canvas.h"
#include "engine/pictures.h"

#include <algorithm>
#include <cmath>

static constexpr double oneDigit = 0.1; // of a turn

QzLoopNumber* QzLoopNumber::create(SpriteFrame* strip) {
    if (!strip) return nullptr;
    auto* const wheel = new QzLoopNumber;
    wheel->strip = strip;
    return wheel;
}

// Keeps the fraction alone, for either direction: 1.3 becomes 0.3 and -0.25 becomes 0.75.
void QzLoopNumber::setTextureCoord(double turns) { coordinate = turns - std::floor(turns); }

// Half a digit is added to round to the nearest, and the remainder wraps the end: 0.34 reads as 3,
// and 0.97 gives 10 and so 0.
int QzLoopNumber::getNumber() const { return static_cast<int>((coordinate + oneDigit / 2) * 10) % 10; }

void QzLoopNumber::draw(Canvas& canvas) {
    const auto [width, height] = strip->fullSize;
    const auto drawBand = [&](float from, float length, float top) {
        if (length <= 0) return;
        canvas.picture(*strip,
                       {0, from, width, length},
                       {-width, top - length, width, length},
                       {Rgba::of(color, opacity)});
    };

    // What is left of the window at the strip's end shows its beginning again.
    const float window = height / 10, from = float(coordinate) * height;
    // At 0.95 of a strip 400 high, the window of 40 begins at 380: 20 come from the end, and the
    // other 20 from the beginning, drawn below them.
    const float beforeEnd = std::min(window, height - from);
    drawBand(from, beforeEnd, 0);
    drawBand(0, window - beforeEnd, -beforeEnd);
}

void ScrollTextureBy::update(float t) {
    // Adds just the share since the last update instead of setting a position, which lets several
    // turns run together. With 1.5 turns, going from t 0.2 to 0.3 adds 0.15.
    if (auto* const wheel = dynamic_cast<QzLoopNumber*>(target))
        wheel->setTextureCoord(wheel->getTextureCoord() + (t - done) * turns);
    done = t;
}

QzRollNumEx* QzRollNumEx::create(const std::string& picture,
                                 float digitWidth,
                                 unsigned digitCount,
                                 float seconds,
                                 float secondsPerDigit,
                                 float leastSteps) {
    SpriteFrame* const strip = Pictures::find(picture);
    if (!strip) return nullptr;
    if (digitWidth == 0) digitWidth = strip->fullSize.width;

    auto* const counter = new QzRollNumEx;
    counter->seconds = seconds;
    counter->secondsPerDigit = secondsPerDigit;
    counter->leastSteps = leastSteps;
    for (int k = 0; k < int(digitCount); ++k) {
        QzLoopNumber* const wheel = counter->addChild(QzLoopNumber::create(strip), 0, k);
        wheel->position.x = float(-k) * digitWidth;
        counter->wheels.emplace_back(wheel);
    }
    return counter;
}

void QzRollNumEx::setNumber(unsigned newNumber) {
    // A new counter holds 0, so setting 0 first starts no turn and brings no onRollFinished.
    if (std::exchange(number, newNumber) != newNumber) rebuildNumbers();
}

std::string QzRollNumEx::shownText() const {
    std::string digits;
    // Wheels are stored from the right, hence each digit goes in front. During a turn this reads
    // what is in the windows, not the goal.
    for (const QzLoopNumber* wheel : wheels) digits.insert(0, std::to_string(wheel->getNumber()));
    return digits;
}

void QzRollNumEx::rebuildNumbers() {
    unsigned rest = number;
    float least = leastSteps, duration = seconds;
    for (QzLoopNumber* wheel : wheels) {
        // Counts forward only, given a least of 0 or more: from 8 to 3 is -5, which with a least
        // of 10 becomes 5 and then 15.
        float steps = float(rest % 10) - float(wheel->getNumber());
        while (steps < least) steps += 10;

        // A wheel that was still turning stands between two digits.
        const double ahead = std::remainder(wheel->getTextureCoord(), oneDigit);
        // The steps count from the nearest digit, so the offset from it is taken off. A wheel at
        // 0.34 reads 3 and is 0.04 ahead; two steps to 5 turn it by 0.16, to exactly 0.5.
        Action* turn = Act::easeOut(ScrollTextureBy::create(duration, steps * oneDigit - ahead), 3);
        if (wheel == wheels.back()) turn = Act::sequence({turn, Act::call(this, &QzRollNumEx::onFinished)});
        // Drops the earlier turn along with the onFinished it may carry, so a number replaced
        // while turning is not reported.
        wheel->stopAllActions();
        wheel->runAction(turn);

        // The next wheel to the left goes at least as far as this one.
        least = steps;
        duration += secondsPerDigit;
        rest /= 10;
    }
}

void QzRollNumEx::onFinished() {
    logLine("finished %u!!!", number);
    if (delegate) delegate->onRollFinished(this);
}
