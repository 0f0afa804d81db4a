// A talk with one of the townsfolk: his greeting, a button for each task that he gives or takes back, and one
// for his secret shop if he keeps one.
#pragma once

#include "Community/CmtLayer/CmtMap.h"
#include "Community/Task/NpcTalkFrame.h"

class NpcDialog : public LayoutPanel<NpcDialog>, public NpcTalkPanel {
public:
    static constexpr auto layoutFile = "CCBTaskResource/NpcDialog.ccbi";

    void loadData(int id, std::vector<TaskState> tasks) override;

private:
    CCB_NODES(NpcTalkFrame, Frame)
    CCB_NODES(Node, Choices)

    void loadLayer() override;
    void onExit() override;
    Node* addChoice(const char* icon, const std::string& text, Callback<Node*> onTap);
    void addTask(const TaskState& task);
    void showTask(Node* button);
    void showSecretShop();

    int npcId = 0;
};
