// The left half of the smithy: the eight slots of a role, of which the player selects one.
#pragma once

#include "Community/Control/SlotButtons.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzListScrollViewPage.h"

class RoleData;

class EquipmentPanel : public LayoutPanel<EquipmentPanel, Node> {
public:
    static constexpr auto layoutFile = "Equipment/EquipmentPanel.ccbi";
    using PieceTest = std::function<bool(const package_equipment_t&)>;

    Callback<> onEquipmentSelect; // another piece is selected, or none

    RoleData* getSelectedRole() const;
    const package_equipment_t* getSelectedEquipment() const; // null for none; not to be kept

    // For a slot that is empty, the first that is not.
    void setSelect(int roleIndex, int slot);
    bool selectFirst(const PieceTest& isWanted); // the hero's first; false, and nothing changes, without one

    void refresh();                           // shows what is worn now
    void setTokenVisible(PieceTest hasArrow); // an empty test shows none

private:
    CCB_NUMBERED(EquipmentButton, Slot, 1, 8)
    CCB_NODES(Sprite, Head)
    CCB_NODES(Label, RoleName, FightPoints)
    CCB_NODES(ControlButton, BtnNextRole)
    CCB_NODES(Node, DotsPlace)
    CCB_SELECTORS(onNextRole)

    void loadLayer() override;
    void showRoleInfo();
    void onNextRole();

    int roleIndex = 0; // among those in battle
    int selectedSlot = 0;
    PieceTest hasArrow;
    QzListScrollViewPage* dots = nullptr; // one for each role
};
