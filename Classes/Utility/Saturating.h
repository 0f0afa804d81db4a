// Arithmetic that stops at the ends of a type's range, where the built-in one wraps or is undefined.
#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <limits>

constexpr std::uint32_t saturatingSum(std::uint32_t value, std::int64_t change) {
    return std::uint32_t(std::clamp<std::int64_t>(value + change, 0, UINT32_MAX));
}

// Toward zero.
template <std::integral T> constexpr T truncated(double value) {
    using Limits = std::numeric_limits<T>;
    if (value >= double(Limits::max())) return Limits::max();
    return value > double(Limits::min()) ? T(value) : Limits::min();
}
