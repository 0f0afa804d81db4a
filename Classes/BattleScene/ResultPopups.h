// The results that other features show in a battle's scene. The battle knows each only by the name of its
// CCB_PANEL, adds it to its root layer, and then calls the interface. A popup that leads to the town
// itself uses returnToTown() (BattleEntry.h).
#pragma once

#include "Utility/Records.h"

struct cli_user_world_boss_over_noti_out;

// The owner of the reward popup; the popup holds it in a Weak.
struct CCBBodyguardCompleteLayerDelegate {
    virtual ~CCBBodyguardCompleteLayerDelegate() = default;
    virtual void onBodyguardCompleteLayerGetBonus() = 0;
};

// "CCBBodyguardCompleteLayer", after a team's battle; after the arena with the layout
// "CCBSportsResource/CCBCompleteLayer.ccbi". The battle centres it. The rewards are credited already.
struct RewardResultPopup {
    enum class Occasion { escortArrived, victory, defeat };

    virtual ~RewardResultPopup() = default;
    virtual void setAward(Occasion occasion, const std::vector<item_unit_t>& rewards) = 0;
    virtual void setDelegate(CCBBodyguardCompleteLayerDelegate* owner) = 0;
};

struct InterceptWinPopup { // "CCBInterceptWinLayer"
    virtual ~InterceptWinPopup() = default;
    virtual void setLoot(item_unit_t loot) = 0;
};

struct InterceptLosePopup { // "CCBInterceptLoseLayer"
    virtual ~InterceptLosePopup() = default;
    virtual void setDescription(const std::string& text) = 0;
};

// "CCBQQFriendChallengeWinFrame" and "CCBQQFriendChallengeFailedFrame"
struct FriendChallengePopup {
    virtual ~FriendChallengePopup() = default;
    virtual void setReward(item_unit_t reward) = 0;
};

struct BossResultPopup { // "BossBattleResultLayer"; the battle centres it
    virtual ~BossResultPopup() = default;
    virtual void setInTown(bool inTown) = 0;
    virtual void loadData(const cli_user_world_boss_over_noti_out& news) = 0;
};

// A battle whose hero has fallen, as a defeat panel sees it; the panel holds it in a Weak.
struct LostBattle {
    virtual ~LostBattle() = default;
    virtual int getCurrentWave() const = 0; // from 0
    virtual int getReviveCount() const = 0;
    virtual void revive() = 0; // once the panel has taken the price
    virtual void giveUp() = 0; // reports the defeat, once; the reply leads to the town
};

// "LimiteLessLoseLayer". The temple's other one, "LimiteLessWinLayer", is told nothing.
struct TempleDefeatPopup {
    virtual ~TempleDefeatPopup() = default;
    virtual void setBattle(LostBattle* battle) = 0;
};
