/*
 * Shows what an NPC says about a task, with its rewards and one button whose effect follows the
 * task's state. loadData has to run first, for it stores taskId and reveals the button that
 * loadLayer hides. Accepting keeps the panel open until onAcceptTaskComplete; leading the hero to
 * the task or handing it in closes it at once.
 */
#include "Community/Task/TaskAwardLayer.h"

#include "Community/Task/TaskCell.h"
#include "LoginLayer/FeatureHooks.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TaskConfig.h"
#include "Tutorial/TutorialManager.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"

CCB_PANEL(TaskAwardLayer);

TaskAwardLayer::TaskAwardLayer() : accepting(Cmd::acceptTask, "ACCEPT_TASK_COMPLETE_NOTE") {}

void TaskAwardLayer::loadLayer() {
    touch(NpcTalkFrame::panelPriority, NpcTalkFrame::panelPriority - 1);
    BtnAction->visible = false;
}

void TaskAwardLayer::loadData(int npcId, int id) {
    // The order matters: the value indexes both the config's npcTalk and the button titles in
    // actions.
    enum Talk { offer, reminder, thanks };
    constexpr const char* actions[] = {
        "TaskAwardLayer_tip_1", "TaskAwardLayer_tip_2", "TaskAwardLayer_tip_4"};

    const task_info_t* const task = findStoryTask(id);
    const TaskConfig_t* const conf = GameData::getTaskConf(id);
    if (!task || !conf) return logLine("There is no task %d", id);
    taskId = id;

    // An accepted task with progress 2 of 5 gives reminder, and with 5 of 5 thanks. Progress does
    // not count while the task is still offered.
    const Talk talk = task->state == taskOffered ? offer : task->progress < task->goal ? reminder : thanks;
    Frame->say(npcId, conf->npcTalk[talk]);
    LblTask->text = conf->name;
    Rewards->show(rewardsOfTask(*conf));
    BtnAction->setTitle(LocalLanguage::getLocalString(actions[talk]));
    BtnAction->visible = true;
}

void TaskAwardLayer::onCallFunction() {
    constexpr int firstTask = 1, storyStep = 1;

    OnlineManager* const online = OnlineManager::sharedManager();
    // Looked up afresh, since the task may have changed or gone while the panel was open; if it
    // has gone, the panel just closes.
    const task_info_t* const task = findStoryTask(taskId);
    if (!task) return removeFromParent();

    featureHooks().checkShowTaskTips(true);
    if (task->state == taskOffered) {
        accepting.send([&] { return online->userAcceptTask(taskId); },
                       {this, &TaskAwardLayer::onAcceptTaskComplete});
        return;
    }

    removeFromParent();
    // The same split between reminder and thanks as in loadData, so the button does what its title
    // said unless the progress has changed since.
    if (task->progress >= task->goal) {
        online->userFinishTask(taskId, 0);
    } else {
        UserDataEx::shareInstance()->setCurTask(taskId); // at the gate only that one's missions open
        GameManager::sharedInstance()->taskFindRoad(taskId);
    }
    // Accepting has returned above, so the first task ends the story step only when its button
    // leads to it or hands it in.
    if (taskId == firstTask) TutorialManager::getInstance()->trySkipStepAndFinish(storyStep);
}

void TaskAwardLayer::onAcceptTaskComplete() {
    removeFromParent();
    EffectResource::spriteWithFrameAnim(20);
    const TutorialManager* const tutorial = TutorialManager::getInstance();
    // The hero sets off by himself only if no town step is coming and the tutorial's hand is not
    // seen.
    if (!tutorial->isTownStepComing() && !tutorial->isHandSeen())
        GameManager::sharedInstance()->taskFindRoad(taskId);
}
