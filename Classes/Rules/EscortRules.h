// What caravans cost and carry. Panels show these before they ask, and the server decides by the same.
#pragma once

#include "Utility/Records.h"

namespace EscortRules {

inline constexpr u32 roadSeconds = 600;
inline constexpr u32 escortsADay = 5, interceptionsADay = 10, interceptionsOfACaravan = 2;

inline constexpr u32 bestQuality = 5; // from 1, white, to orange
inline constexpr u32 freeRerolls = 5, goldForTheBest = 50;
constexpr u32 goldForReroll(u32 doneToday) {
    return doneToday < freeRerolls ? 0 : 2 * std::min(doneToday - freeRerolls + 1, 5u);
}

// The bytes of a caravan's `taken`. The last two are also the outcomes of an interception that was won.
enum Loss : u32 { interceptions, boxes, keys };
constexpr u32 countOf(Loss loss, u32 taken) { return taken >> 8 * loss & 0xFF; }
constexpr u32 oneMore(Loss loss) { return 1u << 8 * loss; }

// Goods that are used up keep their id, with a count of 0. An unknown quality carries nothing.
struct Load {
    u32 silver = 0;
    item_unit_t boxes, keys;

    item_unit_t goods(u32 loss) const; // nothing for what is neither boxes nor keys
};
Load loadOf(u32 heroLevel, u32 quality, u32 taken = 0);

} // namespace EscortRules
