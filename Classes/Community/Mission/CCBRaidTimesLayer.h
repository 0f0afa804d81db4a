// How often to raid a mission, and whether to pay for having it done at once. For a floor of the tower it
// offers the sweep from there up to the player's best.
#pragma once

#include "Controlls/BaseMessageBox.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzNumberView.h"
#include "Controlls/QzToggleButton.h"
#include "Utility/Records.h"
#include "engine/control_button.h"

class CCBRaidTimesLayer : public LayoutPanel<CCBRaidTimesLayer, GrayLayer>, public QzNumberViewDelegate {
public:
    static constexpr auto layoutFile = "CCBRaidsResource/CCBRaidTimesLayer.ccbi";

    // In front of a panel, or on the top overlay. Null for an unknown mission.
    static CCBRaidTimesLayer* showOn(Node* parent, u32 missionId);

    static u32 fightsLeftToday(u32 missionId); // as many as a raid may have, where there is no such limit

private:
    enum class RAID_TYPE { ordinary = 1, treasure = 2, tower = 3 };

    CCB_NODES(Label, lblName, lblCost, costGold)
    CCB_NODES(ColorLabelTTF, LblTimes, LblTips)
    CCB_NODES(Node, PickerPlace, TowerPicture, IsTreasure, unTreasure, EneryItem, GoldItem)
    CCB_NODES(QzToggleButton, btReward)
    CCB_SELECTORS(onAutoGetReward, onSure, onNormalSure, onSuperSure, onAddEnery, onAddGold)
    CCB_OBSERVE("SETUSERATTR_NOTE", onAttributes)
    CCB_OBSERVE("GET_BOSS_MISSION_NOTE", onAttributes)
    CCB_OBSERVE("GET_ENERY_COUNT_SUCCESS", onEnergyBought)
    CCB_OBSERVE(BaseMessageBox::answeredNote, giveWay)

    void loadLayer() override;
    void setMission(u32 id, const std::string& missionName);
    void setRaidType(RAID_TYPE type);

    u32 mostRounds() const;
    void setTimes(int count);
    void onAttributes();
    void onEnergyBought();
    void numberChange(int) override { showPrice(); }
    void onAutoGetReward() { showPrice(); }

    u32 rounds() const { return picker ? picker->getTimes() : 1; }
    u32 price() const; // in gold, for one who pays
    void showPrice();

    void onSure() { start(btReward->getTurnOn()); }
    void onNormalSure() { start(false); }
    void onSuperSure() { start(true); }
    void start(bool paid);

    void onAddEnery();
    void onAddGold();
    void giveWay();

    RAID_TYPE raidType = RAID_TYPE::ordinary;
    u32 missionId = 0;
    u32 offered = 0; // the picker's highest number
    Weak<QzNumberView> picker;
};
