// Star stones and the astrologers. A stone's place is role id * 1000 + seat.
#pragma once

#include "Utility/Records.h"

RECORD(cli_user_get_star_list_out,
       (u32, astrologer), // 1-5
       (u32, shards),
       (List<star_ston_info_t>, stones))

namespace DrawMode {
enum : u32 { once = 1, asOftenAsItGoes };
}
RECORD(cli_user_astrology_in, (u32, draw_mode), (u32, astrologer))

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
RECORD(cli_user_transform_star_out, (u32, exp_gain))

// Bit 0 of the mask is quality 2. Dust and shards go whatever it says.
RECORD(cli_user_auto_transform_star_in, (u32, quality_mask))
RECORD(cli_user_auto_transform_star_out, (u32, exp_gain))

namespace StarOperation {
enum : u32 { wear = 1, takeOff };
}
RECORD(cli_user_equip_star_in, (u32, operation), (u32, star_key), (u32, slot))
RECORD(cli_user_equip_star_out, (u32, operation), (u32, star_key), (u32, slot))

RECORD(cli_user_upgrade_star_in, (u32, star_key))
RECORD(cli_user_upgrade_star_out, (u32, exp_cost), (u32, star_key))

RECORD(cli_user_call_astrologer_out, (u32, astrologer), (u32, gold_cost))
