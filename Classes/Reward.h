// Gives the player, or takes from him, what a reward list names with the ids 0 to 8 (ItemId).
#pragma once

#include "Utility/Records.h"

enum class RewardScope { hero, battleRoles }; // who gains experience

// False for any other id: real items come with the bag. Nothing falls below 0, and experience is never taken.
bool applyReward(std::uint32_t id, std::int64_t amount, RewardScope scope = RewardScope::hero);

// Takes a price from him in the same way.
bool applyCost(std::uint32_t id, std::uint32_t amount);

// A price that only the sender knows. It waits with the request, and the reply's handler pays it:
//
//     return sendDataToOnline(Cmd::useItem, {.item_id = chest, .count = 1}, price);
//
//     static void userUseItemCbk(const cli_user_use_item_out& reply, const Price& price) {
//         pay(price);
//         ...
using Price = std::vector<item_unit_t>;

void pay(const Price& price, u32 times = 1); // the real items in it come with the bag
