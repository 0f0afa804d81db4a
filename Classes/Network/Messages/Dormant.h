// Messages that the server knows and no screen uses: partners, the prestige lottery, and some strays.
#pragma once

#include "Network/Messages/Shared.h"

// Records kept only for their layout, so most fields are bare numbers or blocks of bytes. The
// widths are what counts: the fields of partner_core_t add up to 4 + 8 + 20 + 768 + 24 = 824
// bytes, and partner_info_t adds 96 more. One reply is written out by hand, because its first
// field decides which list follows.
RECORD(partner_core_t, (u32, value_a), (u64, value_b), (u32[5], values), (u8[768], block), (i32[6], attrs))
RECORD(partner_info_t, (partner_core_t, core), (u8[96], block))
RECORD(partner_unhad_info_t, (u32[3], values))

RECORD(cli_user_use_partner_card_in, (u32[2], values))
RECORD(cli_user_inherit_partner_in, (u32[3], values))
RECORD(cli_user_inherit_partner_out, (u32[4], values), (i32[6], attrs), (u32, value))
RECORD(cli_user_upgrade_partner_skill_out, (u32, value), (UList<u64>, blocks))
RECORD(cli_user_swap_partner_seat_in, (u32[2], values))
RECORD(cli_user_enlist_partner_out, (u32[3], values))
RECORD(cli_user_get_partner_list_out, (List<partner_info_t>, partners))
RECORD(cli_user_onplay_partner_in, (u32[2], values))
RECORD(cli_user_onplay_partner_out, (u32[3], values))
RECORD(cli_user_travel_partner_in, (u32[3], values))
RECORD(cli_user_travel_partner_out, (u32[4], values))
RECORD(cli_user_partner_eat_exp_in, (u32[3], values))
RECORD(cli_user_partner_eat_exp_out, (u32[2], values))
RECORD(cli_user_recall_partner_in, (u32[2], values))
RECORD(cli_user_recall_partner_out, (u32, value), (partner_core_t, partner))
RECORD(cli_user_partner_friendval_train_in, (u32[2], values))
RECORD(cli_user_partner_friendval_train_out, (u32[3], values))
RECORD(cli_user_partner_unhad_list_out, (UList<partner_unhad_info_t>, partners))

RECORD(cli_user_get_prestige_title_out, (u32[2], values))
RECORD(cli_user_get_prestige_prize_out, (List<item_unit_t>, prizes))
RECORD(cli_user_prestige_lottery_in, (u32[2], values))
RECORD(cli_user_prestige_lottery_out, (u32[4], values))
RECORD(cli_user_flush_prestige_out, (u32[2], values))

struct cli_user_adjust_package_out {
    // Has to be visited before the lists, as fields() chooses between them by it. Left at 0, it
    // chooses the items.
    u32 bag_kind = 0; // 4: equipment
    List<package_equipment_t> equipment;
    List<package_item_t> items;

    bool fields(auto& visit) {
        // When the visitor reads, bag_kind is filled by this first visit and tested just after: 4
        // leads to the equipment, 0 or 5 to the items. If the first visit fails, neither list is
        // touched.
        return visit("bag_kind", bag_kind) &&
               (bag_kind == 4 ? visit("equipment", equipment) : visit("items", items));
    }
    // Compares both lists, also the one that fields() passes over, so leave that one empty or
    // equal messages will differ.
    bool operator==(const cli_user_adjust_package_out&) const = default;
};

// The block of cli_user_battle_over1_in has a fixed 4096 bytes, whereas cli_user_battle_over_in
// grows with its lists.
RECORD(cli_robot_get_user_info_out, (u32[3], values))
RECORD(cli_user_battle_over1_in, (u8[4096], block))
RECORD(cli_user_get_testing_rank_out, (List<rank_info_t>, ranks_a), (List<rank_info_t>, ranks_b))
RECORD(cli_user_report_recharge_in, (Text<64>, text), (u32, value_a), (u32, value_b))
RECORD(cli_get_max_fight_role_inner_in, (u32, value))
RECORD(cli_user_world_boss_invigorate_out, (u32[2], values))
RECORD(cli_guild_get_wareve_prize_out, (u32, value_a), (List<item_unit_t>, prizes))
