// The arena and the rankings. Its opponent and its result serve every fight against another player.
#pragma once

#include "Network/Messages/Shared.h"

RECORD(user_arena_rank_info_t,
       (u32, rank),
       (u32, user_id), // 0: the list ends here
       (u32, head_icon),
       (Text<32>, nick),
       (u32, level),
       (u32, fight_point),
       (u16, lucky),
       (u16, trend)) // 0 none, 1 up, else down

RECORD(cli_user_get_arena_info_out,
       (u32, prestige),
       (u32, value_a),
       (u32, value_b),
       (u32, value_c),
       (u32, value_d),
       (u16, ranks_reached), // a bit for each of ArenaRules::rewardedRanks
       (u16, ranks_rewarded),
       (i16, rank_prize), // the day's three: above 0 claimable, below 0 claimed
       (i16, duels_prize),
       (i16, victory_prize),
       (user_arena_rank_info_t[6], opponents))

RECORD(cli_user_get_arena_top_100_in, (u32, page)) // 1-5
RECORD(cli_user_get_arena_top_100_out, (u32, page), (user_arena_rank_info_t[20], players))

RECORD(user_arena_file_info_t,
       (u32, side), // 1 the player challenged; else he was challenged, and with 2 lost his rank; 3: he did
                    // not fight, and lost it to one who beat another
       (u32, value_a),
       (Text<32>, nick),
       (u32, days_ago),
       (u32, won),
       (u32, rank)) // after the fight
RECORD(cli_user_get_arena_file_out, (List<user_arena_file_info_t>, reports))

RECORD(cli_user_get_worship_info_out,
       (u32, worship_flags), // bit n - 1: the nth was worshipped today
       (user_arena_rank_info_t[3], players))
RECORD(cli_user_worship_top_user_in, (u32, top_index)) // 1-3
RECORD(cli_user_worship_top_user_out, (u32, silver_cost), (u32, gold_cost), (u32, prestige_gain))

RECORD(cli_user_start_arena_battle_in, (u32, target_id), (u32, fight_point))

// The opponent.
RECORD(cli_user_start_arena_battle_out,
       (u32, user_id),
       (u32, unit_id),
       (u32, value_a),
       (Text<32>, nick),
       (u32, level),
       (u32, hp),
       (f32[10], battle_attrs), // the first nine in the order of UnitBaseConf
       (u32[4], skills),
       (u8[32], battle_block),
       (List<follower_info_t>, followers),
       (u32, value_b),
       (u8, title),
       (u32, fight_points))

RECORD(cli_user_over_arena_battle_in, (u32, result), (u32, target), (u8[32], check)) // zero
RECORD(cli_user_over_arena_battle_out, (u32, won), (List<item_unit_t>, gains))

RECORD(cli_user_get_arena_rank_prize_in, (u32, prize_kind), (u32, prize_index))
RECORD(cli_user_get_arena_rank_prize_out, (UList<item_unit_t>, gains))

RECORD(cli_user_rank_info_in, (u32, rank_kind))
RECORD(cli_user_rank_info_out, (u32, rank_kind), (UList<rank_info_t>, ranks))
