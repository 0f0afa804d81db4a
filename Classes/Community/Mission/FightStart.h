// The start of a fight, for every panel that has one. It asks first whether anything bars the player from
// fighting, then the server, and enters the battle with the reply. Mission and options are those that were
// sent, whatever the panel shows by then.
//
//     FightStart fight{this};                                  a member of the panel
//     fight.send(missionId, {.type = BattleType::elite});
#pragma once

#include "BattleScene/BattleConfig.h"
#include "Community/Control/PendingRequest.h"
#include "Network/Messages/Battle.h"

class Node;

// What a fight takes of a player, beside that no raid keeps him busy.
struct FightNeeds {
    u32 energy = 0;
    bool room = false; // in the bag, for what it brings

    static FightNeeds of(u32 missionId);
};

// Asked before every fight, and before whatever leads up to it. If not, the player has been offered the way
// out: to stop the raid, to get energy, or to open his bag.
bool mayFight(const FightNeeds& needs);

class FightStart {
public:
    explicit FightStart(Node* panel);

    // A companion among the options is named to the server as the invited friend. With `granted`, the reply
    // calls that instead of entering, and the panel calls enter() when it is ready. `failed` is called when
    // there will be no fight, at once or after a refusal; the player knows the reason by then.
    void send(u32 missionId, BattleOptions options = {}, Callback<> granted = {}, Callback<> failed = {});
    bool enter(); // false for a battle that cannot be staged

    bool isWaiting() const { return request.isWaiting(); }

private:
    void onBeginFight(const Payload& news);

    Node* const panel;
    PendingRequest request;
    u32 missionId = 0;
    BattleOptions options;
    Callback<> granted, failed;
    cli_user_battle_start_out reply;
};
