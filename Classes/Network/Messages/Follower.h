// Followers: drawing, placing, raising and collecting them.
#pragma once

#include "Utility/Records.h"

// Declares the bodies of the follower commands, requests ending in _in and replies in _out, as
// plain data with no logic of their own. Upgrading, promoting and placing name a follower by
// follower_id and item_id together, while the skill upgrade and the exchange send follower ids
// alone. The pair type has to come first because the upgrade request holds a list of it as
// materials; promotion takes a single material and spells the pair out as two fields. Upgrade and
// exchange reply with a whole follower_info_t, drawing and collecting with item lists. The atlas
// reply's two 32-byte blocks have room for 256 bits each.
RECORD(follower_id_t,
       (u32, follower_id), // 0 for an experience item
       (u32, item_id))

RECORD(cli_user_follower_get_list_out, (List<follower_info_t>, followers), (List<item_unit_t>, resources))

RECORD(cli_user_follower_draw_card_in, (u8, draw_kind), (u8, draw_count), (u32, gold_cost))
RECORD(cli_user_follower_draw_card_out,
       (u8, draw_kind),
       (u8, draw_count),
       (u32, wait_seconds), // until the next free draw
       (u32, free_used),    // today
       (u32, value_a),
       (u32, house_full), // 1: there is no room for more followers
       (List<item_unit_t>, cards))

RECORD(cli_user_follower_collect_reward_in, (u32, atlas_id), (u32, award_index)) // see get_atlas_award()
RECORD(cli_user_follower_collect_reward_out, (List<item_unit_t>, rewards))

RECORD(cli_user_follower_on_battle_in, (u8, on), (u8, position), (u32, follower_id), (u32, item_id))

RECORD(cli_user_follower_upgrade_in, (u32, follower_id), (u32, item_id), (List<follower_id_t>, materials))
RECORD(cli_user_follower_upgrade_out, (follower_info_t, follower))

RECORD(cli_user_follower_promote_in,
       (u32, follower_id),
       (u32, item_id),
       (u32, material_follower_id),
       (u32, material_item_id))

RECORD(cli_user_follower_upgrade_skill_in, (u32, follower_id), (u32, skill_level)) // the present one
RECORD(cli_user_follower_upgrade_skill_out, (u32, follower_id), (u32, skill_level), (u32, notes_cost))

RECORD(cli_user_follower_compose_in, (u32, item_id), (u32, use_wild))
RECORD(cli_user_follower_compose_out,
       (u32, follower_id),
       (u32, item_id),
       (u32, used_wild),
       (List<item_unit_t>, items))

RECORD(cli_user_follow_get_atlas_info_out, (u8[32], collected), (u8[32], claimed)) // see get_atlas_bit()

RECORD(cli_user_follower_exchange_in, (u32, target_id), (u32, gold_cost), (List<u32>, follower_ids))
RECORD(cli_user_follower_exchange_out, (follower_info_t, follower), (u32, gold_cost))

RECORD(cli_user_follower_decompose_in, (u32, value_a), (u32, value_b))
RECORD(cli_user_follower_decompose_out, (u32, value_a), (u32, value_b))
