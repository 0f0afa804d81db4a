// Three pages of the activity window: the gifts for the first payment, for the second, and for one each day.
#include "Community/Control/ClaimRow.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/QzTips.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CommerceRules.h"
#include "Rules/EventRules.h"
#include "Rules/WelfareRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"
#include "engine/settings.h"
#include "engine/timers.h"

using namespace CommerceRules;

namespace {

// What the three share: a gift, and the button that claims it.
class RechargeGiftPage : public LayoutPanel<RechargeGiftPage, Node> {
protected:
    CCB_NODES(RewardSlots, Rewards)
    CCB_NODES(ClaimButton, BtnGet)

    static UserDataEx& ex() { return *UserDataEx::shareInstance(); }

    virtual void refresh() = 0;

    void showState(bool claimed, bool earned) {
        BtnGet->setState(claimStateOf(claimed, earned),
                         LocalLanguage::getLocalString("tip_not_meet_requirement"));
    }

    void claim(u32 type, u32 id) { claiming.send(type, id, {this, &RechargeGiftPage::getBonusSucc}); }

    // Whether he has seen the sword's window: -1 for not yet. Nothing in the game goes by this today.
    static void prepareSwordSetting() {
        const std::string key = formatText("flyswordkey_%d", UserData::sharedInstance()->userId);
        if (Settings::getInt(key) == 0) Settings::setInt(key, -1);
    }

private:
    CCB_OBSERVE("HAS_DAILY_NOTE", onNews)
    CCB_OBSERVE("DAILY_RECHARGE_NOTE", onNews)
    CCB_RENEW(refresh())

    void onNews() { refresh(); }

    void getBonusSucc(const PendingClaim::Reply& reply) {
        QzTopLayer::getInstance()->ShowRewards(reply.items);
    }

    PendingClaim claiming;
};

class CCBFirstRechargePanel : public LayoutPanel<CCBFirstRechargePanel, RechargeGiftPage> {
public:
    static constexpr auto layoutFile = "BonusNew/FirstRechargePanel.ccbi";

private:
    CCB_SELECTORS(onGet)

    void loadLayer() override {
        Rewards->showRecipe(firstGiftRecipe);
        prepareSwordSetting();
    }

    void refresh() override { showState(ex().hasRechargeFirstBonusGotYet(), ex().hasRechargeFirstBonus()); }
    void onGet() { claim(giftType, firstGiftId); }
};

class CCBSecondRechargePanel : public LayoutPanel<CCBSecondRechargePanel, RechargeGiftPage> {
public:
    static constexpr auto layoutFile = "BonusNew/SecondRechargePanel.ccbi";

private:
    CCB_NODES(ItemView, DoubledGold)
    CCB_SELECTORS(onGet)

    void loadLayer() override {
        Rewards->showRecipe(secondGiftRecipe);
        DoubledGold->onTap = {this, &Self::onGold};
        DoubledGold->setItem(ItemId::gold);
        prepareSwordSetting();
    }

    bool isReady() const { return ex().secondRecharge == EventRules::claimable; }
    void refresh() override { showState(ex().secondRecharge == EventRules::claimed, isReady()); }

    // How much it is, only that payment tells.
    void onGold(Node* icon) {
        QzTips::showItemTip(
            ItemId::gold, QzTips::noPrice, isReady() ? ex().secondRechargeGold : 0, icon, true);
    }

    void onGet() { claim(PlatformBonusType::secondRecharge, 0); }
};

class CCBDailyRechargePanel : public LayoutPanel<CCBDailyRechargePanel, RechargeGiftPage> {
public:
    static constexpr auto layoutFile = "BonusNew/DailyRechargePanel.ccbi";

private:
    static constexpr int hour = 3600, day = 24 * hour;

    CCB_NODES(RewardSlots, Tomorrow)
    CCB_NODES(Label, countDownLabel)
    CCB_NODES(Node, BtnPurchase)
    CCB_SELECTORS(onGet)

    void loadLayer() override { schedule(this, &Self::showTime, every(1)); }

    void showTime() { // to midnight
        using LocalLanguage::formatLocalString;
        const std::tm now = Clock::local(ex().serverTime);
        const int secondsLeft = day - now.tm_hour * hour - now.tm_min * 60 - now.tm_sec;
        countDownLabel->text =
            secondsLeft > hour
                ? formatLocalString(
                      "daily_recharge_time_down_hours", secondsLeft / hour, secondsLeft / 60 % 60)
                : formatLocalString("daily_recharge_time_down_minutes", secondsLeft / 60, secondsLeft % 60);
    }

    void refresh() override {
        showTime();
        // The gifts go by the server's day, which may be another.
        const int today = WelfareRules::weekdayOf(ex().lastLoginDate);
        Rewards->showRecipe(dailyGiftRecipe(today));
        Tomorrow->showRecipe(dailyGiftRecipe(today + 1));

        const bool isClaimed = hasBit(ex().rechargeFlags, dailyGiftTaken),
                   isEarned = hasBit(ex().rechargeFlags, paidToday);
        showState(isClaimed, isEarned);
        BtnGet->visible = isClaimed || isEarned;
        BtnPurchase->visible = !BtnGet->visible;
    }

    void onGet() { claim(giftType, dailyGiftId); }
};

} // namespace

CCB_PANEL(CCBFirstRechargePanel)
CCB_PANEL(CCBSecondRechargePanel)
CCB_PANEL(CCBDailyRechargePanel)
