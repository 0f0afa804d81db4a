/*
 * Adds growth under the finger and a cool-down to QzButton, and makes three kinds of button known
 * to the layouts. touchBegan starts the growth, and endPress undoes it. setCD stores the length
 * and prepares the pictures; showProgressSprite then raises the cooling flag and runs a timed
 * action whose end calls removeCDImg. QzBattleButton turns moves of the finger into repeated
 * presses and releases, while QzRollButton answers to the press alone.
 */
#include "Controlls/QzScaleButton.h"

#include "engine/actions.h"
#include "engine/layout.h"
#include "engine/timers.h"

template <class Button> static Node* readScaleButton(LayoutProperties& from) {
    auto* const button = new Button;
    button->readLayout(from);
    return button;
}

// Registration happens while statics are initialised. The chain stops at the first kind that
// addKind refuses.
static const bool scaleButtonsAreKinds =
    Layouts::addKind("QzScaleButton", readScaleButton<QzScaleButton>) &&
    Layouts::addKind("QzBattleButton", readScaleButton<QzBattleButton>) &&
    Layouts::addKind("QzRollButton", readScaleButton<QzRollButton>);

QzScaleButton* QzScaleButton::create(const std::string& picture, int priority) {
    return made<QzScaleButton>(picture, picture, "", priority);
}

QzScaleButton* QzScaleButton::createWithFileAndPriority(const std::string& normal,
                                                        const std::string& light,
                                                        const std::string& grey,
                                                        int priority) {
    return made<QzScaleButton>(normal, light, grey, priority);
}

void QzScaleButton::setEnabled(bool enable) {
    setEnable(enable);
    if (enable) shrinkBack();
}

bool QzScaleButton::touchBegan(const Touch& touch) {
    if (!QzButton::touchBegan(touch)) return false;
    // A button without an onTouchEnd handler does not grow.
    if (onTouchEnd && isOnStage()) {
        grown = true;
        // Stopped by tag, so that a cool-down running on the same node goes on.
        stopActionByTag(pressAction);
        runAction(Act::scaleTo(0.05, pressScale), pressAction);
    }
    return true;
}

void QzScaleButton::touchBegin() {
    // The action is asked for as well as the flag, because removeCDImg called early lowers the
    // flag but leaves the action running.
    if (!cooling && !coolDownRunner()->getActionByTag(coolDownAction)) QzButton::touchBegin();
}

void QzScaleButton::endPress() {
    QzButton::endPress();
    shrinkBack();
}

void QzScaleButton::shrinkBack() {
    // Resets the scale once for each growth, so repeated releases do not disturb a scale animation
    // started since.
    if (!std::exchange(grown, false)) return;
    // A growth still under way would otherwise carry on after the reset.
    stopActionByTag(pressAction);
    setScale(1);
}

// The cool-down

void QzScaleButton::setCD(float seconds, bool showsCount) {
    // Stored before the search for a picture, since a button without one cools for the same time.
    coolDown = seconds;
    const Sprite* const image = getChildByTag<Sprite>(coolDownImageTag);
    if (!image) return;

    // Made at the first call and used again later; further calls just exchange its picture.
    if (!sweep) {
        sweep = addChild(Progress::create(nullptr, Progress::Kind::radial), 5);
        sweep->reversed = true;
        sweep->position = getContentSize().centre();
    }
    sweep->setSprite(image);

    if (showsCount && !count) {
        count = addChild(DigitLabel::create("1", "CCBSportsResource/lblfightnum.png", {25, 32}), 6);
        if (!count) return;
        count->position = getContentSize().centre();
        count->visible = false;
    }
}

// The progress action needs the sweep as its target, while a plain delay can run on the button. As
// the runner changes once setCD has made a sweep, call setCD before the cool-down starts, or the
// action would be looked for on the wrong node.
Node* QzScaleButton::coolDownRunner() { return sweep ? static_cast<Node*>(sweep) : this; }

void QzScaleButton::showProgressSprite() {
    // A length of 0 or less starts no cool-down at all.
    if (coolDown <= 0) return;
    cooling = true;
    runAction(Act::sequence({Act::scaleTo(0.2, 1.1f), Act::scaleTo(0.2, 1)}));

    if (sweep) sweep->visible = true;
    Action* const wait = sweep ? Act::progressFromTo(coolDown, 100, 0) : Act::delay(coolDown);
    // A restart counts from the full length; the old action would otherwise end the new cool-down
    // too early.
    coolDownRunner()->stopActionByTag(coolDownAction);
    coolDownRunner()->runAction(Act::sequence({wait, Act::call(this, &QzScaleButton::removeCDImg)}),
                                coolDownAction);

    if (!count) return;
    remaining = coolDown;
    count->visible = true;
    schedule(this, &QzScaleButton::updateTimer, every(1));
    // Shows the first number at once instead of after a second. A cool-down of 5 shows 5 now, 4
    // after one second and 0 after five.
    updateTimer();
}

void QzScaleButton::updateTimer() {
    // Fractions are cut off: 2.5 seconds show as 2, 1 and 0, and the timer stops itself at the 0.
    count->text = std::to_string(int(remaining));
    if (remaining < 1) unschedule(this, &QzScaleButton::updateTimer);
    remaining -= 1;
}

void QzScaleButton::removeCDImg() {
    cooling = false;
    if (sweep) sweep->visible = false;
    if (count) count->visible = false;
    unschedule(this, &QzScaleButton::updateTimer);
}

// QzBattleButton

QzBattleButton* QzBattleButton::create(const std::string& picture, int priority) {
    return made<QzBattleButton>(picture, picture, "", priority);
}

QzBattleButton* QzBattleButton::createWithFileAndPriority(const std::string& normal,
                                                          const std::string& light,
                                                          const std::string& grey,
                                                          int priority) {
    return made<QzBattleButton>(normal, light, grey, priority);
}

void QzBattleButton::touchMoved(const Touch& touch) {
    // Each move inside goes through the cool-down check in touchBegin again, so a held button
    // resumes by itself once it may, at the next move.
    if (isUnder(touch)) touchBegin();
    else letGo();
}

void QzBattleButton::letGo() {
    // The button shrinks back before touchEnd runs.
    endPress();
    touchEnd();
}

// QzRollButton

QzRollButton* QzRollButton::createWithFileAndPriority(const std::string& normal,
                                                      const std::string& light,
                                                      const std::string& grey,
                                                      int priority) {
    return made<QzRollButton>(normal, light, grey, priority);
}

void QzRollButton::touchBegin() {
    // Calls the handler directly, past the touchBegin of both base classes, and heeds just the
    // cooling flag, not the running action.
    if (!isCooling()) onTouchBegin(this);
}
