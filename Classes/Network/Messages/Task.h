// Tasks, wanted tasks, and how far the tutorial has come.
#pragma once

#include "Utility/Records.h"

RECORD(cli_user_get_task_list_out, (List<task_info_t>, tasks))

RECORD(cli_user_accept_task_in, (u32, task_id))
RECORD(cli_user_accept_task_out, (u32, value)) // the task's own id: there is nothing left to do for it

RECORD(cli_user_set_task_in, (u32, task_id), (u32, progress))

RECORD(cli_user_finish_task_in, (u32, task_id), (u32, value))
RECORD(cli_user_finish_task_out, (u32, task_id), (u32, value), (List<item_unit_t>, rewards))

RECORD(cli_user_drop_task_in, (u32, task_id))

RECORD(cli_user_get_award_task_out,
       (u32, accepts_left),
       (u8[16], award_block),
       (u32, refresh_value),
       (award_task_info_t[4], tasks))

RECORD(cli_user_accept_award_task_in, (u32, task_id))

RECORD(cli_user_upgrade_award_task_in, (u32, task_id))
RECORD(cli_user_set_award_task_finish_in, (u32, task_id))
RECORD(cli_user_upgrade_award_task_out,
       (u32, task_id),
       (u32, gold_cost),   // of an upgrade
       (u32, silver_cost)) // of finishing at once

RECORD(cli_user_finish_award_task_in, (u32, task_id), (u32, value))
RECORD(cli_user_finish_award_task_out, (u32, task_id), (List<item_unit_t>, rewards))

RECORD(cli_user_refresh_award_task_out, (u32, gold_cost), (u32, refresh_value), (award_task_info_t[4], tasks))

// The login extension brings all but the first back, as its tutorial words and bytes.
RECORD(cli_user_set_guide_step_in,
       (u32, auto_equip), // the hero is to get the starting equipment
       (u32, step_word_1),
       (u32, step_word_2),
       (u32, sub_steps),
       (u8[12], step_bytes))
