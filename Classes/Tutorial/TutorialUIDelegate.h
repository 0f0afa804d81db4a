// How a screen takes part in the tutorial. A TouchLayer that implements this is the manager's delegate while
// it is on stage; most only say which of their controls a sub-step means.
#pragma once

#include "Tutorial/NodeTipCtrlInfo.h"

class Node;

// The screens that have lessons, as the table's "ui_id" names them.
namespace TutorialUI {
inline constexpr int none = 0, smithy = 1001, role = 1004, town = 1010, followers = 1015;
inline constexpr int meridians = 1002, skills = 1008, starStones = 1021;
} // namespace TutorialUI

class TutorialUIDelegate {
public:
    int uiId = TutorialUI::none;

    // Asked in every frame while a step waits for its screen: shows it, drops it, or lets it wait on.
    virtual void onCheckTutorial(int step, int subStep);

    virtual void onShowTutorial(int step, int subStep);    // points at the node that the last one answers
    virtual void onConfirmTutorial(int step, int subStep); // takes the pointer away
    virtual Node* getTutorialNodeWhenNoneStatus(int /*step*/, int /*subStep*/, NodeTipCtrlInfo&) {
        return nullptr;
    }

protected:
    explicit TutorialUIDelegate(int uiId = TutorialUI::none) : uiId(uiId) {}
    virtual ~TutorialUIDelegate() = default;
};
