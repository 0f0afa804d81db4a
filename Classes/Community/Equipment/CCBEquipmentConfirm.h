// What a deed of the smith will change, for the player to confirm. It stays until that deed is done, so that
// after a refusal he can try again.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "Utility/Records.h"

class RoleData;

enum class EquipmentConfirmType { strengthen, upgrade, convert };

class CCBEquipmentConfirm : public LayoutPanel<CCBEquipmentConfirm, GrayLayer> {
public:
    static constexpr auto layoutFile = "Equipment/EquipmentConfirm.ccbi";

    // `after` is the role's piece of that key, as it will be. A price is named where the tab does not.
    void setContent(EquipmentConfirmType type,
                    RoleData& role,
                    const package_equipment_t& after,
                    Callback<> confirmed,
                    const std::map<u32, u64>& price = {});
    Node* getOkButton() const { return BtnOk; }

private:
    CCB_NODES(Label, LblTitle)
    CCB_NODES(Node, Mask)
    CCB_NODES(DigitLabel, Plus)
    CCB_NODES(ControlButton, BtnOk)
    CCB_SELECTORS(onOk)
    CCB_OBSERVE("EQUIPMENT_CHANGE_NOTE", removeFromParent)
    CCB_RENEW(leaveWhenDone()) // the deed's reply may have been lost

    void loadLayer() override { touch(-95, -96); }
    void addLine(const std::string& text);
    void leaveWhenDone();
    void onOk() { confirm(); }

    Callback<> confirm;
    package_equipment_t before; // the piece as it is worn
};
