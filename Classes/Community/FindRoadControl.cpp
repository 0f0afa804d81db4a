/*
 * Keeps the guide's text and eye-catchers in step with the followed task, and turns a tap into a
 * walk. checkShowTaskTips first rewrites the text through listenCurTask, then picks the hand, the
 * sparks or neither. A tap passes the task's id to the game manager. findRoad works from the
 * target in the player's state and takes one leg of the way, so it does nothing until setMap has
 * supplied a map.
 */
#include "Community/FindRoadControl.h"

#include "Community/CmtLayer/CmtMap.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/Placement.h"
#include "LoginLayer/GameManager.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TaskConfig.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

CCB_PANEL(FindRoadControl);

using LocalLanguage::formatLocalString;

namespace {
// What the player has to do next for a task.
std::string nextStepOf(const task_info_t& task, const TaskConfig_t& conf) {
    // An offered task sends him to the NPC who gives it, whatever its progress. Once accepted, 2
    // of 5 shows the task's description, and 5 of 5 names the NPC to report to.
    const bool isOffered = task.state == taskOffered;
    if (!isOffered && task.progress < task.goal) return conf.desc;

    const CommunityNPC_t* const npc = GameData::getNpcConf(isOffered ? conf.accpeptNPC : conf.finishNPC);
    return npc ? formatLocalString(isOffered ? "town_guide_speak" : "town_guide_report", npc->name.c_str())
               : "";
}
} // namespace

void FindRoadControl::loadLayer() {
    Sparks->addChild(EffectResource::spriteWithEffect({.id = 42, .loop = true, .speed = 2}));
    hand = addChild(ControlTipsEx::create());
    hand->bindTarget(BtnTask,
                     LocalLanguage::getLocalString("str_click_here"),
                     {.alignment = tipRight, .dx = 70, .scale = 0.35f});
    checkShowTaskTips();
}

void FindRoadControl::setMap(CmtMap* townMap) { map = townMap; }

// What it shows

void FindRoadControl::checkShowTaskTips() {
    constexpr int firstTask = 1;

    // The text comes before the early return below, so it is renewed even when the hand and the
    // sparks are hidden.
    listenCurTask();
    const int followed = UserDataEx::shareInstance()->getCurTask();
    if (followed == -1 || TutorialManager::getInstance()->getTutorialStatus() == Tutorial_status::show)
        return hideTaskTips();

    if (hand->isWanted() != (followed == firstTask)) hand->setVisible(followed == firstTask);
    Sparks->visible = followed != firstTask;
}

void FindRoadControl::hideTaskTips() {
    hand->setVisible(false);
    Sparks->visible = false;
}

void FindRoadControl::listenCurTask() {
    constexpr int mainLine = 1;

    const UserData* const user = UserData::sharedInstance();
    const int followed = user->ex->getCurTask();
    const auto found = user->ex->tasks.find(followed);
    // Stays null for a task that is not in the player's list; title and goal are then both left
    // empty.
    const TaskConfig_t* const conf =
        found == user->ex->tasks.end() ? nullptr : GameData::getTaskConf(followed);

    std::string title;
    LblGoal->text.clear();
    if (followed == -1) {
        title = formatLocalString("str_find_road_info_level", user->hero->getLV() + 1);
        LblGoal->text = LocalLanguage::getLocalString("town_guide_helper");
    } else if (conf) {
        const task_info_t& task = found->second;
        // Progress is counted out for an unfinished main-line task alone: 2 of 5 puts both numbers
        // in the title, 5 of 5 gives the plain name.
        title =
            task.progress == task.goal || task.task_type != mainLine
                ? formatLocalString("str_find_road_info", conf->name.c_str())
                : formatLocalString("str_find_road_info_step", conf->name.c_str(), task.progress, task.goal);
        LblGoal->text = nextStepOf(task, *conf);
    }

    // Back to full size before measuring, so that the scale of an earlier, longer title is not
    // carried over to this one.
    LblTask->setScale(1);
    LblTask->setText(title);
    shrinkInto(LblTask, {LblGoal->box.width, 30});
}

// The way

void FindRoadControl::onFindRoad() {
    GameManager* const game = GameManager::sharedInstance();
    UserDataEx* const ex = UserDataEx::shareInstance();
    if (ex->getCurTask() == -1) {
        checkShowTaskTips();
        if (auto* const helper = dynamic_cast<RoutedPanel*>(
                game->showLayerWithMenuType(MenuTag::helper, ShowSubLayerType::fresh)))
            helper->onSelectTab(1);
        return;
    }

    QzTutorialLayer::getInstance()->removeAssistant();
    ex->setIsWantedTask(false);
    game->taskFindRoad(ex->getCurTask());
}

void FindRoadControl::findRoad() {
    UserData* const user = UserData::sharedInstance();
    // A copy, so that what the calls below do to the player's state cannot change the target
    // halfway.
    const FindTarget target = user->findTarget;
    if (!map || busy || !user->hasTarget() || target.pointId <= 0) return;
    // While this is set, a call that comes back here from one of the steps below ends at the guard
    // above.
    busy = true;

    SubLayerManager::getInstance()->removeAllSubLayers();
    post("USER_FINDROAD_NOTE", true);

    // Signed on purpose, as the target may lie behind. From town 5, a target in 5 calls the NPC, 4
    // gives -1 and heroGoOtherCity(true), 6 gives heroGoOtherCity(false), and 9 needs travelTo.
    // The target is dropped here just when travelTo refuses; after a step to a neighbour it stays
    // for the next guide.
    const int townsAhead = target.mapId - int(user->getCurCommunityID());
    if (townsAhead == 0) map->onCallNpcID(target.pointId);
    else if (std::abs(townsAhead) == 1) map->heroGoOtherCity(townsAhead < 0);
    else if (!CmtMap::travelTo(target.mapId)) user->resetFindTarget();
    busy = false;
}
