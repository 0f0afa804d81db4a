// The smithy's part in the tutorial. A lesson leads to its tab, through the deed, and out by the close
// button.
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/StuffTips.h"
#include "Community/Equipment/CCBEquipmentTitleLayer.h"
#include "Community/Equipment/EquipmentPanel.h"
#include "Community/Equipment/GemTabs.h"
#include "Controlls/QzTopLayer.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

namespace {

using Smithy = CCBEquipmentTitleLayer;

// Ties a tutorial step to a tab and to the sub-steps for the tab, the button and the close button.
// The methods below find a row by its step and compare the current sub-step with these numbers.
struct SmithyLesson {
    int step;
    Smithy::Tab tab;
    int tabSubStep, buttonSubStep, closeSubStep; // 0: it has no such sub-step
    int slot = 0; // of an upgrade; the step before has opened the window for it
};

constexpr SmithyLesson upgradeLesson(int step, int slot) { return {step, Smithy::upgradeTab, 1, 2, 3, slot}; }

constexpr SmithyLesson strengthenLesson = {6, Smithy::strengthenTab, 0, 1, 2};
// No step may stand here twice, since lessonOf returns the first match. A sub-step that matches
// none of a row's three numbers is taken to lie in an item's tip and goes to pointAtTipButton.
constexpr SmithyLesson smithyLessons[] = {
    strengthenLesson,
    upgradeLesson(11, 1),
    upgradeLesson(14, 3),
    upgradeLesson(17, 6),
    upgradeLesson(21, 5),
    upgradeLesson(24, 2),
    upgradeLesson(27, 4),
    upgradeLesson(31, 8),
    {64, Smithy::washTab, 1, 0, 0},
    {CCBInsetDiamondPartLayer::step, Smithy::inlayTab, 1, CCBInsetDiamondPartLayer::chooseGem, 4},
    {53, Smithy::refiningTab, 1, 0, 0},
};

TutorialManager& teacher() { return *TutorialManager::getInstance(); }

const SmithyLesson* lessonOf(int step) {
    const auto* const lesson = std::ranges::find(smithyLessons, step, &SmithyLesson::step);
    return lesson == std::end(smithyLessons) ? nullptr : lesson;
}

const SmithyLesson* shownLesson() {
    return teacher().getTutorialStatus() == Tutorial_status::show ? lessonOf(teacher().getCurStep())
                                                                  : nullptr;
}

// For what is done already, or cannot be done.
Node* skipSubStep() {
    // Confirming lets the tutorial move on, and the null lets a caller return this result as
    // "nothing to point at".
    teacher().setNextTutorialStatus(Tutorial_status::confirm);
    return nullptr;
}

} // namespace

// Upgrade lessons have their slot selected one step early: during step 13, slot 3 is selected for
// the lesson of step 14. Rows with slot 0 select nothing.
void CCBEquipmentTitleLayer::checkTutorialStatus() {
    for (const SmithyLesson& lesson : smithyLessons) {
        if (lesson.slot != 0 && teacher().isCurTutorial(lesson.step - 1, TutorialManager::anySubStep, true))
            slots->setSelect(0, lesson.slot);
    }
}

Node* CCBEquipmentTitleLayer::getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo& info) {
    const SmithyLesson* const lesson = lessonOf(step);
    if (!lesson) return nullptr;
    const bool isOnItsTab = Tabs->getSelected() == lesson->tab;
    info.alignment = subStep == lesson->closeSubStep ? tipLeft | tipBelow : tipLeft;

    if (subStep == lesson->closeSubStep) return BtnClose;
    if (subStep == lesson->tabSubStep) return isOnItsTab ? skipSubStep() : Tabs->getTab(lesson->tab);
    // No hand on a foreign tab, but no skip either: the sub-step stays as it is until
    // followLessonTo shows it again.
    if (!isOnItsTab || !tabLayer) return nullptr;
    if (subStep != lesson->buttonSubStep) {
        pointAtTipButton();
        return nullptr;
    }

    const HeroData& hero = *UserData::sharedInstance()->hero;
    if (lesson->slot != 0) {
        // hasEquipItem stands first, so that at() is asked only for a slot that holds something.
        if (!hero.hasEquipItem(lesson->slot) || !canUpgrade(hero.equipment.at(lesson->slot)))
            return skipSubStep();
        slots->setSelect(0, lesson->slot);
    }
    Node* const button = tabLayer->getLessonButton();
    return button && slots->getSelectedEquipment() ? button : skipSubStep();
}

// A tip lies above the tutorial's overlay, so its button gets a hand of its own.
void CCBEquipmentTitleLayer::pointAtTipButton() {
    // Without the layer, with another kind of tip, or with a tip that has no such button, the
    // chain ends in null and the sub-step is skipped.
    const auto* const layer = QzTopLayer::getInstance()->getChildByTag<QzTipsLayer>(QzTipsLayer::layerTag);
    const auto* const tip = layer ? dynamic_cast<StuffTips*>(layer->getTip()) : nullptr;
    if (Node* const button = tip ? tip->getTutorialButton() : nullptr)
        ControlTipsEx::create()->bindSiblingTarget(
            button, LocalLanguage::getLocalString("str_click_to_use"), {tipLeft});
    else skipSubStep();
}

// The hand leaves with the tab that it pointed into, and comes back with it.
void CCBEquipmentTitleLayer::followLessonTo(int tab) {
    const SmithyLesson* const lesson = shownLesson();
    if (!lesson || !isOnStage()) return;
    // Coming to the lesson's tab may itself finish the tab sub-step, and then nothing is redrawn
    // here. Otherwise the old hand goes and the current sub-step is shown anew.
    if (tab == lesson->tab && teacher().trySkipShowStepAndFinish(lesson->step, lesson->tabSubStep, true))
        return;
    QzTutorialLayer::getInstance()->removeControlTip();
    onShowTutorial(lesson->step, teacher().getCurSubStep());
}

void CCBEquipmentTitleLayer::countLessonStrengthening() {
    if (!teacher().isCurTutorial(strengthenLesson.step, strengthenLesson.buttonSubStep, true)) return;
    // A count of 3 takes three strengthenings: 3 to 2, 2 to 1, and the third confirms the
    // sub-step. A count of 0 also confirms at once.
    if (teacher().getCount() > 1) teacher().setCount(teacher().getCount() - 1);
    else teacher().setNextTutorialStatus(Tutorial_status::confirm);
}

// Gives the step, such as 11 while its sub-step 2 is shown, or 0, which no row uses as a step.
int CCBEquipmentTitleLayer::upgradeLessonAtItsButton() {
    const SmithyLesson* const lesson = shownLesson();
    return lesson && lesson->tab == upgradeTab && teacher().getCurSubStep() == lesson->buttonSubStep
               ? lesson->step
               : 0;
}

void CCBEquipmentTitleLayer::endLessons() {
    // Uses lessonOf and not shownLesson, so a lesson is ended whatever its status is.
    if (const SmithyLesson* const lesson = lessonOf(teacher().getCurStep()))
        teacher().trySkipStepAndFinish(lesson->step);
}
