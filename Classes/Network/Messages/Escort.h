// Caravans: sending one's own, and intercepting those of others.
#pragma once

#include "Utility/Records.h"

// A caravan on the road.
RECORD(escort_info,
       (u32, user_id),
       (Text<32>, nick),
       (u32, quality), // 1-5
       (u32, is_enemy),
       (u32, seconds_left),
       (u32, value_b))

namespace EscortEvent {
enum : u32 { arrived = 1, hasIntercepted, wasIntercepted };
}

RECORD(user_escort_file_info_t,
       (u32, kind), // an EscortEvent
       (u32, quality),
       (Text<32>, nick),
       (u32, taken), // of an arrival, its losses; else the EscortRules::Loss that was taken, or 0
       (u32, days_ago),
       (u32, value_b))

RECORD(cli_user_choose_horse_out, (u32, quality), (u32, refresh_count), (u32, value_a), (u32, value_b))

RECORD(cli_user_refresh_horse_in, (u32, mode)) // 0 by chance, 1 the best
RECORD(cli_user_refresh_horse_out, (u32, quality), (u32, refresh_count), (u32, gold_cost))

RECORD(cli_user_get_escort_info_in, (u32, more)) // 0 the whole road, 1 more for the one that is shown
RECORD(cli_user_get_escort_info_out,
       (u32, own_seconds), // 0: the player has none on the road
       (u32, escorts_done),
       (u32, intercepts_done),
       (u32, own_quality),
       (u32, own_taken),
       (UList<item_unit_t>, completed_rewards),
       (u32, more),
       (UList<escort_info>, caravans))

RECORD(cli_user_escort_combat_info_out, (UList<user_escort_file_info_t>, reports))

RECORD(cli_user_start_keap_horse_in, (u32, target_id))
RECORD(cli_user_over_keap_horse_out, (u32, amount), (u32, item_id), (u32, value_a))

RECORD(cli_user_get_escort_user_info_in, (u32, user_id))
RECORD(cli_user_get_escort_user_info_out,
       (u32, user_id),
       (u32, level),
       (Text<32>, nick),
       (u32, fight_point),
       (u32, quality),
       (u32, taken)) // a byte for each EscortRules::Loss

RECORD(cli_user_escort_gift_out, (u32, bag_full), (UList<item_unit_t>, gains))
RECORD(cli_user_escort_exists_gift_out,
       (u32, reward_waits),
       (UList<item_unit_t>, gains),
       (u32, escorts_done),
       (u32, intercepts_done))
