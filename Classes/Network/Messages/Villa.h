// The farm, the money tree and the dice. The farm's state stands in Records.h.
#pragma once

#include "Utility/Records.h"

RECORD(cli_user_get_villa_info_in, (u32, role_id)) // the player's user id

RECORD(cli_user_plant_in, (u32, seed_id), (u32, land_id))
RECORD(cli_user_plant_out, (u32, land_id), (u32, plant_id), (u32, seconds_left))

RECORD(cli_user_speed_plant_in, (u32, plant_id), (u32, land_id), (u32, gold_cost))
RECORD(cli_user_speed_plant_out, (u32, land_id), (u32, gold_cost))

RECORD(cli_user_havest_plant_in, (u32, plant_id), (u32, land_id))
RECORD(cli_user_havest_plant_out,
       (u32, land_id),
       (u32, gain_kind), // 0 silver, 2 gold, 3 power, 4 nerve
       (u32, amount))

RECORD(cli_user_expand_land_in, (u32, land_id))
RECORD(cli_user_expand_land_out, (u32, land_id), (u32, silver_cost))

RECORD(cli_user_get_villa_state_out, (u32, state))

RECORD(cli_user_shake_money_in, (u32, value))
RECORD(cli_user_shake_money_out,
       (u32, value_a),
       (u32, silver),
       (u32, prestige),
       (u32, multiplier)) // from 2 on: a critical shake

RECORD(cli_user_activity_dice_in, (u32, value))
RECORD(cli_user_activity_dice_out, (u32, energy), (u32, gold_cost), (u32, value))
