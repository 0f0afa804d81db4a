// How many the player has of the items that take no room in the bag: fragments, skill notes, training pills,
// star shards. The server tells only when asked (Network/AskCounts.h); until then each count is 0.
#pragma once

#include "Utility/Records.h"

namespace OutsideCounts {

constexpr bool keeps(u32 itemId) { return itemId >= 100000; }

u32 get(u32 itemId);
bool isKnown(u32 itemId);
void expect(const std::vector<u32>& asked);
std::vector<u32> expectedIds(); // all that were asked for, answered or not

// An id that was asked for and is not in the answer counts 0. False when none of them is kept here.
bool store(const std::vector<u32>& asked, const std::vector<item_unit_t>& answer);

void clear(); // for another player

} // namespace OutsideCounts
