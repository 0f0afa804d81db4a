// Where star shards buy the stones that are hard to draw, and silver buys dust.
#pragma once

#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Controlls/LayoutPanel.h"

class CCBStarStoneExchange : public LayoutPanel<CCBStarStoneExchange, GrayLayer> {
public:
    static constexpr auto layoutFile = "Star/StarStoneExchange.ccbi";

private:
    CCB_NODES(ListBox, Offers)
    CCB_SELECTORS(onClose)

    void loadLayer() override;
    Node* createOffer(u32 recipeId);
    void onExchange(u32 recipeId, item_unit_t price);
    void onClose();

    PendingSwap exchanging;
};
