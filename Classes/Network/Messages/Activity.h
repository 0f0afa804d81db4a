// Daily counters, the activities and their bulletin board, system messages, growth funds.
#pragma once

#include "Utility/Records.h"

// The `event_id` of the counters.
namespace DailyEvent {
enum : u32 {
    secondRecharge = 1108,
    invitations = 1120,
    tripleRecharge = 1122,
    energyPurchases = 1136,
    titles = 1142,
    titlePrize = 1143,
    chaosPrize = 1145,
    moneyTreeShakes = 1201,
    diceThrows = 1401,
    tutorialStep = 1405,
    firstFollowerDraw = 1408,
    secondFollowerDraw = 1409,
    bookCollection = 1411,
    tutorialStepEx = 1412,
    prestigeChallenges = 3002,
    hammerPurchases = 3006,
};
}

RECORD(cli_user_get_daily_event_in, (u32, event_id))
RECORD(cli_user_get_daily_event_out, (u32, event_id), (u32, value), (u32, value_b), (u32, value_c))

RECORD(activity_time_t, (u32, activity_id), (u32, start_time), (u32, end_time))
RECORD(cli_user_get_activity_info_in, (List<u32>, activity_ids))
RECORD(cli_user_get_activity_info_out, (List<activity_time_t>, activities))

RECORD(bulletin_templet_data_head_t,
       (u32, bulletin_id),
       (u32, goto_id),    // what its button opens; 0: it has none
       (u32, start_date), // yyyymmdd; below 20000001: no limit
       (u32, end_date),
       (u32, list_state), // 2: not on the board
       (u32, mark),       // 1 hot, 2 new, 3 limited time
       (Text<32>, title),
       (Text<32>, button_text),
       (Text<256>, description)) // a backslash and an n end a line

RECORD(bulletin_templet_data_t, (bulletin_templet_data_head_t, head), (u8[128], extra))

// One line of rewards.
RECORD(bulletin_node_t,
       (u32, id), // by the event's kind: a recipe, a price, a number of days, seconds that are left
       (u32, threshold),
       (u32, progress),
       (u32, status),  // 0 not reached, 1 to be claimed, 2 claimed
       (u8[3], flags), // a colour; of a trade its section, how often it was made, and its limit
       (List<item_unit_t>, items))

RECORD(cli_user_get_activity_bulletin_out, (List<bulletin_templet_data_head_t>, heads))

RECORD(cli_user_get_one_bulletin_info_in, (u32, bulletin_id))
RECORD(cli_user_get_one_bulletin_info_out,
       (bulletin_templet_data_t, bulletin),
       (List<bulletin_node_t>, nodes))

RECORD(cli_user_get_bullentin_show_list_in, (u32, value))
RECORD(cli_user_get_bullentin_show_list_out,
       (List<bulletin_templet_data_head_t>, heads),
       (List<List<bulletin_node_t>>, groups))

RECORD(activity_msglog_t,
       (u32, value_a),
       (u32, value_b),
       (u32, value_c),
       (Text<32>, name),
       (u32, gold_in),
       (u32, gold_out))
RECORD(cli_user_get_activity_msglog_in, (u32, value))
RECORD(cli_user_get_activity_msglog_out, (u32, value), (List<activity_msglog_t>, entries))

namespace SysMsg {
enum : u32 {
    escortRobbed = 1,
    escortArrived = 2,
    arenaChallenged = 3,
    worldBossReward = 4,
    giftsWaiting = 5,
    tripleBonusUsed = 6,
    rechargedToday = 7,
    levelBundle = 101,
    offlineExp = 103,
    friendReward = 105,
};
}

RECORD(sys_noti_info_t, (u32, msg_type), (u32, value)) // a SysMsg, and a count, a rank or flags
RECORD(cli_user_sys_msg_noti_out, (UList<sys_noti_info_t>, messages))
RECORD(cli_user_set_read_sys_msg_in, (u32, msg_id))

// The types that wait in the town as an icon until they are read.
constexpr u32 lastSysMsgType = 201;
constexpr bool hasSysMsgIcon(u32 type) {
    return type <= lastSysMsgType && type != SysMsg::tripleBonusUsed && type != SysMsg::rechargedToday &&
           type != SysMsg::levelBundle;
}

RECORD(cli_user_growth_fund_in, (u32, fund_type)) // 0 freshman, 1 level
