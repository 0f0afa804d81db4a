// The words of flags and small counters in which the server keeps what a player has reached and claimed.
// A bit number outside the word is never set, and setting it does nothing.
#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <span>

constexpr bool hasBit(std::uint32_t word, std::int64_t bit) {
    return bit >= 0 && bit < 32 && (word >> bit & 1);
}

template <std::unsigned_integral Word> constexpr void setBit(Word& word, std::int64_t bit) {
    if (bit >= 0 && bit < std::int64_t(8 * sizeof word)) word = Word(word | Word(1) << bit);
}

// In a row of bytes, bit 0 is the lowest of the first.
constexpr bool hasBit(std::span<const std::uint8_t> bytes, std::int64_t bit) {
    return bit >= 0 && bit / 8 < std::ssize(bytes) && hasBit(bytes[std::size_t(bit / 8)], bit % 8);
}

constexpr void setBit(std::span<std::uint8_t> bytes, std::int64_t bit) {
    if (bit >= 0 && bit / 8 < std::ssize(bytes)) setBit(bytes[std::size_t(bit / 8)], bit % 8);
}

// A word with its lowest `count` bits set.
constexpr std::uint32_t lowBits(std::uint32_t count) { return count >= 32 ? ~0u : (1u << count) - 1; }

// The number kept in `count` bits from bit `first` on.
constexpr std::uint32_t bitField(std::uint32_t word, std::uint32_t first, std::uint32_t count) {
    return word >> first & lowBits(count);
}

constexpr void
setBitField(std::uint32_t& word, std::uint32_t first, std::uint32_t count, std::uint32_t value) {
    word = (word & ~(lowBits(count) << first)) | (value & lowBits(count)) << first;
}

// Stops at the most that the field holds.
constexpr void
addToBitField(std::uint32_t& word, std::uint32_t first, std::uint32_t count, std::uint32_t amount) {
    const std::uint32_t now = bitField(word, first, count);
    setBitField(word, first, count, now + std::min(amount, lowBits(count) - now));
}

constexpr bool hasLowBits(std::uint32_t word, std::uint32_t count) { return (~word & lowBits(count)) == 0; }

// Whether a reward waits: `reached` is at or above tier i, and bit i of `claimed` is clear.
constexpr bool
hasUnclaimedTier(std::span<const std::uint32_t> tiers, std::int64_t reached, std::uint32_t claimed) {
    for (std::size_t i = 0; i < tiers.size(); ++i)
        if (reached >= tiers[i] && !hasBit(claimed, std::int64_t(i))) return true;
    return false;
}
