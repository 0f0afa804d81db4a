// What stands above the town's street: the hero's head, name and level, the town's name, and the buttons. A
// button's tag is that of the menu which it opens.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "engine/progress.h"

class CmtBtnLayer : public LayoutPanel<CmtBtnLayer, Layer> {
public:
    static constexpr auto layoutFile = "CCBCommunityResource/CmtBtnLayer.ccbi";

private:
    CCB_NODES(Sprite, SprHead)
    CCB_NODES(Label, LblName, LblLevel, LblTown)
    CCB_NODES(Progress, BarExp)
    CCB_SELECTORS(onMenu)
    CCB_OBSERVE("EXPCHANGE_NOTE", showPlayer)

    void loadLayer() override { showPlayer(); }
    void showPlayer();
    void onMenu(Node* button);
};
