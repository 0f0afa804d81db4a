/*
 * Adds the lit state to the base button: touchBegin() lights it and endPress() puts the resting
 * picture back, with one flag between them. Layouts build the same button through a kind
 * registered here.
 */
#include "Controlls/QzButton.h"

#include "Utility/LocalLanguage.h"
#include "engine/layout.h"

// Initialising this constant is what registers the kind, so it happens without a call from
// elsewhere.
static const bool qzButtonIsAKind = Layouts::addKind("QzButton", [](LayoutProperties& from) {
    auto* const button = new QzButton;
    button->readLayout(from);
    return button;
});

QzButton* QzButton::create(const std::string& picture, int priority) {
    return made<QzButton>(picture, priority);
}

QzButton* QzButton::createWithFileAndPriority(const std::string& normal,
                                              const std::string& light,
                                              const std::string& grey,
                                              int priority) {
    return made<QzButton>(normal, light, grey, priority);
}

QzButton* QzButton::createRed(const std::string& textKey, int priority, Callback<Node*> onTap) {
    auto* const button = new QzButton;
    button->initWithFile("public/public_btn_red.png",
                         "public/public_btn_red_light.png",
                         "public/public_btn_gray.png",
                         priority);
    button->setLbl(LocalLanguage::getLocalString(textKey));
    button->onTouchEnd = std::move(onTap);
    return button;
}

void QzButton::makeSecondChoice() {
    setButtonBgImage("public/button_jade.png", "public/button_jade_light.png", "public/button_jade_gray.png");
}

void QzButton::touchBegin() {
    // Without a handler for either event the button stays dark and silent.
    if (!onTouchBegin && !onTouchEnd) return;
    // Set before the handler runs: if that removes the button, onExit() still finds a press to
    // take back.
    pressed = true;
    showPressed();
    QzBaseButton::touchBegin();
}

void QzButton::endPress() {
    // Clearing the flag in the same step makes repeated calls harmless.
    if (std::exchange(pressed, false)) showResting();
}
