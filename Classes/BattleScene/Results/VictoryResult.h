// What a won battle has brought, as its panels show it. All but the dial's prizes is credited already.
#pragma once

#include "Utility/Records.h"

#include <map>

struct VictoryResult {
    int stars = 0;
    u32 exp = 0, silver = 0;
    std::map<u32, u32> drops; // counts by item id

    std::vector<item_unit_t> dialPrizes;
    u32 price = 0; // in gold, of them all

    int maxCombo = 0;
    int bestCombo = 0;               // the record before this battle
    int duration = 0, timeLimit = 0; // seconds
};
