/*
 * Decides for the screen on stage whether a waiting tutorial step is shown, dropped or left
 * waiting, and points at the control it means. onCheckTutorial() hands its verdict to the
 * TutorialManager as the next status. onShowTutorial() asks the screen for a node and passes it to
 * the tutorial layer, where onConfirmTutorial() removes the tip again; without a node there is no
 * tip.
 */
#include "Tutorial/TutorialUIDelegate.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"

// The player may have moved on while the step waited for its screen.
static bool isStillDue(const TutorialConfig_t& step) {
    const UserData& player = *UserData::sharedInstance();
    // The level must match exactly: a step for level 10 is no longer due at 11. A need_level of 0
    // leaves the level out.
    if (step.need_level && u32(step.need_level) != player.hero->getLV()) return false;
    if (!step.task_id) return true;
    return step.task_id == (step.trigger_when_got ? player.ex->getCurTask() : player.ex->lastMainTask);
}

void TutorialUIDelegate::onCheckTutorial(int step, int) {
    using enum Tutorial_status;
    TutorialManager& manager = *TutorialManager::getInstance();
    const TutorialConfig_t* const conf = GameData::getTutorialConfByStep(step);
    if (!conf) {
        manager.setNextTutorialStatus(none);
    } else if (conf->ui_id == uiId) {
        manager.saveCurrStep();
        manager.setNextTutorialStatus(isStillDue(*conf) ? show : choose);
    } else if (conf->depend && conf->ui_id != TutorialUI::town && uiId != TutorialUI::none) {
        // Here another screen than the step's is up. When none of the three cases holds, the
        // status stays as it is and the step waits on.
        manager.setNextTutorialStatus(choose);
    }
}

void TutorialUIDelegate::onShowTutorial(int step, int subStep) {
    const TutorialConfig_t* const conf = GameData::getTutorialConfByStep(step);
    const OperateConfig_t* const operation = GameData::pTutorialConfig->getSubOperConf(step, subStep);
    if (!operation || conf->type != TutorialManager::pointerStep) return;

    NodeTipCtrlInfo info;
    if (Node* control = getTutorialNodeWhenNoneStatus(step, subStep, info))
        QzTutorialLayer::getInstance()->addControlTip(
            control, operation->describe, operation->force == 1, info);
}

void TutorialUIDelegate::onConfirmTutorial(int, int) { QzTutorialLayer::getInstance()->removeControlTip(); }
