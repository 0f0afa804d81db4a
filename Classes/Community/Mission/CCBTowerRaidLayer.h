// What a sweep of the tower has brought, each kind of thing once. It is all the player's already.
#pragma once

#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Commands.h"
#include "Utility/Records.h"

class CCBTowerRaidLayer : public LayoutPanel<CCBTowerRaidLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBRaidsResource/CCBTowerRaidsLayer.ccbi";

    // Asks for the sweep, free or for that price, and waits for it on the top overlay.
    static void sweep(u32 gold);

private:
    CCB_NODES(Label, LblCaption)
    CCB_NODES(ListBox, ListNode)
    CCB_SELECTORS(onSure)

    void loadLayer() override { touch(-100, -101); }
    void getAutoPrize(const Payload& news);
    void onSure();

    std::vector<item_unit_t> totals;
    PendingRequest sweeping{Cmd::sweepTower, "AUTO_TOWER_BATTLE_NOTE"};
};
