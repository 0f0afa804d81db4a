// What the rules of battles, raids, the tower and teams ask of each other. Each `require` throws the Error
// with which a request is refused.
#pragma once

#include "localserver/World.h"

struct MissionConf_t;
struct cli_user_battle_start_in;

namespace Server {

// Battle
void requireFights(const Role& role, const MissionConf_t& mission, u32 count); // that he may have so many now
void useUpFights(Role& role, const MissionConf_t& mission, i32 count);         // below 0 they are given back
void pushWinnings(World& world, const Role& role);

// Of a raid.
auto_battle_t winRound(World& world, Role& role, const MissionConf_t& mission, bool withGift, bool isDoubled);

// Sweep
void requireNoRaid(const Role& role);

// Tower
u32 currentFloor(const Role& role);         // the only one that he can fight
void climbFloor(Role& role, u32 missionId); // unless he has left that floor meanwhile

// Team. Such a mission needs a friend, whose help has its price, or a room that has started.
void enlistFriend(Role& role, const MissionConf_t& mission, const cli_user_battle_start_in& request);
void thankFriend(Role& role); // when it is over, so that a start of which he never hears costs nothing

// Friend. The second number by which the lists of friends know a role.
u32 socialIdOf(const Role& role);

} // namespace Server
