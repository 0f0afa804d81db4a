// The three treasure missions side by side. Each pays one kind of thing, costs no energy, and can be fought
// or raided so often a day as the player's VIP level allows.
#pragma once

#include "Community/Mission/FightStart.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"

class CCBTreasuresLayer : public LayoutPanel<CCBTreasuresLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "SelectMissionResources/CCBTreasuresLayer.ccbi";

    static std::string opening(u32 missionId); // what must happen before it is open; empty when it is
    static u32 fightsLeft(u32 missionId);
    static void checkTreasureLevelStateAfterBattleWin(int missionId, int fights = 1); // counts a treasure's

private:
    class Card;

    CCB_NUMBERED(Node, Place, 1, 3)
    CCB_NODES(ColorLabelTTF, Tips)
    CCB_SELECTORS(onClose)
    CCB_RENEW(showTip())

    void loadLayer() override;
    void showTip(); // of what the next VIP level adds
    void onStartBattle(u32 missionId);
    void onStartRaid(u32 missionId);
    void onClose();

    FightStart fight{this};
};
