// The arena's best three on their podium. Each can be honoured once a day, for a price, and gives prestige.
#pragma once

#include "Community/Control/ItemInfoControl.h"
#include "Community/Control/PendingRequest.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Commands.h"
#include "Network/Messages/Arena.h"
#include "engine/control_button.h"
#include "engine/label.h"
#include "engine/sprite.h"

class CCBWorShipLayer : public LayoutPanel<CCBWorShipLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBSportsResource/CCBWorShipLayer.ccbi";

    Callback<> onAllWorshipped; // by the worship that completes the three

private:
    CCB_NUMBERED(Sprite, Figure, 1, 3)
    CCB_NUMBERED(Label, LblName, 1, 3)
    CCB_NUMBERED(Label, LblPrestige, 1, 3)
    CCB_NUMBERED(Label, LblPrice, 1, 3)
    CCB_NUMBERED(Label, LblDone, 1, 3)
    CCB_NUMBERED(ControlButton, btnWorship, 1, 3) // tagged with their places
    CCB_NODES(ItemInfoControl, node_item_info)
    CCB_SELECTORS(onWorShip)
    CCB_OBSERVE("WORSHIPINFO_NOTE", showPodium)

    void loadLayer() override;
    void showPodium(const cli_user_get_worship_info_out* state);
    void onWorShip(Node* button);
    void markWorshipped(int place, bool done);

    PendingRequest worshipping{Cmd::worship, "WORSHIP_NOTE"};
};
