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

    void loadLayer() override;
    Node* createOffer(u32 recipeId);
    void onExchange(u32 recipeId, item_unit_t price);

    PendingSwap exchanging;
};
