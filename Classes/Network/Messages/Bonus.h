// Claiming bonuses and gift codes; signing in; the platform's membership.
#pragma once

#include "Utility/Records.h"

// The `bonus_type`s that have a rule of their own. A claim of any other is an exchange by recipe.
namespace PlatformBonusType {
enum : u32 {
    onlineTime = 1100,
    welcome = 1103,
    loginDays = 1104,
    secondRecharge = 1108,
    levelTarget = 1114,
    fightTarget = 1115,
    fairy = 1118,
    dailyVip = 1119,
    invitation = 1120,
    activeDegree = 1121,
    update = 1123,
    missionStars = 1128,
    treasureBowl = 1129,
    goldPackage = 1130,
    weekend = 1131,
    blueVip = 1137,
    giveVip = 1139,
    gratitude = 1140,
    titlePrize = 1143,
    guildBoss = 1144,
    chaosPrize = 1145,
    vipShop = 1146,
    exEvent = 1202,
    bookCollection = 1411, // by recipe too
    godOfWealth = 1500,
};
}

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
