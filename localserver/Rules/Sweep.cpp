// Raids: the server fights a mastered mission for the player. Paid, all rounds are fought at once. Unpaid, a
// round ends each minute, and brings its spoils when the game next asks, perhaps days later. So what it uses
// up is taken when the raid begins.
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

// Fights raids, either at once for gold or by the clock. startRaid uses up the fights in both
// cases; an unpaid raid is then kept in this record. endRounds, run on requests, moves
// rounds_ended forward and counts the doubled rounds, while getRaidRounds pays out those between
// rounds_fought and rounds_ended. Thus rounds_fought never passes rounds_ended, nor that rounds.
// stopRaid clears the record and hands back the fights whose spoils were not collected.
RECORD(Raid,
       (u32, mission_id), // 0: none runs
       (u32, began),
       (u32, rounds),
       (u32, rounds_fought),  // and told
       (u32, rounds_ended),   // since it began
       (u32, rounds_doubled)) // of those yet to be told, how many brought double experience

const RoleState<Raid> raidOf("raid");

// Treasure missions need no record. Others must have a prize for full stars, not be fancy, and
// have been won with full stars by this role.
bool mayBeRaided(const Role& role, const MissionConf_t& mission) {
    if (mission.missionType == MissionKind::treasure) return true;
    const MissionRecord* const record = findBy(role.missions, &MissionRecord::mission_id, mission.ID);
    const bool hasStars = MissionRules::fullStarsPrize(mission.ID).has_value();
    return hasStars && !mission.fancy && record && record->stars == MissionRules::fullStars;
}

List<auto_battle_t>
winRounds(World& world, Role& role, const MissionConf_t& mission, u32 count, bool withGifts, u32 doubled) {
    List<auto_battle_t> rounds;
    // The size is read before the round is added, so the first rounds are the doubled ones: with
    // count 5 and doubled 2, rounds 0 and 1.
    while (rounds.size() < count)
        rounds.push_back(winRound(world, role, mission, withGifts, rounds.size() < doubled));
    if (count > 0) pushWinnings(world, role);
    return rounds;
}

cli_user_start_auto_battle_out
startRaid(World& world, Role& role, const cli_user_start_auto_battle_in& request) {
    const MissionConf_t& mission = required(GameData::getBattleMission(request.mission_id), Error::badData);
    require(request.times >= 1 && request.times <= MissionRules::mostRounds, Error::badData);
    require(mayBeRaided(role, mission), Error::cannotRaid);
    requireFights(role, mission, request.times);

    useUpFights(role, mission, i32(request.times));
    if (!request.gold_sweep) {
        // Assigning a whole record also sets the counters of an earlier raid back to 0.
        raidOf(role) = {.mission_id = mission.ID, .began = world.now(), .rounds = request.times};
        return {.state = 1};
    }
    role.take(ItemId::gold, request.times * MissionRules::goldPerRound(mission.ID));
    // Paid rounds are fought at one moment, so either all of them are doubled or none.
    const u32 doubled = isExperienceDoubled(role, world.now()) ? request.times : 0;
    return {.fights = winRounds(world, role, mission, request.times, true, doubled)};
}

// Its hour of double experience may be over when the game asks, or another begun.
void endRounds(World& world, Role& role) {
    Raid& raid = raidOf(role);
    // Resumes at rounds_ended, so a round is judged once however often this runs. Without a raid
    // rounds is 0 and nothing happens.
    for (; raid.rounds_ended < raid.rounds; ++raid.rounds_ended) {
        // For a raid begun at 1000 with two rounds ended, the third ends at 1000 + 3 * 60 = 1180,
        // and counts from that very second.
        const u32 end = raid.began + (raid.rounds_ended + 1) * MissionRules::secondsPerRound;
        if (end > world.now()) return;
        raid.rounds_doubled += isExperienceDoubled(role, end);
    }
}

cli_user_get_rounds_battle_out getRaidRounds(World& world, Role& role) {
    Raid& raid = raidOf(role);
    const MissionConf_t* const mission =
        raid.mission_id ? GameData::getBattleMission(raid.mission_id) : nullptr;
    // Also clears a raid whose mission the game data no longer knows.
    if (!mission) {
        raid = {};
        return {};
    }

    const u32 end = raid.began + raid.rounds * MissionRules::secondsPerRound;
    // The max keeps the unsigned seconds from wrapping once the end has passed. The min holds
    // current_fight at the last round: after 5 of 5 it stays 5, not 6.
    cli_user_get_rounds_battle_out reply = {.raid_kind = mission->missionType == MissionKind::elite,
                                            .mission_id = mission->ID,
                                            .seconds_left = std::max(end, world.now()) - world.now(),
                                            .fights_left = raid.rounds - raid.rounds_ended,
                                            .current_fight = std::min(raid.rounds_ended + 1, raid.rounds)};
    // Marks the ended rounds as told and yields the difference: with 5 ended and 2 told before, 3
    // are due.
    const u32 due = raid.rounds_ended - std::exchange(raid.rounds_fought, raid.rounds_ended);
    // The doubled count is reset as it is handed over, or the next batch would be doubled again.
    reply.fights = winRounds(world, role, *mission, due, false, std::exchange(raid.rounds_doubled, 0));
    // Cleared only after the last spoils are given, which lets requireNoRaid pass again.
    if (raid.rounds_ended == raid.rounds) raid = {};
    return reply;
}

void stopRaid(World& world, Role& role) {
    const Raid raid = std::exchange(raidOf(role), {});
    const MissionConf_t* const mission = GameData::getBattleMission(raid.mission_id);
    if (!mission) return;
    // A negative count gives fights back: 2 of 5 told makes -3. Rounds that ended but were not
    // told are among them, as they brought no spoils.
    useUpFights(role, *mission, i32(raid.rounds_fought) - i32(raid.rounds));
    pushProgress(world, role);
}

void tellOfRaid(World&, Role& role) { role.raid_running = raidOf(role).mission_id != 0; }

const Rules sweepRules = {
    rule(Cmd::startRaid, startRaid),
    rule(Cmd::getRaidRounds, getRaidRounds),
    rule(Cmd::stopRaid, stopRaid),
    at(Occasion::request, endRounds),
    at(Occasion::login, tellOfRaid),
};

} // namespace

void requireNoRaid(const Role& role) { require(raidOf(role).mission_id == 0, Error::raidRunning); }

} // namespace Server
