/*
 * Builds the box's window, labels and buttons, and closes it once it is answered. The constructor
 * leaves the buttons without captions, so a creator or subclass sets them with setBtnText() or
 * setBtnKeys(), and showMessageBox() then puts the box on the top layer. A tap goes through
 * onFunc1() or onFunc2() to closeWith(). The buttons' names say which one a key presses, so the
 * methods that add or change a way out also rename them.
 */
#include "Controlls/BaseMessageBox.h"

#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "Utility/LocalLanguage.h"
#include "engine/notifications.h"

BaseMessageBox* BaseMessageBox::create(
    const std::string& title, const std::string& message, bool twoButtons, Answer first, Answer second) {
    return new BaseMessageBox(title, message, twoButtons, first, second);
}

BaseMessageBox::BaseMessageBox(
    const std::string& title, const std::string& message, bool twoButtons, Answer first, Answer second)
    : first(first), second(second) {
    setPrority(Priority::messageBox);
    addChild(ColorLayer::create({0, 0, 0, 128}));
    window = addNinePatch(this, "public/public_window3.png", 40, getContentSize().centre(), {520, 300});

    if (!title.empty()) setTitle(title);
    if (!message.empty()) setMsg(message);

    const auto addButton = [&](float x, Answer handler) {
        return place(window, QzButton::createRed({}, buttonPriority, handler), middle() + Point{x, -95});
    };
    // A lone button stands in the middle, the first of two 90 to the right. onFunc1() is virtual,
    // so a subclass that overrides it gets this tap too.
    button1 = addButton(twoButtons ? 90 : 0, {this, &BaseMessageBox::onFunc1});
    button1->name = twoButtons ? KeyNames::mainDeed : KeyNames::dismiss;
    if (twoButtons) {
        button2 = addButton(-90, {this, &BaseMessageBox::onFunc2});
        button2->makeSecondChoice();
        button2->name = KeyNames::wayOut;
    }
}

bool BaseMessageBox::showMessageBox() {
    QzTopLayer::getInstance()->addChild(this);
    return true;
}

Point BaseMessageBox::middle() const { return window->getContentSize().centre(); }

static void write(Label* label, const std::string& text, const std::string& font, float size) {
    label->text = text;
    label->font = font;
    label->fontSize = size;
}

void BaseMessageBox::setTitle(const std::string& text, const std::string& font, float size) {
    if (!titleLabel) titleLabel = addTitlePlate(window, {});
    write(titleLabel, text, font, size);
}

void BaseMessageBox::setMsg(const std::string& text, const std::string& font, float size) {
    // The label is made at first use, so a box created without a message can still be given one.
    // Text too long for the fixed box shrinks.
    if (!messageLabel) {
        messageLabel = addLabel(window, {}, size, middle() + Point{0, 10});
        messageLabel->box = {440, 110};
        messageLabel->shrinksToFit = true;
        messageLabel->verticalAlign = VerticalAlign::centre;
    }
    write(messageLabel, text, font, size);
}

void BaseMessageBox::setMsgAlignment(Align alignment) {
    // Without a label the call has no effect, so it must come after a message has been set.
    if (messageLabel) messageLabel->align = alignment;
}

void BaseMessageBox::moveMessage(Point distance) {
    if (messageLabel) messageLabel->position += distance;
}

void BaseMessageBox::setBtnText(int which, const std::string& text) {
    // Any number but 1 means the second button. In a box with one button that is null and the text
    // is dropped, which lets setBtnKeys() pass both.
    if (QzButton* const button = which == 1 ? button1 : button2) button->setLbl(text, Fonts::bold, 20);
}

void BaseMessageBox::setBtnKeys(const char* first, const char* second) {
    setBtnText(1, LocalLanguage::getLocalString(first));
    setBtnText(2, LocalLanguage::getLocalString(second));
}

void BaseMessageBox::addCloseButton() {
    auto* const button = QzButton::createWithFileAndPriority(
        "public/public_close.png", "public/public_close_light.png", {}, buttonPriority);
    button->onTouchEnd = {this, &Node::removeFromParent};
    button->name = KeyNames::wayOut;
    // The cross is now the way out. A lone first button gives up its dismiss name and a second one
    // its wayOut, or two buttons would claim the same key.
    button1->name = KeyNames::mainDeed;
    if (button2) button2->name.clear();
    place(window, button, window->getContentSize().at(Anchor::topRight) - Point{18, 16});
}

void BaseMessageBox::leaveByFirst() {
    button1->name = KeyNames::dismiss;
    if (button2) button2->name.clear();
}

void BaseMessageBox::onFunc1(Node* button) { closeWith(first, button); }
void BaseMessageBox::onFunc2(Node* button) { closeWith(second, button); }

// The answer is taken by value, so clearing both members does not empty the copy that is about to
// be called.
void BaseMessageBox::closeWith(Answer answer, Node* button) {
    first = second = {}; // whoever still holds the box cannot answer it again
    answer(button);
    detach();
    // Posted after the box has left its parent, so observers no longer find it on the top layer.
    post(answeredNote);
}
