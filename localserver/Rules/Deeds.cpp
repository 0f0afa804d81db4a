// Counting for the bounties and for the day's activity, as the game does on its side.
#include "Network/Deeds.h"
#include "ResourcesManager/AwardTaskConfig.h"
#include "ResourcesManager/TaskConfig.h"

#include "ResourcesManager/GameData.h"
#include "Rules/CostFormulas.h"
#include "Rules/MissionRules.h"
#include "UserDataEx.h"
#include "localserver/Rules/Common.h"

namespace Server {

namespace {

// Of the bounties that name a mission or a monster, only those count that name this target.
void countForBounties(Role& role, i32 finishType, u32 amount, std::optional<u32> target = {}) {
    for (award_task_info_t& bounty : role.progress.wanted) {
        const AwardTaskConfig_t* const conf = GameData::getAwardTaskConfig(bounty.task_id);
        if (!conf || conf->finishType != finishType || bounty.state != wantedAccepted) continue;
        if (target && std::cmp_not_equal(conf->needID, *target)) continue;
        bounty.progress = std::min<u64>(u64(bounty.progress) + amount, bounty.goal);
    }
}

void countForActivity(Role& role, int activity, int amount) {
    LIB_FORMULA::add_user_active_degree(activity, amount, role.progress.activity_counters);
}

} // namespace

void countDeed(Role& role, u16 command, std::span<const u8> reply) {
    const Deed deed = deedOf(command, reply);
    if (deed.finishType != 0) countForBounties(role, deed.finishType, 1);
    countForActivity(role, deed.activity, deed.amount);
}

void countVictory(Role& role, const cli_user_battle_over_in& victory) {
    const u32 missionId = victory.mission_id;
    for (const kill_monster_info_t& kills : victory.kills)
        countForBounties(role, TaskConfig_t::killMonsters, kills.count, kills.monster_id);
    if (MissionRules::isElite(missionId)) countForBounties(role, TaskConfig_t::passEliteMission, 1);
    else countForBounties(role, TaskConfig_t::passMission, 1, missionId);
    countForActivity(role, MissionRules::activityOf(missionId), 1);
}

} // namespace Server
