// The most that a player can hold. Game and server add by the same rule, so the game shows what is kept.
#pragma once

#include "ResourcesManager/GameData.h"

#include <algorithm>

namespace Limits {

// Of each of his own values but experience, and of each item: messages carry the changes as signed numbers.
inline constexpr u32 mostHeld = INT32_MAX;

constexpr u32 changed(u32 held, i64 change) { return u32(std::clamp<i64>(held + change, 0, mostHeld)); }

// Of experience, none beyond the top level.
inline u64 countedGain(u64 exp, u64 gain) {
    const u64 most = GameData::getExpLimit();
    return std::min(gain, most - std::min(exp, most));
}

} // namespace Limits
