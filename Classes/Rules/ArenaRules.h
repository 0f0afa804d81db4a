// What the arena costs and gives. Panels show these before they ask, and the server decides by the same.
#pragma once

#include "Utility/Records.h"

namespace ArenaRules {

inline constexpr u32 energyPerDuel = 5;
inline constexpr u32 topPages = 5;

// The `prize_kind` of a claim. All but the first come once a day.
enum Prize : u32 { forRankReached = 1, forRankHeld, forFiveDuels, forVictory };

inline constexpr u32 duelsForPrize = 5, prestigeForDuels = 2000;
inline constexpr u32 victoryRecipe = 50011;

// The ranks that are rewarded once. A reward's number counts from 1, and its bit from 0.
inline constexpr std::array<u32, 10> rewardedRanks = {4000, 3000, 2000, 1000, 500, 200, 100, 50, 10, 1};
constexpr u32 recipeOfRankReward(u32 number) { return victoryRecipe - number; }

// Of the first place, the second and the third. Together they bring as much as the duels of a day.
struct Worship {
    u32 gold, silver;
    u32 prestige;
};
inline constexpr std::array<Worship, 3> worships = {{{50, 0, 3000}, {20, 0, 2000}, {0, 20'000, 1000}}};

} // namespace ArenaRules

// The `rank_kind` of a ranking.
namespace RankKind {
enum : u32 { level = 1, fightPoints = 2, temple = 6 };
}
