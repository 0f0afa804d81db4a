// Who else is in the town, a look at them, and chat. The line that arrives stands in Records.h.
#pragma once

#include "Network/Messages/Shared.h"

RECORD(user_pos_info_t,
       (u32, user_id),
       (u32, unit_id),
       (u16, look),
       (u32, value_a),
       (u32, vip_level),
       (u8, sword_star),
       (u8, extra),
       (Text<32>, nick),
       (f32, x),
       (f32, y),
       (u8, value_b))

namespace TownAction {
enum : u32 { logsIn = 1, logsOut, enters, leaves, moves, jumps = 10 };
}

RECORD(cli_user_action_in, (u32, action), (u32, community), (f32, x), (f32, y))
RECORD(cli_user_action_out, (u32, community), (u32, action), (u32, value_a), (List<user_pos_info_t>, players))

RECORD(usr_online_status_t, (u32, user_id), (u8, online))
RECORD(cli_user_get_user_online_status_in, (List<u32>, user_ids))
RECORD(cli_user_get_user_online_status_out, (List<usr_online_status_t>, statuses))

RECORD(cli_user_get_other_user_in, (u32, user_id))
RECORD(cli_user_get_other_user_out,
       (u32, user_id),
       (Text<32>, nick),
       (u32, unit_id),
       (u32, vip_level),
       (u32, level),
       (u32, in_force_exp),
       (u32, nerve_level),
       (u32, value_a),
       (u32, value_b),
       (u32, ultimate_skill), // as the other skills: id * 1000 + level
       (i32, hp),             // this and the next five: what training has added
       (i32[5], base_attrs),
       (u32[4], skills),
       (u16[4], skill_levels),
       (worn_star_t[6], slots),
       (u8, sword_level),
       (u16, sword_stars),
       (u32, sword_strengthen),
       (u8[64], guild_skill_bits),
       (u8, title),
       (List<package_equipment_t>, equipment),
       (List<package_book_t>, books),
       (List<follower_info_t>, followers))

RECORD(cli_user_hide_player_in, (u32, hidden))

RECORD(cli_user_chat_in,
       (u32, channel),   // a ChatChannel
       (u32, target_id), // the friend or the guild
       (Str<255>, text))
