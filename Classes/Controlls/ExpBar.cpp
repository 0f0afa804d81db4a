/*
 * setValue starts the bar's glide, and while it runs countAlong reads the text off the bar's
 * percentage each frame; arrive then stops the counting, shows the exact value and calls back. A
 * new value stops the running glide first, so the interrupted one does not report its arrival.
 */
#include "Controlls/ExpBar.h"

#include "Controlls/Placement.h"
#include "Utility/FormatText.h"
#include "engine/actions.h"
#include "engine/timers.h"

#include <algorithm>
#include <cmath>

ExpBar* ExpBar::create(const std::string& picture) {
    const Sprite* const filling = Sprite::create(picture);
    if (!filling) return nullptr;

    auto* const self = new ExpBar;
    const Size size = filling->getContentSize();
    self->setContentSize(size);
    self->bar = place(self, Progress::create(filling), size.centre());
    self->bar->midpoint = Anchor::left;
    self->bar->changeRate = {1, 0};
    self->labelPlace = self->addChild(Node::create());
    self->label = addLabel(self->labelPlace, "", 18, size.centre());
    self->label->outline.width = 1;
    return self;
}

void ExpBar::setValue(std::int64_t newValue, std::int64_t newTotal, bool fromZero) {
    SOFT_ASSERT(newTotal > 0, "m_nTotal must greater than zero.");
    if (newTotal <= 0) return;
    value = newValue;
    total = newTotal;

    constexpr double secondsToFill = 0.5;
    const float from = fromZero ? 0 : bar->percentage;
    // The bar stops at full, but arrive still shows the real numbers: 150 of 100 fills it to 100
    // percent and ends as "150/100".
    const float to = std::clamp(float(value) / float(total) * 100, 0.f, 100.f);
    bar->stopAllActions();
    // The time goes with the distance: from 25 to 75 percent takes 0.5 * 50 / 100 = 0.25 seconds.
    bar->runAction(Act::sequence({Act::progressFromTo(secondsToFill * std::abs(to - from) / 100, from, to),
                                  Act::call(this, &ExpBar::arrive)}));
    schedule(this, &ExpBar::countAlong, everyFrame());

    label->stopAllActions();
    label->color = Colors::red;
    label->runAction(Act::sequence({Act::blink(1, 3), Act::tintTo(0, Colors::white)}));
}

void ExpBar::SetLabelStyle(Color color, float size) {
    label->color = color;
    label->fontSize = size;
}

void ExpBar::countAlong() { showValue(std::int64_t(double(total) * bar->percentage / 100)); }

void ExpBar::arrive() {
    unschedule(this, &ExpBar::countAlong);
    showValue(value);
    onArrived();
}

void ExpBar::showValue(std::int64_t shown) { label->text = formatText("%lld/%lld", shown, total); }
