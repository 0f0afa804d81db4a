/*
 * Turns touches on a sprite into a press and a release callback. touchBegan() hands a hit to the
 * virtual onPress(), where the two classes differ: one changes its picture and calls press, the
 * other lets its callback decide whether a cool-down begins. touchEnded() serves both.
 */
#include "BattleScene/SubLayer/BattleButtons.h"

#include "ResourcesManager/ResourcesManager.h"
#include "ResourcesManager/UIResources.h"
#include "engine/actions.h"
#include "engine/progress.h"
#include "engine/touches.h"

PadPicture::PadPicture(int resourceId) {
    // An unknown id leaves the name empty, which init() refuses.
    if (const UIResourceInfo_t* const resource = ResourcesManager::getUIResourceWithID(resourceId))
        name = resource->file;
}

BattleUIButton*
BattleUIButton::create(PadPicture normal, PadPicture pressed, Callback<> press, Callback<> release) {
    auto* const button = new BattleUIButton;
    button->press = std::move(press);
    return button->init("BattleUIButton", normal, pressed, std::move(release)) ? button : nullptr;
}

bool BattleUIButton::init(const char* kind,
                          const PadPicture& normal,
                          const PadPicture& pressed,
                          Callback<> onRelease) {
    if (normal.name.empty() || pressed.name.empty()) {
        logLine("%s::initWithFile: file should not null!", kind);
        return false;
    }
    normalPicture = normal.name;
    pressedPicture = pressed.name;
    release = std::move(onRelease);
    setTouchEnabled(true);
    return setPicture(normalPicture);
}

// The tag is read here, so it has to be set before; a pad with tag 5 registers at -5.
void BattleUIButton::registerForTouches() { Touches::addTargeted(this, -tag, true); }

void BattleUIButton::changeButtonSprite(bool pressed) {
    setPicture(pressed ? pressedPicture : normalPicture);
}

bool BattleUIButton::touchBegan(const Touch& touch) {
    if (!enabled || !getBounds().contains(fromWorld(touch.location))) return false;
    onPress();
    // The touch is taken even when a cooling pad ignores the press, so release still runs at its
    // end.
    return true;
}

void BattleUIButton::onPress() {
    changeButtonSprite(true);
    press();
}

void BattleUIButton::touchMoved(const Touch& touch) {
    if (enabled && !getBounds().contains(fromWorld(touch.location))) touchEnded(touch);
}

void BattleUIButton::touchEnded(const Touch&) {
    changeButtonSprite(false);
    release();
}

// With a cool-down

BattleCDButton* BattleCDButton::create(
    PadPicture normal, PadPicture coolDown, float seconds, Press press, Callback<> release) {
    auto* const button = new BattleCDButton;
    // init() has to come first: it sets the picture whose size centres the progress below.
    if (!button->init("BattleCDButton", normal, coolDown, std::move(release))) return nullptr;

    button->progress =
        button->addChild(Progress::create(Sprite::create(coolDown.name), Progress::Kind::radial));
    button->progress->position = button->getContentSize().centre();
    button->coolDown = seconds;
    button->tryPress = std::move(press);
    return button;
}

void BattleCDButton::onPress() {
    // The tag from showProgressSprite() marks a running cool-down; while that action lasts,
    // tryPress is not called.
    if (progress->getActionByTag(progressActionTag)) return;
    // Unless the callback sets this, no cool-down starts and the pad can be pressed again at once.
    bool accepted = false;
    tryPress(&accepted);
    if (accepted) showProgressSprite();
}

void BattleCDButton::showProgressSprite() {
    progress->runAction(Act::progressFromTo(coolDown, 0, 100), progressActionTag);
}
