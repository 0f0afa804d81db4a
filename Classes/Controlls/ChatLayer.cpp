/*
 * Lays out a head bar, a scrolling list and a foot bar with an input box, and adds what is typed
 * to the list. The send label and the box's return key both lead to sendCallback, which formats
 * the text and hands it to addLine. Once a frame, updateUICallback compares the queue's length
 * with the number already read. That number and the scroll position are static and so outlast the
 * screen.
 */
#include "Controlls/ChatLayer.h"

#include "Controlls/Placement.h"
#include "Controlls/QzEditBox.h"
#include "Utility/LocalLanguage.h"
#include "engine/menu.h"
#include "engine/timers.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

constexpr float headHeight = 40, footHeight = 50, chatLineHeight = 50, margin = 10;

MenuItem* menuLabel(const char* key, Point position, Callback<Node*> handler = {}) {
    MenuItem* const item = MenuItem::create(Label::create(getLocalString(key), Fonts::regular, 25), handler);
    item->position = position;
    return item;
}

} // namespace

ChatLayer::ChatLayer() {
    const auto [width, height] = getContentSize();
    const float headLine = height - headHeight / 2, footLine = footHeight / 2;
    addChild(ColorLayer::create(Rgba::of(Colors::white)));
    addChild(ColorLayer::create(Rgba::of(Colors::black), {width, headHeight}))->position.y =
        height - headHeight;
    addChild(ColorLayer::create({72, 72, 72, 255}, {width, footHeight}));

    title = addLabel(this, "", 25, {width / 2, headLine});
    // The menu is moved to the origin, so that the positions of its items are those of the layer.
    addChild(
        Menu::create({menuLabel("ChatLayer_back", {35, headLine}),
                      menuLabel("ChatLayer_users", {width - 40, headLine}),
                      menuLabel("ChatLayer_send", {width - 45, footLine}, {this, &ChatLayer::sendCallback})}))
        ->position = {};

    // Takes the height the two bars leave: on a screen 960 high, 870 starting at y = 50. It must
    // exist before the first addLine, which writes into its container.
    messages = addChild(ScrollView::create({width, height - headHeight - footHeight}));
    messages->position.y = footHeight;
    messages->direction = ScrollView::Direction::vertical;
    for (const char* key : {"ChatLayer_intro_1",
                            "ChatLayer_intro_2",
                            "ChatLayer_intro_3",
                            "ChatLayer_intro_4",
                            "ChatLayer_intro_5"})
        addLine(getLocalString(key), 23);

    input = place(this, QzEditBox::create({width - 100, footHeight}), {margin, footLine}, Anchor::left);
    input->fontSize = 36;
    input->maxLength = 20;
    input->returnType = EditBox::ReturnType::send;
    input->delegate = this;
}

void ChatLayer::onEnter() {
    Layer::onEnter();
    logLine("ChatLayer onEnter");
    // The lines added in the constructor have scrolled to 0, so the kept position is put back
    // here.
    scrollTo(scrollPoint);
    schedule(this, &ChatLayer::updateUICallback, everyFrame());
}

void ChatLayer::onExit() {
    scrollPoint = messages->getOffset().y;
    Layer::onExit();
}

void ChatLayer::editBoxBegan(EditBox* box) { logLine("editBox %p DidBegin !", static_cast<void*>(box)); }

void ChatLayer::editBoxChanged(EditBox* box, const std::string& text) {
    logLine("editBox %p TextChanged, text: %s ", static_cast<void*>(box), text.c_str());
}

void ChatLayer::editBoxEnded(EditBox* box) { logLine("editBox %p DidEnd !", static_cast<void*>(box)); }

void ChatLayer::editBoxReturned(EditBox*) {
    logLine("editBox  was returned !");
    sendCallback();
}

void ChatLayer::sendCallback() {
    const std::string& text = input->text;
    // Without a space the name runs to the end of the text. "@tom hi" has its blank at 4, which
    // gives the name "tom" and the text " hi". "@ hi" has it at 1, so there is no name and the
    // line goes to all.
    const std::size_t blank = std::min(text.find(' '), text.size());
    if (text.starts_with('@') && blank > 1)
        addLine(formatLocalString("ChatLayer_to_one", user, text.substr(1, blank - 1), text.substr(blank)),
                25);
    else addLine(formatLocalString("ChatLayer_to_all", user, text), 25);
}

void ChatLayer::updateUICallback() {
    const auto queue = messageQueue.lock();
    // The lock fails once the owner has dropped the queue. A queue that is no longer than the
    // count changes nothing.
    if (!queue || queue->size() <= messagesRead) return;
    messagesRead = queue->size();
    scrollTo(0);
}

// The newest line is the container's lowest, and comes into sight.
void ChatLayer::addLine(const std::string& text, float fontSize) {
    Node* const lines = messages->getContainer();
    // Makes room at the bottom before the new line is added, so that the new one is not moved too.
    // After three lines they stand at 125, 75 and 25.
    for (Node* older : lines->getChildren()) older->position.y += chatLineHeight;

    Label* const line =
        addLabel(lines, text, fontSize, {margin, chatLineHeight / 2}, {32, 32, 32}, Anchor::left);
    line->font = Fonts::regular;
    lines->setContentSize({getContentSize().width, lines->getContentSize().height + chatLineHeight});
    scrollTo(0);
}

void ChatLayer::scrollTo(float offset) {
    // Raises an offset below the view's minimum to that minimum; there is no upper limit here.
    messages->setOffset({0, std::max(offset, messages->getMinOffset().y)});
}
