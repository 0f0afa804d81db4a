/*
 * Asks a question that can be skipped by key. When the first answer runs with the tick on, the key
 * is marked in UserData's noWarningFlags; showMessageBox looks there first, and for a marked key
 * it runs the first answer instead of showing the box. Both ways lead through onFunc1, so the
 * answer is the same whether the player saw the question or not.
 */
#include "Controlls/RemindMessageBox.h"

#include "Controlls/Placement.h"
#include "Controlls/QzToggleButton.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

RemindMessageBox* RemindMessageBox::create(int key, const std::string& message, Answer ok, Answer cancel) {
    return new RemindMessageBox(key, message, ok, cancel);
}

RemindMessageBox::RemindMessageBox(int key, const std::string& message, Answer ok, Answer cancel)
    : BaseMessageBox({}, message, true, ok, cancel), key(key) {
    setBtnKeys("word_ok", "word_cancel");
    setMsgAlignment(Align::centre);
    moveMessage({0, 40});

    toggle = QzToggleButton::create("public/ticket_frame.png", "public/ticket_green.png", buttonPriority);
    toggle->setselect(true);
    const Label* const caption = addLabel(
        toggle, LocalLanguage::getLocalString("no_tip_now"), 18, {70, 43}, Colors::white, Anchor::left);
    // The shift centres what runs from the tick at 26 to the end of the words, not the toggle's
    // own frame. With a width of 100 and an end of 174 it is (100 - 26 - 174) / 2 = -50.
    const float tickStart = 26, end = caption->getBoundingBox().right();
    toggle->setTouchRect({0, 18, end, 68}); // with its words
    place(window, toggle, {middle().x + (toggle->getContentSize().width - tickStart - end) / 2, 124});
}

bool RemindMessageBox::showMessageBox() {
    const auto& flags = UserData::sharedInstance()->noWarningFlags;
    const auto flag = flags.find(key);
    // A missing key and a value other than 1 both mean that the player is asked.
    if (flag == flags.end() || flag->second != 1) return BaseMessageBox::showMessageBox();
    onFunc1(nullptr);
    return false;
}

// With the tick off this box does not mark its key, but a mark that is already there still skips
// the box.
void RemindMessageBox::setTipOff(bool tickVisible) {
    toggle->setselect(false);
    toggle->visible = tickVisible;
}

// The tick counts only with OK: after Cancel, nothing may be bought unasked.
void RemindMessageBox::onFunc1(Node* button) {
    if (toggle->getTurnOn()) UserData::sharedInstance()->noWarningFlags[key] = 1;
    BaseMessageBox::onFunc1(button);
}
