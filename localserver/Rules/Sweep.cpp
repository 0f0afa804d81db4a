// Raids: the server fights a mastered mission for the player. Paid, all rounds are fought at once. Unpaid, a
// round ends each minute, and is fought when the game next asks.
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

RECORD(Raid,
       (u32, mission_id), // 0: none runs
       (u32, began),
       (u32, rounds),
       (u32, rounds_fought))

const RoleState<Raid> raidOf("raid");

bool mayBeRaided(const Role& role, const MissionConf_t& mission) {
    if (mission.missionType == MissionKind::treasure) return true;
    const MissionRecord* const record = findBy(role.missions, &MissionRecord::mission_id, mission.ID);
    const bool hasStars = MissionRules::fullStarsPrize(mission.ID).has_value();
    return hasStars && !mission.fancy && record && record->stars == MissionRules::fullStars;
}

List<auto_battle_t>
winRounds(World& world, Role& role, const MissionConf_t& mission, u32 count, bool withGifts) {
    const List<task_info_t> tasksBefore = tasksOf(role);
    List<auto_battle_t> rounds;
    while (rounds.size() < count) rounds.push_back(winRound(world, role, mission, withGifts));
    if (count > 0) pushWinnings(world, role, tasksBefore);
    return rounds;
}

cli_user_start_auto_battle_out
startRaid(World& world, Role& role, const cli_user_start_auto_battle_in& request) {
    const MissionConf_t& mission = required(GameData::getBattleMission(request.mission_id), Error::badData);
    require(request.times >= 1 && request.times <= MissionRules::mostRounds, Error::badData);
    require(mayBeRaided(role, mission), Error::cannotRaid);
    requireFights(role, mission, request.times);

    if (!request.gold_sweep) {
        raidOf(role) = {.mission_id = mission.ID, .began = world.now(), .rounds = request.times};
        return {.state = 1};
    }
    role.take(ItemId::gold, request.times * MissionRules::goldPerRound(mission.ID));
    return {.fights = winRounds(world, role, mission, request.times, true)};
}

cli_user_get_rounds_battle_out getRaidRounds(World& world, Role& role) {
    Raid& raid = raidOf(role);
    const MissionConf_t* const mission =
        raid.mission_id ? GameData::getBattleMission(raid.mission_id) : nullptr;
    if (!mission) {
        raid = {};
        return {};
    }

    const u32 length = raid.rounds * MissionRules::secondsPerRound;
    const u32 elapsed = std::min(world.now() - raid.began, length),
              ended = elapsed / MissionRules::secondsPerRound;

    const cli_user_get_rounds_battle_out reply = {
        .raid_kind = mission->missionType == MissionKind::elite,
        .mission_id = mission->ID,
        .seconds_left = length - elapsed,
        .fights_left = raid.rounds - ended,
        .current_fight = std::min(ended + 1, raid.rounds),
        .fights = winRounds(world, role, *mission, ended - raid.rounds_fought, false)};
    raid.rounds_fought = ended;
    if (ended == raid.rounds) raid = {};
    return reply;
}

void stopRaid(World&, Role& role) { raidOf(role) = {}; }

void tellOfRaid(World&, Role& role) { role.raid_running = raidOf(role).mission_id != 0; }

const Rules sweepRules = {
    rule(Cmd::startRaid, startRaid),
    rule(Cmd::getRaidRounds, getRaidRounds),
    rule(Cmd::stopRaid, stopRaid),
    at(Occasion::login, tellOfRaid),
};

} // namespace

void requireNoRaid(const Role& role) { require(raidOf(role).mission_id == 0, Error::raidRunning); }

} // namespace Server
