// The town's task guide: a button that names the task which the player follows, and leads his hero to where
// that goes on. The target itself is in the player's state, where the game manager puts it; so the walk goes
// on with the next town's guide.
#pragma once

#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzButton.h"

class CmtMap;
class ControlTipsEx;

class FindRoadControl : public LayoutPanel<FindRoadControl, Node> {
public:
    static constexpr auto layoutFile = "CCBCommunityResource/FindRoadControl.ccbi";

    void setMap(CmtMap* townMap);
    void findRoad();

    // Its text, and what draws the eye to it: a hand for the very first task, else sparks.
    void checkShowTaskTips();
    void hideTaskTips();

private:
    CCB_NODES(QzButton, BtnTask)
    CCB_NODES(ColorLabelTTF, LblTask)
    CCB_NODES(Label, LblGoal)
    CCB_NODES(Node, Sparks)
    CCB_SELECTORS(onFindRoad)
    CCB_OBSERVE("UPDATE_TASK_LIST_NOTE", checkShowTaskTips)
    CCB_OBSERVE("CURRENT_TASK_NOTE", checkShowTaskTips)

    void loadLayer() override;
    void listenCurTask();
    void onFindRoad();

    CmtMap* map = nullptr; // its sibling
    ControlTipsEx* hand = nullptr;
    bool busy = false;
};
