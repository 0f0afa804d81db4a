// The seven gifts for staying on line. The town shows what a claim has brought; this only follows the clock.

#include "Community/Control/ClaimRow.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Rules/WelfareRules.h"
#include "TimerManager.h"
#include "Utility/FormatText.h"
#include "Utility/LocalLanguage.h"
#include "engine/timers.h"

namespace {

// standing() reads from the clock which gift is next and whether it is due, and shown holds what
// the rows display. The timer compares the two: a difference redraws all rows, otherwise only the
// running time is written anew.
class CCBOnlineBonusLayer : public LayoutPanel<CCBOnlineBonusLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "Bonus/CCBOnlineBonusLayer.ccbi";

private:
    CCB_NODES(ListBox, Rows)

    struct Standing {
        int gift = 0; // that is waited for; beyond the last when none is left
        bool isDue = false;

        // The timer relies on this comparison to notice a change in either field.
        bool operator==(const Standing&) const = default;
    };

    void loadLayer() override {
        touch(Priority::routedPanel, -25);
        for (int gift = 1; gift <= int(WelfareRules::onlineGifts); ++gift) {
            ClaimRow* const row = ClaimRow::create();
            if (!row) return;
            row->Rewards->showRecipe(WelfareRules::onlineRecipe(gift));
            rows.push_back(row);
        }
        // The list gets the rows as its cells, while rows keeps plain pointers to reach them by
        // gift.
        Rows->setCells({rows.begin(), rows.end()});
        showStates();
        schedule(this, &CCBOnlineBonusLayer::updateTimeSchedule, every(0.1));
    }

    Standing standing() const {
        const int gift = clock.getOnlineBonusID();
        // No gift left is told as one beyond the last, 8 with seven gifts, so every row counts as
        // passed and none as due.
        if (gift <= 0) return {int(WelfareRules::onlineGifts) + 1};
        return {gift, clock.getOlineBonusTimer() == 0};
    }

    void showStates() {
        shown = standing();
        for (int gift = 1; gift <= std::ssize(rows); ++gift) {
            // With gift 3 awaited, rows 1 and 2 are claimed, row 3 is claimable once its time is
            // up, and the later ones are not yet.
            rows[gift - 1]->setState(claimStateOf(gift < shown.gift, gift == shown.gift && shown.isDue),
                                     {this, [gift](CCBOnlineBonusLayer* self) { self->onRightClick(gift); }},
                                     LocalLanguage::getLocalString("online_gift_not_yet"));
            showTime(gift);
        }
        // Gifts count from 1 and rows from 0: gift 3 scrolls to row 2. The minimum keeps the 8 of
        // a finished series on the last row.
        Rows->scrollToRow(std::min<int>(shown.gift, rows.size()) - 1);
    }

    void showTime(int gift) {
        using namespace LocalLanguage;
        const bool isNext = gift == shown.gift;
        // Only the next gift has a running clock; the others show their fixed time, given in
        // seconds and displayed in minutes.
        const int seconds = isNext ? clock.getOlineBonusTimer() : TimerManager::getOnlineTimerByID(gift);
        std::string text =
            formatLocalString("bonus_online_gift", getLocalString(formatText("txt_big_num_%d", gift)));
        // Gifts already had show no time, nor does one that is due, as its seconds are 0.
        if (gift >= shown.gift && seconds > 0)
            text += isNext ? formatLocalString("bonus_time_remaining", CountdownLabel::timeText(seconds))
                           : formatLocalString("online_gift_wait", seconds / 60);
        rows[gift - 1]->setGoal("BonusNew/goal_day.png", std::to_string(gift), text);
    }

    void updateTimeSchedule() {
        if (standing() != shown) {
            showStates();
            // Sent only when the standing has changed, not at each of the ten calls a second.
            post("HAS_DAILY_NOTE");
        } else if (!shown.isDue && shown.gift <= std::ssize(rows)) {
            // Once all is claimed, shown.gift lies beyond the rows, and showTime() would reach
            // past their end.
            showTime(shown.gift);
        }
    }

    void onRightClick(int gift) {
        // The reply runs the same check as the timer, so the row changes at once if the clock has
        // moved on to the next gift.
        claiming.send(PlatformBonusType::onlineTime, gift, {this, &CCBOnlineBonusLayer::updateTimeSchedule});
    }

    const TimerManager& clock = *TimerManager::getInstance();
    std::vector<ClaimRow*> rows;
    Standing shown;
    PendingClaim claiming;
};

} // namespace

CCB_PANEL(CCBOnlineBonusLayer)
