/*
 * Sends a player's message of a chosen kind and shows his earlier messages with their answers. The
 * history arrives from the server and is kept oldest first. A message that was sent successfully
 * is appended locally, without fetching the history again, and the whole list is then rebuilt. The
 * typed text lives in a hidden edit box, and showMessage copies it to the visible label after each
 * change.
 */
#include "Community/Helper/CCBFeedback.h"

#include "Controlls/CCBUtils.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"
#include "platform/ThirdPlatform.h"

using LocalLanguage::getLocalString;

CCB_PANEL(CCBFeedback);

namespace {

constexpr float historyWidth = 340;
constexpr std::size_t fullHistory = 4; // then a new message pushes the oldest out

Label* paragraph(const std::string& text, float size, Color color, Align align = Align::left) {
    Label* const label = Label::create(text, Fonts::bold, size);
    label->box = {historyWidth, 0};
    label->color = color;
    label->align = align;
    return label;
}

Label* dateLine(u32 time, Color color) {
    // tm_mon counts from 0, so March is 2 and needs the added 1.
    const std::tm date = Clock::local(time);
    const std::string text = LocalLanguage::formatLocalString(
        "CCBFeedback_tip_5", date.tm_mon + 1, date.tm_mday, date.tm_hour, date.tm_min);
    return paragraph(text, 18, color, Align::right);
}

Node* separator() {
    Sprite* const line = Sprite::create("public/tips_line.png");
    // Stretches the picture in width alone: one of 170 is scaled by 2 to fill 340.
    line->scaleX = historyWidth / line->getContentSize().width;

    Node* const room = Node::create();
    // The extra 40 is shared above and below the centred line, 20 each.
    room->setContentSize({historyWidth, line->getContentSize().height + 40});
    place(room, line, room->getContentSize().centre());
    return room;
}

} // namespace

void CCBFeedback::loadLayer() {
    touch(Priority::routedPanel, -30);
    LblID->text = std::to_string(UserData::sharedInstance()->userId);
    LblVersion->text = ThirdPlatform::getAppVersion();
    contentBox->delegate = this;
    historyView = CCBUtils::createListView(getPrority() - 5, historyPlace);
    if (historyView) historyView->distence = 4;
    // kind already starts as bug, but the three pictures still have to be set to match.
    setOption(bug);
}

void CCBFeedback::askForHistory() { OnlineManager::sharedManager()->userGetFeedback(); }

void CCBFeedback::getFeedbackSucc(const cli_user_get_feedback_out* reply) {
    if (!reply) return;
    LblQQ->text = reply->info_1.str();
    LblWeiXin->text = reply->info_2.str();
    // Replaces everything, including messages that were appended locally.
    history = reply->feedbacks;
    refreshContainer();
}

void CCBFeedback::onSubmit() {
    if (contentBox->text.empty())
        return QzTopLayer::getInstance()->ShowTip(getLocalString("CCBFeedback_tip_2"));
    // An empty number passes, since nothing in it is other than a digit. "12a" finds the letter at
    // 2 and is refused, as a space would be.
    if (qqBox->text.find_first_not_of("0123456789") != std::string::npos)
        return QzTopLayer::getInstance()->ShowTip(getLocalString("CCBFeedback_tip_3"));

    OnlineManager* const server = OnlineManager::sharedManager();
    // The fields are not cleared here but on success, so the text is still there if sending fails.
    server->userAddFeedback(server->getVersion(), qqBox->text, kind, contentBox->text);
}

void CCBFeedback::submitFeedbackSucc() {
    // One goes for one that comes: with four the oldest makes room and four remain. A longer
    // history from the server is not cut down to four.
    if (history.size() >= fullHistory) history.erase(history.begin());
    // Must come before the box is cleared below, as the question is taken from it. With no answer
    // time given, the entry shows as not yet answered.
    history.push_back({.question_time = u32(Clock::now()), .question = contentBox->text});
    refreshContainer();

    setOption(bug);
    contentBox->text.clear();
    showMessage();
}

void CCBFeedback::setOption(Kind chosen) {
    kind = chosen;
    const auto mark = [chosen](Kind option) {
        return option == chosen ? "public/radio_on.png" : "public/radio_off.png";
    };
    OptBug->setPicture(mark(bug));
    OptComplain->setPicture(mark(complaint));
    OptAdvice->setPicture(mark(advice));
}

void CCBFeedback::showMessage() {
    LblContent->text = contentBox->text;
    // The hint stands in the label's place while nothing is typed.
    LblContentTip->visible = contentBox->text.empty();
}

void CCBFeedback::refreshContainer() {
    QzListView::Items lines;
    // Walks backwards, so the newest message is on top. An entry gives its question, the date, and
    // the answer or a waiting text; an answer adds its own date. An unanswered entry followed by
    // an answered one makes 3 lines, a separator and 4 lines.
    for (auto entry = history.rbegin(); entry != history.rend(); ++entry) {
        if (!lines.empty()) lines.push_back(separator());
        lines.push_back(paragraph(entry->question, 24, Colors::white));
        lines.push_back(dateLine(entry->question_time, Colors::white));

        // An answer_time of 0 marks a message as unanswered, whatever its answer text holds.
        const bool answered = entry->answer_time != 0;
        lines.push_back(
            paragraph(answered ? entry->answer : getLocalString("CCBFeedback_tip_1"), 18, Colors::gold));
        if (answered) lines.push_back(dateLine(entry->answer_time, Colors::gold));
    }
    if (historyView) historyView->resetarr(lines);
}
