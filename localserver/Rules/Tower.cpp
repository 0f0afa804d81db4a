// The tower is climbed floor by floor. Once a day the player may go back to its foot, and a sweep then brings
// him up to his best floor with the prizes of all on the way.
#include "Network/Messages/Raid.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/MissionRules.h"
#include "localserver/Rules.h"
#include "localserver/Rules/Common.h"
#include "localserver/Rules/Fights.h"
#include "localserver/State.h"

namespace Server {

namespace {

// The floor is the one to be fought next, so a new climb starts at 1.
RECORD(Climb, (u32, floor), (u32, resets_today))

const RoleState<Climb> climbOf("tower", {.floor = 1});

u32 bestFloor(const Role& role) {
    constexpr u32 ground = MissionRules::missionOfFloor(0);
    // The floor is the distance of the best mission's id from that of floor 0: 12 past the ground
    // is floor 12. The max gives 0 where no floor was won, instead of wrapping below zero.
    return std::max(bestMission(role, MissionKind::tower), ground) - ground;
}

cli_user_tower_out getTower(World&, Role& role) {
    return {.floor = currentFloor(role), .top_floor = bestFloor(role), .resets = climbOf(role).resets_today};
}

void resetTower(World&, Role& role) {
    Climb& climb = climbOf(role);
    require(climb.resets_today < MissionRules::towerResetsPerDay, Error::limitReached);
    require(climb.floor > 1, Error::outdated);
    climb = {.floor = 1, .resets_today = climb.resets_today + 1};
}

cli_user_auto_boss_battle_out
sweepTower(World& world, Role& role, const cli_user_auto_towerbattle_in& request) {
    const u32 best = bestFloor(role);
    // Right after an ordinary climb he stands one above his best and has nothing to sweep. After a
    // reset with a best of 12 he stands on 1 and sweeps floors 1 to 12.
    require(currentFloor(role) <= best, Error::cannotRaid);
    requireNoRaid(role);
    requireRoom(role);

    // No gold means an unpaid sweep; a sum other than 0 has to match the price that is worked out
    // here.
    const bool paid = request.gold_cost != 0;
    require(!paid || request.gold_cost == MissionRules::towerSweepPrice(currentFloor(role), best),
            Error::wrongPrice);
    role.take(ItemId::gold, request.gold_cost);

    const bool isDoubled = isExperienceDoubled(role, world.now());
    cli_user_auto_boss_battle_out reply;
    for (u32 floor = currentFloor(role); floor <= best; ++floor) {
        const auto* const mission = GameData::getBattleMission(MissionRules::missionOfFloor(floor));
        reply.fights.push_back(winRound(world, role, required(mission, Error::serverFault), paid, isDoubled));
    }
    pushWinnings(world, role);
    return reply;
}

void allowReset(World&, Role& role) { climbOf(role).resets_today = 0; }

const Rules towerRules = {
    rule(Cmd::getTower, getTower),
    rule(Cmd::resetTower, resetTower),
    rule(Cmd::sweepTower, sweepTower),
    at(Occasion::newDay, allowReset),
};

} // namespace

u32 currentFloor(const Role& role) { return climbOf(role).floor; }

void climbFloor(Role& role, u32 missionId) {
    u32& floor = climbOf(role).floor;
    // Only a win on the floor he stands on moves him: at floor 5 the mission of floor 5 leads to
    // 6, and that of floor 3 changes nothing.
    if (missionId == MissionRules::missionOfFloor(floor)) ++floor;
}

} // namespace Server
