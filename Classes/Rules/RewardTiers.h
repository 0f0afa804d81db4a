// What a player must reach for each step of a reward. Step i is claimed once bit i of the reward's word in
// UserDataEx is set; see hasUnclaimedTier().
#pragma once

#include <cstdint>

namespace RewardTiers {

// Hero levels.
inline constexpr std::uint32_t level[] = {10, 15, 20, 25, 30, 35, 40, 50, 60, 70, 80, 90, 100, 110};
inline constexpr std::uint32_t levelFund[] = {10, 20, 30, 40, 50, 60, 70, 80, 90, 100};

inline constexpr std::uint32_t fightPoint[] = {5000,
                                               10000,
                                               20000,
                                               30000,
                                               50000,
                                               70000,
                                               100000,
                                               150000,
                                               200000,
                                               300000,
                                               500000,
                                               800000,
                                               1200000,
                                               2000000,
                                               3000000,
                                               5000000,
                                               8000000,
                                               10000000};

// Gold.
inline constexpr std::uint32_t rechargeTotal[] = {
    150, 350, 650, 1000, 1550, 2150, 5000, 8000, 16000, 25000, 35000, 50000};
inline constexpr std::uint32_t openingGold[] = {
    60, 300, 500, 1000, 2000, 5000, 10000, 30000}; // bought, spent

// Days.
inline constexpr std::uint32_t freshmanFund[] = {3, 5, 7, 10, 14}; // since the purchase
inline constexpr std::uint32_t loginStreak[] = {3, 5, 7};          // in a row within the week
inline constexpr std::uint32_t bookedDays[] = {3, 5, 7, 14, 21, 28};

inline constexpr std::uint32_t activeDegree[] = {20, 40, 60, 80};

// The targets of the opening week share one word: bits 0-4, 5-9 and 10-15.
inline constexpr std::uint32_t targetSwordLevel[] = {2, 3, 4, 5, 6};
inline constexpr std::uint32_t targetRecharges[] = {1, 2, 3, 5, 10};
inline constexpr std::uint32_t targetVipLevel[] = {5, 7, 9, 11, 13, 15};

// The best partner's level (bit 8 of its word) and skill level (bits 9 and 10).
inline constexpr std::uint32_t partnerLevel[] = {30};
inline constexpr std::uint32_t partnerSkillLevel[] = {5, 10};

} // namespace RewardTiers
