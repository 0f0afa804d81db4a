// The world's boss and the guild's.
#pragma once

#include "Network/Messages/Shared.h"

namespace BossKind {
enum : u32 { world = 1, guild = 2 };
}

RECORD(simpl_rank_info_t, (Text<32>, nick), (u32, value)) // the damage done
RECORD(world_boss_top_info_t, (Text<32>, nick), (u32, value_a), (u32, value_b))

RECORD(cli_user_get_world_boss_info_in, (u32, boss_kind))
RECORD(cli_user_get_world_boss_info_out,
       (u32, boss_kind),
       (u32, value_a),
       (u32, max_hp),
       (u32, hp),
       (u32[4], boss_attrs), // outer and inner attack, outer and inner defence
       (u32, boss_factor),
       (u32, value_b), // the player's damage
       (u32, value_c), // silver earned
       (u32, value_d), // nerve earned
       (u32, value_e),
       (i32, seconds),
       (u32, player_count),
       (UList<simpl_rank_info_t>, ranks))

RECORD(cli_user_world_boss_btl_start_in, (u32, boss_kind), (u32, bonus), (u32, watch)) // 0: skip the battle
RECORD(cli_user_world_boss_btl_start_out,
       (u32, boss_kind),
       (u32, can_fight),
       (u32, value_a), // the boss's HP
       (u32, value_b), // the damage
       (u32, silver_gain),
       (u32, nerve_gain),
       (UList<simpl_rank_info_t>, ranks))

RECORD(cli_user_world_boss_btl_over_in, (u32, boss_kind), (u32, result))
RECORD(cli_user_world_boss_btl_over_out,
       (u32, value_a), // the kind
       (u32, value_b), // the boss's HP
       (u32, value_c), // the damage
       (u32, silver_gain),
       (u32, prestige_gain),
       (UList<simpl_rank_info_t>, ranks))

RECORD(cli_user_world_boss_over_noti_out,
       (u32, value_a),                   // the kind
       (u32, value_b),                   // the boss's full HP
       (u32, value_c),                   // its HP
       (u32, value_d),                   // the player's rank
       (u32, value_e),                   // damage
       (u32, value_f),                   // silver
       (u32, value_g),                   // nerve
       (world_boss_top_info_t[4], tops), // who killed it, then ranks 1-3
       (u32, value_h))

RECORD(cli_user_check_world_boss_in, (u32, boss_kind), (u32, look_only))
RECORD(cli_user_check_world_boss_out,
       (u32, boss_kind),
       (u32, ended), // the request's look_only: unless it is 0, the player stays where he is
       (u32, closed),
       (u32, value_a), // the damage
       (u32, value_b), // when it was killed
       (u32, value_c),
       (Text<32>, text), // by whom
       (UList<rank_info_t>, ranks))

RECORD(cli_guild_wareve_state_out,
       (u32, state),   // 0 it can be attacked, 1 the time is over, 2 personal rewards
       (u32, value_a), // seconds
       (u32, value_b), // the guild's rank in the low half, whether its reward is claimed in the high
       (u32, value_c), // the player's likewise
       (UList<simpl_rank_info_t>, ranks_a),
       (UList<simpl_rank_info_t>, ranks_b))
