// Two pages of the activity window: the funds, which are bought once and pay their gold back in stages.
#include "Community/Control/ClaimRow.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/CommerceRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// All in which the two differ.
struct FundKind {
    const CommerceRules::Fund& terms;
    u32 UserDataEx::*boughtAt;
    u32 UserDataEx::*claimed;
    i64 (*reached)(); // what its stages count
    const char *emblem, *stageKey, *notReachedKey, *lacksGoldKey;
};

const FundKind freshmanKind = {CommerceRules::freshmanFund,
                               &UserDataEx::freshFundTime,
                               &UserDataEx::freshFundClaimed,
                               []() -> i64 { return UserDataEx::shareInstance()->getFreshmanFundDays(); },
                               "BonusNew/goal_day.png",
                               "freshman_fund_tips",
                               "fund_days_lacking",
                               "freshman_fund_buy_no_enough_gold"};

const FundKind levelKind = {CommerceRules::levelFund,
                            &UserDataEx::levelFund,
                            &UserDataEx::levelFundClaimed,
                            []() -> i64 { return UserData::sharedInstance()->hero->getLV(); },
                            "BonusNew/goal_level.png",
                            "level_fund_tips",
                            "fund_level_lacking",
                            "fund_buy_no_enough_gold"};

class FundPage : public LayoutPanel<FundPage, Node> {
protected:
    explicit FundPage(const FundKind& kind) : kind(kind) {}

private:
    CCB_NODES(ColorLabelTTF, LblOffer)
    CCB_NODES(ControlButton, BtnBuy)
    CCB_NODES(ListBox, Stages)
    CCB_SELECTOR_AS("onBuyNow", onBought)
    CCB_RENEW(refresh())

    static UserDataEx& ex() { return *UserDataEx::shareInstance(); }
    bool isBought() const { return ex().*kind.boughtAt != 0; }

    u32 goldOf(u32 stage) const {
        const SwapItem_t* const recipe = GameData::getSwapItem(kind.terms.recipeBefore + stage);
        return recipe && !recipe->itemsOut.empty() ? recipe->itemsOut.front().count : 0;
    }

    void refresh() {
        u32 total = 0;
        std::vector<ClaimRow*> rows;
        for (u32 stage = 1; stage <= kind.terms.stages.size(); ++stage) {
            total += goldOf(stage);
            if (goldOf(stage) > 0) rows.push_back(rowOf(stage));
        }
        showClaimRows(Stages, rows);
        LblOffer->setText(
            formatLocalString("fund_offer", kind.terms.price, total, CommerceRules::fundVipLevel));

        BtnBuy->setTitle(getLocalString(isBought() ? "fund_bought" : "word_buy"));
        if (isBought())
            CommonUtility::setButtonEnableImg(
                BtnBuy, "public/public_btn_gray.png", {this, &FundPage::onBought});
    }

    ClaimRow* rowOf(u32 stage) {
        ClaimRow* const row = ClaimRow::create();
        if (!row) return nullptr;
        const u32 goal = kind.terms.stages[stage - 1];
        row->setGoal(
            kind.emblem, std::to_string(goal), formatLocalString(kind.stageKey, goal, goldOf(stage)));
        row->Rewards->showRecipe(kind.terms.recipeBefore + stage);
        row->setState(
            claimStateOf(hasBit(ex().*kind.claimed, stage - 1), isBought() && kind.reached() >= goal),
            {this, [stage](FundPage* self) { self->onGet(stage); }},
            isBought() ? formatLocalString(kind.notReachedKey, goal) : getLocalString("fund_not_bought"));
        return row;
    }

    void onBought() {
        if (isBought()) return showLocalTip("fund_bought_yet");
        if (UserData::sharedInstance()->getVipLevel() < CommerceRules::fundVipLevel)
            return QzTopLayer::getInstance()->ShowTip(
                formatLocalString("tip_can_not_buy", CommerceRules::fundVipLevel));
        if (!checkPrice({ItemId::gold, kind.terms.price}, kind.lacksGoldKey)) return;
        buying.send([&] { return OnlineManager::sharedManager()->userBuyFundWithType(kind.terms.type); },
                    {this, &FundPage::buyFundSucc});
    }

    void buyFundSucc() {
        QzTopLayer::getInstance()->showOKMsgBox(getLocalString("bought_fund_succ"));
        refresh();
    }

    void onGet(u32 stage) { claiming.send(kind.terms.claimType, stage, {this, &FundPage::getBonusSucc}); }

    void getBonusSucc(const PendingClaim::Reply& reply) {
        QzTopLayer::getInstance()->ShowRewards(reply.items);
        refresh();
    }

    const FundKind& kind;
    PendingRequest buying{Cmd::buyFund, "USER_BUY_FUND_SUCC"};
    PendingClaim claiming;
};

template <const FundKind& ofKind> struct FundPageOf : FundPage {
    FundPageOf() : FundPage(ofKind) {}
};

struct FreshmanFundPanel : LayoutPanel<FreshmanFundPanel, FundPageOf<freshmanKind>> {
    static constexpr auto layoutFile = "BonusNew/FreshmanFundPanel.ccbi";
};

struct LevelFundPanel : LayoutPanel<LevelFundPanel, FundPageOf<levelKind>> {
    static constexpr auto layoutFile = "BonusNew/LevelFundPanel.ccbi";
};

} // namespace

CCB_PANEL(FreshmanFundPanel)
CCB_PANEL(LevelFundPanel)
