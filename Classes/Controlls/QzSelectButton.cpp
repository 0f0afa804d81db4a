/*
 * Turns a tap into a lasting selection, shown by swapping the picture or by laying a mark on top.
 * Both touchEnd() versions go through selet(), which records the state and draws it; they differ
 * in when onTouchEnd is called. The mark is a child found by its tag, so selecting twice adds no
 * second one.
 */
#include "Controlls/QzSelectButton.h"

#include "Controlls/CRUtils.h"
#include "engine/layout.h"

static const bool qzSelectButtonIsAKind = Layouts::addKind("QzSelectButton", [](LayoutProperties& from) {
    auto* const button = new QzSelectButton;
    button->readLayout(from, "selectedPicture");
    button->swaps = from.get("swaps", true);
    // Comes after swaps is set, since selet() chooses between picture and mark by it.
    if (from.get("selected", false)) button->selet();
    return button;
});

QzSelectButton*
QzSelectButton::create(const std::string& normal, const std::string& selected, int priority, bool swaps) {
    return create(normal, selected, "", priority, swaps);
}

QzSelectButton* QzSelectButton::create(const std::string& normal,
                                       const std::string& selected,
                                       const std::string& grey,
                                       int priority,
                                       bool swaps) {
    auto* const button = made<QzSelectButton>(normal, selected, grey, priority);
    if (button) button->swaps = swaps;
    return button;
}

void QzSelectButton::selet() {
    turnedOn = true;
    if (swaps) return setButtonLight(true);
    if (getChildByTag(markTag) || !lightFrame) return;

    Sprite* const mark = addChild(Sprite::create(lightFrame), markZ, markTag);
    mark->position = markPosition.value_or(getContentSize().centre());
    if (animate) mark->runAction(CRUtils::createPulse());
}

void QzSelectButton::unselet() {
    turnedOn = false;
    if (swaps) return showResting();
    removeChildByTag(markTag);
    removeChildByTag(secondMarkTag);
}

void QzSelectButton::setEnable(bool enable) {
    QzBaseButton::setEnable(enable);
    // turnedOn outlives a spell of being disabled, so the selected look is drawn again from it.
    if (enable && turnedOn) selet();
}

void QzSelectButton::touchEnd() {
    // Read before selet() sets it, or a first tap would look like a repeated one and onTouchEnd
    // would not be called.
    const bool wasOn = turnedOn;
    if (onTouchEnd) click();
    selet(); // first, so that a handler which refuses the choice has the last word
    if (!wasOn) onTouchEnd(this);
}

QzSpecialSelectButton* QzSpecialSelectButton::create(const std::string& normal,
                                                     const std::string& selected,
                                                     int priority,
                                                     bool swaps) {
    auto* const button = made<QzSpecialSelectButton>(normal, selected, "", priority);
    if (button) button->swaps = swaps;
    return button;
}

void QzSpecialSelectButton::touchEnd() {
    // The state comes first, so that a handler which asks getTurnOn() gets true, and may still
    // call unselet().
    selet();
    QzBaseButton::touchEnd();
}
