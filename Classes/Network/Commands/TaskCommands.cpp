// The tasks that people in town give, the day's wanted tasks, and how far the tutorial has come.
#include "HelpUtility.h"
#include "Network/Messages/Task.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "Network/TaskLists.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Reward.h"
#include "Rules/StartingEquipment.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "Utility/Saturating.h"
#include "platform/TDInterface.h"

static constexpr int noTask = -1;
static constexpr int mainLine = 1; // a task's type

// Requests

int OnlineManager::userGetTaskList() { return sendDataToOnline(Cmd::getTasks); }

// The id goes along again as the last argument and reaches userAcceptTaskCbk beside the reply, to
// find the task and to be compared with the reply's value.
int OnlineManager::userAcceptTask(u32 taskId) {
    return sendDataToOnline(Cmd::acceptTask, {.task_id = taskId}, taskId);
}

int OnlineManager::userSetTask(u32 taskId, u32 progress) {
    return sendDataToOnline(Cmd::setTask, {.task_id = taskId, .progress = progress});
}

int OnlineManager::userFinishTask(u32 taskId, u32 value) {
    return sendDataToOnline(Cmd::finishTask, {.task_id = taskId, .value = value});
}

// The reply to a drop has no body, so userDropTaskCbk learns the task from this last argument.
int OnlineManager::userDropTask(u32 taskId) {
    return sendDataToOnline(Cmd::dropTask, {.task_id = taskId}, taskId);
}

int OnlineManager::userGetWantedTaskList() { return sendDataToOnline(Cmd::getWantedTasks); }

int OnlineManager::userAcceptWantedTask(u32 taskId) {
    return sendDataToOnline(Cmd::acceptWantedTask, {.task_id = taskId}, taskId);
}

int OnlineManager::userUpgradeWantedTask(u32 taskId) {
    return sendDataToOnline(Cmd::upgradeWantedTask, {.task_id = taskId});
}

int OnlineManager::userSetWantedTaskFinish(u32 taskId) {
    return sendDataToOnline(Cmd::rushWantedTask, {.task_id = taskId});
}

int OnlineManager::userFinishWantedTask(u32 taskId, u32 value) {
    return sendDataToOnline(Cmd::finishWantedTask, {.task_id = taskId, .value = value});
}

int OnlineManager::userRefreshWantedTask() { return sendDataToOnline(Cmd::refreshWantedTasks); }

int OnlineManager::userSetGuideStep(
    u32 stepWord1, u32 stepWord2, u16 subStep, u16 highHalf, const std::array<u8, 12>& stepBytes) {
    // Two 16-bit halves travel in sub_steps: highHalf 2 and subStep 0x0305 make 0x00020305. The
    // test for auto_equip sees only the low byte of subStep, here 5.
    return sendDataToOnline(
        Cmd::setGuideStep,
        {.auto_equip = isNeedAutoEquip(stepWord1, u8(subStep)), // above it: the gift level
         .step_word_1 = stepWord1,
         .step_word_2 = stepWord2,
         .sub_steps = u32(highHalf) << 16 | subStep,
         .step_bytes = stepBytes});
}

// Tasks

static task_info_t* findTask(u32 taskId) {
    // The pointer leads into the user's own map, so changes made through it stay. It is null for
    // an unknown id, and holds only until the task is erased.
    auto& tasks = UserDataEx::shareInstance()->tasks;
    const auto found = tasks.find(taskId);
    return found == tasks.end() ? nullptr : &found->second;
}

static std::string analyticsNameOf(const task_info_t& task) {
    return LocalLanguage::formatLocalString(task.task_type == mainLine ? "TD_TASK_MAIN" : "TD_TASK_BRANCH",
                                            task.task_id);
}

static void userAcceptTaskCbk(const cli_user_accept_task_out& reply, u32 taskId) {
    if (task_info_t* const task = findTask(taskId)) {
        task->state = taskAccepted;
        // A value equal to the task's id means that nothing is left to do: with goal 3, progress
        // becomes 3 at once.
        if (reply.value == taskId) task->progress = task->goal;
        TDInterface::getInstance()->onBegin(analyticsNameOf(*task));
        UserDataEx::shareInstance()->setCurTask(int(taskId));
    }
    post("UPDATE_TASK_LIST_NOTE");
    post("ACCEPT_TASK_COMPLETE_NOTE");
}

static void mergeTask(UserDataEx& ex, const task_info_t& news) {
    // A new id is stored whole; for a known one try_emplace leaves the old entry, and only state
    // and progress are taken over below.
    task_info_t& task = ex.tasks.try_emplace(news.task_id, news).first->second;
    // News that would turn an accepted task back into an offered one is logged and dropped whole,
    // progress included. Giving up goes through userDropTaskCbk instead.
    if (task.state == taskAccepted && news.state == taskOffered)
        return logLine("Assert failed: %s", "task_state error!!!!!!!!!!!!!!!!");
    task.state = news.state;
    task.progress = news.progress;
}

// Tells of a current task whose goal is reached. hasTalked is false when the whole list has come,
// so fetching it sets nobody walking; after userSetTask's reply it is true.
static void announceIfMet(const UserDataEx& ex, bool hasTalked) {
    const auto task = ex.tasks.find(u32(ex.getCurTask()));
    const TaskConfig_t* conf = GameData::getTaskConf(u32(ex.getCurTask()));
    if (task == ex.tasks.end() || task->second.progress != task->second.goal || !conf) return;

    // Kinds from 1 to just below talkToNpc get the note; 0 and those above talkToNpc get neither
    // note nor walk.
    const bool isMetInMissions = conf->finishType >= 1 && conf->finishType < TaskConfig_t::talkToNpc;
    if (isMetInMissions) post("RAIDTASK_COMPLETELNOTE");
    else if (hasTalked && conf->finishType == TaskConfig_t::talkToNpc)
        networkHooks().taskFindRoad(ex.getCurTask());
}

static void userGetTaskListCbk(const cli_user_get_task_list_out& reply) {
    setTasks(reply.tasks);
    announceIfMet(*UserDataEx::shareInstance(), false);
    post("UPDATE_TASK_LIST_NOTE");
}

static void userSetTaskCbk(const cli_user_get_task_list_out& reply) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    for (const task_info_t& task : reply.tasks) mergeTask(ex, task);

    if (ex.getCurTask() == noTask) ex.setCurTask(ex.getOptimalTask());
    else announceIfMet(ex, true);
    post("UPDATE_TASK_LIST_NOTE");
}

// The main line's next task is in the table, so he need not wait for the list.
static void offerNextMainTask(UserData& user, u32 finishedId) {
    const TaskConfig_t* finished = GameData::getTaskConf(finishedId);
    if (!finished || finished->taskType != mainLine) return;
    const u32 nextId = u32(finished->afterTaskID);
    const TaskConfig_t* next = GameData::getTaskConf(nextId);
    // Nothing is offered while he is below the needed level: at level 29 a task with needLevel 30
    // is left to the server's list.
    if (!next || std::cmp_less(user.hero->getLV(), next->needLevel)) return;

    // A task that the list has already brought keeps its state and progress, since try_emplace
    // does not overwrite.
    user.ex->tasks.try_emplace(nextId,
                               task_info_t{.task_id = nextId,
                                           .task_type = u8(next->taskType),
                                           .state = taskOffered,
                                           .goal = u8(next->needCount)});
}

// The hero sets off by himself when whoever gives the task lives in this town.
static void walkToTask(UserData& user, int taskId) {
    const TaskConfig_t* conf = GameData::getTaskConf(u32(taskId));
    if (!conf ||
        (conf->finishType > TaskConfig_t::talkToNpc && conf->finishType != TaskConfig_t::passEliteMission))
        return;
    // The NPC's id without its last two digits is his town: 1203 / 100 gives 12.
    if (user.getCurCommunityID() != u32(conf->accpeptNPC / 100)) return;

    // While the level-up award is to be shown, the walk is only noted in walkDeferred.
    if (networkHooks().getHaveShowLvupAward()) user.ex->walkDeferred = true;
    else networkHooks().taskFindRoad(taskId);
}

static void moveOnFrom(UserData& user, const task_info_t& finished) {
    constexpr int tutorialRunning = 1;
    TDInterface::getInstance()->onCompleted(analyticsNameOf(finished));

    // The next main task must be in the map before getOptimalTask chooses, or it could not become
    // the current one.
    offerNextMainTask(user, finished.task_id);
    // While the tutorial runs he stays where he is, unless the tutorial table has an entry for the
    // finished task.
    const bool mayWalk = GameData::getTutorialConfWithTaskID(finished.task_id) ||
                         networkHooks().getTutorialStatus() != tutorialRunning;
    user.ex->setCurTask(user.ex->getOptimalTask());
    if (mayWalk) walkToTask(user, user.ex->getCurTask());
}

static void userFinishTaskCbk(const cli_user_finish_task_out& reply) {
    UserData& user = *UserData::sharedInstance();
    if (std::cmp_less_equal(reply.task_id, TaskConfig_t::lastMainLineId))
        user.ex->lastMainTask = i32(reply.task_id);
    CommonUtility::addLocalItems(reply.rewards);
    networkHooks().showRewardTip(reply.rewards);

    // extract takes the task out of the map, so it cannot be chosen again, yet the node keeps it
    // alive for moveOnFrom. An unknown id skips that step, but rewards and notes are dealt with
    // all the same.
    if (const auto finished = user.ex->tasks.extract(reply.task_id)) moveOnFrom(user, finished.mapped());
    OnlineManager::sharedManager()->userGetTaskList(); // it may open errands

    post("UPDATE_TASK_LIST_NOTE");
    post("GET_TASK_AWARD_NOTE");
    post("POST_TASK_DATA_TUTORIAL", int(reply.task_id));
}

static void userDropTaskCbk(const no_body&, u32 taskId) {
    if (task_info_t* const task = findTask(taskId)) {
        // A dropped task stays in the map, to be accepted again from zero.
        task->state = taskOffered;
        task->progress = 0;
        TDInterface::getInstance()->onFailed(analyticsNameOf(*task), "giveup");
        UserDataEx& ex = *UserDataEx::shareInstance();
        ex.setCurTask(ex.getOptimalTask());
    }
    post("DROP_TASK_COMPLETE_NOTE");
    post("UPDATE_TASK_LIST_NOTE");
}

// Wanted tasks

static award_task_info_t* findWantedTask(u32 taskId) {
    auto& tasks = UserDataEx::shareInstance()->wantedTasks;
    const auto found = tasks.find(taskId);
    return found == tasks.end() ? nullptr : &found->second;
}

static void userGetWantedTaskListCbk(const cli_user_get_award_task_out& reply) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    ex.wantedAcceptsLeft = reply.accepts_left;
    ex.wantedRefresh = reply.refresh_value;
    ex.wantedBlock = reply.award_block;
    setWantedTasks(reply.tasks);
    post("GET_WANTED_TASK_LIST");
}

static void userAcceptWantedTaskCbk(const no_body&, u32 taskId) {
    if (award_task_info_t* const task = findWantedTask(taskId)) task->state = wantedAccepted;
    post("GET_WANTED_TASK_LIST");
    post("ACCEPT_WANTED_TASK_COMPLETE_NOTE");
}

// The grade goes straight to 5, whatever it was; the gold is taken off even if the task is not in
// the map.
static void userUpgradeWantedTaskCbk(const cli_user_upgrade_award_task_out& reply) {
    constexpr u8 topGrade = 5;
    applyCost(ItemId::gold, reply.gold_cost);
    if (award_task_info_t* task = findWantedTask(reply.task_id)) task->grade = topGrade;
    post("GET_WANTED_TASK_LIST");
}

// The reply has the same type as an upgrade's, but here it is silver that is paid. Only the
// progress is filled up, say from 2 to 10 of 10; the state stays, so the task must still be handed
// in with userFinishWantedTask.
static void userSetWantedTaskFinishCbk(const cli_user_upgrade_award_task_out& reply) {
    applyCost(ItemId::silver, reply.silver_cost);
    if (award_task_info_t* task = findWantedTask(reply.task_id)) task->progress = task->goal;
    post("GET_WANTED_TASK_LIST");
}

static void userFinishWantedTaskCbk(const cli_user_finish_award_task_out& reply) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    // The count of accepts falls when a task is handed in, not in userAcceptWantedTaskCbk.
    ex.wantedAcceptsLeft = saturatingSum(ex.wantedAcceptsLeft, -1);
    if (award_task_info_t* task = findWantedTask(reply.task_id)) task->state = wantedHandedIn;

    CommonUtility::addLocalItems(reply.rewards);
    post("FINISH_WANTED_TASK_NODE");
    networkHooks().showRewardTip(reply.rewards);
    post("GET_WANTED_TASK_LIST");
}

static void userRefreshWantedTaskCbk(const cli_user_refresh_award_task_out& reply) {
    applyCost(ItemId::gold, reply.gold_cost);
    UserDataEx::shareInstance()->wantedRefresh = reply.refresh_value;
    setWantedTasks(reply.tasks);
    post("GET_WANTED_TASK_LIST");
}

// The tutorial

static void userSetGuideStepCbk() {
    NetworkHooks& hooks = networkHooks();
    // The handler gets no reply to read, so the step is taken from the hooks and put to the same
    // test as in userSetGuideStep.
    if (!isNeedAutoEquip(hooks.getServerStepValue(0), hooks.getCurSubStep())) return;

    HeroData& hero = *UserData::sharedInstance()->hero;
    // The last three digits of a piece's key serve for the test, as 12005 % 1000 gives 5. Pieces
    // he already has are skipped, so that a second reply for the same step does not add them
    // twice.
    for (const package_equipment_t& piece : startingEquipment(u32(hero.roleId)))
        if (!hero.hasEquipItem(int(piece.key % 1000))) hero.addEquipItem(piece);
    post("ATTRBITECHANGE_NOTE");
}

static const Replies taskReplies = {
    handled(Cmd::getTasks, userGetTaskListCbk),
    handled(Cmd::acceptTask, userAcceptTaskCbk),
    handled(Cmd::setTask, userSetTaskCbk),
    handled(Cmd::finishTask, userFinishTaskCbk),
    handled(Cmd::dropTask, userDropTaskCbk),
    handled(Cmd::getWantedTasks, userGetWantedTaskListCbk),
    handled(Cmd::acceptWantedTask, userAcceptWantedTaskCbk),
    handled(Cmd::upgradeWantedTask, userUpgradeWantedTaskCbk),
    handled(Cmd::rushWantedTask, userSetWantedTaskFinishCbk),
    handled(Cmd::finishWantedTask, userFinishWantedTaskCbk),
    handled(Cmd::refreshWantedTasks, userRefreshWantedTaskCbk),
    handled(Cmd::setGuideStep, userSetGuideStepCbk),
};
