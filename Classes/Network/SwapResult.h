// "SWAPCOMPLETE_NOTE" comes with the reply to using an item or with that to an exchange. This is what both
// tell.
#pragma once

#include "Network/Messages/Bag.h"
#include "engine/notifications.h"

#include <optional>

struct SwapResult {
    const List<package_item_t>& gains;
    bool bagFull;

    static std::optional<SwapResult> of(const Payload& news) {
        if (const auto* use = news.as<cli_user_use_item_out>())
            return SwapResult{use->gains, use->bag_full != 0};
        if (const auto* swap = news.as<cli_user_swap_out>())
            return SwapResult{swap->gains, swap->bag_full != 0};
        return {};
    }
};
