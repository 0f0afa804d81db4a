// A duel with another player's hero, who fights by himself: in the arena, as a friend's challenge, or for his
// caravan. Both sides bring their follower, and whoever has not won after five minutes has lost.
#pragma once

#include "BattleScene/BattleEntry.h"
#include "BattleScene/BattleLayerBase.h"
#include "Network/Messages/Arena.h"
#include "Network/Messages/Escort.h"

class DigitLabel;
class PartnerHpBarLayer;

class SportLayer : public BattleLayerBase, public DuelScene {
public:
    static SportLayer* create(); // null, and the player is led back to the town, without the duel's ground
    void loadLayer(kBattleType type, const Fighter& opponent) override;

    // A duel lasts: both have several times their life, and the one of lower level more. The one with more
    // fight points strikes critically more often, and is struck so less.
    static UnitBaseConf balanced(const Fighter& fighter, const Fighter& other, bool isPlayer);

    void battleResultEffect(bool won); // a word that falls onto the screen; no duel shows it

private:
    using BattleLayerBase::BattleLayerBase;

    enum Result { lostDuel, wonDuel };

    Fighter player() const;
    UnitBaseConf heroRecord() const override { return balanced(player(), opponent, true); }
    void createUI() override;
    void createUnitHpBar() override;
    void createbattle() override;
    void createFollowers();
    void lineUp(BattleUnitSprite* unit, float x) const;

    void onStart() override;
    void showUnitHp(BattleUnitSprite* unit) override;
    void showTime() override;

    void onPause() override { showPauseBox("txt_arena", "str_confirm_quit_arena"); }
    void onBack() override;
    void battleWin() override { finish(wonDuel); }
    void battleLose() override { finish(lostDuel); }
    void finish(Result result);

    void sendBattleResult(int result) override;
    u16 resultCommand() const override;
    void onResultRefused() override { onReturnCmtLayer(); }
    kUIMenuTag homePanel() const;
    void onReturnCmtLayer() { returnToTown(homePanel()); }

    void onGetBattleResultComplete(const cli_user_over_arena_battle_out* reply);
    void onGetKeapResultComplete(const cli_user_over_keap_horse_out* reply);
    void onGetFriendFightResultComplete(const cli_user_over_arena_battle_out* reply);

    Fighter opponent;

    HpBarLayer* enemyBar = nullptr;
    PartnerHpBarLayer *partnerBar = nullptr, *enemyPartnerBar = nullptr;
    DigitLabel* clock = nullptr;

    Observer arenaJudged{"ARENAFIGHTOVER_NOTE", this, &SportLayer::onGetBattleResultComplete};
    Observer interceptionJudged{"USER_END_KEAP_HORSE_NOTE", this, &SportLayer::onGetKeapResultComplete};
    Observer challengeJudged{
        "USER_FINISHED_FRIEND_FIGHT_NOTE", this, &SportLayer::onGetFriendFightResultComplete};
};
