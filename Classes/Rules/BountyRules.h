// The prices and limits of the wanted board, for its panel and for the server.
#pragma once

#include <cstdint>

namespace Bounty {
inline constexpr std::uint8_t mostStars = 5;

inline constexpr std::uint32_t refreshGold = 10;
inline constexpr std::uint32_t raiseGold = 100; // to the most stars
inline constexpr std::uint32_t raiseVipLevel = 10;
inline constexpr std::uint32_t rushSilver = 500'000;

// From which VIP level on a player may hand in so many a day.
struct Allowance {
    std::uint32_t vipLevel, perDay;
};
inline constexpr Allowance allowances[] = {{0, 8}, {3, 10}, {6, 12}, {9, 14}, {12, 16}, {14, 18}, {15, 20}};

constexpr std::uint32_t perDay(std::uint32_t vipLevel) {
    std::uint32_t count = 0;
    for (const Allowance& allowance : allowances)
        if (vipLevel >= allowance.vipLevel) count = allowance.perDay;
    return count;
}

// A bounty pays its recipe's experience once for each of the hero's levels.
constexpr std::uint32_t paid(std::uint32_t itemId, std::uint32_t count, std::uint32_t heroLevel) {
    constexpr std::uint32_t experience = 1;
    return itemId == experience ? count * heroLevel : count;
}
} // namespace Bounty
