/*
 * Keeps an on/off state and shows it by a tick that is made once and afterwards only shown or
 * hidden.
 */
#include "Controlls/QzToggleButton.h"

#include "engine/layout.h"

static const bool qzToggleButtonIsAKind = Layouts::addKind("QzToggleButton", [](LayoutProperties& from) {
    auto* const button = new QzToggleButton;
    button->readLayout(from, "mark");
    button->setselect(from.get("selected", false));
    return button;
});

QzToggleButton* QzToggleButton::create(const std::string& normal, const std::string& mark, int priority) {
    return made<QzToggleButton>(normal, mark, "", priority);
}

void QzToggleButton::setselect(bool on) {
    turnedOn = on;
    Node* tick = getChildByTag(tickTag);
    if (!tick && lightFrame) tick = addChild(Sprite::create(lightFrame), 5, tickTag);
    if (!tick) return;
    // Set at each call, so a markPosition given after creation counts from the next setselect().
    tick->position = markPosition.value_or(getContentSize().centre());
    tick->visible = on;
}

void QzToggleButton::touchEnd() {
    // Turned over first, so that a handler reads the new state from getTurnOn().
    setselect(!turnedOn);
    QzBaseButton::touchEnd();
}
