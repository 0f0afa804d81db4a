// What one of the townsfolk says about a task and will pay for it. Its one button accepts the task, leads the
// hero to it, or hands it in.
#pragma once

#include "Community/Control/PendingRequest.h"
#include "Community/Control/RewardSlots.h"
#include "Community/Task/NpcTalkFrame.h"
#include "engine/control_button.h"

class TaskAwardLayer : public LayoutPanel<TaskAwardLayer> {
public:
    static constexpr auto layoutFile = "CCBTaskResource/TaskAwardLayer.ccbi";

    TaskAwardLayer();
    void loadData(int npcId, int id);

private:
    CCB_NODES(NpcTalkFrame, Frame)
    CCB_NODES(Label, LblTask)
    CCB_NODES(RewardSlots, Rewards)
    CCB_NODES(ControlButton, BtnAction)
    CCB_SELECTORS(onCallFunction)

    void loadLayer() override;
    void onCallFunction();
    void onAcceptTaskComplete();

    int taskId = 0;
    PendingRequest accepting;
};
