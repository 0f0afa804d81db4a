/*
 * The roller reports a zero-based index, numberChange turns it into a count, and OK copies that
 * count into the tags before the base class handles the button. A new limit replaces the whole
 * roller, since its range is given when it is created.
 */
#include "Controlls/CountMessageBox.h"

#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"

CountMessageBox::CountMessageBox(
    const std::string& title, const std::string& question, int limit, Answer ok, Answer cancel)
    : BaseMessageBox({}, {}, true, ok, cancel) {
    window->setContentSize({740, 380});
    const float x = middle().x;

    addNinePatch(window, "public/panel.png", 20, middle() + Point{0, 16}, {660, 232});
    button1->position = {x + 100, 50};
    button2->position = {x - 100, 50};

    setTitle(title);
    setMsg(question);
    setMsgAlignment(Align::centre);
    messageLabel->box = {590, 60};
    messageLabel->position = {x, 274};

    setBuyCountLimit(limit);
}

void CountMessageBox::setBuyCountLimit(int number) {
    constexpr int endWithoutLimit = 99;
    limit = number;
    if (roller) roller->detach();
    roller = window->addChild(QzNumberView::create(limit > 0 ? limit : endWithoutLimit, buttonPriority));
    roller->position = middle();
    roller->delegate = this;
    roller->setTimes(1);
}

void CountMessageBox::numberChange(int index) {
    // Index 0 means one piece and index 4 means five. setBuyCount is virtual, so a derived box
    // updates its own display here too.
    setBuyCount(index + 1);
    if (delegate) delegate->numberChange(index);
}

void CountMessageBox::onFunc1(Node* button) {
    tag = count;
    if (button) button->tag = count;
    BaseMessageBox::onFunc1(button ? button : this);
}
