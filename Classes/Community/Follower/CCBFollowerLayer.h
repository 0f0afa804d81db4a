// The followers' hub: a frame of six tabs, each of which is built anew when it is chosen. It waits off stage
// while the player is led elsewhere.
#pragma once

#include "Community/Control/TabColumn.h"
#include "Community/RoutedPanel.h"
#include "Controlls/LayoutPanel.h"
#include "Tutorial/TutorialUIDelegate.h"
#include "Utility/Records.h"

class CCBFollowerLayer : public LayoutPanel<CCBFollowerLayer, GrayLayer>,
                         public RoutedPanel,
                         public TutorialUIDelegate {
public:
    static constexpr auto layoutFile = "CCBFollower/CCBFollowerLayer.ccbi";
    enum Tab { attributeTab = 1, skillTab, qualityTab, combineTab, mapTab, synthesisTab };
    enum Lesson { lessonStep = 77, sendToFight = 1, leave };

    CCBFollowerLayer() : TutorialUIDelegate(TutorialUI::followers) {}

    void onSelectTab(int tab) override { nodeTabs->select(tab); }
    void showFollower(u32 followerId); // on the first tab

private:
    CCB_NODES(TabColumn, nodeTabs)
    CCB_NODES(Node, Content)
    CCB_NODES(ControlButton, btnClose)
    CCB_SELECTORS(onClose)

    void loadLayer() override;
    void onEnter() override;
    void selectTab(int tab);
    void onClose();

    Node* getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo& info) override;
    void resumeLesson();

    int shownTab = 0;
};
