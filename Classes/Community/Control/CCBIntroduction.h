// The rules of a feature, behind its "rules" button.
#pragma once

#include "Controlls/LayoutPanel.h"

class QzListView;

// The title is the text "CCBIntroduction_tip_" with this number, the rules are that with 100 more.
enum class kIntroductionType { tower, arena, escort, temple, templeRanking, guildWar };

class CCBIntroduction : public LayoutPanel<CCBIntroduction, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBCommunityResource/Introduction.ccbi";

    void setContent(kIntroductionType kind, int priority);

private:
    CCB_NODES(Label, LblTitle)
    CCB_NODES(ControlButton, BtnClose)
    CCB_NODES(Node, textPlace)

    void loadLayer() override;

    QzListView* textView = nullptr;
};
