// Who may fight the great bosses and the guild war's cities, and what his rank brings. The panels show these,
// and the server decides by the same.
#pragma once

#include "Utility/byte_array.h"

namespace BossRules {

inline constexpr u32 worldBossLevel = 27, guildWarLevel = 45;

enum BossState : u32 { canBeFought, notNow, isOver };

// The wait after each attack, and what shortens it.
inline constexpr u32 freeReviveSeconds = 18, paidReviveSeconds = 5, reviveGold = 10;

// What waits in a gift box after a round.
struct Prize {
    u32 lastRank; // of those who get it
    u32 silver, nerve;
};
inline constexpr Prize rankPrizes[] = {{1, 200'000, 5000},
                                       {2, 150'000, 4000},
                                       {3, 100'000, 3000},
                                       {10, 60'000, 2000},
                                       {UINT32_MAX, 30'000, 1000}};
inline constexpr Prize lastBlowPrize = {0, 80'000, 2000};

constexpr Prize prizeOfRank(u32 rank) {
    return *std::ranges::find_if(rankPrizes, [=](const Prize& prize) { return rank <= prize.lastRank; });
}

// The guild war

enum WarState : u32 { bossIsOut, citiesAreOpen, rewardsWait };
enum WarReward : u32 { ofGuild = 1, ofMember = 2 }; // the ids of their claims

inline constexpr u32 firstCity = 81001, cityCount = 3; // missions
inline constexpr u32 attacksPerDay = 5;

constexpr u32 recipeOf(WarReward reward, u32 rank) { // from rank 1 on
    if (reward == ofGuild) return 8000 + std::min(rank, 4u);
    return 8010 + (rank > 20 ? 5 : std::min(rank, 4u));
}

} // namespace BossRules
