// The bag: fetching it, and using, exchanging, buying and selling what it holds.
#pragma once

#include "Utility/Records.h"

RECORD(cli_user_get_package_out,
       (u32, used_cells),
       (u32, capacity),
       (List<package_item_t>, items),
       (List<package_item_t>, cards),
       (List<package_item_t>, stuff),
       (List<package_equipment_t>, equipment),
       (List<package_book_t>, books))

// Who has items counted, and so under which name the reply is posted. It does not travel.
namespace CountFor {
enum : int {
    hammers,
    pills,
    keys,
    medicines,
    shop,
    partnerSkill,
    gems,
    books,
    limitedShop,
    giftBoxes,
    sword,
    prayer,
    followerDraw,
    followerFragments,
    followerSkill,
    training,
};
}

RECORD(cli_user_get_item_list_count_in, (List<u32>, item_ids))
RECORD(cli_user_get_item_list_count_out, (List<item_unit_t>, items))

RECORD(cli_user_use_item_in,
       (u32, key), // 0: any cell that holds the item
       (u32, item_id),
       (u32, count))
RECORD(cli_user_use_item_out,
       (u32, value_a),
       (u32, bag_full),
       (u32, used_item_id),
       (List<package_item_t>, gains))

RECORD(cli_user_swap_in, (u32, swap_id), (u32, count))
RECORD(cli_user_swap_out, (u32, recipe_id), (u32, bag_full), (u32, value_c), (List<package_item_t>, gains))

RECORD(cli_user_buy_item_in, (u32, item_id), (u32, count))
RECORD(cli_user_buy_item_out, (u32, silver_cost))

RECORD(cli_user_expand_package_in, (u32, capacity)) // the new number of all cells
RECORD(cli_user_expand_package_out, (u32, gold_cost), (u32, value_a))

RECORD(cli_user_sell_item_in, (u32, key), (u32, item_id), (u32, count))
RECORD(cli_user_sell_item_out, (u32, key), (u32, item_id), (u32, count), (u32, silver_gain))

RECORD(cli_user_cheat_item_in, (u32, item_id), (i32, count))
