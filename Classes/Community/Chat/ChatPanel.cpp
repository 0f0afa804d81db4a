#include "Community/Chat/ChatPanel.h"

#include "Community/Friend/FriendPopups.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/timers.h"
#include "engine/utf8.h"

#include <algorithm>

void ChatPanel::onEnter() {
    LayoutPanel::onEnter();
    schedule(this, &ChatPanel::showNewLines, every(0));
}

void ChatPanel::showNewLines() {
    if (std::exchange(isStale, false)) showLines();
}

void ChatPanel::showRows(std::vector<Node*> rows) {
    const bool isOther = std::exchange(listedTab, Tabs->getSelected()) != Tabs->getSelected();
    const bool follows = isOther || !newest || newest->visible;
    const int last = int(rows.size()) - 1;
    newest = rows.empty() ? nullptr : rows.back();
    Lines->setCells(std::move(rows));
    if (follows) Lines->scrollToRow(last);
}

void ChatPanel::mention(const char* formatKey, const std::string& nick) {
    if (const std::size_t at = Input->text.find(lastMention); at != std::string::npos)
        Input->text.erase(at, lastMention.size());
    lastMention = LocalLanguage::formatLocalString(formatKey, fitToShow(nick));
    Input->text.insert(0, lastMention);
}

void ChatPanel::send(ChatChannel channel, u32 targetId, std::string_view text) {
    constexpr std::size_t mostBytes = 255;
    while (text.size() > mostBytes) text = Utf8::first(text, Utf8::length(text) - 1);
    OnlineManager::sharedManager()->userChatToOnline(channel, targetId, text);
    lastSent = std::exchange(Input->text, "");
    newest = nullptr; // he wants to see his own
}

// The key sends the line, and he writes on. A second tap has nothing to send. A box that came meanwhile is
// what the next one answers.
void ChatPanel::onReturn() {
    if (!Input->text.empty()) onSend();
    const bool isAsked = std::ranges::any_of(QzTopLayer::getInstance()->getChildren(), [](const Node* node) {
        return dynamic_cast<const BaseMessageBox*>(node);
    });
    if (Input->text.empty() && !isAsked) Input->open();
}

void ChatPanel::onRefused(const Refusal* refusal) {
    if (!refusal || refusal->command != Cmd::chat) return;
    if (Input->text.empty()) Input->close(); // the keys answer the box that may ask now
    else lastSent += ' ';                    // he writes the next one already
    Input->text.insert(0, std::exchange(lastSent, ""));
}

void ChatPanel::addFriend(const bool* toBlackList) {
    showLocalTip(toBlackList && *toBlackList ? "CCBChatLayer1_tip_13" : "CCBChatLayer1_tip_14");
}

void ChatPanel::findUserFromNick(const cli_user_find_user_from_nick_out* found) {
    if (found) showSearchResult(this, *found);
}
