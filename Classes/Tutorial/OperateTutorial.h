// Has the player wear, use or open something, by one button; nothing else can be touched meanwhile. Either a
// step says what that does, or it uses the item that it is given:
//
//     OperateTutorial::create(step, 0)->showInArr();
#pragma once

#include "Tutorial/TutorialPopup.h"

class QzButton;
struct TutorialConfig_t;
struct cli_user_swap_out;

class OperateTutorial : public TutorialPopup {
public:
    enum StepAction { callBack, wear, exchange, open, acknowledge }; // the table's "action"

    static OperateTutorial* create(int step, int itemId) { return new OperateTutorial(step, itemId); }

    // For one without a step.
    void
    setTutorialInfo(const std::string& buttonText, const std::string& titleText, const std::string& iconFile);
    Callback<Node*> onComplete; // before the item is used; and for a step without an action

    void showInArr();        // when its turn comes on the tutorial's overlay,
    void show(Node* parent); // which then calls this
    void exitTutorial();     // and confirms its step

    void swapComplete(const cli_user_swap_out* reply); // shows what an exchange has brought, and exits

private:
    OperateTutorial(int step, int itemId);

    void describe(const TutorialConfig_t& conf);
    void setCaption(const std::string& text);
    void onButton();
    bool perform(const TutorialConfig_t& conf); // false for an unknown action

    const int step, itemToUse;
    QzButton* button = nullptr;
};
