// Sweeps that the server fights for the player, the tower and the temple. A running raid is RaidManager's.
#include "HelpUtility.h"
#include "Network/Messages/Raid.h"
#include "Network/Replies.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TaskConfig.h"
#include "Reward.h"
#include "Rules/ActiveDegree.h"
#include "Rules/CostFormulas.h"
#include "Rules/MissionRules.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"

// Requests

int OnlineManager::userStartAutoBattle(u32 missionId, u32 times, int sweepKind) {
    // Set before sending, because userStartAutoBattleCbk reads the mission from here and not from
    // the reply. Starting another raid before the answer would move both to the later mission.
    UserDataEx::shareInstance()->battleTarget = missionId;
    // Kind 1 alone is a sweep for gold; any other value is sent as false. The number of rounds is
    // also the context, which the handler needs for the limited visits.
    return sendDataToOnline(
        Cmd::startRaid, {.mission_id = missionId, .times = times, .gold_sweep = sweepKind == 1}, times);
}

int OnlineManager::userStopAutoBattle() { return sendDataToOnline(Cmd::stopRaid); }

int OnlineManager::userGetRoundsBattle() { return sendDataToOnline(Cmd::getRaidRounds); }

int OnlineManager::userSpeedAutoBattle(u32 goldCost) {
    return sendDataToOnline(Cmd::speedRaid, {.gold_cost = goldCost});
}

int OnlineManager::userAutoBossBattle(u32 value) {
    return sendDataToOnline(Cmd::sweepBosses, {.value = value});
}

int OnlineManager::userGetTowerInfo() { return sendDataToOnline(Cmd::getTower); }

int OnlineManager::userAutoTowerBattle(u32 goldCost) {
    return sendDataToOnline(Cmd::sweepTower, {.gold_cost = goldCost});
}

int OnlineManager::userResetTower() { return sendDataToOnline(Cmd::resetTower); }

int OnlineManager::userGetTempleActivityInfo() { return sendDataToOnline(Cmd::getTemple); }

int OnlineManager::userOneWaveEndIn(u32 wave, u32 hpRatio) {
    return sendDataToOnline(Cmd::endTempleWave, {.wave = wave, .hp_ratio = hpRatio});
}

int OnlineManager::userGetTempleActivityPrize(u32 prizeKind, u32 prizeId) {
    return sendDataToOnline(Cmd::getTemplePrize, {.prize_kind = prizeKind, .prize_id = prizeId});
}

int OnlineManager::userReviveInActivity() {
    constexpr u32 temple = 1004;
    return sendDataToOnline(Cmd::reviveInTemple, {.activity_id = temple});
}

// Replies

using Fights = List<auto_battle_t>;

static void fetchAttributes() { OnlineManager::sharedManager()->getUserAttrToOnline(); }

// Silver and experience; whatever else the fights have brought is asked for.
static void applySweep(const Fights& fights) {
    // Fights may have moved tasks along, so the list is fetched anew; a reply without fights asks
    // for nothing.
    if (!fights.empty()) OnlineManager::sharedManager()->userGetTaskList();
    // The amounts are sums over the fights, so each of the two is booked once: three fights with
    // 100 silver make one reward of 300.
    for (const u32 id : {ItemId::silver, ItemId::heroExp})
        applyReward(id, LIB_FORMULA::getItemCount(fights, id), RewardScope::battleRoles);
}

// Each round counts as a victory does, for bounties and for the day's activity.
static void countRaid(const Fights& fights, u32 missionId) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    const bool elite = MissionRules::isElite(missionId);
    // The number of fights is the number of steps: a reply with 5 fights moves the bounty on by 5,
    // and one with none by 0.
    ex.execWantedTask(elite ? TaskConfig_t::passEliteMission : TaskConfig_t::passMission, int(fights.size()));
    // An activity of 0 means that the mission belongs to none, and the day's activity is left
    // alone.
    if (const int activity = MissionRules::activityOf(missionId))
        ex.setActiveDgreeValue(activity, int(fights.size()));
}

// Where the day's fights are limited, all its rounds are of the day on which it begins.
static void userStartAutoBattleCbk(const cli_user_start_auto_battle_out& reply, u32 rounds) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    // Counts the rounds that were asked for, from the context, and not the fights in this reply,
    // which may be fewer while the raid goes on.
    ex.addTreasureVisits(ex.battleTarget, rounds);
    // The rewards are booked before the note, so that listeners read the new silver and
    // experience; the attributes are asked for last and correct the rest when they arrive.
    applySweep(reply.fights);
    post("AUTOBATTLESTART_NOTE", reply);
    countRaid(reply.fights, ex.battleTarget);
    fetchAttributes();
}

static void userStopAutoBattleCbk() { UserDataEx::shareInstance()->endRaid(); }

static void userGetRoundsBattleCbk(const cli_user_get_rounds_battle_out& reply) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    ex.raidRoundsLeft = reply.fights_left;
    // This has to come before countRaid, which needs the mission to choose between elite and
    // normal. An id of 0 keeps the target that userStartAutoBattle has set.
    if (reply.mission_id != 0) ex.battleTarget = reply.mission_id; // after a login, nothing else tells it
    countRaid(reply.fights, ex.battleTarget);
    applySweep(reply.fights);
    post("GETROUNDSBATTLE_NOTE", reply);
    fetchAttributes();
}

// The player has paid for this one, so a reply that ends early leaves a trace.
static void userSpeedAutoBattleCbk(std::span<const u8> body, const std::any& /*context*/) {
    cli_user_speed_auto_battle_out reply;
    // After a failed read the function goes on with the reply as far as it was filled, so the raid
    // is still closed and the attributes are still fetched.
    if (!byte_array_t(body).read(reply)) logLine("%s", "OnlineManager::userSpeedAotoBattleCbk");

    // Buying speed ends all remaining rounds at once, so none are left to wait for.
    UserDataEx::shareInstance()->raidRoundsLeft = 0;
    applyCost(ItemId::gold, reply.gold_cost);
    applySweep(reply.fights);
    // The mission comes from the reply here, not from battleTarget as in the other two raid
    // handlers.
    countRaid(reply.fights, reply.mission_id);
    post("SPEEDBATTLE_NOTE", reply);
    fetchAttributes();
}

static void userAutoBossBattleCbk(const cli_user_auto_boss_battle_out& reply) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    for (const auto_battle_t& fight : reply.fights) {
        // The fights may be of different missions, so the target is set before each step of the
        // bounty. It ends as the mission of the last fight, and an empty reply leaves it alone.
        ex.battleTarget = fight.mission_id;
        ex.execWantedTask(TaskConfig_t::passEliteMission, 1);
    }
    applySweep(reply.fights);
    ex.setActiveDgreeValue(ActiveDegree::eliteMission, int(reply.fights.size()));
    // The energy is worked out from the number of fights, not read from the reply: 4 fights cost
    // four times energyPerFight.
    applyCost(ItemId::energy, MissionRules::energyPerFight * u32(reply.fights.size()));
    post("AUTO_BATTLE_BOSS_NOTE", reply);
}

// The floor after the last is that of one who has won them all.
static void userGetTowerInfoCbk(const cli_user_tower_out& reply) {
    using MissionRules::towerFloors;
    UserDataEx& ex = *UserDataEx::shareInstance();
    // Both values are limited before they are narrowed to eight bits; the other way round, 300
    // would become 44 and pass as a valid floor.
    ex.towerBest = u8(std::min(reply.top_floor, towerFloors));
    // If the tower had 100 floors, 0 would become 1, 101 would stay as the sign of a finished
    // tower, and 150 would become 101.
    ex.towerFloor = u8(std::clamp(reply.floor, 1u, towerFloors + 1));
    post("GET_TOWER_INFO_NOTE", reply);
}

static void userResetTowerCbk() {
    UserDataEx::shareInstance()->towerFloor = 1;
    post("RESET_TOWER_INFO_NOTE");
}

static void userAutoTowerBattleCbk(const cli_user_auto_boss_battle_out& reply) {
    applySweep(reply.fights);
    // The sweep goes up to the best floor, so the player stands on the one above: a best of 12
    // gives 13. As the best is limited to towerFloors, this goes no further than the mark of a
    // finished tower.
    UserDataEx::shareInstance()->towerFloor = UserDataEx::shareInstance()->towerBest + 1;
    UserDataEx::shareInstance()->setActiveDgreeValue(ActiveDegree::tower, int(reply.fights.size()));
    post("AUTO_TOWER_BATTLE_NOTE", reply);
    fetchAttributes();
}

static void userGetTempleActivityPrizeCbk(const cli_user_get_temple_activity_prize_out& reply) {
    CommonUtility::addLocalItems(reply.items);
    post("GET_DHARMA_REWARD_NOTE", reply);
}

// The type is named like a request, but it is what the reply is read into, and the price is taken
// from it.
static void userReviveInActivityCbk(const cli_user_revive_in_activity_in& reply) {
    applyCost(ItemId::gold, reply.gold_cost);
    post("USER_REVIVEINACTIVITY_NOTE");
}

// speedRaid is entered as a bare ReplyRoute because its handler reads the raw body by itself.
// startRaid is the one whose handler takes a context, the u32 number of rounds.
static const Replies raidReplies = {
    handled(Cmd::startRaid, userStartAutoBattleCbk),
    handled(Cmd::stopRaid, userStopAutoBattleCbk),
    handled(Cmd::getRaidRounds, userGetRoundsBattleCbk),
    ReplyRoute{Cmd::speedRaid, userSpeedAutoBattleCbk},
    handled(Cmd::sweepBosses, userAutoBossBattleCbk),
    handled(Cmd::getTower, userGetTowerInfoCbk),
    handled(Cmd::sweepTower, userAutoTowerBattleCbk),
    handled(Cmd::resetTower, userResetTowerCbk),
    posted(Cmd::getTemple, "GET_KILLMONSTER_NOTE"),
    posted(Cmd::endTempleWave, "USER_ONEWAVECBK_NOTE"),
    handled(Cmd::getTemplePrize, userGetTempleActivityPrizeCbk),
    handled(Cmd::reviveInTemple, userReviveInActivityCbk),
};
