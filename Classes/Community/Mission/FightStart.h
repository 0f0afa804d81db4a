// The start of a fight, for every panel that has one: it asks the server, and enters the battle with the
// reply. Mission and options are those that were sent, whatever the panel shows by then.
//
//     FightStart fight{this};                                  a member of the panel
//     fight.send(missionId, {.type = BattleType::elite});
#pragma once

#include "BattleScene/BattleConfig.h"
#include "Community/Control/PendingRequest.h"
#include "Network/Messages/Battle.h"

class Node;

class FightStart {
public:
    explicit FightStart(Node* panel);

    // A companion among the options is named to the server as the invited friend. With `granted`, the reply
    // calls that instead of entering, and the panel calls enter() when it is ready. False when nothing was
    // sent.
    bool send(u32 missionId, BattleOptions options = {}, Callback<> granted = {});
    bool enter(); // false for a battle that cannot be staged

    bool isWaiting() const { return request.isWaiting(); }

private:
    void onBeginFight(const Payload& news);

    Node* const panel;
    PendingRequest request;
    u32 missionId = 0;
    BattleOptions options;
    Callback<> granted;
    cli_user_battle_start_out reply;
};
