// The lists of missions, and the energy that they cost.
#pragma once

#include "Utility/Records.h"

RECORD(user_mission_t,
       (u32, mission_id),
       (u32, stars), // 0: not passed
       (u32, wins))

RECORD(cli_user_get_mission_in, (u32, map_id), (u32, chapter_id)) // 0: the whole map

struct cli_user_get_mission_out {
    u32 chapter_id = 0;
    u32 map_id = 0;
    u32 elite_left = 0; // fights today
    List<user_mission_t> missions;
    bool is_hard = false; // does not travel: the command tells

    bool fields(auto& visit) {
        return visit("chapter_id", chapter_id) && visit("map_id", map_id) &&
               visit("elite_left", elite_left) && visit("missions", missions);
    }
    bool operator==(const cli_user_get_mission_out&) const = default;
};

RECORD(cli_user_reset_boss_mission_out, (u32, gold_cost))

RECORD(cli_user_get_max_mission_out, (UList<u32>, values)) // normal, elite, hard

RECORD(cli_user_get_mission_record_in, (u32, mission_id))
RECORD(cli_user_get_mission_record_out,
       (u32, mission_id),
       (u32, holder_id),
       (u32, best_combo),
       (Text<32>, holder))

RECORD(cli_user_buy_enery_in, (u32, gold_cost))
RECORD(cli_user_buy_enery_out,
       (u32, gold_cost),
       (u32, energy), // after the purchase
       (u32, value_a),
       (u32, value_b))

RECORD(cli_user_recover_enery_out, (u32, energy), (u32, max_energy), (u32, energy_time))
