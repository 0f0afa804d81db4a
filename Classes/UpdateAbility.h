// Applies lists of rewards and prices to the player's own values. Real items are left to the bag.
#pragma once

#include "Utility/Records.h"

namespace UpdateAbility {

bool Analyze(u32 id, u32 amount, bool subtract = false); // false when the id names no such value

// Posts "SETUSERATTR_NOTE" once more at the end, if the last entry that is no item named one.
void Update(const std::vector<item_unit_t>& items, bool subtract = false);

} // namespace UpdateAbility
