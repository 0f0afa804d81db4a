// Sweeps that the server fights, the tower and the temple.
#pragma once

#include "Utility/Records.h"

RECORD(cli_user_start_auto_battle_in, (u32, mission_id), (u32, times), (u32, gold_sweep))
RECORD(cli_user_start_auto_battle_out,
       (u32, state), // 1: it runs, and its fights must be asked for; else these are all
       (List<auto_battle_t>, fights))

RECORD(cli_user_get_rounds_battle_out,
       (u32, raid_kind), // not 0: elite
       (u32, mission_id),
       (u32, seconds_left),
       (u32, fights_left), // 0: it is over
       (u32, current_fight),
       (List<auto_battle_t>, fights)) // since the last reply

RECORD(cli_user_speed_auto_battle_in, (u32, gold_cost))
RECORD(cli_user_speed_auto_battle_out,
       (u32, raid_kind),
       (u32, gold_cost),
       (u32, mission_id),
       (u32, value_a),
       (u32, value_b),
       (u32, current_fight),
       (List<auto_battle_t>, fights))

RECORD(cli_user_auto_boss_battle_in, (u32, value))
RECORD(cli_user_auto_boss_battle_out, (u32, state), (List<auto_battle_t>, fights)) // 1: it takes time

RECORD(cli_user_auto_towerbattle_in, (u32, gold_cost)) // 0: the ordinary sweep
RECORD(cli_user_tower_out, (u32, floor), (u32, top_floor), (u32, resets))

RECORD(cli_user_get_temple_activity_info_out,
       (u32, state_date),   // yyyymmdd
       (u32, temple_state), // a Temple::State
       (u32, wave),         // passed
       (u32, hp_ratio),     // of 10000
       (u32, revives_used),
       (u32, week_score),             // the waves passed in this week
       (u8[16], wave_prizes_claimed), // bit n - 1 for wave n
       (u16, week_rank),
       (u16, week_prize_claimed),
       (u32, value_g))

RECORD(cli_user_one_wave_end_in, (u32, wave), (u32, hp_ratio))
RECORD(cli_user_one_wave_end_out,
       (u32, value_a),
       (u32, temple_state)) // likewise; but for ended and begunAfresh the battle goes on

RECORD(cli_user_get_temple_activity_prize_in,
       (u32, prize_kind), // 1 of a wave, 2 of the week
       (u32, prize_id))
RECORD(cli_user_get_temple_activity_prize_out, (List<item_unit_t>, items))

RECORD(cli_user_revive_in_activity_in, (u32, activity_id), (u32, gold_cost), (u32, value)) // also the reply
