// The frame of a tip for a partner's card in the bag. It shows nothing of the card, and nothing in the game
// opens it.
#pragma once

#include "Community/Control/QzTips.h"
#include "engine/notifications.h"

class PartnerTips : public QzTips {
public:
    static PartnerTips* create() { return new PartnerTips; }

    Callback<const package_item_t&> sellAction; // gets one card

    void setContent(const package_item_t& stack) { card = {stack.key, stack.item_id, 1}; }
    void Fun2(); // sell

private:
    void cardUsed();

    package_item_t card;
    Observer uses{"USE_PARTNER_CARD_NOTE", this, &PartnerTips::cardUsed};
};
