// The hero's training, skills, inner force and meridians, and the cool-downs.
#pragma once

#include "Utility/Records.h"

// Pairs of records for raising the hero's strength: what is asked for ends in _in, what comes back
// in _out. Training answers with signed differences, so an attribute can also fall, and the
// upgrades answer with what they cost. One cool-down pair serves two timers, told apart by kind.
RECORD(cli_user_train_base_attr_in, (u32, role_id), (u32, train_kind))
RECORD(cli_user_train_base_attr_out,
       (u32, role_id),
       (i32, hp), // each by how much it changes
       (i32, out_attack),
       (i32, out_defence),
       (i32, in_attack),
       (i32, in_defence),
       (i32, toughness))

RECORD(user_skill_t, (u32, skill_id), (u32, level), (u32, value_a))
RECORD(cli_user_get_skill_in, (u32, user_id))
RECORD(cli_user_get_skill_out, (List<user_skill_t>, skills))

RECORD(cli_user_upgrade_skill_in, (u32, skill_id), (u32, level))
RECORD(cli_user_upgrade_skill_out, (u32, skill_id), (u32, level), (u32, silver_cost), (u32, power_cost))

RECORD(cli_user_change_skill_in, (u32, value_a), (u32, value_b))
RECORD(cli_user_change_skill_out, (u32[4], skill_slots))

RECORD(cli_user_upgrade_force_in, (u32, force_kind), (u32, value))
RECORD(cli_user_upgrade_force_out,
       (u32, value_a),
       (u32, exp_gain),
       (u32, pay_kind), // 2: gold
       (u32, gold_cost),
       (u32, value_b))

namespace NerveKind {
// Counted on from byChance, withGold is 2; a kind put before it would shift that number.
enum : u32 { byChance = 1, withGold };
}
// The request names a level to reach, but the reply a gain: a hero at 10 who gets to 13 has gained
// 3.
RECORD(cli_user_upgrade_nerve_in, (u32, one_key), (u32, target_level), (u32, nerve_kind))
RECORD(cli_user_upgrade_nerve_out,
       (u32, success),
       (u32, nerve_cost),
       (u32, gold_cost),
       (u32, value_a),
       (u32, cd_seconds),
       (u32, value_b),
       (u32, level_gain),
       (u32, value_c))

RECORD(cli_user_get_cooldown_in, (u32, kind)) // 1000 strengthening, 1001 meridians
RECORD(cli_user_get_cooldown_out, (u32, kind), (u32, cd_seconds), (u32, cd_locked))

RECORD(cli_user_clear_cooldown_in, (u32, kind), (u32, gold_cost)) // also the reply
