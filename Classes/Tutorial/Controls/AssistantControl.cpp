/*
 * Builds the assistant's picture, name and speech over a dimming layer, and answers touches in one
 * of two ways. At first a touch runs onTouch and goes on to what lies below. After
 * dismissOnTouch() it is kept, brings the tutorial's tip and the task tips back, and removes her.
 */
#include "Tutorial/Controls/AssistantControl.h"

#include "Controlls/Placement.h"
#include "LoginLayer/FeatureHooks.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Utility/LocalLanguage.h"
#include "engine/sprite.h"

using LocalLanguage::getLocalString;

AssistantControl::AssistantControl() {
    name = KeyNames::goOn;
    dimming = place(this, ColorLayer::create({0, 0, 0, 150}), {});

    Sprite* const picture = place(this, Sprite::create(), {0, 40});
    picture->setPicture("public/assistant.png");
    const Size size = picture->getContentSize();
    setContentSize(size);

    addLabel(picture, getLocalString("assist_zhao"), 26, {270, 194}, Colors::yellow, Anchor::left);
    speech = addLabel(picture, "", 24, {270, 170}, Colors::white, Anchor::topLeft);
    // Longer speeches are shrunk to stay inside this box.
    speech->box = {400, 110};
    speech->align = Align::left;
    speech->shrinksToFit = true;

    continueHint = addLabel(picture,
                            getLocalString("click_screen_continue"),
                            20,
                            {size.width - 46, 24},
                            Colors::green,
                            Anchor::bottomRight);
    continueHint->visible = false;
}

void AssistantControl::dismissOnTouch() {
    continueHint->visible = true;
    setPrority(Priority::topOverlay);
}

bool AssistantControl::touchBegan(const Touch&) {
    logLine("AssistantControl::ccTouchBegan");
    // The hint doubles as the mode: the constructor hides it, and only dismissOnTouch() shows it.
    if (!continueHint->visible) {
        onTouch(this);
        return false; // it may already do what she has asked for
    }
    QzTutorialLayer::getInstance()->setControlTipVisible(true);
    featureHooks().checkShowTaskTips(true);
    removeFromParent();
    return true;
}
