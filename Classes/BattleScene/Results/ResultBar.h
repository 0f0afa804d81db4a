// Takes the victory panel's place at the foot of the screen: back to the town and, for a seasoned hero, once
// more or on to the other missions of this kind.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "Controlls/QzButton.h"

struct MissionConf_t;

class ResultBar : public LayoutPanel<ResultBar> {
public:
    static constexpr auto layoutFile = "BattleResultNew/ResultBar.ccbi";

    void setMission(const MissionConf_t& mission);

private:
    CCB_NODES(QzButton, BtnReturn, BtnRetry, BtnOther)
    CCB_SELECTORS(onReturn, onRetry, onOther)
    CCB_OBSERVE("GET_AND_BUY_ENERY_COUNT", onEnergyWanted)

    void loadLayer() override { touch(-2, -3); }
    void onReturn();
    void onRetry();
    void onOther();
    void onEnergyWanted();

    int missionKind = 0;
};
