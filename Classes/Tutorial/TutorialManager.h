// Leads the player through the steps of the tutorial's table, and keeps his progress on the server:
//
//     choose a step -> check until its screen is there -> show the pointer -> the screen reports -> confirm
//
// and from there to the check of the next sub-step, or to the next choice. A step counts as executed from the
// moment its screen is there, so none comes twice. It runs while it is a child of the town.
#pragma once

#include "Tutorial/TutorialUIDelegate.h"
#include "Utility/Records.h"
#include "engine/node.h"
#include "engine/notifications.h"

#include <array>
#include <map>

struct OperateConfig_t;
struct TutorialConfig_t;
struct cli_user_get_daily_event_out;

enum class Tutorial_status { none, show, confirm, check, choose };

class TutorialManager : public Node {
public:
    enum StepType { pointerStep = 1, newFunctionStep = 2, itemStep = 3 }; // the table's "type"
    static constexpr int anySubStep = -1;

    static TutorialManager* getInstance();

    void start(Node* town); // which then makes itself the delegate
    void stop();            // leaving the stage does it too
    void update(float seconds = 0);

    // Null hands over to the town; from the town, to nobody.
    void setDelegate(TutorialUIDelegate* screen);
    TutorialUIDelegate* getDelegate() const { return delegate; }

    // Where it stands

    int getCurStep() const { return curStep; }
    void setCurStep(int step) { curStep = step; }
    int getCurSubStep() const { return curSubStep; }
    void setCurSubStep(int subStep) { curSubStep = u8(subStep); }
    int getCount() const { return count; }
    void setCount(int value) { count = value; }
    Tutorial_status getTutorialStatus() const { return status; }
    void setTutorialStatus(Tutorial_status value) { status = value; }
    Tutorial_status getNextTutorialStatus() const { return nextStatus; }
    void setNextTutorialStatus(Tutorial_status value) { nextStatus = value; } // from the next update on

    bool isCurTutorial(int step, int subStep, bool needShowing) const;

    std::map<int, u32> ignoredMenus; // by menu tag, the function that is not open yet: see refreshIgnorMenu()

    // What screens report. Each answers whether that step is the current one, and if so hands back its
    // record and the operation at which it now stands.

    struct Standing {
        const TutorialConfig_t* conf = nullptr;
        const OperateConfig_t* operation = nullptr;
    };
    bool trySkipStep(int step, Standing* standing = nullptr);          // jumps to its last sub-step
    bool trySkipStepAndFinish(int step, Standing* standing = nullptr); // and confirms that
    bool trySkipShowStepAndFinish(int step, int subStep, bool needShowing, Standing* standing = nullptr);

    // Points at the node if that sub-step is being shown: from the overlay, or as its sibling.
    bool addControlTipIfIs(
        Node* node, int step, int subStep, bool useOwnText, bool asSibling, const NodeTipCtrlInfo& info = {});

    // Choosing. Of the steps that are not executed, the lowest; or null.

    const TutorialConfig_t* getTutorialConfWithLevel(int level) const;
    const TutorialConfig_t* getTutorialConfWithTaskID(int finishedTask, int gotTask) const;
    bool isTownStepComing() const; // within a few frames; it will stop the hero and end his talk
    void setNextStep(int step);    // unless it is executed

    // The town's hand, which the player has not followed yet. After a fight or a journey it comes back.
    bool isHandWaiting() const { return handWaits; }
    bool isHandSeen() const; // and its button is not folded away
    bool isHandOvertaken() const;

    // Progress: a bit for each of the steps 1 to 88. Others never count as executed.

    bool hasExecStep(int step) const;
    void save(int step, bool executed); // here only; saveCurrStep() tells the server
    void setStepFinished(int step) { save(step, true); }
    void resetOneStep(int step) { save(step, false); }
    int getSavedLastStep();                  // makes the highest executed one up to 80 the current step
    u32 getServerStepValue(int index) const; // the steps 1-32, 33-64, or else 65-80

    int getNewGiftMaxLvl() const { return newGiftMaxLevel; } // of the last gift pack that was offered
    void setNewGiftMaxLvl(int level) { newGiftMaxLevel = u8(level); }

    void saveCurrStep(); // as executed
    void setCurSubStepAndSave(int subStep);
    void resetStep(); // for a new hero

    // `packed` holds, from its lowest byte up, the sub-step, the gift's level, and the steps 65-80.
    void loadValues(u32 steps1To32, u32 steps33To64, u32 packed, const std::array<u8, 12>& stepsFrom81);
    void loadValues(u32 a, u32 b, u32 c, u32 counterId); // either half of that, from a daily counter
    void getEventCountToOnline();                        // asks for both

private:
    TutorialManager();
    void onExit() override;

    void takeNextStatus();
    void chooseStep();
    const TutorialConfig_t* dueTownStep() const;
    void finishSubStep();
    Standing standingAt(int subStep) const;
    int subStepCount() const;
    bool isTownsHandShown() const;
    void forgetHand() { handWaits = false; }

    void convertServerStepValue();
    void openDefaultStep();
    void onCounter(const cli_user_get_daily_event_out* reply);

    bool stopped = true;
    Weak<TutorialUIDelegate> delegate;
    Tutorial_status status = Tutorial_status::none, nextStatus = Tutorial_status::none;
    int curStep = 1;
    int count = 1;
    u8 curSubStep = 0;
    bool handWaits = false;
    u8 newGiftMaxLevel = 0;
    std::array<u8, 10 + 12> stepBits{}; // step 1 is the first byte's lowest bit

    Observer firstCounter, secondCounter;
    Observer departures{"PLAYER_GONE_NOTE", this, &TutorialManager::forgetHand};
};
