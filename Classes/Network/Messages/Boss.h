// The world's boss and the guild's.
#pragma once

#include "Network/Messages/Shared.h"

namespace BossKind {
enum : u32 { world = 1, guild = 2 };
}

RECORD(simpl_rank_info_t, (Text<32>, nick), (u32, value)) // the harm done, or a guild's experience

RECORD(cli_user_get_world_boss_info_in, (u32, boss_kind))
RECORD(cli_user_get_world_boss_info_out,
       (u32, boss_kind),
       (u32, value_a),
       (u32, max_hp),
       (u32, hp),
       (u32, out_attack),
       (u32, in_attack),
       (u32, out_defence),
       (u32, in_defence),
       (u32, add_hurt),
       (u32, own_harm), // this and the next two: in the round so far
       (u32, own_silver),
       (u32, own_nerve),
       (u32, value_e),
       (i32, seconds), // that the round still lasts; below 0, that the fire line still stands
       (u32, player_count),
       (UList<simpl_rank_info_t>, ranks))

RECORD(cli_user_world_boss_btl_start_in,
       (u32, boss_kind),
       (u32, revive_gold), // paid to shorten the wait since the last attack
       (u32, in_full))     // 0: a quick result
RECORD(cli_user_world_boss_btl_start_out,
       (u32, boss_kind),
       (u32, in_full), // then the battle begins, and nothing is gained yet
       (u32, hp_left),
       (u32, harm),
       (u32, silver_gain),
       (u32, nerve_gain),
       (UList<simpl_rank_info_t>, ranks))

RECORD(cli_user_world_boss_btl_over_in, (u32, boss_kind), (u32, result)) // the harm done
RECORD(cli_user_world_boss_btl_over_out,
       (u32, boss_kind),
       (u32, hp_left),
       (u32, harm),
       (u32, silver_gain),
       (u32, prestige_gain),
       (UList<simpl_rank_info_t>, ranks))

RECORD(cli_user_check_world_boss_in, (u32, boss_kind), (u32, look_only))
RECORD(cli_user_check_world_boss_out,
       (u32, boss_kind),
       (u32, ended),  // the round is over; some servers repeat look_only here
       (u32, closed), // a BossRules::BossState
       (u32, own_harm),
       (u32, killed_at), // 0: it has escaped
       (u32, value_c),
       (Text<32>, killer),
       (UList<rank_info_t>, ranks))

RECORD(cli_guild_wareve_state_out,
       (u32, state), // a BossRules::WarState
       (u32, seconds_left),
       (u32, guild_standing),  // its rank in the low half, whether its reward is claimed in the high
       (u32, member_standing), // the player's likewise
       (UList<simpl_rank_info_t>, guild_ranks),
       (UList<simpl_rank_info_t>, member_ranks))
