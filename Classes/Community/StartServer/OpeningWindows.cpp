// The two windows of a server's opening: three goals for the best follower, and a gift for VIP 6.

#include "Community/Control/ClaimRow.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/MenuTag.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "ResourcesManager/EffectResource.h"
#include "Rules/WelfareRules.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using namespace WelfareRules;

namespace {

class CCBOneWindow : public LayoutPanel<CCBOneWindow, GrayLayer> {
public:
    static constexpr auto layoutFile = "StartServer/OneWindow.ccbi";

private:
    CCB_NODES(ListBox, Rows)
    CCB_SELECTORS(onRaiseAptitude)
    CCB_RENEW(showGoals())

    void loadLayer() override { touch(-30, -31); }

    void showGoals() {
        // This word holds both sides of the question asked below: the bits of the goals already
        // claimed, and the followers' best level, which ServerStartJudgeNode keeps in the eight
        // bits from bit 16.
        const u32 word = UserDataEx::shareInstance()->openServer;
        std::vector<ClaimRow*> rows;
        // Goals count from 1, and the same number picks the tier, the recipe and the claim bit and
        // goes out with the claim, so it must not be shifted to start at 0.
        for (u32 goal = 1; goal <= partnerGoals; ++goal) {
            ClaimRow* const row = rows.emplace_back(ClaimRow::create());
            // The entry is in the list before this check, so a row that could not be created is
            // handed to showClaimRows as null.
            if (!row) continue;
            const u32 tier = partnerGoalTier(goal);
            row->setGoal(goal == 1 ? "BonusNew/goal_level.png" : "BonusNew/goal_fight.png",
                         std::to_string(tier),
                         LocalLanguage::formatLocalString(
                             goal == 1 ? "opening_goal_level" : "opening_goal_skill", tier));
            row->Rewards->showRecipe(partnerGoalRecipe(goal));
            // The goal is captured by value because a tap comes long after the loop has ended.
            row->setState(claimStateOf(hasBit(word, partnerGoalBit(goal)), meetsPartnerGoal(word, goal)),
                          {this, [goal](CCBOneWindow* self) { self->onGet(goal); }},
                          LocalLanguage::getLocalString("starcalc_27"));
        }
        showClaimRows(Rows, rows);
    }

    void onRaiseAptitude() {
        GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::followers, ShowSubLayerType::fresh);
    }
    void onGet(u32 goal) { claiming.send(partnerGoalType, goal, {this, &CCBOneWindow::getBonusSucc}); }

    void getBonusSucc(const PendingClaim::Reply& reply) {
        QzTopLayer::getInstance()->ShowRecipeRewards(int(reply.recipe_id));
        // Building all rows anew reads openServer again, so the row just claimed changes its state
        // together with the others.
        showGoals();
    }

    // All rows send through this one request.
    PendingClaim claiming;
};

class CCBVip6Window : public LayoutPanel<CCBVip6Window, GrayLayer> {
public:
    static constexpr auto layoutFile = "StartServer/Vip6Window.ccbi";

private:
    CCB_NODES(RewardSlots, Rewards)
    CCB_NODES(ClaimButton, BtnGet)
    CCB_NODES(Node, BtnRecharge)
    CCB_SELECTORS(onRecharge, onGet)
    CCB_RENEW(showState())

    void loadLayer() override {
        touch(-30, -31);
        // The shine is decoration: without the effect the window still opens. It is a child of the
        // button, so its position is the middle of the button's own size.
        if (Sprite* shine = EffectResource::spriteWithEffect({.id = 36, .loop = true, .speed = 2}))
            BtnRecharge->addChild(shine)->position = BtnRecharge->getContentSize().centre();
        Rewards->showRecipe(vipSixRecipe);
    }

    void showState() {
        const UserData& user = *UserData::sharedInstance();
        // The shift binds tighter than the comparison, so the gift counts as taken when vipSixBit
        // or any bit above it is set. Another flag put above it would show the gift as claimed.
        BtnGet->setState(
            claimStateOf(user.ex->openServer >> vipSixBit != 0, user.getVipLevel() >= vipSixLevel),
            LocalLanguage::getLocalString("starcalc_52"));
    }

    void onRecharge() { GameManager::sharedInstance()->showRechargeLayer(); }
    // There is a single gift of this type, so the number sent is a fixed 1.
    void onGet() { claiming.send(vipSixType, 1, {this, &CCBVip6Window::getBonusSucc}); }

    void getBonusSucc(const PendingClaim::Reply& reply) {
        QzTopLayer::getInstance()->ShowRecipeRewards(int(reply.recipe_id));
        showState();
    }

    PendingClaim claiming;
};

} // namespace

CCB_PANEL(CCBOneWindow)
CCB_PANEL(CCBVip6Window)
