// Friends: the lists, invitations, red hearts, challenges and gifts of energy.
#pragma once

#include "Utility/Records.h"

namespace FriendList {
enum Kind : u32 { friends = 0, black = 3, near = 4, recommended = 5, team = 6 };
inline constexpr u32 applies = 2; // the `relation` of an entry that asks to be a friend
inline constexpr u32 mostFriends = 50;
inline constexpr u32 energyPerGift = 5, mostGiftsADay = 40;
} // namespace FriendList

RECORD(cli_user_get_friend_list_in, (u32, list_kind))

struct cli_user_get_friend_list_out {
    List<friend_info_t> friends;
    u32 list_kind = FriendList::friends; // does not travel: the reply's handler tells what was asked for

    bool fields(auto& visit) { return visit("friends", friends); }
    bool operator==(const cli_user_get_friend_list_out&) const = default;
};

// Also removes one.
RECORD(cli_user_add_friend_in,
       (Text<32>, nick),
       (u32, target_id),
       (u32, zone_id),
       (u32, list_kind)) // 0 friends, 1 the black list

struct cli_user_deal_friend_reqeust_in {
    u32 accept = 0;
    List<u32> user_ids;

    bool fields(auto& visit) {
        u32 count = user_ids.size();
        return visit("count", count) && visit("accept", accept) &&
               visit("user_ids", Uncounted<u32>{user_ids, count});
    }
    bool operator==(const cli_user_deal_friend_reqeust_in&) const = default;
};

RECORD(cli_user_find_user_from_nick_in, (ClosedText<32>, nick))
RECORD(cli_user_find_user_from_nick_out,
       (u32, user_id), // 0: nobody has that name
       (u16, value_a),
       (u32, unit_id),
       (Text<32>, nick),
       (u32, level))

RECORD(cli_user_invite_info_out, (u32, invite_id), (u32, invited_count))
RECORD(cli_user_by_invite_code_in, (u32, invite_id))
RECORD(cli_user_by_invite_code_out, (u32, result)) // gold gained

RECORD(add_friend_info_t, (Text<32>, nick), (u32, user_id), (u32, value_a))
RECORD(cli_user_add_friend_list_in, (List<add_friend_info_t>, players))

RECORD(cli_user_buy_red_heart_in, (u32, amount))
RECORD(cli_user_buy_red_heart_out,
       (u32, gold_cost),
       (u32, red_hearts), // after the purchase
       (u32, value_a))

using OpenIdText = Text<64, 32>;
RECORD(cli_get_max_fight_role_in, (Secret<OpenIdText>, open_id))
RECORD(cli_get_max_fight_role_out,
       (u32, account_id),
       (u32, user_id),
       (u32, fight_point),
       (u16, unit_id),
       (u16, level),
       (Text<32>, nick),
       (u32, own_greet_time),
       (u32, greeted_time))

RECORD(cli_start_friend_compete_in, (u32, account_id), (u32, user_id), (u32, fight_point)) // the challenger's

RECORD(cli_touch_friend_in, (u32, account_id), (u32, user_id))
RECORD(cli_touch_friend_out, (List<item_unit_t>, gains))

RECORD(cli_send_friend_energy_in, (u32, account_id))
RECORD(cli_get_send_energy_list_out, (List<u32>, account_ids)) // who got some today

RECORD(cli_recv_friend_energy_in,
       (u32, msg_id), // 0: all
       (u8, msg_kind),
       (u8, friend_kind), // 0 of the platform, 1 of the game
       (u16, platform_gifts),
       (u16, game_gifts))
RECORD(cli_recv_friend_energy_out, (u32, count))

RECORD(friend_interact_msg_t,
       (u8, kind),   // 0 and 3: energy waits
       (u8, source), // up to 1: a friend of the platform
       (u32, account_id),
       (u32, time),
       (u8, unit_id),
       (Text<32>, nick))
RECORD(cli_get_friend_msg_cnt_out, (u32, count))
RECORD(cli_get_friend_msg_list_out, (u32, collected_today), (List<friend_interact_msg_t>, messages))
