// A mission's battle, from its start to its prizes.
#pragma once

#include "Utility/Records.h"

RECORD(cli_user_battle_start_in,
       (u32, mission_id),
       (u32, fight_point),
       (u8, team_mode), // 0 alone; 1 and 2 with a friend
       (u32, friend_id),
       (u32, reserved))
RECORD(cli_user_battle_start_out,
       (u32, mission_id), // the game reads neither this nor the three without a name
       (u32, value_b),
       (u32, medicine_count),
       (List<item_unit_t>, drop_limits), // the most that may drop of each; of experience, that counts
       (u32, value_c),
       (u32, value_d),
       (List<item_unit_t>, thief_prizes)) // from the second stage on, one for each

RECORD(kill_monster_info_t, (u16, monster_id), (u16, count))
RECORD(born_monster_info_t, (u16, value_a), (u16, value_b))

RECORD(cli_user_battle_over_in,
       (u32, mission_id),
       (u32, result),         // 0 lost, 1 won, 2 left
       (u32[4], kill_counts), // by monster type
       (u32, silver),
       (u32, exp),
       (u32, gold),
       (u32, max_combo),
       (u32, hits_taken),
       (u32, hp_percent),
       (u8[12], reserved),
       (u32, medicines_used),
       (List<kill_monster_info_t>, kills),
       (List<born_monster_info_t>, born_monsters), // always empty
       (List<item_unit_t>, picked_items),
       (List<item_unit_t>, special_items))

// Only a tower's floor tells the two victories apart: the first brings nothing.
namespace BattleOutcome {
enum : u32 { lost, won, wonOutright };
}

RECORD(cli_user_battle_over_out,
       (u32, mission_kind), // 1 normal, 2 elite, 4 tower, 6 hard, 8 temple, 9 team
       (u32, outcome),      // a BattleOutcome
       (u32, stars),        // not 0: counts as a pass
       (u32, dial_price),   // in gold, of all its prizes
       (u32, best_combo),   // the record before this battle
       (u32, value_c),
       (Text<32>, record_holder),
       (List<item_unit_t>, items_won),
       (List<item_unit_t>, dial_prizes),
       (List<item_unit_t>, rewards))

RECORD(cli_user_get_battle_prize_in, (u32, mission_id), (u32, price), (u32, slot))
RECORD(cli_user_get_battle_prize_out, (item_unit_t, prize), (u32, bag_full))

RECORD(cli_user_get_all_battle_prize_out, (u32, gold_cost), (u32, bag_full))

RECORD(cli_user_revive_in_battle_in, (u32, silver_cost), (u32, gold_cost)) // also the reply

RECORD(cli_user_ballot_in, (u32, ballot_id))
RECORD(cli_user_ballot_out, (f32, value), (u32, silver_cost), (u32, gold_cost), (List<item_unit_t>, items))
