// What the farm's window and the server both know about plants. A plant's id is that of its seed: three crops
// of three grades each.
#pragma once

#include "ResourcesManager/ItemConfig.h"

namespace Farm {

inline constexpr u32 plotCount = 9, firstPlots = 2;
inline constexpr u32 vipWithoutWait = 5; // from this level on, what is planted is ripe at once
inline constexpr u32 firstSeed = 10060, grades = 3, crops = 3;

constexpr bool isSeed(u32 itemId) { return itemId >= firstSeed && itemId < firstSeed + crops * grades; }
constexpr u32 gradeOf(u32 seedId) { return (seedId - firstSeed) % grades; }

constexpr u32 ripeningGold(u32 plantId) { return isSeed(plantId) ? 5 * (gradeOf(plantId) + 1) : 0; }

// By the seed's type; the amount is its `effect`.
constexpr u32 harvestOf(int itemType) {
    return itemType == 305 ? ItemId::silver : itemType == 306 ? ItemId::nerve : ItemId::power;
}

} // namespace Farm
