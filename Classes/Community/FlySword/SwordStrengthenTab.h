// The third tab of the sword's window: each tempering, for two materials, adds a share to all that the sword
// gives.
#pragma once

#include "Community/Control/CurrencyLabel.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/SlotButtons.h"
#include "Controlls/LayoutPanel.h"

class SwordStrengthenTab : public LayoutPanel<SwordStrengthenTab, Node> {
public:
    static constexpr auto layoutFile = "CCBFlySword/SwordStrengthenTab.ccbi";

    SwordStrengthenTab();
    void refreshStrongGUI();

private:
    CCB_NODES(Node, nodeStrongList, nodeStrongMax, Rays, TopSword)
    CCB_NUMBERED(MaterialButton, sprItem, 1, 2)
    CCB_NUMBERED(Sprite, spr, 1, 2)
    CCB_NUMBERED(CurrencyLabel, lbl, 1, 2)
    CCB_NODES(Sprite, sprItem3)
    CCB_NODES(Label, LblNameNow, LblBonusNow, LblNameNext, LblBonusNext, LblTopBonus)
    CCB_NODES(ControlButton, btnStrong)
    CCB_SELECTORS(onBtnStrong, onBtnAdd)

    void loadLayer() override;
    void onBtnStrong();
    void playAction();
    void onBtnAdd();

    PendingRequest tempering;
};
