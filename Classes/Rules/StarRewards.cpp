/*
 * Counts a map's stars, finds the recipes of its rewards and keeps their claims as bits in a mask
 * that the caller owns, one mask for each kind.
 */
#include "Rules/StarRewards.h"

#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MapConf.h"
#include "Utility/Bits.h"

u32 StarMap::totalStars() const {
    return 3 * u32(GameData::getCmtMissionIDVec(hard ? MissionType::hard : MissionType::main, mapId).size());
}

u32 StarMap::recipeOf(int reward) const {
    const CommunitymapConf_t* const town = GameData::getCmdMapConf(mapId);
    if (!town || reward < 1 || reward > rewardCount) return 0;
    return (hard ? town->hardRewards : town->normalRewards)[reward - 1];
}

// Three bits a map, from bit 0: reward 3 of map 2 has bit 5.
static i64 starRewardBit(u32 mapId, int reward) {
    return (i64(mapId) - 1) * StarMap::rewardCount + reward - 1;
}

bool StarMap::isClaimed(u32 mask, int reward) const { return hasBit(mask, starRewardBit(mapId, reward)); }

void StarMap::markClaimed(u32& mask, int reward) const {
    for (int lower = 1; lower <= reward; ++lower) setBit(mask, starRewardBit(mapId, lower));
}
