// The arena's rewards: three that come each day, and one for each of ten ranks when it is first reached.

#include "Community/Control/ClaimButton.h"
#include "Community/Control/ItemInfoControl.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Controlls/LayoutPanel.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/ArenaRules.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"

namespace {

// One of them, and where the player's state keeps how it stands.
struct ArenaPrize {
    ArenaRules::Prize kind;
    u32 number = 0; // of a rank's

    i16 dailyState() const {
        const UserDataEx& ex = *UserDataEx::shareInstance();
        if (kind == ArenaRules::forRankHeld) return ex.arenaPrize2State;
        return kind == ArenaRules::forFiveDuels ? ex.arenaPrize3State : ex.arenaPrize4State;
    }

    ClaimState state() const {
        using enum ClaimState;
        if (kind != ArenaRules::forRankReached)
            return dailyState() > 0 ? claimable : dailyState() < 0 ? claimed : notYet;
        const UserDataEx& ex = *UserDataEx::shareInstance();
        if (!(ex.arenaRankRewardReached >> (number - 1) & 1)) return notYet;
        return ex.arenaRankRewardTaken >> (number - 1) & 1 ? claimed : claimable;
    }
};

class CCBArenaRewardItem : public LayoutPanel<CCBArenaRewardItem, Node> {
public:
    static constexpr auto layoutFile = "CCBSportsResource/CCBArenaRewardItem.ccbi";

    Callback<ArenaPrize> onClaim;

    void setContent(ArenaPrize shown) {
        using namespace ArenaRules;
        using LocalLanguage::getLocalString;
        prize = shown;
        BtnGet->setState(prize.state(), getLocalString("txt_new_re_no_fit_tip"));

        if (prize.kind == forRankReached) {
            LblText->text =
                LocalLanguage::formatLocalString("str_arena_reward_3", rewardedRanks[prize.number - 1]);
            showRecipe(recipeOfRankReward(prize.number));
        } else if (prize.kind == forVictory) {
            LblText->text = getLocalString("str_arena_reward_0");
            showRecipe(victoryRecipe);
        } else {
            LblText->text =
                getLocalString(prize.kind == forRankHeld ? "str_arena_reward_1" : "str_arena_reward_2");
            Icon->setItem(ItemId::prestige, 0);
        }
    }

private:
    CCB_NODES(ItemView, Icon)
    CCB_NODES(Label, LblText)
    CCB_NODES(ClaimButton, BtnGet)
    CCB_SELECTORS(onGet)

    void showRecipe(u32 id) {
        const SwapItem_t* const recipe = GameData::getSwapItem(id);
        if (recipe && !recipe->itemsOut.empty())
            Icon->setItem(recipe->itemsOut[0].item_id, recipe->itemsOut[0].count);
    }

    void onGet() { onClaim(prize); }

    ArenaPrize prize{};
};

class CCBArenaReward : public LayoutPanel<CCBArenaReward, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBSportsResource/CCBArenaReward.ccbi";

private:
    CCB_NODES(ListBox, Rewards)
    CCB_NODES(ItemInfoControl, node_item_info)
    CCB_OBSERVE("ANENAINFO_NOTE", showRewards)

    void loadLayer() override {
        touch(-30, -35);
        node_item_info->loadView({ItemId::gold, ItemId::silver, ItemId::prestige}, getPrority(), false);
        showRewards();
    }

    void showRewards() {
        using namespace ArenaRules;
        std::vector<ArenaPrize> prizes = {{forVictory}, {forRankHeld}, {forFiveDuels}};
        for (u32 number = rewardedRanks.size(); number > 0; --number)
            prizes.push_back({forRankReached, number});

        const auto rowOf = [&](ArenaPrize prize) {
            CCBArenaRewardItem* const row = CCBArenaRewardItem::create();
            if (!row) return row;
            row->setContent(prize);
            row->onClaim = {this, &CCBArenaReward::claim};
            return row;
        };
        Rewards->fill(prizes, rowOf);
    }

    void claim(ArenaPrize prize) {
        claiming.send(
            [&] { return OnlineManager::sharedManager()->userGetArenaRankPrize(prize.kind, prize.number); },
            {this, &CCBArenaReward::showRewards});
    }

    PendingRequest claiming{Cmd::getArenaPrize, "ARENAPRIZE_NOTE"};
};

} // namespace

CCB_PANEL(CCBArenaReward);
