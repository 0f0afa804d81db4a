/*
 * Runs the tutorial as a state machine, one update a frame, and keeps the executed steps as bits
 * that are packed into the server's fields. Screens and hooks put their wish into nextStatus, and
 * update() moves it into status, where it stays until another wish comes. The delegate is told to
 * check, show or confirm the current sub-step, and a confirmation leads on to the next check or
 * choice. start() must run in each new town, since leaving the stage stops the machine and drops
 * its wishes. The step, the bits and the waiting hand outlast that stop.
 */
#include "Tutorial/TutorialManager.h"

#include "Controlls/PanelHooks.h"
#include "LoginLayer/GameManager.h"
#include "Network/Messages/Activity.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/QzTutorialLayer.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/LocalLanguage.h"
#include "engine/timers.h"

#include <algorithm>

using enum Tutorial_status;

namespace {

constexpr int lastStep = 88;
constexpr int lastStepInWords = 80; // the others travel as bytes
constexpr std::size_t wordBytes = lastStepInWords / 8;
// openDefaultStep() marks these as executed, so that no search ever chooses them.
constexpr int stepsThatNeverRun[] = {4, 18, 19, 41, 67, 78};

// Both with the lowest byte first.
u32 wordOf(std::span<const u8> bytes) {
    // The bytes 1 and 2 give 0x0201, which is 513. A span may hold four bytes at most, or the
    // shift would exceed the word.
    u32 word = 0;
    for (std::size_t i = 0; i < bytes.size(); ++i) word |= u32(bytes[i]) << 8 * i;
    return word;
}

void putWord(std::span<u8> bytes, u32 word) {
    for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] = u8(word >> 8 * i);
}

bool hangsOnTask(const TutorialConfig_t& step, int finishedTask, int gotTask) {
    // With task 5 finished and task 6 taken, a step for task 6 matches only if trigger_when_got is
    // set, and a step for task 5 only if it is not. Until a first main task is finished, nothing
    // matches.
    return finishedTask != 0 && step.task_id == (step.trigger_when_got ? gotTask : finishedTask);
}

template <class Matches>
const TutorialConfig_t* firstOpenStep(const TutorialManager& manager, Matches matches) {
    for (const auto& [id, step] : GameData::pTutorialConfig->getStepMap())
        if (matches(step) && !manager.hasExecStep(step.step)) return &step;
    return nullptr;
}

} // namespace

TutorialManager* TutorialManager::getInstance() {
    static auto* const instance = forever(new TutorialManager);
    return instance;
}

TutorialManager::TutorialManager()
    : firstCounter("GET_TUTORIAL_STEP_INFO", this, &TutorialManager::onCounter),
      secondCounter("GET_TUTORIAL_STEP_INFO_EX", this, &TutorialManager::onCounter) {}

void TutorialManager::start(Node* town) {
    town->addChild(this);
    stopped = false;
    delegate = nullptr;
    // A hand that was waiting when the last town was left keeps its step, which is checked again
    // below. Otherwise the step is taken from the saved bits.
    if (!handWaits) getSavedLastStep();
    schedule(this, &TutorialManager::update, everyFrame());
    // This takes up a status that was requested since the last stop, before the line below
    // replaces it.
    update();
    nextStatus = handWaits ? check : choose;
}

// Leaves handWaits alone, which is how start() knows that the hand has to come back.
void TutorialManager::stop() {
    stopped = true;
    unschedule(this, &TutorialManager::update);
    status = nextStatus = Tutorial_status::none;
    delegate = nullptr;
}

void TutorialManager::onExit() {
    stop();
    Node::onExit();
}

void TutorialManager::setDelegate(TutorialUIDelegate* screen) {
    auto* const town = dynamic_cast<TutorialUIDelegate*>(getParent());
    // When a panel gives up its role the town steps in. When the town itself does, or the machine
    // is stopped, the delegate becomes null.
    if (!screen && town && delegate != town && !stopped) {
        town->uiId = TutorialUI::town;
        screen = town;
    }
    delegate = screen;
}

// The state machine

void TutorialManager::update(float seconds) {
    if (stopped) return stop();
    // Meanwhile nextStatus is kept, and is taken up once neither of these is pending.
    if (GameManager::sharedInstance()->getHaveShowLvupAward() || UserDataEx::shareInstance()->titleAsked)
        return;

    // A confirmation clears the overlay, and would take a popup with it that has only just come.
    if (nextStatus != confirm) QzTutorialLayer::getInstance()->updateTutorial(seconds);
    takeNextStatus();
    // During check and confirm the old value holds, so a hand that returns from a fight still
    // counts as waiting until it is shown again. In choose the result is false, because
    // isTownsHandShown() asks for show.
    if (status == show || status == choose) handWaits = isTownsHandShown();
    if (status == choose) chooseStep();
    else if (status == check && delegate) delegate->onCheckTutorial(curStep, curSubStep);
}

void TutorialManager::takeNextStatus() {
    // A wish to show waits here until there is a delegate, while the old status goes on.
    if (nextStatus == Tutorial_status::none || (nextStatus == show && !delegate)) return;
    status = std::exchange(nextStatus, Tutorial_status::none);

    if (status == show) {
        QzTutorialLayer::getInstance()->setControlTipVisible(true);
        delegate->onShowTutorial(curStep, curSubStep);
    } else if (status == confirm) {
        // The delegate hears of the sub-step that was confirmed, before the number goes up. With
        // two operations, confirming 1 leads to the check of 2, and confirming 2 gives 3 and so a
        // new choice. That replaces any wish the delegate has made in its callback.
        if (delegate) delegate->onConfirmTutorial(curStep, curSubStep);
        setCurSubStepAndSave(curSubStep + 1);
        nextStatus = curSubStep > subStepCount() ? choose : check;
    }
}

// In the street the town's steps come first: a lesson that waits for its panel would hold them up.
void TutorialManager::chooseStep() {
    const UserData& player = *UserData::sharedInstance();
    const Node* const panels = panelHooks().menuNode();
    const TutorialConfig_t* next = panels && panels->getChildren().empty() ? dueTownStep() : nullptr;
    if (!next) next = getTutorialConfWithLevel(int(player.hero->getLV()));
    if (!next) next = getTutorialConfWithTaskID(player.ex->lastMainTask, player.ex->getCurGotTask());
    // With nothing due, the status stays at choose and the search is repeated at the next update.
    if (!next) return;
    setNextStep(next->step);
    nextStatus = check;
}

const TutorialConfig_t* TutorialManager::dueTownStep() const {
    const UserData& player = *UserData::sharedInstance();
    return firstOpenStep(*this, [&](const TutorialConfig_t& step) {
        return step.ui_id == TutorialUI::town &&
               (std::cmp_equal(step.need_level, player.hero->getLV()) ||
                hangsOnTask(step, player.ex->lastMainTask, player.ex->getCurGotTask()));
    });
}

bool TutorialManager::isTownStepComing() const {
    // Judges by the state that the next update will enter, if one is requested. A hand on show
    // holds the next step back unless it is overtaken.
    const Tutorial_status coming = nextStatus == Tutorial_status::none ? status : nextStatus;
    return !stopped && coming != Tutorial_status::none && (coming != show || isHandOvertaken()) &&
           dueTownStep();
}

// He has gone on with the story: the hand's task is over, or another step waits behind it.
bool TutorialManager::isHandOvertaken() const {
    const UserDataEx& player = *UserDataEx::shareInstance();
    const TutorialConfig_t* const step = handWaits ? GameData::getTutorialConfByStep(curStep) : nullptr;
    if (!step) return false;
    const int gotTask = player.getCurGotTask();
    // A hand for finished task 5 is over once task 6 is finished too. A step without a task can
    // only be overtaken by the second condition: a newer task is taken, and another town step is
    // due.
    return (step->task_id && !hangsOnTask(*step, player.lastMainTask, gotTask)) ||
           (gotTask > player.lastMainTask && dueTownStep());
}

bool TutorialManager::isHandSeen() const {
    const Node* const button = QzTutorialLayer::getInstance()->getControlTipTarget();
    return handWaits && button && button->isShown();
}

bool TutorialManager::isTownsHandShown() const {
    const TutorialConfig_t* const step = GameData::getTutorialConfByStep(curStep);
    // Sub-step 0 belongs to the popup and a number past the last operation to a finished step, so
    // neither has a hand.
    return status == show && step && step->ui_id == TutorialUI::town && curSubStep >= 1 &&
           curSubStep <= subStepCount() && QzTutorialLayer::getInstance()->isInTutorialMode();
}

const TutorialConfig_t* TutorialManager::getTutorialConfWithLevel(int level) const {
    if (level == 0) return nullptr;
    // The level must match exactly: a hero who goes from 4 straight to 6 is not offered the steps
    // of level 5 by this search.
    return firstOpenStep(*this, [&](const TutorialConfig_t& step) { return step.need_level == level; });
}

const TutorialConfig_t* TutorialManager::getTutorialConfWithTaskID(int finishedTask, int gotTask) const {
    return firstOpenStep(
        *this, [&](const TutorialConfig_t& step) { return hangsOnTask(step, finishedTask, gotTask); });
}

void TutorialManager::setNextStep(int step) {
    // Leaves the current step as it was.
    if (hasExecStep(step)) return;
    const TutorialConfig_t* const conf = GameData::getTutorialConfByStep(step);
    curStep = step;
    curSubStep = conf && conf->type == pointerStep ? 1 : 0; // the others begin with their popup
}

// What screens report

bool TutorialManager::isCurTutorial(int step, int subStep, bool needShowing) const {
    return step == curStep && (subStep == anySubStep || subStep == curSubStep) &&
           (!needShowing || status == show);
}

bool TutorialManager::trySkipStep(int step, Standing* standing) {
    if (step != curStep) return false;
    const int last = subStepCount();
    // Never moves back. With three operations, sub-step 1 becomes 3, but 4, reached after the last
    // confirmation, stays 4.
    setCurSubStep(std::max<int>(curSubStep, last));
    if (standing) *standing = standingAt(last);
    return true;
}

bool TutorialManager::trySkipStepAndFinish(int step, Standing* standing) {
    if (!trySkipStep(step, standing)) return false;
    finishSubStep();
    return true;
}

bool TutorialManager::trySkipShowStepAndFinish(int step, int subStep, bool needShowing, Standing* standing) {
    if (!isCurTutorial(step, subStep, needShowing)) return false;
    if (standing) *standing = standingAt(curSubStep);
    finishSubStep();
    return true;
}

// The tip goes at once and the step is marked here, so no search can choose it again. The sub-step
// rises and the server is told only when the confirmation is taken up.
void TutorialManager::finishSubStep() {
    QzTutorialLayer::getInstance()->removeControlTip();
    nextStatus = confirm;
    setStepFinished(curStep);
}

bool TutorialManager::addControlTipIfIs(
    Node* node, int step, int subStep, bool useOwnText, bool asSibling, const NodeTipCtrlInfo& info) {
    if (!isCurTutorial(step, subStep, true)) return false;

    // With useOwnText the operation is not looked up at all, so the tip gets the general text and
    // does not force the player either. A sibling tip never dims the screen, as force goes to the
    // overlay alone.
    const OperateConfig_t* const operation = useOwnText ? nullptr : standingAt(curSubStep).operation;
    std::string text = LocalLanguage::getLocalString("str_click_here");
    if (operation) text = operation->describe;

    if (asSibling) ControlTipsEx::create()->bindSiblingTarget(node, text, info);
    else QzTutorialLayer::getInstance()->addControlTip(node, text, operation && operation->force, info);
    return true;
}

TutorialManager::Standing TutorialManager::standingAt(int subStep) const {
    return {GameData::getTutorialConfByStep(curStep),
            GameData::pTutorialConfig->getSubOperConf(curStep, subStep)};
}

int TutorialManager::subStepCount() const {
    const TutorialConfig_t* const conf = GameData::getTutorialConfByStep(curStep);
    return conf ? int(conf->operates.size()) : 0;
}

// Progress

bool TutorialManager::hasExecStep(int step) const {
    return step >= 1 && step <= lastStep && hasBit(stepBits, step - 1);
}

void TutorialManager::save(int step, bool executed) {
    if (step < 1 || step > lastStep || hasExecStep(step) == executed) return;
    // Flips the bit, which is right only because the test above has found it to differ. Step 10 is
    // bit 1 of byte 1.
    stepBits[(step - 1) / 8] ^= u8(1 << (step - 1) % 8);
}

int TutorialManager::getSavedLastStep() {
    // Ends at step 1 if nothing is executed. The steps from 81 on are not considered.
    curStep = lastStepInWords;
    while (curStep > 1 && !hasExecStep(curStep)) --curStep;
    return curStep;
}

u32 TutorialManager::getServerStepValue(int index) const {
    const std::span bytes(stepBits);
    return wordOf(index == 0 || index == 1 ? bytes.subspan(4 * index, 4) : bytes.subspan(8, 2));
}

void TutorialManager::openDefaultStep() {
    for (const int step : stepsThatNeverRun) setStepFinished(step);
}

void TutorialManager::convertServerStepValue() {
    setStepFinished(curStep);
    // Any later step implies that the first is done.
    if (curStep > 1) setStepFinished(1);
}

void TutorialManager::saveCurrStep() {
    // Has to come first, so that the bits sent below include the current step.
    convertServerStepValue();
    std::array<u8, 12> stepsFrom81;
    std::ranges::copy(std::span(stepBits).subspan(wordBytes), stepsFrom81.begin());
    OnlineManager::sharedManager()->userSetGuideStep(getServerStepValue(0),
                                                     getServerStepValue(1),
                                                     u16(newGiftMaxLevel << 8 | curSubStep),
                                                     u16(getServerStepValue(2)),
                                                     stepsFrom81);
}

void TutorialManager::setCurSubStepAndSave(int subStep) {
    setCurSubStep(subStep);
    saveCurrStep();
}

void TutorialManager::resetStep() {
    curStep = count = 1;
    curSubStep = 0;
    std::fill_n(stepBits.begin(), wordBytes, 0);
    status = nextStatus = Tutorial_status::none;
    // After the clearing, which would wipe these marks, and before the save that sends them.
    openDefaultStep();
    saveCurrStep();
}

void TutorialManager::loadValues(u32 steps1To32,
                                 u32 steps33To64,
                                 u32 packed,
                                 const std::array<u8, 12>& stepsFrom81) {
    std::ranges::copy(stepsFrom81, stepBits.begin() + wordBytes);
    loadValues(steps1To32, steps33To64, packed, DailyEvent::tutorialStep);
}

void TutorialManager::loadValues(u32 a, u32 b, u32 c, u32 counterId) {
    const std::span bytes(stepBits);
    if (counterId == DailyEvent::tutorialStep) {
        putWord(bytes.subspan(0, 4), a);
        putWord(bytes.subspan(4, 4), b);
        // A value of 0x00011E02 means that step 65 is executed, the gift's level is 30 and the
        // sub-step is 2.
        putWord(bytes.subspan(8, 2), c >> 16);
        curSubStep = u8(c);
        newGiftMaxLevel = u8(c >> 8);
    } else if (counterId == DailyEvent::tutorialStepEx) {
        putWord(bytes.subspan(wordBytes, 4), a);
        putWord(bytes.subspan(wordBytes + 4, 4), b);
        putWord(bytes.subspan(wordBytes + 8, 4), c);
    }
    // The loaded bytes have replaced the marks of the steps that never run, so they are set again.
    openDefaultStep();
}

// Two replies come back through onCounter(). Each replaces only its own half of the bits, so their
// order does not matter.
void TutorialManager::getEventCountToOnline() {
    OnlineManager::sharedManager()->getEventCountToOnline(DailyEvent::tutorialStep);
    OnlineManager::sharedManager()->getEventCountToOnline(DailyEvent::tutorialStepEx);
}

void TutorialManager::onCounter(const cli_user_get_daily_event_out* reply) {
    if (reply) loadValues(reply->value, reply->value_b, reply->value_c, reply->event_id);
}
