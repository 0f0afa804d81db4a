// The developer's panel over a running battle: shows where blows reach, restarts the fight, decides it, or
// leaves it. Nothing in the game opens it.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "engine/control_button.h"

class BattleLayerBase;

class UiControlLayer : public LayoutPanel<UiControlLayer> {
public:
    static constexpr auto layoutFile = "BattleUI/Developer.ccbi";

    static UiControlLayer* create(BattleLayerBase* battle); // which is to be its parent

private:
    CCB_NODES(ControlButton, BtnAreas)
    CCB_SELECTORS(onShowAttackRect, onResetGame, onVictory, onFailure, onReturn)

    void loadLayer() override { touch(Priority::messageBox, Priority::messageBox - 1); }
    void onShowAttackRect();
    void onResetGame();
    void onVictory() { closeWith("BATTLEWIN_NOTE"); }
    void onFailure() { closeWith("BATTLELOST_NOTE"); }
    void onReturn();

    void showState();
    void closeWith(const char* note);

    BattleLayerBase* battle = nullptr;
};
