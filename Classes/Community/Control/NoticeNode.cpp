/*
 * Carries broadcasts from the network to a moving text. pushNotice() sorts them into two queues in
 * the player's state and needs no node for that. A node looks every half second, takes the oldest
 * line, builds its text and lets it cross the strip; at the end moveShowOver() cleans up and looks
 * for the next at once. The strip's visibility is also the sign that a notice is under way.
 */
#include "Community/Control/NoticeNode.h"

#include "Community/Control/NoticeTexts.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/Placement.h"
#include "Global.h"
#include "UserDataEx.h"
#include "engine/actions.h"
#include "engine/layer.h"
#include "engine/sprite.h"
#include "engine/timers.h"

void NoticeNode::fillNetworkHooks() {
    networkHooks().pushNotice = pushNotice;
    networkHooks().makeNoticeText = makeNoticeText;
}

NoticeNode::NoticeNode() {
    strip = place(this, Sprite::create("public/tips_bg_dark.png"), Global::_screen_middle + Point{0, 200});
    strip->visible = false;

    const Size size = strip->getContentSize();
    // The clipping view is 50 narrower and centred, so a text appears and vanishes 25 points
    // inside the strip's ends.
    clipView = place(strip, ClippingNode::create({size.width - 50, size.height}), size.centre());
    schedule(this, &NoticeNode::updateNotice, every(0.5));
}

bool NoticeNode::pushNotice(const cli_user_chat_out& line) {
    using namespace NoticeKind;
    // The test relies on the broadcast kinds lying together between these two; a new kind outside
    // that range would be turned away.
    if (line.kind < announcement || line.kind > guildFounded) return false;

    constexpr u32 canWait[] = {announcement, activityBegins, product, bossSlain, towerFloor, guildNews};
    // The second queue gets its turn only when the first is empty, so the kinds in canWait stand
    // behind all the others.
    auto& [first, second] = UserDataEx::shareInstance()->noticeQueues;
    auto& queue = std::ranges::count(canWait, line.kind) ? second : first;
    // Of finds and gifts each counts, but an announcement says no more when it is read again.
    const auto saysTheSame = [&](const cli_user_chat_out& waiting) {
        return waiting.kind == announcement && waiting.text == line.text;
    };
    // Only lines still waiting are compared. An announcement that is already crossing the strip
    // has left the queue and can be queued again.
    if (line.kind != announcement || std::ranges::none_of(queue, saysTheSame)) queue.push_back(line);
    return true;
}

std::optional<cli_user_chat_out> NoticeNode::getNextNoticeAndRemove() {
    for (auto& queue : UserDataEx::shareInstance()->noticeQueues) {
        if (queue.empty()) continue;
        cli_user_chat_out oldest = std::move(queue.front());
        queue.pop_front();
        return oldest;
    }
    return std::nullopt;
}

Node* NoticeNode::createNotice(const cli_user_chat_out& line) {
    const std::optional<NoticeText> notice = makeNoticeText(line);
    if (!notice || notice->text.empty()) return nullptr;
    return ColorLabelTTF::createParagraph(notice->text, 22, Colors::white, notice->colours);
}

void NoticeNode::updateNotice() {
    if (strip->visible) return;
    const std::optional<cli_user_chat_out> line = getNextNoticeAndRemove();
    Node* const text = line ? createNotice(*line) : nullptr;
    // A line without a text has already left its queue, so it is dropped and the next tick tries
    // the one behind it.
    if (!text) return;

    constexpr float pointsPerSecond = 120;
    const Size view = clipView->getContentSize();
    // The text starts just outside the right edge and must go its own width further than the
    // view's. With a view of 550 and a text of 650 that is 1200 points, or 10 seconds at 120 a
    // second.
    const float way = view.width + text->getContentSize().width;
    strip->visible = true;
    place(clipView, text, view.at(Anchor::right), Anchor::left);
    text->runAction(Act::sequence(
        {Act::moveBy(way / pointsPerSecond, {-way, 0}), Act::call(this, &NoticeNode::moveShowOver)}));
}

void NoticeNode::moveShowOver() {
    // The strip has to be hidden first, because updateNotice() returns at once while it is
    // visible.
    strip->visible = false;
    clipView->removeAllChildren();
    updateNotice();
}
