// Gives the player, or takes from him, what a reward list names with the ids 0 to 8 (ItemId).
#pragma once

#include <cstdint>

enum class RewardScope { hero, battleRoles }; // who gains experience

// False for any other id: real items come with the bag. Nothing falls below 0, and experience is never taken.
bool applyReward(std::uint32_t id, std::int64_t amount, RewardScope scope = RewardScope::hero);

// Takes a price from him in the same way.
bool applyCost(std::uint32_t id, std::uint32_t amount);
