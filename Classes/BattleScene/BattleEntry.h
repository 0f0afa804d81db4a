// The ways into a battle and out of it: all that another feature needs of the fight.
//
//     enterBattle(missionId, reply, {.type = BattleType::elite});
//
// Each entry switches the scene at once, so the caller's panel is closed when it returns. A battle that the
// tables cannot stage is refused with a tip: the answer is false, and the player stays where he is.
#pragma once

#include "BattleScene/BattleConfig.h"
#include "Community/Control/PanelOpening.h"

struct cli_user_battle_start_out;
struct cli_user_start_arena_battle_out;

bool enterBattle(u32 missionId, const cli_user_battle_start_out& reply, const BattleOptions& options = {});
bool enterBossBattle(kBattleType type);                    // against UserDataEx::bossUnit; needs no reply
bool enterDuel(kBattleType type, const Fighter& opponent); // arena, friend challenge or interception

Fighter fighterOf(const cli_user_start_arena_battle_out& reply);

void returnToTown(kUIMenuTag panel = {}); // which opens there once it has loaded
void abandonBattle();                     // the same, with the tip of a refusal

// What the entries tell the root layers of the two scenes.

struct MissionScene {
    virtual ~MissionScene() = default;
    virtual void setConfig(const cli_user_battle_start_out& reply, const BattleOptions& options) = 0;
};

struct DuelScene {
    virtual ~DuelScene() = default;
    virtual void loadLayer(kBattleType type, const Fighter& opponent) = 0;
};
