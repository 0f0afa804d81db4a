// The gifts for levels and for fight points, and the window that holds them beside the gift boxes.

#include "Community/BonusNew/CCBRankingItem.h"
#include "Community/Control/ClaimRow.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/TabWindow.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Arena.h"
#include "Rules/GiftRules.h"
#include "Rules/RewardTiers.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/LocalLanguage.h"

namespace {

// A ladder of targets, each with its gift.
struct Ladder {
    u32 claimType;
    std::span<const u32> targets;
    u32 (*recipe)(u32 step);
    u32 UserDataEx::*claimed;
    u32 (*reached)(HeroData& hero);
    const char *emblem, *goalKey, *headingKey;
};

constexpr Ladder levelLadder{PlatformBonusType::levelTarget,
                             RewardTiers::level,
                             GiftRules::levelRecipe,
                             &UserDataEx::levelClaimed,
                             [](HeroData& hero) { return u32(hero.getLV()); },
                             "BonusNew/goal_level.png",
                             "goal_level",
                             "target_level_heading"};

constexpr Ladder fightLadder{PlatformBonusType::fightTarget,
                             RewardTiers::fightPoint,
                             GiftRules::fightPointRecipe,
                             &UserDataEx::fightClaimed,
                             [](HeroData& hero) { return u32(hero.getFightPoint()); },
                             "BonusNew/goal_fight.png",
                             "goal_fight",
                             "target_fight_heading"};

enum class Claimed { listed, leftOut };

template <const Ladder& ladder, Claimed claimedOnes>
class TargetPage : public LayoutPanel<TargetPage<ladder, claimedOnes>, Node> {
public:
    static constexpr auto layoutFile = "BonusNew/TargetPage.ccbi";

private:
    CCB_NODES(Sprite, Emblem)
    CCB_NODES(ColorLabelTTF, LblHeading)
    CCB_NODES(ListBox, Rows)
    CCB_RENEW(showTargets())

    void showTargets() {
        const u32 reached = ladder.reached(*UserData::sharedInstance()->hero);
        Emblem->setPicture(ladder.emblem);
        LblHeading->setText(LocalLanguage::formatLocalString(ladder.headingKey, reached));

        std::vector<ClaimRow*> rows;
        for (u32 step = 1; step <= ladder.targets.size(); ++step) rows.push_back(makeRow(step, reached));
        showClaimRows(Rows, rows);
    }

    ClaimRow* makeRow(u32 step, u32 reached) {
        const bool claimed = hasBit(UserDataEx::shareInstance()->*ladder.claimed, step - 1);
        ClaimRow* const row = claimed && claimedOnes == Claimed::leftOut ? nullptr : ClaimRow::create();
        if (!row) return nullptr;
        const u32 target = ladder.targets[step - 1];
        row->setGoal(ladder.emblem,
                     UserData::getShortNum(target),
                     LocalLanguage::formatLocalString(ladder.goalKey, target));
        row->Rewards->showRecipe(ladder.recipe(step));
        row->setState(claimStateOf(claimed, reached >= target),
                      {this, [step](TargetPage* self) { self->onGet(step); }});
        return row;
    }

    void onGet(u32 step) { claiming.send(ladder.claimType, step, {this, &TargetPage::getBonusSucc}); }

    void getBonusSucc(const PendingClaim::Reply& reply) {
        QzTopLayer::getInstance()->ShowRewards(reply.items);
        showTargets();
    }

    PendingClaim claiming;
};

using LevelGiftPage = TargetPage<levelLadder, Claimed::listed>;
using OpenLevelGiftPage = TargetPage<levelLadder, Claimed::leftOut>; // the welfare window's
using FightGiftPage = TargetPage<fightLadder, Claimed::listed>;

class CCBSealedWindow : public LayoutPanel<CCBSealedWindow, TabWindow> {
public:
    static constexpr auto layoutFile = "BonusNew/SealedWindow.ccbi";

private:
    enum TabId { levels = 1, fightPoints = 2, giftBoxes = 4 };

    CCB_OBSERVE("GET_USER_RANK_NOTE", getUserRankSucc)

    void loadLayer() override {
        const UserDataEx* const ex = UserDataEx::shareInstance();
        addTab({levels, "tab_level_gift", "LevelGiftPage", [ex] { return ex->hasSealedLvBonus(); }});
        addTab({fightPoints, "tab_fight_gift", "FightGiftPage", [ex] {
                    return ex->hasSealedBattleValueBonus();
                }});
        addTab({giftBoxes, "tab_gift_boxes", "GiftBoxPage", [ex] { return ex->giftBoxes != 0; }});
        showFirstTab();
    }

    // The window never asks for one.
    void getUserRankSucc(const cli_user_rank_info_out* ranking) {
        CCBRankingItem* const block = ranking ? CCBRankingItem::create() : nullptr;
        if (!block) return;
        block->setContent(CCBRankingItem::byFightPoints, ranking->ranks);
        Tabs->selectNone();
        setPage(block);
    }
};

} // namespace

CCB_PANEL(LevelGiftPage)
CCB_PANEL(OpenLevelGiftPage)
CCB_PANEL(FightGiftPage)
CCB_PANEL(CCBSealedWindow)
