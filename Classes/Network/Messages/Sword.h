// The flying sword, the unique books and the hero's titles.
#pragma once

#include "Utility/Records.h"

namespace SwordOperation {
enum : u32 { obtain = 1, raiseStar, raiseLevel, show, hide, forceStar, forceLevel, strengthen };
}

RECORD(cli_user_fly_sword_in, (u32, operation))
RECORD(cli_user_fly_sword_out,
       (u32, operation),
       (u32, sword_level),
       (u32, sword_stars),
       (u32, silver_cost),
       (u32, value_a),
       (u32, value_b))

RECORD(cli_user_change_book_in,
       (u32, mode), // 0 take off, 1 wear
       (u32, key),
       (u32, item_id))
RECORD(cli_user_change_book_out,
       (u32, mode),
       (u32, new_key), // of the book that had acted_key
       (u32, acted_key),
       (u32, displaced_bag_key), // of the book that had displaced_worn_key
       (u32, displaced_worn_key))

enum eUniqueKungFuDealType : u8 { dealDecompose, dealSell };
RECORD(item_used_t, (u32, key), (u32, item_id))
RECORD(cli_user_decompose_book_in, (u8, deal_mode), (List<item_used_t>, books))
RECORD(cli_user_decompose_book_out, (u32, deal_mode), (List<item_unit_t>, rewards))

RECORD(cli_user_use_hero_title_in, (u8, title_id))
