// Wearing equipment and working on it; gems.
#pragma once

#include "Utility/Records.h"

namespace WashMode {
enum : u32 { keep, forSilver, forGold };
}
namespace InlayMode {
enum : u32 { inlay, takeOut, takeAllOut };
}
namespace ExtractMode {
enum : u32 { chosen, everything };
}

// What one of a piece's `gem_slots` says.
namespace GemSocket {
inline constexpr u32 emptied = 1;
constexpr bool isEmpty(u32 value) { return value <= emptied; }
constexpr bool isLocked(u32 value) { return i32(value) < 0; }
constexpr bool holdsGem(u32 value) { return !isEmpty(value) && !isLocked(value); }
} // namespace GemSocket

RECORD(cli_user_train_equipment_in, (u32, mode), (u32, key), (u32, item_id)) // a WashMode
RECORD(cli_user_train_equipment_out, (package_equipment_t, piece))

RECORD(cli_user_change_equipment_in,
       (u32, mode), // 0 take off, 1 wear from the bag, 2 buy and wear
       (u32, role_id),
       (u32, key),
       (u32, item_id))
RECORD(cli_user_change_equipment_out,
       (u32, mode),
       (u32, role_id),
       (u32, new_key), // of the piece that had acted_key
       (u32, acted_key),
       (u32, displaced_bag_key), // of the piece that had displaced_worn_key
       (u32, displaced_worn_key),
       (List<package_equipment_t>, pieces)) // the one that was bought

RECORD(cli_user_strengthen_equipment_in, (u32, one_key), (u32, key), (u32, item_id))
RECORD(cli_user_strengthen_equipment_out,
       (u32, levels_gained),
       (u32, silver_cost),
       (u32, cd_locked),
       (u32, cd_seconds))

RECORD(cli_user_upgrade_equipment_in,
       (u32, gold_cost), // of the materials that are missing
       (u32, key),
       (u32, item_id))
RECORD(cli_user_upgrade_equipment_out,
       (u32, gold_cost),
       (u32, new_key),
       (u32, new_item_id),
       (u32, strengthen_level))

RECORD(cli_user_wear_equipment_in, (u32, item_id))

RECORD(cli_user_punch_equipment_in, (u32, key), (u32, item_id), (u32, slot))

// Also the reply.
RECORD(cli_user_inlay_gem_in,
       (u32, mode), // an InlayMode
       (u32, key),
       (u32, item_id),
       (u32, slot),
       (u32, gem_id))

// Both name the gem or whetstone that is to be made.
RECORD(cli_user_compose_gem_in, (u32, gem_id))
RECORD(cli_user_compose_gem_out, (u32, value_a), (u32, value_b), (u32, value_c), (u32, value_d))

RECORD(cli_user_compose_gem_once_in, (u32, gem_id))
RECORD(cli_user_compose_gem_once_out, (u32, value_a), (u32, value_b), (u32, value_c), (u32, value_d))

RECORD(cli_user_extract_book_in,
       (u32, mode), // an ExtractMode
       (u32, pattern_id),
       (u32, count))
RECORD(cli_user_extract_book_out, (u32, value_a), (u32, item_id), (u32, count))

RECORD(cli_user_convert_equipment_in, (u32, key), (u32, item_id))
RECORD(cli_user_convert_equipment_out,
       (u32, new_key),
       (u32, new_item_id),
       (u32, silver_cost),
       (List<item_unit_t>, items))
