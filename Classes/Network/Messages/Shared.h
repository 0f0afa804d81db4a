// Records that several families of messages carry.
#pragma once

#include "Utility/Records.h"

// The request or the reply of a command that has none.
struct no_body {
    bool fields(auto&) { return true; }
    bool operator==(const no_body&) const = default;
};

// In the six slots of a role, a stone's item id travels before its key.
struct worn_star_t : star_ston_info_t {
    bool fields(auto& visit) {
        return visit("item_id", item_id) && visit("star_key", star_key) && visit("slot", slot) &&
               visit("level", level);
    }
};

RECORD(rank_info_t,
       (u32, rank),
       (u32, user_id),
       (u16, unit_id),
       (u16, level),
       (Text<32>, nick),
       (u32, value_a),
       (u32, score))
