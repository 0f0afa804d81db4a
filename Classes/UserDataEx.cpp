// Tasks, open functions, stars, followers and the guild. The red dots of rewards are in
// UserDataExRewards.cpp.
#include "UserDataEx.h"

#include "GameHooks.h"
#include "ResourcesManager/AwardTaskConfig.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/GuildLevelConf.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "Rules/EventRules.h"
#include "Rules/MissionRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"
#include "engine/notifications.h"
#include "engine/settings.h"

#include <ranges>

namespace {

// The whole set has the highest slot number, so a loop from 0 up to this count takes in the cards
// and the set alike.
constexpr int atlasSlots = LIB_FORMULA::atlasSetSlot + 1;

u32 heroLevel() { return UserData::sharedInstance()->hero->getLV(); }

// Exact equality, for main and wanted tasks alike: a progress above the goal would not count as
// met. The clamp in execWantedTask keeps its counts from passing the goal.
bool isMet(const auto& task) { return task.progress == task.goal; }

// A task without a table entry gets type 0, so the two comparators can still place it.
int taskTypeOf(const TaskState& task) {
    const TaskConfig_t* conf = GameData::getTaskConf(u32(task.taskId));
    return conf ? conf->taskType : 0;
}

// Decides by stage which NPC matters: the giver while the task is not accepted, the finisher once
// it is met, and in between the one to talk to or again the giver. Nothing is returned for an NPC
// who has no part in the present stage.
std::optional<kNpcTaskState> stateAtNpc(const task_info_t& task, const TaskConfig_t& conf, int npcId) {
    constexpr int talkToNpc = 1;
    const auto at = [&](int wantedNpc, kNpcTaskState state) {
        return wantedNpc == npcId ? std::optional(state) : std::nullopt;
    };
    if (task.state != taskAccepted) return at(conf.accpeptNPC, npcTaskOffered);
    if (isMet(task)) return at(conf.finishNPC, npcTaskToHandIn);
    // Tested before the giver, so an NPC who gave the task and is also the one to talk to shows as
    // the target, not as merely running.
    if (conf.stageType == talkToNpc && conf.npcID == npcId) return npcTaskTarget;
    return at(conf.accpeptNPC, npcTaskRunning);
}

// Reading and marking both go through this shift, so they agree on the bit. It wraps at 256: id 0
// gives 11, 245 gives 0 and 250 gives 5.
u32 foreshowBit(u32 id) { return (id + 11) % 256; }

// What opens when a task is accepted goes by the story, whatever errand he follows meanwhile.
i32 acceptedMainTask(const std::map<u32, task_info_t>& tasks) {
    // The map is sorted by id, so walking it backwards finds the accepted main-line task with the
    // highest id first.
    for (const auto& [id, task] : tasks | std::views::reverse)
        if (id <= TaskConfig_t::lastMainLineId && task.state == taskAccepted) return i32(id);
    return -1;
}

// The pointer leads into the list that was passed, so it holds only until that vector changes or
// goes away. An empty position gives null.
const follower_info_t* followerAt(const std::vector<follower_info_t>& followers, int position) {
    const u32 index = CommonUtility::getFollowerBattleIndex(followers, position);
    return index == CommonUtility::noFollower ? nullptr : &followers[index];
}

} // namespace

UserDataEx* UserDataEx::shareInstance() {
    // Made on the first call and never deleted, so the pointer stays good until the program ends.
    static auto* const instance = new UserDataEx;
    return instance;
}

bool UserDataEx::hasLevelToCelebrate() const { return heroLevel() > celebratedLevel; }

// The calendar

static std::string greetedKey() { return UserData::sharedInstance()->settingsKey("greeted"); }

// The date of the last greeting is kept under the player's own key, so a new day counts as
// ungreeted without any reset. lastLoginDate has to be set before this is asked.
bool UserDataEx::getTodayFirstLogin() const { return u32(Settings::getInt(greetedKey())) != lastLoginDate; }

void UserDataEx::setTodayFirstLogin(bool first) {
    // No date in the form yyyymmdd is 0, so storing 0 makes the day count as ungreeted again.
    Settings::setInt(greetedKey(), first ? 0 : i32(lastLoginDate));
    Settings::flush();
}

// Tasks

void UserDataEx::setCurTask(int taskId) {
    curTask = taskId;
    post("CURRENT_TASK_NOTE");
}

// The -1 for no task turns into the largest u32 in the lookup; as no task is stored under that id,
// the answer is -1 again.
int UserDataEx::getCurGotTask() const {
    const auto found = tasks.find(u32(curTask));
    return found != tasks.end() && found->second.state == taskAccepted ? curTask : -1;
}

// A task that can be handed in comes first. Beyond that the weights favour the earlier choice, so the lowest
// id, and with it the main line, tends to stay.
int UserDataEx::getOptimalTask() const {
    // The search below starts at the first entry and steps past it, which an empty map does not
    // allow.
    if (tasks.empty()) return -1;

    const auto score = [](const auto& entry, int mainLineWeight, int stateWeight) {
        const auto& [id, task] = entry;
        const bool isMainLine = id <= TaskConfig_t::lastMainLineId;
        // A met goal outweighs all the rest, which adds up to 21 at most with states 1 and 2.
        // Among unmet main-line tasks, an accepted choice has 1 + 10 = 11: an accepted rival also
        // reaches 10 + 1 = 11 and loses the tie, while an offered one reaches 10 + 2 = 12 and
        // takes over.
        return 100 * isMet(task) + mainLineWeight * isMainLine + stateWeight * task.state;
    };
    auto choice = tasks.begin();
    for (auto rival = std::next(choice); rival != tasks.end(); ++rival)
        if (score(*rival, 10, 1) > score(*choice, 1, 10)) choice = rival;
    return int(choice->first);
}

int UserDataEx::getTaskClipByMissionID(int missionId, bool beforeBattle) const {
    if (missionId == int(MissionRules::openingMission)) return beforeBattle ? -1 : missionId; // nobody's task
    for (const auto& [id, task] : tasks) {
        const TaskConfig_t* conf = GameData::getTaskConf(id);
        // Met tasks are passed over, so the story after a battle has to be asked for before the
        // task's progress reaches its goal.
        if (task.state != taskAccepted || isMet(task) || !conf) continue;
        // For tasks of this type npcID holds a mission's id, not an NPC's.
        if (conf->finishType != TaskConfig_t::passMission || conf->npcID != missionId || conf->talks.empty())
            continue;

        // The lines before overIndex are spoken before the battle, the others after it.
        const bool hasLines = conf->overIndex != (beforeBattle ? 0 : std::ssize(conf->talks));
        // The first matching task settles the answer, even if it has nothing to say on this side
        // of the battle. With five talks, an overIndex of 2 gives lines on both sides, 0 only
        // after the battle and 5 only before it.
        return hasLines ? int(id) : -1;
    }
    return -1;
}

std::vector<TaskState> UserDataEx::getNpcTasks(int npcId) const {
    std::vector<TaskState> states;
    for (const auto& [id, task] : tasks) {
        const TaskConfig_t* conf = GameData::getTaskConf(id);
        if (!conf) continue;
        if (const auto state = stateAtNpc(task, *conf, npcId)) states.push_back({i32(id), *state});
    }
    // Stable, so tasks that compare equal keep the map's order, the lowest id first.
    std::ranges::stable_sort(states, cmpTask);
    return states;
}

// The state decides first as long as types differ by less than 10, then the lower type. To hand in
// with type 2 gives 30 - 2 = 28 and goes before running with type 1, which gives 10 - 1 = 9.
bool UserDataEx::cmpTask(const TaskState& a, const TaskState& b) {
    return 10 * a.state - taskTypeOf(a) > 10 * b.state - taskTypeOf(b);
}

// Here the type decides first, since states differ by 3 at most. Running with type 1 gives 1 - 10
// = -9 and goes before a target with type 2, which gives 4 - 20 = -16.
bool UserDataEx::cmpTaskDialog(const TaskState& a, const TaskState& b) {
    return a.state - 10 * taskTypeOf(a) > b.state - 10 * taskTypeOf(b);
}

// Wanted tasks

void UserDataEx::execWantedTask(int finishType, int amount) {
    if (finishType == TaskConfig_t::killMonsters) return; // only the server counts these

    int finished = 0;
    for (auto& [id, task] : wantedTasks) {
        const AwardTaskConfig_t* conf = GameData::getAwardTaskConfig(task.task_id);
        if (!conf || conf->finishType != finishType) continue;
        // Tasks already at their goal are skipped, so each one that is met further down has been
        // finished by this very call and is announced once.
        if (task.state != wantedAccepted || task.progress >= task.goal) continue;
        // battleTarget must therefore name the mission before its victory is counted.
        if (finishType == TaskConfig_t::passMission && u32(conf->needID) != battleTarget) continue;

        // Summed in 64 bits and then clamped, so a large amount cannot wrap the u16 or overshoot
        // the goal: 4 of 5 plus 3 gives 5, which isMet accepts.
        task.progress = u16(std::clamp<i64>(i64(task.progress) + amount, 0, task.goal));
        finished += isMet(task);
    }
    // Only now, since an observer may replace the tasks.
    while (finished-- > 0) post("WANTED_TASK_FINISH_NODE");
}

bool UserDataEx::hasFinishWantedTask() const {
    return std::ranges::any_of(wantedTasks, [](const auto& entry) {
        return entry.second.state == wantedAccepted && isMet(entry.second);
    });
}

int UserDataEx::hasCanAcceptWantedTask() const {
    constexpr i64 mostAtOnce = 8;
    const i64 taken = std::ranges::count_if(wantedTasks, [](const auto& entry) {
        // A task that is handed in still takes up one of the eight places.
        return entry.second.state == wantedAccepted || entry.second.state == wantedHandedIn;
    });
    // Both limits apply. With five accepted and one handed in, two places are free, but with one
    // accept left the answer is 1.
    return int(std::clamp<i64>(mostAtOnce - taken, 0, wantedAcceptsLeft));
}

// What is open

int UserDataEx::checkFuncOpened(u32 funcId) const {
    // The table weighs three things: the last main task finished, the hero's level and the main
    // task now accepted, -1 if there is none. The task that is followed plays no part.
    return GameData::pTutorialConfig->checkFuncOpened(
        funcId, u32(lastMainTask), heroLevel(), acceptedMainTask(tasks));
}

bool UserDataEx::isStepEnabled(u32 step) const {
    return GameData::pTutorialConfig->checkStepOpened(
               step, u32(lastMainTask), heroLevel(), acceptedMainTask(tasks)) == TutorialConfig::opened;
}

bool UserDataEx::isFuncEnabled(u32 funcId, bool showTip) const {
    const int state = checkFuncOpened(funcId);
    if (state == TutorialConfig::opened) return true;

    int level = 0;
    // Looked up only for a tip, and it also fills in the level. Without a step the function stays
    // closed and no tip appears.
    const TutorialConfig_t* const step =
        showTip ? GameData::pTutorialConfig->getTutorialConfByFuncID(funcId, &level) : nullptr;
    if (!step) return false;
    const TaskConfig_t* const task =
        state == TutorialConfig::needsTask ? GameData::getTaskConf(step->task_id) : nullptr;
    using LocalLanguage::formatLocalString;
    // The task is named only if a task is what is lacking and its entry is known; any other closed
    // function gets the tip about the level.
    gameHooks().showTip(task ? formatLocalString("tip_cannot_open_by_task", task->name)
                             : formatLocalString("tip_cannot_open_by_level", level));
    return false;
}

bool UserDataEx::isForeShowFuncEnabled(u32 funcId) const {
    // The announcement has an opening condition of its own, apart from that of the function it
    // previews. No tip is asked for, so this check stays silent.
    if (!isFuncEnabled(funcId)) return false;
    switch (funcId) {
    case Function::firstRecharge:
        return secondRecharge != EventRules::claimed; // the gift for the first recharge
    case Function::secondRecharge:
        return hasRechargeFirstBonusGotYet() && secondRecharge < EventRules::claimed; // and for the second
    case Function::flySwordPreview:
        return UserData::sharedInstance()->swordState < UserData::swordWorn;
    case Function::followerDraws:
        return isFuncEnabled(Function::followers);
    // Previews, each until the function that it shows has opened.
    case Function::guildPreview:
        return !isFuncEnabled(Function::guild);
    case Function::teamPreview:
        return !isFuncEnabled(Function::teamMissions);
    case Function::uniqueKungFuPreview:
        return !isFuncEnabled(Function::uniqueKungFu);
    default:
        return false;
    }
}

bool UserDataEx::isForeshowKnown(u32 id) const { return hasBit(foreshowKnown, foreshowBit(id)); }

void UserDataEx::setForeshowKnown(u32 id) { setBit(foreshowKnown, foreshowBit(id)); }

// Stars and the day's activity

void UserDataEx::checkMapStarReward() const {
    // Map ids start at 1, and each map takes two requests, one per difficulty.
    for (u32 mapId = 1; mapId <= StarMap::mapCount; ++mapId) {
        gameHooks().requestMissions(mapId);
        gameHooks().requestHardMissions(mapId);
    }
}

bool UserDataEx::hasStarReward(StarMap map) const {
    const auto& tallies = map.hard ? hardStars : normalStars;
    const auto tally = tallies.find(map.mapId);
    // A map whose stars the server has not told yet ends here, before thresholds are worked out
    // from its total.
    if (tally == tallies.end() || tally->second.total == 0) return false;

    const auto thresholds = starThresholds(tally->second.total);
    for (int reward = 1; reward <= StarMap::rewardCount; ++reward) {
        // Rewards count from 1, the thresholds from 0. Each map has three bits in the word for its
        // difficulty, so reward 1 of map 2 is bit 3 * 1 + 1 = 4.
        const bool claimed = map.isClaimed(map.hard ? hardStarClaimed : normalStarClaimed, reward);
        if (tally->second.got >= thresholds[reward - 1] && !claimed) return true;
    }
    return false;
}

std::optional<StarMap> UserDataEx::hasCanGetMapStarReward() const {
    for (u32 mapId = 1; mapId <= StarMap::mapCount; ++mapId) {
        // Within a map the normal stars go before the hard ones, and a lower map goes before a
        // higher one.
        for (const bool hard : {false, true})
            if (hasStarReward({mapId, hard})) return StarMap{mapId, hard};
    }
    return {};
}

// Under it stand the day, and two digits for the visits.
static std::string visitsKey(u32 missionId) {
    return UserData::sharedInstance()->settingsKey(formatText("treasure_%u", missionId));
}

// The midnight is counted in hours to leave room for the two digits: 1,700,000,000 seconds make
// 472,222 hours, and even times 100 that fits an int, which the seconds would not.
static int visitsDay(u32 time) { return int(Clock::midnight(time) / 3600); }

int UserDataEx::getTreasureVisits(u32 missionId) const {
    const int kept = Settings::getInt(visitsKey(missionId));
    // A count from another day reads as 0, so nothing has to clear it at midnight. A stored
    // 47222203 means three visits on the day whose midnight is hour 472222.
    return kept / 100 == visitsDay(serverTime) ? kept % 100 : 0;
}

void UserDataEx::addTreasureVisits(u32 missionId, i64 visits) {
    if (!MissionRules::isTreasure(missionId)) return;

    // Kept to two digits, since 100 would spill over into the day. Visits may be negative when
    // endRaid gives rounds back, but the count stops at 0.
    const int today = int(std::clamp<i64>(getTreasureVisits(missionId) + visits, 0, 99));
    Settings::setInt(visitsKey(missionId), visitsDay(serverTime) * 100 + today);
    Settings::flush();
    post("BATTLESTART_TREASURE_UPDATE_NOTE", int(missionId - MissionRules::firstTreasure));
}

void UserDataEx::endRaid() {
    // The rounds are cleared as they are read, so a second call gives nothing back. With ten
    // visits counted and three rounds left, seven remain. The cast comes before the minus because
    // a negated u32 would wrap. battleTarget must still be the raided mission.
    addTreasureVisits(battleTarget, -i64(std::exchange(raidRoundsLeft, 0)));
    post("AUTOBATTLEEND_NOTE");
}

void UserDataEx::setActiveDgreeValue(int position, int amount) {
    // The counter changes before the note goes out, so observers that read the total see the new
    // one.
    LIB_FORMULA::add_user_active_degree(u32(position), amount, activityCounters);
    post("HAS_DAILY_NOTE");
}

int UserDataEx::getActiveDegreeTotal() const { return LIB_FORMULA::user_cal_active_degree(activityCounters); }

// Followers

void UserDataEx::initFollowerList(std::vector<follower_info_t> list,
                                  const std::vector<item_unit_t>& cardCounts) {
    followers = std::move(list);
    // Emptied first, so a card that the new list leaves out counts as 0 and not as before. In the
    // loop, the unsigned subtraction turns ids below firstExpCard into huge numbers, and one
    // comparison rejects both sides of the range: 69002 goes to index 1, 69000 is ignored.
    expCards = {};
    for (const auto& [itemId, count] : cardCounts)
        if (itemId - firstExpCard < expCards.size()) expCards[itemId - firstExpCard] = count;
}

void UserDataEx::removeFollowerInfo(u32 followerId) {
    const auto found = std::ranges::find(followers, followerId, &follower_info_t::follower_id);
    // An unknown id changes nothing. Erasing moves the later followers up, so pointers into the
    // list must not be kept across this call.
    if (found != followers.end()) followers.erase(found);
}

follower_info_t UserDataEx::getFollowerInfo(u32 followerId) const {
    const auto found = std::ranges::find(followers, followerId, &follower_info_t::follower_id);
    return found == followers.end() ? follower_info_t{} : *found;
}

std::vector<follower_info_t> UserDataEx::getAllUnEquippedCards(u32 itemId) const {
    std::vector<follower_info_t> idle;
    for (const follower_info_t& follower : followers)
        if (follower.item_id == itemId && follower.position == followerIdle) idle.push_back(follower);
    return idle;
}

u32 UserDataEx::getWorstUnEquippedCard(u32 itemId) const {
    const std::vector<follower_info_t> idle = getAllUnEquippedCards(itemId);
    // Among equals in experience the first in the list is taken.
    return idle.empty() ? 0 : std::ranges::min_element(idle, {}, &follower_info_t::exp)->follower_id;
}

std::optional<BattleFollower> UserDataEx::partnerUnitConf(const std::vector<follower_info_t>& list) {
    using namespace LIB_FORMULA;
    const follower_info_t* fighter = followerAt(list, followerFights);
    const item* card = fighter ? GameData::getItem(fighter->item_id) : nullptr;
    const PartnerConf_t* partner = card ? GameData::getPartnerConf(u32(card->partnerID)) : nullptr;
    // With no fighter, or one that the tables do not know, followerUnit keeps what the last
    // successful call left there.
    if (!partner) return std::nullopt;

    const u32 level = get_follower_level(*fighter);
    AttrArray attrs{};
    get_follower_attrs(fighter->item_id, level, attrs);
    // Three positions in a row belong to the helpers, and empty ones are skipped. Their share goes
    // into the array that already holds the fighter's own attributes, so the unit must be built
    // after this loop.
    for (int position = followerHelpsFighter; position < followerHelpsFighter + 3; ++position) {
        if (const follower_info_t* helper = followerAt(list, position))
            get_follower_assist_attrs(helper->item_id, get_follower_level(*helper), attrs);
    }

    // Stored in the member and also copied into the result, so a later call for another list
    // replaces the member but not a result already handed out.
    followerUnit = {.unitId = u32(card->partnerID),
                    .name = card->item_name,
                    .level = level,
                    .maxHP = attrs[attrHp],
                    .outAttack = f32(attrs[attrOutAttack]),
                    .outDef = f32(attrs[attrOutDefence]),
                    .inAttack = f32(attrs[attrInAttack]),
                    .inDef = f32(attrs[attrInDefence]),
                    .crit = f32(attrs[attrCrit]),
                    .toughness = f32(attrs[attrToughness]),
                    .resourceId = u32(partner->resourceID),
                    .aiId = u16(partner->aiID)};
    return BattleFollower{followerUnit, fighter->skill_level, card->quarty};
}

// The atlas

bool UserDataEx::isCollect(int partnerId, int slot) const {
    // Collecting and claiming use the same bit number in two separate arrays, so a slot's two
    // states can be compared directly.
    return hasBit(collected, LIB_FORMULA::get_atlas_bit(partnerId, slot));
}

bool UserDataEx::isAward(int partnerId, int slot) const {
    return hasBit(collectionClaimed, LIB_FORMULA::get_atlas_bit(partnerId, slot));
}

void UserDataEx::setAward(int partnerId, int slot) {
    setBit(collectionClaimed, LIB_FORMULA::get_atlas_bit(partnerId, slot));
}

bool UserDataEx::isCollectOne(int partnerId) const {
    for (int slot = 0; slot < atlasSlots; ++slot)
        if (isCollect(partnerId, slot)) return true;
    return false;
}

bool UserDataEx::hasAward(int partnerId) const {
    // The set's slot is checked like a card's, so a reward for the whole set is found here too.
    for (int slot = 0; slot < atlasSlots; ++slot)
        if (isCollect(partnerId, slot) && !isAward(partnerId, slot)) return true;
    return false;
}

// The guild

void UserDataEx::setGuildDetail(const guild_detail_t& detail) {
    // The guild's level is not stored but worked out from guild.exp, so this assignment also
    // brings getUnionLevel up to date.
    guild = detail.guild;
    guildNotice = detail.bulletin;
    contribution = detail.contribution;
    totalContribution = detail.total_contribution;
    warAttacks = detail.war_attacks;
    warProgress = detail.war_progress;
}

int UserDataEx::getUnionLevelByUnionExp(u32 exp) {
    return GameData::pGuildLevelConf->GetGuildLevelFromTribute(exp);
}
