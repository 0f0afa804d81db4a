// What the game and the server both know of the dice, the fairy and the temple.
#pragma once

#include <cstdint>

namespace Pastimes {

inline constexpr std::uint32_t diceActivity = 1001, bossActivity = 1002; // in the activities' table
inline constexpr std::uint32_t diceThrows = 3;                           // a day
inline constexpr std::uint32_t smallThrow = 10, bigThrow = 20;           // energy

// The fairy's word: her recipe in the lowest bits, then these.
inline constexpr std::uint32_t fairyRecipeBits = 24, worshippedBit = 24, worshipCountBit = 30,
                               worshipsInARound = 2;

} // namespace Pastimes

namespace Temple {

inline constexpr std::uint32_t waves = 120, mostRevives = 10;
inline constexpr std::uint32_t fullLife = 10000; // as the hero's life travels between two fights

enum State : std::uint32_t { open, passed, alsoPassed, ended, notOpen, begunAfresh };

enum PrizeKind : std::uint32_t { wavePrize = 1, weekPrize = 2 };

constexpr std::uint32_t reviveGold(std::uint32_t revivesUsed) { return (revivesUsed + 1) * 10; }

// A tier is a wave, or a rank of the week.
constexpr std::uint32_t prizeRecipe(std::uint32_t kind, std::uint32_t tier) {
    return (kind == wavePrize ? 10600 : 10700) + tier;
}

} // namespace Temple
