// The game manager's ways from a goal to the place where it is reached.
#include "Community/CommunityLayer.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "HelpUtility.h"
#include "LoginLayer/FeatureHooks.h"
#include "LoginLayer/GameManager.h"
#include "Network/Messages/Activity.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/AwardTaskConfig.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/TaskConfig.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"

using enum ShowSubLayerType;

namespace {

// Tasks and the helper number their goals alike, though not all are known to both. These few are more than a
// panel.
enum Goal {
    killMonster = 1,
    passMission = 2,
    findItem = 3,
    talkToNpc = 4,
    passElite = 13,
    buyInMall = 16,
    trainRole = 18,
    buyEnergy = 34,
    recharge = 35,
    secondActivity = 38,
    firstActivity = 40,
    buyInMallAndReturn = 46,
};

// A goal that a panel serves, and where in the panel.
struct Shortcut {
    int goal;
    kUIMenuTag tag;
    // Called on the opened panel with page as its argument. Null leaves the panel as it opens, and
    // page is then ignored.
    void (RoutedPanel::*turn)(int) = nullptr;
    int page = 0;
};

constexpr auto tab = &RoutedPanel::onSelectTab, activity = &RoutedPanel::selectActivity;

// Searched after the caller's own table. The passElite row serves the helper alone, because
// findRoadByType deals with that goal before it looks here.
constexpr Shortcut sharedShortcuts[] = {
    {5, MenuTag::smithy},
    {6, MenuTag::meridians},
    {9, MenuTag::skills},
    {10, MenuTag::bag},
    {11, MenuTag::followers},
    {12, MenuTag::moneyTree},
    {passElite, MenuTag::eliteBosses},
    {14, MenuTag::arena},
    {15, MenuTag::farm},
    {buyInMall, MenuTag::mallItems},
    {trainRole, MenuTag::bag},
    {23, MenuTag::starStones},
    {29, MenuTag::escort},
};

// Goal 28 is the chat for a task but the activities for the helper, so it stands in each one's own
// table and must not move to the shared one.
constexpr Shortcut taskShortcuts[] = {{28, MenuTag::chat}};

constexpr Shortcut helperShortcuts[] = {
    {19, MenuTag::smithy, tab, 2},
    {21, MenuTag::followers},
    {22, MenuTag::smithy, tab, 3},
    {24, MenuTag::tower},
    {25, MenuTag::smithy, tab, 4},
    {26, MenuTag::smithy, tab, 4},
    {27, MenuTag::smithy, tab, 5},
    {28, MenuTag::activities},
    {30, MenuTag::wantedTasks},
    {31, MenuTag::mainTasks},
    {32, MenuTag::keptActivities},
    {33, MenuTag::sealedWindowAlias},
    {36, MenuTag::loginStreak},
    {37, MenuTag::fairy},
    {secondActivity, MenuTag::activities},
    {39, MenuTag::sealedWindow, tab, 1},
    {firstActivity, MenuTag::activities},
    {41, MenuTag::hardMissions},
    {42, MenuTag::flySword},
    {43, MenuTag::treasureMissions},
    {44, MenuTag::treasureMissions},
    {45, MenuTag::treasureMissions},
    {buyInMallAndReturn, MenuTag::mallItems},
    {47, MenuTag::activityWindow, tab, 1},
    {48, MenuTag::activityWindow, tab, 6},
    {49, MenuTag::activities, activity, 6},
    {50, MenuTag::activityWindow, tab, 2},
    {51, MenuTag::mallGifts},
    {52, MenuTag::keptActivities, activity, 1},
    {53, MenuTag::mallItems, tab, 3},
    {54, MenuTag::activities, activity, 7},
};

// Null for a panel that did not open, or that has no pages.
RoutedPanel* open(kUIMenuTag tag, ShowSubLayerType mode) {
    return dynamic_cast<RoutedPanel*>(GameManager::sharedInstance()->showLayerWithMenuType(tag, mode));
}

// False when neither these nor the shared ones know the goal.
bool takeShortcut(std::span<const Shortcut> own, int goal, ShowSubLayerType mode) {
    // The caller's own table comes first, so its row wins if a goal should stand in both.
    for (const std::span<const Shortcut> table : {own, std::span<const Shortcut>(sharedShortcuts)}) {
        const auto found = std::ranges::find(table, goal, &Shortcut::goal);
        if (found == table.end()) continue;

        RoutedPanel* const panel = open(found->tag, mode);
        if (panel && found->turn) (panel->*found->turn)(found->page);
        // Goal 10 opens the same bag without this call, so these parameters are what sets
        // trainRole apart.
        if (panel && goal == trainRole) panel->setShowParameter(-1, 3, 0);
        // True even if the panel did not open: the answer is about the goal being known, not about
        // what is on the screen.
        return true;
    }
    return false;
}

// The findRoad hook takes no arguments and goes by this shared target, so it has to be filled in
// before the hook is called.
FindTarget& target() { return UserData::sharedInstance()->findTarget; }

// The map opens there too, should he look at it on the way.
void aimAt(const MissionConf_t& mission) {
    target().mapId = mission.communityID;
    target().missionId = mission.ID;
    UserData::sharedInstance()->turnToChapterOf(mission);
}

// An NPC's id begins with that of his town, and the town's own hundred is its gate.
void walkToNpc(int npcId) {
    // NPC 1205 belongs to town 1205 / 100 = 12, whose gate is 1200.
    target().mapId = npcId / 100;
    target().pointId = npcId;
    featureHooks().findRoad();
}

void walkToMission(const MissionConf_t& mission) {
    aimAt(mission);
    // Town 12 gives 1200, which walkToNpc divides back into 12, so mapId stays as aimAt set it.
    // The missionId from aimAt is left alone too.
    walkToNpc(mission.communityID * 100);
}

// A normal mission is walked to; a hard one opens its page at once and nobody walks. An unknown id
// or another type does nothing.
void leadToMission(int missionId) {
    constexpr int normal = 1, hard = 6;
    const MissionConf_t* const mission = GameData::getBattleMission(missionId);
    if (!mission) return;

    if (mission->missionType == normal) {
        walkToMission(*mission);
    } else if (mission->missionType == hard) {
        aimAt(*mission);
        SubLayerManager::getInstance()->showMission(missionId);
    }
}

// The pointer leads into the map itself, so it holds only as long as the entry is not erased.
template <class Map> const typename Map::mapped_type* findTask(const Map& tasks, int taskId) {
    const auto found = tasks.find(taskId);
    return found == tasks.end() ? nullptr : &found->second;
}

} // namespace

void GameManager::showRoleLayer(int first, int second, int third) {
    if (!town) return;
    // Drops the old errand and halts the hero before the panel opens, so that he does not walk on
    // behind it.
    UserData::sharedInstance()->resetFindTarget();
    getCommunityLayer()->stopHero();
    if (RoutedPanel* const panel = open(MenuTag::bag, fresh)) panel->setShowParameter(first, second, third);
}

// Tells whether the type is one that tasks can be led to, not whether the hero has set out: a
// monster without an entry still gives true.
bool GameManager::findRoadByType(int type, int parameter) {
    if (!town) return false;

    switch (type) {
    case killMonster:
        if (const MonsterUnitConf* const monster = GameData::getMonsterConf(parameter))
            leadToMission(monster->missionID);
        return true;

    case passMission:
        leadToMission(parameter);
        return true;

    case findItem:
        // An item may come from several missions, and the first one listed is taken. The test for
        // an empty list has to come before front(), which needs an element.
        if (const item* const wanted = GameData::getItem(parameter); wanted && !wanted->missionid.empty()) {
            if (const MissionConf_t* const source = GameData::getBattleMission(wanted->missionid.front()))
                walkToMission(*source);
        }
        return true;

    case passElite:
        SubLayerManager::getInstance()->showMission(parameter);
        return true;

    default:
        return takeShortcut(taskShortcuts, type, push);
    }
}

void GameManager::helperFindRoad(int type, ShowSubLayerType mode) {
    if (!town) return;

    switch (type) {
    case killMonster:
    case passMission:
        // The helper passes no mission of its own, so both goals lead to the next main mission.
        return SubLayerManager::getInstance()->showMission(CommonUtility::getNextMainMissionID(), fresh);

    case buyEnergy:
        OnlineManager::sharedManager()->getEventCountToOnline(DailyEvent::energyPurchases, true);
        return;
    case recharge:
        return showRechargeLayer();

    // Both activity goals open the same panel from the table, so activityId is what tells them
    // apart. It is set before the break, and so before the panel opens.
    case firstActivity:
        activityId = 1;
        break;
    case secondActivity:
        activityId = 2;
        break;
    }
    // The caller's mode counts for buyInMall alone. Goal 46 is pushed whatever he asked for, and
    // the other goals open fresh.
    takeShortcut(helperShortcuts, type, type == buyInMall ? mode : type == buyInMallAndReturn ? push : fresh);
}

void GameManager::taskFindRoad(int taskId) {
    if (!town) return;

    constexpr u32 lastGuidedLevel = 20;
    const UserData* const user = UserData::sharedInstance();
    // Level 20 itself still counts as guided; from 21 on the tips are left as they are.
    if (user->hero->getLV() <= lastGuidedLevel) featureHooks().hideTaskTips();

    const task_info_t* const task = findTask(user->ex->tasks, taskId);
    const TaskConfig_t* const conf = GameData::getTaskConf(taskId);
    if (!task || !conf) return;

    // The order decides. A task still on offer leads to its giver, even if its progress happens to
    // equal its goal; a finished one leads to the NPC who takes it back; only one under way, say 3
    // of 5, leads to the goal itself.
    if (task->state == taskOffered) walkToNpc(conf->accpeptNPC);
    else if (task->progress == task->goal) walkToNpc(conf->finishNPC);
    else if (conf->finishType == talkToNpc) walkToNpc(conf->npcID);
    else findRoadByType(conf->finishType, conf->needID);
}

bool GameManager::wantedTaskFindRoad(int taskId) {
    const award_task_info_t* const task = findTask(UserDataEx::shareInstance()->wantedTasks, taskId);
    // Leads only to a task that is accepted and still short of its goal. At 5 of 5 there is
    // nothing left to walk to, and the answer is false.
    if (!task || task->state != wantedAccepted || task->progress >= task->goal) return false;

    const AwardTaskConfig_t* const conf = GameData::getAwardTaskConfig(taskId);
    return conf && findRoadByType(conf->finishType, conf->needID);
}

// True when the current task can be fetched or handed in, or a wanted task is finished; a task
// still under way gives false and moves nobody.
bool GameManager::getFinishTask() {
    const UserDataEx* const ex = UserDataEx::shareInstance();

    // A finished wanted task is handed in at its panel, so nobody walks.
    const award_task_info_t* const wanted = findTask(ex->wantedTasks, ex->getWantedTask());
    if (ex->getIsWantedTask() && wanted && wanted->progress == wanted->goal) return true;

    const task_info_t* const task = findTask(ex->tasks, ex->getCurTask());
    const TaskConfig_t* const conf = task ? GameData::getTaskConf(task->task_id) : nullptr;
    // conf is null whenever task is, so testing it first also guards the reads of task.
    if (!conf || (task->state != taskOffered && task->progress != task->goal)) return false;
    // Lets through goals 1 to 4 and 13. A task of type 5, for one, is not led on from here even
    // when it is finished.
    if (conf->finishType > talkToNpc && conf->finishType != passElite) return false;

    // Being on offer or finished was checked above, so this ends at the giver or the receiver and
    // not at the goal.
    taskFindRoad(task->task_id);
    return true;
}
