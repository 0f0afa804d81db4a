// A battle, as the game around it sees it. The root layers of both battle scenes implement this.
#pragma once

#include "Network/NetworkHooks.h"

class Node;

class RunningBattle {
public:
    BattleStatus status;

    virtual Node* getMapLayer() = 0; // its world; null while it is loading
    virtual void restartBattle() = 0;

    // What the server makes of its result.
    virtual void onBattleWin(const cli_user_battle_over_out& /*reply*/) {}
    virtual void onBattleLose(u32 /*missionType*/) {}
    virtual void onTowerBattleLose() {}
    virtual void onTempleWin() {}
    virtual void onTeamBattleEnd(bool /*won*/, const List<item_unit_t>& /*rewards*/) {}
    virtual void onGetCardPrize(const item_unit_t& /*prize*/, bool /*bagFull*/) {}

protected:
    virtual ~RunningBattle() = default;
};
