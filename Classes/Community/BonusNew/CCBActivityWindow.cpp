// The window of the offers for paying players, to which every "become a VIP" leads. Its pages are found by
// name; the daily thanks for a payment, and the list of the VIP levels' gifts, stand here.

#include "Community/Control/ClaimRow.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/TabWindow.h"
#include "Community/MenuTag.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/GameManager.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/EventRules.h"
#include "Rules/GiftRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

u32 gratitudeDays() { return GiftRules::gratitudeDaysIn(UserDataEx::shareInstance()->gratitude); }
bool hasGratitude() { return gratitudeDays() > 0 && !hasBit(UserDataEx::shareInstance()->gratitude, 0); }

class CCBGratitudeFB : public LayoutPanel<CCBGratitudeFB, Node> {
public:
    static constexpr auto layoutFile = "BonusNew/GratitudeFB.ccbi";

private:
    CCB_NODES(RewardSlots, Rewards)
    CCB_NODES(ClaimButton, BtnGet)
    CCB_NODES(Node, BtnPurchase, DisableNode, EnableNode)
    CCB_NODES(Label, LeftDays)
    CCB_SELECTORS(onPurchase, onGet)
    CCB_RENEW(refresh())

    void loadLayer() override {
        if (Sprite* shine = EffectResource::spriteWithEffect({.id = 36, .loop = true, .speed = 2}))
            BtnPurchase->addChild(shine)->position = BtnPurchase->getContentSize().centre();
        Rewards->showRecipe(GiftRules::gratitudeRecipe);
    }

    void refresh() {
        const bool bought = gratitudeDays() > 0;
        DisableNode->visible = !bought;
        EnableNode->visible = bought;
        LeftDays->text = std::to_string(gratitudeDays());
        BtnGet->setState(claimStateOf(bought && !hasGratitude(), bought),
                         getLocalString("tip_not_meet_requirement"));
    }

    void onPurchase() { GameManager::sharedInstance()->showRechargeLayer(); }
    void onGet() { claiming.send(PlatformBonusType::gratitude, 0, {this, &CCBGratitudeFB::bonusInfoCB}); }

    void bonusInfoCB(const PendingClaim::Reply& reply) {
        QzTopLayer::getInstance()->ShowRewards(reply.items);
        refresh();
    }

    PendingClaim claiming;
};

// The sixteen gifts.
class CCBVipGiftPanel : public LayoutPanel<CCBVipGiftPanel, Node> {
public:
    static constexpr auto layoutFile = "BonusNew/VIPGiftPanel.ccbi";

private:
    CCB_NODES(ListBox, Gifts)
    CCB_RENEW(setItems())

    void setItems() {
        std::vector<ClaimRow*> rows;
        for (u32 level = 1; level <= GiftRules::vipLevels; ++level) rows.push_back(makeRow(level));
        showClaimRows(Gifts, rows);
    }

    ClaimRow* makeRow(u32 level) {
        ClaimRow* const row = ClaimRow::create();
        if (!row) return nullptr;
        const UserData& user = *UserData::sharedInstance();
        row->setGoal("BonusNew/goal_vip.png",
                     std::to_string(level),
                     formatLocalString("goal_vip", level, GameData::getVipFunction(level, vipNeedGold)));
        row->Rewards->opensGifts = true;
        row->Rewards->showRecipe(GiftRules::vipRecipe(level));
        row->setState(claimStateOf(hasBit(user.ex->vipGiftClaimed, level - 1), user.getVipLevel() >= level),
                      {this, [level](Self* self) { self->onGet(level); }});
        return row;
    }

    void onGet(u32 level) { claiming.send(GiftRules::vipGiftType, level, {this, &Self::getBonusSucc}); }

    void getBonusSucc(const PendingClaim::Reply& reply) {
        QzTopLayer::getInstance()->ShowRecipeRewards(int(GiftRules::vipRecipe(reply.bonus_id)));
        setItems();
    }

    PendingClaim claiming;
};

class CCBActivityWindow : public LayoutPanel<CCBActivityWindow, TabWindow> {
public:
    static constexpr auto layoutFile = "BonusNew/ActivityWindow.ccbi";

    void onRouted(kUIMenuTag tag, int) override {
        if (tag == MenuTag::activityPreview) showTab(firstRecharge);
        if (tag == MenuTag::secondActivityPreview) showTab(secondRecharge);
        if (tag == MenuTag::activityWindowTab1) showTab(vipGift);
    }

private:
    enum TabId {
        vipGift = 1,
        vipPrivilege = 2,
        firstRecharge = 4,
        dailyRecharge = 6,
        freshmanFund = 7,
        levelFund = 8,
        secondRecharge = 10,
        feedback = 11,
    };

    CCB_SELECTOR_AS("onClose", onCloseWindow)
    CCB_SELECTORS(onGuide)
    CCB_OBSERVE("DAILY_RECHARGE_NOTE", bonusConditionsChanged)
    CCB_OBSERVE("FIRST_RECHARGE_X3_NOTE", bonusConditionsChanged)
    CCB_OBSERVE("GET_PLATFORM_HEROTITLE_PRIZE", bonusConditionsChanged)

    void loadLayer() override {
        const UserDataEx* const ex = UserDataEx::shareInstance();
        const auto asks = [ex](bool (UserDataEx::*question)() const) {
            return std::bind_front(question, ex);
        };

        addTab({vipGift, "tab_vip_gift", "CCBVipGiftPanel", asks(&UserDataEx::hasVipLevelBonus)});
        addTab({vipPrivilege, "tab_vip_privilege", "CCBVipPrivilegePanel"});
        addTab({feedback, "tab_gratitude", "CCBGratitudeFB", hasGratitude});
        addTab({firstRecharge,
                "tab_first_recharge",
                "CCBFirstRechargePanel",
                asks(&UserDataEx::hasRechargeFirstBonus)},
               [ex] { return !ex->hasRechargeFirstBonusGotYet(); });
        addTab(
            {secondRecharge,
             "tab_second_recharge",
             "CCBSecondRechargePanel",
             [ex] { return ex->secondRecharge == EventRules::claimable; }},
            [ex] { return ex->hasRechargeFirstBonusGotYet() && ex->secondRecharge != EventRules::claimed; });
        addTab({dailyRecharge,
                "tab_daily_recharge",
                "CCBDailyRechargePanel",
                asks(&UserDataEx::hasDailyRechargeBonus)});
        addTab(
            {freshmanFund, "tab_freshman_fund", "FreshmanFundPanel", asks(&UserDataEx::hasFreshmanFundBonus)},
            [ex] { return !ex->hasFreshmanFundBonusAllGotYet(); });
        addTab({levelFund, "tab_level_fund", "LevelFundPanel", asks(&UserDataEx::hasLevelFundBonus)},
               [ex] { return !ex->hasLevelFundBonusAllGotYet(); });
        showFirstTab(Global::_recharge_tab_index, vipPrivilege);
    }

    Node* makePage(const Tab& tab) override {
        Global::_recharge_tab_index = tab.id;
        return TabWindow::makePage(tab);
    }

    void bonusConditionsChanged() { refreshMarks(); }
    void onGuide() {
        Global::_recharge_tab_index = TabColumn::none;
        GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::mallItems, ShowSubLayerType::fresh);
    }

    void onCloseWindow() {
        Global::_recharge_tab_index = TabColumn::none;
        post("HAS_DAILY_NOTE");
        removeFromParent();
    }
};

} // namespace

CCB_PANEL(CCBGratitudeFB)
CCB_PANEL(CCBActivityWindow)
CCB_PANEL(CCBVipGiftPanel)
