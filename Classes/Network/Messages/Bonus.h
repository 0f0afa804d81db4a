// Claiming bonuses and gift codes; signing in; the platform's membership.
#pragma once

#include "Utility/Records.h"

RECORD(cli_user_get_platform_bonus_in, (u32, bonus_type), (u32, bonus_id))
RECORD(cli_user_get_platform_bonus_out,
       (u32, bonus_type),
       (u32, bonus_id),
       (u32, recipe_id), // an exchange that was made for it
       (u32, value_a),
       (u32, value_b),
       (List<item_unit_t>, items))

RECORD(cli_user_login_sign_in, (u32, value))
RECORD(cli_user_login_sign_out, (u32, gold_cost))

RECORD(cli_user_get_cdkey_prize_in, (Secret<Text<20>>, code))
RECORD(cli_user_get_cdkey_prize_out, (u32, value), (List<item_unit_t>, items))

RECORD(qq_vip_info_t,
       (i32, vip_kind), // 4: blue
       (i32, is_vip),
       (i32, is_year_vip),
       (i32, vip_level),
       (i32, value))
RECORD(cli_user_get_qq_vip_in, (u32, value))
RECORD(cli_user_get_qq_vip_out, (List<qq_vip_info_t>, memberships))
