// What a raid brings: its rounds, revealed one after the other as they come, and their total. It stands on
// the top overlay, where RaidManager puts it and feeds it.
#pragma once

#include "Community/Control/ListBox.h"
#include "Controlls/LayoutPanel.h"
#include "Utility/Records.h"
#include "engine/control_button.h"

struct MissionConf_t;

class CCBRaidsLayer : public LayoutPanel<CCBRaidsLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBRaidsResource/CCBRaidsLayer.ccbi";

    void setBattleResult(const MissionConf_t& mission, const std::vector<auto_battle_t>& roundsSoFar);
    void addBattlePrize(const std::vector<auto_battle_t>& newRounds);

private:
    CCB_NODES(Label, lblName, lblLast, LblLastTime)
    CCB_NODES(ListBox, Rounds)
    CCB_NODES(Node, Waiting, Total)
    CCB_NODES(ControlButton, BtnRemove, BtnSure)
    CCB_SELECTORS(onRemove, onSure)
    CCB_OBSERVE("RAIDSTATUE", showState)
    CCB_OBSERVE("AUTOBATTLEEND_NOTE", onStopped)

    void loadLayer() override;
    void update(); // reveals the next round, and comes again when that is done
    void onGetAll();
    void showState();

    void onRemove();
    void onStopped();
    void onSure();

    u32 missionId = 0;
    std::vector<auto_battle_t> rounds;
    std::vector<Ref<Node>> rows; // of those that are revealed
    bool revealing = false;
    bool stopAsked = false; // since the last rounds came
};
