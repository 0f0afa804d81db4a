// Star stones and the astrologers. A stone's place is role id * 1000 + seat.
#pragma once

#include "Utility/Records.h"

RECORD(cli_user_get_star_list_out,
       (u32, astrologer), // 1-5
       (u32, value_a),    // stones held
       (List<star_ston_info_t>, stones))

RECORD(cli_user_astrology_in,
       (u32, draw_mode), // 1 once, 2 as often as it goes
       (u32, astrologer))

struct cli_user_astrology_out {
    u32 astrologer = 0; // after the draws
    u32 silver_cost = 0;
    List<star_ston_info_t> stones;
    List<u32> astrologers; // from whom each stone came

    bool fields(auto& visit) {
        return visit("astrologer", astrologer) && visit("silver_cost", silver_cost) &&
               visit("stones", stones) && visit("astrologers", Uncounted<u32>{astrologers, stones.size()});
    }
    bool operator==(const cli_user_astrology_out&) const = default;
};

RECORD(cli_user_transform_star_in, (u32, star_key))
RECORD(cli_user_transform_star_out, (u32, result)) // experience gained

RECORD(cli_user_auto_transform_star_in, (u32, quality)) // and all below
RECORD(cli_user_auto_transform_star_out, (u32, result)) // experience gained

RECORD(cli_user_equip_star_in,
       (u32, operation), // 1 wear, 2 take off
       (u32, star_key),
       (u32, slot))
RECORD(cli_user_equip_star_out,
       (u32, value_a), // the operation
       (u32, value_b), // the stone
       (u32, value_c)) // its place

RECORD(cli_user_upgrade_star_in, (u32, star_key))
RECORD(cli_user_upgrade_star_out,
       (u32, value_a), // the cost
       (u32, value_b)) // the stone

RECORD(cli_user_call_astrologer_out, (u32, value_a), (u32, value_b)) // gold paid
