#include "Community/Activity/EventPage.h"

#include "Community/Control/CountdownLabel.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "Rules/EventRules.h"
#include "UserDataEx.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

bool EventPage::isEndless(const Heading& heading) {
    constexpr u32 noDate = 20000000;
    return heading.start_date <= noDate;
}

std::string EventPage::datesOf(const Heading& heading) {
    if (isEndless(heading)) return getLocalString("str_forever");
    const u32 from = heading.start_date, to = heading.end_date;
    return formatLocalString("str_current_activity_time_3",
                             from / 10000,
                             from / 100 % 100,
                             from % 100,
                             to / 10000,
                             to / 100 % 100,
                             to % 100);
}

i64 EventPage::secondsUntilEndOf(u32 date) {
    int year = 0, month = 0, day = 0;
    CommonUtility::decodeDate(int(date), year, month, day);
    const i64 end = CommonUtility::getTimeStamp(year, month, day, 23, 59, 59) + 1;
    return std::max<i64>(end - UserDataEx::shareInstance()->serverTime, 0);
}

void EventPage::showTimeLeft(CountdownLabel* label, const Heading& heading) {
    const i64 left = secondsUntilEndOf(heading.end_date);
    label->visible = left > 0;
    if (left > 0) label->start(left, {label, [](CountdownLabel*) { reloadBoard(); }});
}

std::string EventPage::descriptionOf(const Heading& heading) {
    std::string text = heading.description.str();
    for (std::size_t at = 0; (at = text.find("\\n", at)) != text.npos;) text.replace(at, 2, 1, '\n');
    return text;
}

std::string EventPage::dayText(i64 time) {
    const std::tm date = Clock::local(time);
    return formatLocalString("event_month_day", date.tm_mon + 1, date.tm_mday);
}

void EventPage::reloadBoard() { OnlineManager::sharedManager()->userGetActivityBulletinInfo(); }

namespace {

class EventHeader : public LayoutPanel<EventHeader, Node> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/EventHeader.ccbi";

    void createHead(const EventPage::Heading& heading) {
        LblDates->text = EventPage::datesOf(heading);
        LblAbout->setText(EventPage::descriptionOf(heading), 84);
        EventPage::showTimeLeft(LblTime, heading);

        enum Goal { mall = 16, recharge = 35 };
        goal = heading.bulletin_id == EventKind::rechargeTotal  ? recharge
               : heading.bulletin_id == EventKind::consumeTotal ? mall
                                                                : int(heading.goto_id);
        btnGo->visible = goal > 0;
        btnGo->setTitle(goal == mall       ? getLocalString("offers_mall")
                        : goal == recharge ? getLocalString("word_recharge")
                                           : heading.button_text.str());
    }

private:
    CCB_NODES(Label, LblDates)
    CCB_NODES(CountdownLabel, LblTime)
    CCB_NODES(ColorLabelTTF, LblAbout)
    CCB_NODES(ControlButton, btnGo)
    CCB_SELECTORS(onGo)

    void onGo() { GameManager::sharedInstance()->helperFindRoad(goal, ShowSubLayerType::push); }

    int goal = 0;
};

} // namespace

void showEventHeader(Node* page, const EventPage::Heading& heading) {
    constexpr int headerTag = 4301;
    page->removeChildByTag(headerTag);
    if (EventHeader* const header = page->addChild(EventHeader::create(), 0, headerTag))
        header->createHead(heading);
}
