// How far the player is on his way to the next VIP level. It keeps itself up to date. Layouts can contain it,
// and the button that leads to the recharge panel, which shines until he has paid once:
//
//     <VipProgress at="20,400"/>        <TopUpButton at="580,440"/>
#pragma once

#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "engine/label.h"
#include "engine/progress.h"

class VipProgress : public LayoutPanel<VipProgress, Node> {
public:
    static constexpr auto layoutFile = "Recharge/VipProgress.ccbi";

    void setGoal(int vipLevel); // names what is lacking for that one; a level that he has changes nothing

private:
    CCB_NODES(DigitLabel, vip_level)
    CCB_NODES(ColorLabelTTF, nextLevelLabel)
    CCB_NODES(Progress, vipGoldBar)
    CCB_NODES(Label, goldCompareLabel)
    CCB_OBSERVE("SETUSERATTR_NOTE", refresh)

    void loadLayer() override { refresh(); }
    void refresh();

    int goal = 0;
};
