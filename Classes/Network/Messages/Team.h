// Rooms in which two players meet for a mission.
#pragma once

#include "Utility/Records.h"

// Describes how a team is found, filled and left: a player lists the teams for a mission, creates
// or joins one, and then hears of others entering or leaving. The join reply carries the whole
// member list, after which an enter notice adds one full team_member_t and a leave notice gives
// just the user id. Team and mission ids are u16 in team_info_t and in the recruit notice, but u32
// in the create and join messages.
RECORD(team_info_t,
       (u16, team_id),
       (u16, mission_id),
       (u8, member_count),
       (u32, leader_id),
       (Text<32>, leader_nick))
RECORD(team_member_t, (u32, user_id), (u16, level), (u8, unit_id), (Text<32>, nick))

RECORD(cli_user_get_team_list_in, (u32, mission_id))
RECORD(cli_user_get_team_list_out, (UList<team_info_t>, teams))

RECORD(cli_user_create_team_in, (u32, mission_id))
RECORD(cli_user_create_team_out, (u32, team_id))

RECORD(cli_user_kick_out_team_member_in, (u32, user_id))
RECORD(cli_user_kick_out_team_member_out, (u32, user_id))

RECORD(cli_user_join_team_in, (u32, team_id), (u32, mission_id))
RECORD(cli_user_join_team_out,
       (u32, team_id),
       (u32, mission_id),
       (u32, leader_id),
       (UList<team_member_t>, members))

RECORD(cli_user_enter_team_noti_out, (team_member_t, member))
RECORD(cli_user_leave_team_noti_out, (u32, user_id))
RECORD(cli_user_recruit_team_member_noti_out,
       (u16, team_id),
       (u16, mission_id),
       (u32, value_a),
       (Text<32>, nick))

RECORD(cli_user_get_player_fight_info_in, (u32, user_id))

// The friends who have helped today, by each of their two ids.
RECORD(cli_get_invite_team_friend_list_out, (List<u32>, user_ids), (List<u32>, account_ids))
