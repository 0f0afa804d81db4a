// The jars, the magic store, the mall and the gift boxes.
#pragma once

#include "Utility/Records.h"

RECORD(cli_user_get_jar_list_out, (u8[16], jars))
RECORD(cli_user_upgrade_jar_in, (u32, jar_option))

RECORD(cli_user_break_jar_in, (u32, jar_code)) // (index + 1) * 256 + picture + 1
RECORD(cli_user_break_jar_out, (u32, item_id), (u32, count))

RECORD(cli_user_buy_hammer_in, (u32, count))
RECORD(cli_user_buy_hammer_out, (u32, gold_cost))

inline constexpr u32 secretShopRefreshGold = 30, secretShopGoods = 6;
RECORD(sell_item_t, (u32, item_id), (u32, count), (u32, price), (u32, sold))
RECORD(cli_user_get_magic_store_out, (u32, refresh_seconds), (List<sell_item_t>, goods))
RECORD(cli_user_flush_magic_store_out, (u32, gold_cost), (u32, refresh_seconds), (List<sell_item_t>, goods))

RECORD(cli_user_buy_magic_item_in, (u32, position), (u32, price))              // from 1
RECORD(cli_user_buy_magic_item_out, (u32, item_id), (u32, count), (u32, cost)) // silver, or contribution

RECORD(shop_item_info_t,
       (u32, goods_id),
       (Text<24>, name),
       (Text<40>, description),
       (u32, mark),     // 1 new, 2 hot
       (u32, currency), // a CommerceRules::Currency
       (u32, price),
       (u32, discount_price), // 0: none
       (u32, vip_price),      // from vip_level on; 0: none
       (u32, vip_level),
       (i32, remaining),         // -1 sold out, 0 no limit
       (u32, remaining_seconds), // 0: no limit
       (UList<item_unit_t>, contents))

RECORD(cli_user_shop_info_in, (u32, shop_kind), (u32, page)) // a CommerceRules::Shop
RECORD(cli_user_shop_info_out,
       (u32, shop_kind),
       (u32, page),
       (u32, total),
       (u32, sale_is_open), // these two are the limited shop's
       (u32, sale_seconds), // until it ends, or begins
       (UList<shop_item_info_t>, goods))

RECORD(cli_user_shop_buy_in, (u32, goods_id), (u32, count))
RECORD(cli_user_shop_buy_out,
       (u32, goods_id),
       (u32, count),
       (u32, shop_kind),
       (u32, price),
       (u32, bag_full),
       (UList<item_unit_t>, contents)) // of one

RECORD(gift_box_t,
       (u32, box_id),
       (u32, value_a),
       (u32, value_b),
       (u32, time),
       (Text<32>, title),
       (Text<40>, text),
       (UList<item_unit_t>, rewards))

RECORD(cli_user_gift_box_info_in, (u32, box_kind))
RECORD(cli_user_gift_box_info_out, (u32, group), (UList<gift_box_t>, boxes))

RECORD(cli_user_gift_box_get_in, (u32, box_kind), (u32, box_id))
RECORD(
    cli_user_gift_box_get_out, (u32, box_kind), (u32, box_id), (u32, value_c), (UList<item_unit_t>, rewards))
