// The week's sign-in: a gift for each day, to be had on that day or later for gold, and three for days in a
// row.

#include "Community/Control/ClaimRow.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/WelfareRules.h"
#include "UserData.h"
#include "Utility/FormatText.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/progress.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// Shows only the first item of a recipe. A recipe that is missing or gives nothing leaves the view
// untouched.
void showFirstOutput(ItemView* view, u32 recipeId) {
    const SwapItem_t* const recipe = GameData::getSwapItem(recipeId);
    if (recipe && !recipe->itemsOut.empty())
        view->setItem(recipe->itemsOut[0].item_id, int(recipe->itemsOut[0].count));
}

// One day of the week. It decides nothing about claiming: the panel tells it the state and gets
// the tap on its button back through repair.
class SignInDay : public LayoutPanel<SignInDay, Node> {
public:
    static constexpr auto layoutFile = "Bonus/SignInDay.ccbi";

    // The day must be from 1 to 7, since it indexes the badges: day 2 takes badges[1], which is 2,
    // and shows continue_2.png, while day 1 finds 0 and has none.
    void show(u32 day, u32 today, bool claimed, Callback<> onRepair) {
        constexpr int badges[] = {0, 2, 0, 4, 5, 0, 6}; // on the better days
        repair = std::move(onRepair);
        if (day == today) Frame->setPicture("Bonus/frame_select.png");
        LblDay->text = getLocalString(formatText("sign_in_day_%d", day));
        LblDay->color = day == today ? Colors::title : Colors::white;
        showFirstOutput(Gift, WelfareRules::dayRecipe(day));
        Badge->visible = badges[day - 1] != 0;
        if (Badge->visible) Badge->setPicture(formatText("Bonus/continue_%d.png", badges[day - 1]));
        Shade->visible = day != today;
        Stamp->visible = claimed;
        // Only a missed day can be made up for: with today 4, day 2 offers it if unclaimed, but
        // neither day 4 nor day 5 does.
        BtnRepair->visible = day < today && !claimed;
    }

private:
    CCB_NODES(Sprite, Frame, Badge)
    CCB_NODES(Label, LblDay)
    CCB_NODES(ItemView, Gift)
    CCB_NODES(Node, Shade, Stamp, BtnRepair)
    CCB_SELECTORS(onCompensate)

    void onCompensate() { repair(); }

    Callback<> repair;
};

// loadLayer() sets up what stays the same, showWeek() reads the day and the streaks still ahead,
// and setContent() draws the rest anew after each reply. Daily gifts, late ones and streaks all go
// through claim(), told apart by the base that is added to their number.
class CCBLoginContinue : public LayoutPanel<CCBLoginContinue, GrayLayer> {
public:
    static constexpr auto layoutFile = "Bonus/LoginContinue.ccbi";

private:
    static constexpr int buttons = -59;
    // Taken from the table, so the layout needs as many numbered nodes of each kind as the table
    // has entries.
    static constexpr u32 streaks = std::size(RewardTiers::loginStreak);

    CCB_NODES(Node, Days)
    CCB_NODES(Progress, Bar)
    CCB_NODES(ClaimButton, BtnGet)
    CCB_NUMBERED(ItemView, Streak, 1, streaks)
    CCB_NUMBERED(Node, Light, 1, streaks)
    CCB_NUMBERED(Node, Stamp, 1, streaks)
    CCB_NUMBERED(ColorLabelTTF, LblStreak, 1, streaks)
    CCB_SELECTORS(onGet)
    CCB_SELECTOR_AS("onClose", onCloseWindow)
    CCB_RENEW(showWeek())

    void loadLayer() override {
        touch(-50, buttons);
        for (u32 step = 1; step <= streaks; ++step) {
            // The step is captured by value, for the loop's variable is gone by the time of the
            // tap.
            Streak[step]->onTap = {this, [step](CCBLoginContinue* self) { self->onGetGold(step); }};
            showFirstOutput(Streak[step], WelfareRules::streakRecipe(step));
            Light[step]->runAction(Act::forever(Act::rotateBy(10, 360)));
            LblStreak[step]->setText(
                formatLocalString("txt_new_re_cont_days", RewardTiers::loginStreak[step - 1]));
        }
    }

    void showWeek() {
        today = u32(WelfareRules::weekdayOf(ex.lastLoginDate));
        // Only streaks not reached at this moment are noted. One that is claimable already is left
        // for the player to tap.
        streaksAhead.clear();
        for (u32 step = 1; step <= streaks; ++step)
            if (streakState(step) == ClaimState::notYet) streaksAhead.push_back(step);
        setContent();
    }

    bool hasSignedIn(u32 day) const { return hasBit(ex.weekLogin, WelfareRules::dayBit(day)); }

    // The lowest bits of weekLogin mark the claimed streaks, step 1 at bit 0; the days have their
    // own bits in the same word, so the two must not overlap.
    ClaimState streakState(u32 step) const {
        return claimStateOf(hasBit(ex.weekLogin, step - 1),
                            u32(ex.getContinueMaxDayCountInWeek()) >= RewardTiers::loginStreak[step - 1]);
    }

    void setContent() {
        Days->removeAllChildren();
        for (u32 day = 1; day <= 7; ++day) {
            // Each cell is centred in its seventh of the width: with 700, day 1 stands at 50 and
            // day 7 at 650.
            const Point spot{Days->getContentSize().width * (day - 0.5f) / 7, 0};
            if (SignInDay* const cell = place(Days, SignInDay::create(), spot, Anchor::bottom))
                cell->show(day, today, hasSignedIn(day), {this, [day](CCBLoginContinue* self) {
                                                              self->onCompensate(day);
                                                          }});
        }
        // The cells have just been created anew, so their buttons need the panel's priority each
        // time.
        setButtonPriorities(Days, buttons);

        // Three days in a row give about 43, seven give the full 100.
        Bar->percentage = ex.getContinueMaxDayCountInWeek() * 100.0f / 7;
        for (u32 step = 1; step <= streaks; ++step) {
            Light[step]->visible = streakState(step) == ClaimState::claimable;
            Stamp[step]->visible = streakState(step) == ClaimState::claimed;
        }
        // Today's gift is within reach by definition, so the button is either claimable or
        // claimed.
        BtnGet->setState(claimStateOf(hasSignedIn(today), true));
    }

    void onGet() { claim(WelfareRules::todayIds + today); }

    void onCompensate(u32 day) {
        using namespace WelfareRules;
        constexpr int repairReminder = 1;
        // The price comes first, so that a player without enough gold isn't asked to confirm; the
        // claim itself goes out only from the message box.
        if (!checkPrice({ItemId::gold, repairPrice}, "txt_new_re_lower_than_70")) return;
        QzTopLayer::getInstance()->showRemindMsgBox(
            repairReminder,
            formatLocalString("txt_new_re_check_to_repair", repairPrice),
            {this, [day](CCBLoginContinue* self) { self->claim(repairIds + day); }});
    }

    void onGetGold(u32 step) {
        const ClaimState state = streakState(step);
        // Only a claimable streak reaches the server; the other two states end in a tip.
        if (state == ClaimState::claimable) return claim(WelfareRules::streakIds + step);
        showLocalTip(state == ClaimState::claimed ? "str_reward_got" : "txt_new_re_no_fit");
    }

    void claim(u32 id) {
        claiming.send(WelfareRules::signInType, id, {this, &CCBLoginContinue::getBonusSucc});
    }

    // A streak that is reached before the player's eyes is claimed for him: one with each reply.
    void getBonusSucc(const PendingClaim::Reply& reply) {
        UserDataEx::shareInstance()->setTodayFirstLogin(false);
        QzTopLayer::getInstance()->ShowRecipeRewards(int(reply.recipe_id));
        // Redrawn before the look at the streaks, so that the day just gained shows even when
        // another claim follows.
        setContent();

        // Only the first one ahead is looked at. If steps 2 and 3 are ahead and a late claim
        // completes 2, it is claimed now, and the reply to that comes back here for 3.
        if (streaksAhead.empty() || streakState(streaksAhead.front()) != ClaimState::claimable) return;
        const u32 step = streaksAhead.front();
        // Taken off before the claim, so that a streak is tried by itself only once, whatever
        // becomes of the request.
        streaksAhead.pop_front();
        onGetGold(step);
    }

    // Only this and a claim count as greeted: what else takes the window away may have come before he could
    // sign in.
    void onCloseWindow() {
        UserDataEx::shareInstance()->setTodayFirstLogin(false);
        post("HAS_DAILY_NOTE");
        removeFromParent();
        QzTopLayer::getInstance()->showBulletinDelay();
    }

    const UserDataEx& ex = *UserDataEx::shareInstance();
    u32 today = 0;
    // The steps not reached when the week was last read, lowest first.
    std::deque<u32> streaksAhead;
    PendingClaim claiming;
};

} // namespace

CCB_PANEL(CCBLoginContinue)
