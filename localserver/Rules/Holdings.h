// A role's belongings, as the formulas that game and server share look at them.
#pragma once

#include "Rules/CostFormulas.h"
#include "localserver/Rules/Common.h"

namespace Server {

inline LIB_FORMULA::Holdings holdingsOf(const Role& role) {
    return [&role](u32 itemId) { return role.count(itemId); };
}

inline void pay(Role& role, item_unit_t price) { role.take(price.item_id, price.count); }

} // namespace Server
