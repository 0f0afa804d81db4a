// How a mission's battle went, as the battle tells it to OnlineManager::battleOverToOnline().
#pragma once

#include "Utility/byte_array.h"

#include <map>

struct BattleReport {
    enum Result : u32 { lost, won, left };

    u32 missionId = 0;
    Result result = lost;
    std::array<u32, 4> killCounts{}; // by monster type
    u32 silver = 0;
    u32 exp = 0;
    u32 gold = 0;
    u32 medicinesUsed = 0;
    std::map<u32, u32> kills;       // monster id to count
    std::map<u32, u32> pickedItems; // item id to count
    std::map<u32, u32> specialItems;
    u32 maxCombo = 0;
    u32 hitsTaken = 0;
    u32 hpPercent = 0;
    u32 bossHarm = 0; // the player's share of what the great bosses have lost
};
