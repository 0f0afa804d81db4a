/*
 * Tells the player how his fight points have changed: a counter runs from the old figure to the
 * new, while the gain or loss drops in beside it with a sound and a shake. A change of attributes
 * leads, after a short wait, to tell, which sets the step and starts tick. When the counter
 * arrives, tick plans hide, which clears everything away a second later.
 */
#include "Community/CmtLayer/FightPoiControl.h"

#include "AudioResource.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/EffectResource.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/action.h"
#include "engine/actions.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/timers.h"

#include <cmath>

namespace {
constexpr float counterLeft = -110;

// Rattles ever harder, and ends where it began.
class CCShake : public CustomAction<CCShake> {
public:
    CCShake(double seconds, float strength) : CustomAction(seconds), strength(strength) {}

private:
    void start() override { home = target->position; }
    // The swing grows with t: at a strength of 8 it reaches up to 4 points each way halfway
    // through, and 8 at the end. Each offset is taken from home, so they do not add up.
    void update(float t) override {
        target->position = home + Point{dice.between(-1, 1), dice.between(-1, 1)} * (strength * t);
    }
    void stop() override { target->position = home; }

    float strength;
    Point home;
    Dice dice;
};
} // namespace

FightPoiControl::FightPoiControl()
    : points(UserData::sharedInstance()->hero->getFightPoint()), shown(points) {}

// What comes together, as a level and the skill that its task teaches, is told as one.
void FightPoiControl::onAttributesChanged() {
    post("HAS_DAILY_NOTE");
    schedule(this, &FightPoiControl::tell, after(0.1));
}

void FightPoiControl::tell() {
    constexpr double ticks = 20, leastStep = 0.5;

    const int before = std::exchange(points, UserData::sharedInstance()->hero->getFightPoint());
    // Attributes may change without changing the points, and then nothing is shown.
    if (points == before) return;

    // Aims to arrive in 20 ticks of 0.05 s, about a second: from 1000 to 1100 the step is 5. A
    // change of 4 would give 0.2, which is raised to 0.5 and takes 8 ticks. It starts from the
    // figure shown, so news in the middle of a count carries on from there, and the sign gives the
    // direction.
    step = std::copysign(std::max(std::abs(points - shown) / ticks, leastStep), points - shown);
    if (!counter) showCounter();
    // A hide still waiting from the last change would clear the counter in mid-count.
    unschedule(this, &FightPoiControl::hide);
    schedule(this, &FightPoiControl::tick, every(0.05));

    addChild(EffectResource::spriteWithEffect({.id = 43}));
    // Widened before subtracting, so that the difference cannot overflow.
    showFightPointAdd(std::int64_t(points) - before);
}

void FightPoiControl::showCounter() {
    place(this, Sprite::create("Community/fight_point_band.png"), {});
    Label* const title = addLabel(this,
                                  LocalLanguage::getLocalString("town_fight_points"),
                                  32,
                                  {counterLeft - 12, 0},
                                  Colors::gold,
                                  Anchor::right);
    title->outline.width = 2;
    counter =
        place(this,
              DigitLabel::create(std::to_string(int(shown)), "BattleUI/fight_point_num_y.png", {36, 44}),
              {counterLeft, 0},
              Anchor::left);
}

void FightPoiControl::showFightPointAdd(std::int64_t delta) {
    constexpr double lands = 0.6;

    // The strip has its plus and its minus where '.' and '/' would be.
    const std::string text = (delta > 0 ? "." : "/") + std::to_string(std::abs(delta));
    DigitLabel* const gain = DigitLabel::create(text, "BattleUI/fight_point_num.png", {32, 40}, '.');
    if (!gain) return;

    // Leaves room for the longer of the two figures, so the counter does not run into the gain.
    // From 999 to 1002 that is four digits, 144 wide, and the gain's left edge lies at -110 + 144
    // + 16 = 50.
    const float counterWidth = 36 * float(std::to_string(std::max(points, int(shown))).size());
    if (lastGain) lastGain->removeFromParent();
    lastGain = place(this, gain, {counterLeft + counterWidth + 16 + gain->getContentSize().width / 2, 0});
    gain->opacity = 0;
    gain->setScale(8);
    gain->runAction(
        Act::sequence({Act::together({Act::easeBackOut(Act::scaleTo(0.75, 1)), Act::fadeIn(0.75)}),
                       Act::delay(2),
                       Act::fadeOut(0.2),
                       Act::removeSelf()}));

    // Drops the sound and shake of an earlier change. The new ones come at 0.6 s, just before the
    // gain has finished shrinking into place at 0.75 s.
    stopAllActions();
    runAction(Act::sequence({Act::delay(lands),
                             Act::call(this,
                                       [](FightPoiControl*) {
                                           AudioResource::shareAudioResource()->playEffect("music/star.mp3");
                                       }),
                             new CCShake(0.1, 8)}));
}

void FightPoiControl::tick() {
    shown += step;
    // The test follows the direction of the count, and the last step, which may overshoot, is set
    // back to the exact figure.
    if (step > 0 ? shown >= points : shown <= points) {
        shown = points;
        unschedule(this, &FightPoiControl::tick);
        schedule(this, &FightPoiControl::hide, after(1));
    }
    if (counter) counter->text = std::to_string(int(shown));
}

void FightPoiControl::hide() { removeAllChildren(); }
