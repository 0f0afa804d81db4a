// The recipes behind the gifts for growing, for VIP levels and for the day's activity. Game and server both
// go by them; the steps, which count from 1, stand in RewardTiers.h.
#pragma once

#include <cstdint>

namespace GiftRules {

inline constexpr std::uint32_t welcomeId = 33; // of the claim with which the opening story begins
inline constexpr std::uint32_t vipGiftType = 1105, vipLevels = 16;

// The daily thanks for a payment, for a week unless one runs. The upper half of their word has the days that
// are left, today included, and bit 0 says that today's is claimed.
inline constexpr std::uint32_t gratitudeRecipe = 9601;
constexpr std::uint32_t gratitudeDaysIn(std::uint32_t word) { return word >> 16; }
constexpr void startGratitude(std::uint32_t& word) {
    if (gratitudeDaysIn(word) == 0) word = 7 << 16;
}

constexpr std::uint32_t levelRecipe(std::uint32_t step) { return 3006 + step; }
constexpr std::uint32_t fightPointRecipe(std::uint32_t step) { return 3020 + step; }
constexpr std::uint32_t vipRecipe(std::uint32_t level) { return level == vipLevels ? 3233 : 3117 + level; }
constexpr std::uint32_t activityRecipe(std::uint32_t chest) { return 10500 + chest; }

} // namespace GiftRules
