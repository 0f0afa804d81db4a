// Logging in, staying logged in, and the small matters of the account.
#pragma once

#include "Network/Messages/Dormant.h"
#include "Network/Messages/Shared.h"

using token_t = std::array<u8, 16>;
RECORD(session_t, (u32, stamp), (Secret<token_t>, token))

RECORD(cli_user_login_in,
       (u32, login_time),
       (session_t, session),
       (u32, zone_id),
       (u32, role_id),   // the zone list's role_uid; 0 creates a role
       (u16, role_type), // of a new role
       (u8, reserved),
       (u8, platform_id),
       (ClosedText<32>, nickname), // of a new role
       (Text<64>, sdk_account_id),
       (Str<256>, channel_id),
       (Secret<Str<256>>, access_token),
       (Secret<Str<64>>, mac),
       (Secret<Str<64>>, imei),
       (Secret<Str<64>>, open_id))

RECORD(value_pair_t, (u32, value_a), (u32, value_b))

RECORD(cli_user_login_out,
       (u32, user_id), // the request's role_id
       (Text<32>, nickname),
       (u32, role_id), // the hero's type, 1-3
       (u32, gold),
       (u32, buy_gold),
       (u32, cost_gold),
       (u32, buy_gold_spec),
       (u64, exp),
       (u32, value_a),
       (u32, silver),
       (u32, map_id),
       (u32, in_boss_map),
       (u32, energy),
       (u32, max_energy),
       (u32, energy_countdown),
       (u32, inforce_exp),
       (u32, nerve_level),
       (u32, nerve_value),
       (u32, power),
       (u32, prestige),
       (u32, star_stone_exp),
       (u32, red_hearts),
       (u32, bag_used),
       (u32, bag_capacity),
       (i32, trained_hp),
       (i32, trained_out_attack),
       (i32, trained_out_defence),
       (i32, trained_in_attack),
       (i32, trained_in_defence),
       (i32, trained_toughness),
       (u32[4], skills), // slots 1-4, each skill id * 1000 + level
       (u16[4], passive_levels),
       (u32, skill_slot_0),
       (worn_star_t[6], star_stones),
       (u8, sword_state),
       (u8, sword_level),
       (u16, sword_value), // its stars
       (u32, sword_strengthen),
       (u32, login_extra),
       (u32, guild_id),
       (Text<32>, guild_name),
       (u8, guild_post),
       (u32, guild_apply), // when the player last left a guild
       (u32, guild_contribution),
       (u32, value_b),
       (u32, value_c),
       (u8[64], guild_skill_bits),
       (u32, raid_running),
       (u32, friend_tab_flag),
       (u32, value_d),
       (List<follower_info_t>, followers),
       (List<package_equipment_t>, equipment), // worn
       (List<package_book_t>, books),          // worn
       (List<value_pair_t>, value_list),
       (List<partner_info_t>, partners))

RECORD(login_extension_t,
       (u32, sealed_login_bits),
       (u32[3], tutorial_words),
       (u8[12], tutorial_bytes),
       (u32[3], unused_a),
       (u32, normal_star_claimed),
       (u32, hard_star_claimed),
       (u32, ex_event_flag),
       (i32, treasure_bowl),
       (u32, guild_donations_today),
       (u32, double_exp_timer),
       (u32, pray_count),
       (u32, freshman_fund_time),
       (u32, freshman_fund_claimed),
       (u32, level_fund_bought),
       (u32, level_fund_claimed),
       (u32, bonus_item),
       (u8[64], unused_b),
       (u32, energy_purchases),
       (u32, blue_vip_level_gifts),
       (u8, newbie_gift_got),
       (u8, daily_level_gift_got),
       (u8, daily_year_gift_got),
       (u8, second_recharge_state), // daily event 1108
       (u16, second_recharge_value),
       (u8, recommendation_rewards),
       (u16, give_vip),
       (u32, triple_first_recharge),
       (u32[2], week_targets),
       (u8, active_title),
       (u32[2], hero_title_values),
       (u8, title_prize_state), // daily event 1143
       (u8[4], unused_c),
       (u8, chaos_prize_state)) // daily event 1145

// Follows the login reply unasked, and is asked for when a new day begins.
RECORD(cli_user_login_ex_out,
       (List<task_info_t>, tasks),
       (u32, last_main_task),
       (u32, today),
       (u32, wanted_refresh),
       (award_task_info_t[4], wanted),
       (u32, online_bonus_timer),
       (u32, online_bonus_id),
       (u32, lucky_dial_id),
       (u32, lucky_dial_count),
       (u32, login_bonus),
       (u32, bonus_window),
       (u32, recharge_activity),
       (u32, consume_activity),
       (u8, daily_share),
       (List<u32>, values),
       (u32, last_login_date), // yyyymmdd
       (u32, booked_bits),
       (u32, booked_claimed),
       (u32, vip_salary),
       (u32, vip_gift_claimed),
       (u32, recharge_flags),
       (u32[7], daily), // for the daily and the offline windows
       (u32, money_tree),
       (u32, target_day),
       (u32, new_target),
       (u32, open_server_window),
       (u32, sealed_level_claimed),
       (u32, sealed_fight_claimed),
       (u32, worship),
       (u32, invite),
       (u32, flags), // bit 0: unread lines of friends; bit 1: friend requests
       (u32, sealed_extra),
       (u32, help_award_claimed),
       (u8[60], activity_counters),
       (u32, value_e),
       (u32, recharge_reset),
       (u32, value_f),
       (u32, limited_shop),
       (Extensible<login_extension_t>, extension),
       (List<u32>, pair)) // wanted tasks that may still be accepted, hammers

RECORD(cli_user_keep_alive_out, (u32, server_time))

RECORD(cli_user_get_attr_item_out,
       (u32, silver),
       (u32, exp),
       (u32, gold),
       (u32, power),
       (u32, nerve_value),
       (u32, energy),
       (u32, energy_countdown),
       (u32, value_a),
       (u32, red_hearts),
       (u32, bag_used),
       (u32, bag_capacity))

RECORD(cli_get_create_role_time_out,
       (u32, reference_time), // the creation time again, when the role is new
       (u32, creation_time))

RECORD(cli_user_change_nick_in, (ClosedText<32>, nickname)) // also renames a guild

RECORD(cli_user_add_feedback_in, (u32, version), (ClosedText<32>, contact), (u32, kind), (Str<450>, text))

RECORD(feedback_info_t,
       (u32, kind),
       (u32, question_time),
       (u32, answer_time), // 0: not answered
       (Str<450>, question),
       (Str<450>, answer))

RECORD(cli_user_get_feedback_out,
       (Text<16>, info_1), // two ways to reach the makers
       (Text<16>, info_2),
       (List<feedback_info_t>, feedbacks))

RECORD(cli_qq_bind_openid_in, (Secret<Text<64>>, id_text_1), (Secret<Text<64>>, id_text_2))
RECORD(cli_qq_bind_openid_out, (u32, bind_result))
