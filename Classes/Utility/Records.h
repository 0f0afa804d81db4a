// The records that travel between game and server, and that the player's state keeps or looks at.
#pragma once

#include "Utility/byte_array.h"

// There are three kinds of hero. One of any other looks like the first.
constexpr u32 knownRole(u32 role) { return role >= 1 && role <= 3 ? role : 1; }

// Items

// What needs a free cell, such as a fight for spoils, has to wait.
constexpr bool isBagFull(u32 usedCells, u32 capacity) { return usedCells >= capacity; }

// The ids 0 to 8 stand for the player's silver, experience, gold, power, nerve, energy, prestige, inner-force
// experience and star-stone experience.
RECORD(item_unit_t, (u32, item_id), (u32, count))

RECORD(package_item_t,
       (u32, key), // of its cell in the bag
       (u32, item_id),
       (u32, count))

RECORD(equipment_attach_attr_t,
       (u32, attr_kind), // EquipAttributeType_t; 0: empty
       (u32, attr_value))

RECORD(package_equipment_t,
       (u32, key), // unique; while it is worn, role id * 1000 + slot
       (u32, item_id),
       (u32, strengthen_level),
       (u32, value_a),
       (u32, value_b),
       (equipment_attach_attr_t[4], attach_attrs), // what washing has added
       (u32[3], gem_slots))                        // a gem's item id; 0 and 1 hold none

RECORD(package_book_t,
       (u32, key), // as that of equipment
       (u32, item_id))

RECORD(star_ston_info_t,
       (u32, star_key),
       (u32, item_id),
       (u32, slot), // 0: in the star bag
       (u32, level))

// Where a follower serves. Helpers have three positions each, of which these are the first.
enum FollowerPosition : u8 {
    followerIdle = 0,
    followerFights = 1,
    followerHelpsHero = 2,
    followerHelpsFighter = 5
};

RECORD(follower_info_t, (u32, follower_id), (u32, item_id), (u32, exp), (u8, position), (u8, skill_level))

// Tasks, sweeps and the farm

RECORD(task_info_t,
       (u32, task_id),
       (u8, task_type), // 1 main line, else a branch
       (u8, state),     // 1 accepted, 2 can be accepted
       (u8, progress),
       (u8, goal))

// A wanted task.
RECORD(award_task_info_t,
       (u16, task_id),
       (u16, progress),
       (u16, goal),
       (u8, grade),
       (u8, state)) // 1 accepted, 2 handed in

// One fight of a sweep.
RECORD(auto_battle_t,
       (u32, mission_id),
       (u32, bonus_exp), // the part of the prizes' experience that a doubling has brought
       (List<item_unit_t>, prizes),
       (List<item_unit_t>, extra_items))
using one_round_battle_prize_t = auto_battle_t;

RECORD(villa_land_info_t,
       (u32, land_id),
       (u32, plant_id),     // 0: the plot is empty
       (u32, seconds_left)) // 0: ripe

RECORD(cli_user_get_villa_info_out,
       (u32, land_count),          // plots open
       (List<item_unit_t>, items), // the warehouse
       (List<villa_land_info_t>, lands))

// Other players

// A line of chat, or a notice of the server.
RECORD(cli_user_chat_out,
       (u32, sender_id),
       (Text<32>, nick),
       (u32, level),
       (u32, unit_id),
       (u32, time),
       (u32, vip_level),
       (u32, kind),      // 1 world, 2 friend, 3 guild; 21-23 friend requests; 600-619 and 690 notices
       (u32, target_id), // the friend or the guild
       (Str<255>, text)) // a line ends at its first zero; a notice may begin with numbers

RECORD(offline_msg_t, (u32, time), (Text<255>, text))

RECORD(friend_info_t,
       (u32, relation), // 2: asks to be a friend
       (u32, user_id),
       (u32, account_id),
       (u16, unit_id),
       (Text<32>, nick),
       (u32, level),
       (u32, value_b),
       (u32, fight_points),
       (u32, own_greet_time), // when he last greeted
       (u32, greeted_time),   // and when the player last greeted him
       (UList<offline_msg_t>, offline_msgs))

RECORD(guild_simpl_t,
       (u32, guild_id),
       (Text<32>, name),
       (u32, value_a),
       (u32, value_b),
       (Text<32>, leader_nick),
       (u32, exp),
       (u8, member_count),
       (u8, impeachment_open),
       (u32, value_d))

// The player's own guild.
RECORD(guild_detail_t,
       (guild_simpl_t, guild),
       (Str<270>, bulletin),
       (u8, post),          // the player's
       (u32, contribution), // what is left to spend
       (u32, total_contribution),
       (u32, war_attacks),  // his, today
       (u32, war_progress)) // the guild's, in percent

// How a great boss's round has ended for the player.
RECORD(world_boss_top_info_t, (Text<32>, nick), (u32, silver), (u32, nerve))
RECORD(cli_user_world_boss_over_noti_out,
       (u32, boss_kind),
       (u32, max_hp),
       (u32, hp_left),
       (u32, own_rank),
       (u32, own_harm),
       (u32, own_silver),
       (u32, own_nerve),
       (world_boss_top_info_t[4], tops), // who killed it, then ranks 1-3
       (u32, seconds))                   // that the round has lasted
