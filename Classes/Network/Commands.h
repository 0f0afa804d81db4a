// Every command of the game server: its name, its id, what it is asked with and what it answers. The classes
// stand in the header of Network/Messages that the comment names; here they are only announced.
#pragma once

#include <cstdint>

// clang-format off
#define ALL_COMMANDS(X) \
    /* Session */ \
    X(bindOpenId, 401, cli_qq_bind_openid_in, cli_qq_bind_openid_out) \
    X(kicked, 499, no_body, no_body) \
    X(login, 500, cli_user_login_in, cli_user_login_out) \
    X(keepAlive, 505, no_body, cli_user_keep_alive_out) \
    X(getAttributes, 600, no_body, cli_user_get_attr_item_out) \
    X(loginEx, 601, no_body, cli_user_login_ex_out) \
    X(changeNick, 624, cli_user_change_nick_in, no_body) \
    X(addFeedback, 802, cli_user_add_feedback_in, no_body) \
    X(getFeedback, 803, no_body, cli_user_get_feedback_out) \
    X(getCreateRoleTime, 955, no_body, cli_get_create_role_time_out) \
    /* Bag */ \
    X(getPackage, 501, no_body, cli_user_get_package_out) \
    X(countItems, 502, cli_user_get_item_list_count_in, cli_user_get_item_list_count_out) \
    X(useItem, 503, cli_user_use_item_in, cli_user_use_item_out) \
    X(swap, 506, cli_user_swap_in, cli_user_swap_out) \
    X(buyItem, 507, cli_user_buy_item_in, cli_user_buy_item_out) \
    X(expandPackage, 508, cli_user_expand_package_in, cli_user_expand_package_out) \
    X(sellItem, 510, cli_user_sell_item_in, cli_user_sell_item_out) \
    X(cheatItem, 1000, cli_user_cheat_item_in, no_body) \
    /* Forging */ \
    X(washEquipment, 513, cli_user_train_equipment_in, cli_user_train_equipment_out) \
    X(changeEquipment, 514, cli_user_change_equipment_in, cli_user_change_equipment_out) \
    X(strengthenEquipment, 515, cli_user_strengthen_equipment_in, cli_user_strengthen_equipment_out) \
    X(upgradeEquipment, 516, cli_user_upgrade_equipment_in, cli_user_upgrade_equipment_out) \
    X(wearEquipment, 523, cli_user_wear_equipment_in, cli_user_train_equipment_out) \
    X(punchEquipment, 524, cli_user_punch_equipment_in, no_body) \
    X(inlayGem, 525, cli_user_inlay_gem_in, cli_user_inlay_gem_in) \
    X(composeGem, 526, cli_user_compose_gem_in, cli_user_compose_gem_out) \
    X(extractBook, 527, cli_user_extract_book_in, cli_user_extract_book_out) \
    X(convertEquipment, 528, cli_user_convert_equipment_in, cli_user_convert_equipment_out) \
    X(composeAllGems, 529, cli_user_compose_gem_once_in, cli_user_compose_gem_once_out) \
    /* Cultivation */ \
    X(train, 518, cli_user_train_base_attr_in, cli_user_train_base_attr_out) \
    X(confirmTraining, 519, no_body, cli_user_train_base_attr_out) \
    X(getSkills, 520, cli_user_get_skill_in, cli_user_get_skill_out) \
    X(upgradeSkill, 521, cli_user_upgrade_skill_in, cli_user_upgrade_skill_out) \
    X(changeSkill, 522, cli_user_change_skill_in, cli_user_change_skill_out) \
    X(upgradeForce, 530, cli_user_upgrade_force_in, cli_user_upgrade_force_out) \
    X(upgradeNerve, 531, cli_user_upgrade_nerve_in, cli_user_upgrade_nerve_out) \
    X(getCooldown, 532, cli_user_get_cooldown_in, cli_user_get_cooldown_out) \
    X(clearCooldown, 533, cli_user_clear_cooldown_in, cli_user_clear_cooldown_in) \
    /* Follower */ \
    X(getFollowers, 850, no_body, cli_user_follower_get_list_out) \
    X(drawFollower, 851, cli_user_follower_draw_card_in, cli_user_follower_draw_card_out) \
    X(claimAtlasReward, 852, cli_user_follower_collect_reward_in, cli_user_follower_collect_reward_out) \
    X(placeFollower, 853, cli_user_follower_on_battle_in, no_body) \
    X(upgradeFollower, 854, cli_user_follower_upgrade_in, cli_user_follower_upgrade_out) \
    X(promoteFollower, 855, cli_user_follower_promote_in, cli_user_follower_upgrade_out) \
    X(upgradeFollowerSkill, 856, cli_user_follower_upgrade_skill_in, cli_user_follower_upgrade_skill_out) \
    X(composeFollower, 857, cli_user_follower_compose_in, cli_user_follower_compose_out) \
    X(getAtlas, 858, no_body, cli_user_follow_get_atlas_info_out) \
    X(exchangeFollowers, 859, cli_user_follower_exchange_in, cli_user_follower_exchange_out) \
    X(decomposeFollower, 860, cli_user_follower_decompose_in, cli_user_follower_decompose_out) \
    /* StarStone */ \
    X(getStars, 677, no_body, cli_user_get_star_list_out) \
    X(astrology, 678, cli_user_astrology_in, cli_user_astrology_out) \
    X(transformStar, 679, cli_user_transform_star_in, cli_user_transform_star_out) \
    X(autoTransformStars, 680, cli_user_auto_transform_star_in, cli_user_auto_transform_star_out) \
    X(equipStar, 681, cli_user_equip_star_in, cli_user_equip_star_out) \
    X(upgradeStar, 682, cli_user_upgrade_star_in, cli_user_upgrade_star_out) \
    X(callAstrologer, 683, no_body, cli_user_call_astrologer_out) \
    /* Sword */ \
    X(flySword, 742, cli_user_fly_sword_in, cli_user_fly_sword_out) \
    X(changeBook, 870, cli_user_change_book_in, cli_user_change_book_out) \
    X(decomposeBooks, 871, cli_user_decompose_book_in, cli_user_decompose_book_out) \
    X(useHeroTitle, 872, cli_user_use_hero_title_in, no_body) \
    /* Shop */ \
    X(getJars, 564, no_body, cli_user_get_jar_list_out) \
    X(upgradeJars, 565, cli_user_upgrade_jar_in, cli_user_get_jar_list_out) \
    X(breakJar, 566, cli_user_break_jar_in, cli_user_break_jar_out) \
    X(buyHammer, 567, cli_user_buy_hammer_in, cli_user_buy_hammer_out) \
    X(getMagicStore, 610, no_body, cli_user_get_magic_store_out) \
    X(buyMagicItem, 611, cli_user_buy_magic_item_in, cli_user_buy_magic_item_out) \
    X(flushMagicStore, 612, no_body, cli_user_flush_magic_store_out) \
    X(getShop, 650, cli_user_shop_info_in, cli_user_shop_info_out) \
    X(buyInShop, 651, cli_user_shop_buy_in, cli_user_shop_buy_out) \
    X(getGiftBoxes, 654, cli_user_gift_box_info_in, cli_user_gift_box_info_out) \
    X(receiveGiftBox, 655, cli_user_gift_box_get_in, cli_user_gift_box_get_out) \
    /* Battle */ \
    X(battleStart, 547, cli_user_battle_start_in, cli_user_battle_start_out) \
    X(battleOver, 548, cli_user_battle_over_in, cli_user_battle_over_out) \
    X(getCardPrize, 549, cli_user_get_battle_prize_in, cli_user_get_battle_prize_out) \
    X(ballot, 550, cli_user_ballot_in, cli_user_ballot_out) \
    X(getAllBattlePrizes, 551, no_body, cli_user_get_all_battle_prize_out) \
    X(reviveInBattle, 552, cli_user_revive_in_battle_in, cli_user_revive_in_battle_in) \
    /* Mission */ \
    X(getHardMissions, 539, cli_user_get_mission_in, cli_user_get_mission_out) \
    X(getMissions, 540, cli_user_get_mission_in, cli_user_get_mission_out) \
    X(buyEnergy, 541, cli_user_buy_enery_in, cli_user_buy_enery_out) \
    X(recoverEnergy, 542, no_body, cli_user_recover_enery_out) \
    X(getBossMissions, 656, cli_user_get_mission_in, cli_user_get_mission_out) \
    X(resetBossMissions, 657, cli_user_get_mission_in, cli_user_reset_boss_mission_out) \
    X(getMaxMissions, 659, no_body, cli_user_get_max_mission_out) \
    X(getMissionRecord, 743, cli_user_get_mission_record_in, cli_user_get_mission_record_out) \
    /* Raid */ \
    X(startRaid, 543, cli_user_start_auto_battle_in, cli_user_start_auto_battle_out) \
    X(stopRaid, 544, no_body, no_body) \
    X(getRaidRounds, 545, no_body, cli_user_get_rounds_battle_out) \
    X(speedRaid, 546, cli_user_speed_auto_battle_in, cli_user_speed_auto_battle_out) \
    X(sweepBosses, 658, cli_user_auto_boss_battle_in, cli_user_auto_boss_battle_out) \
    X(getTower, 667, no_body, cli_user_tower_out) \
    X(sweepTower, 668, cli_user_auto_towerbattle_in, cli_user_auto_boss_battle_out) \
    X(resetTower, 669, no_body, no_body) \
    X(getTemple, 745, no_body, cli_user_get_temple_activity_info_out) \
    X(endTempleWave, 746, cli_user_one_wave_end_in, cli_user_one_wave_end_out) \
    X(getTemplePrize, 747, cli_user_get_temple_activity_prize_in, cli_user_get_temple_activity_prize_out) \
    X(reviveInTemple, 748, cli_user_revive_in_activity_in, cli_user_revive_in_activity_in) \
    /* Task */ \
    X(getTasks, 585, no_body, cli_user_get_task_list_out) \
    X(acceptTask, 587, cli_user_accept_task_in, cli_user_accept_task_out) \
    X(setTask, 588, cli_user_set_task_in, cli_user_get_task_list_out) \
    X(finishTask, 589, cli_user_finish_task_in, cli_user_finish_task_out) \
    X(dropTask, 590, cli_user_drop_task_in, no_body) \
    X(getWantedTasks, 591, no_body, cli_user_get_award_task_out) \
    X(acceptWantedTask, 592, cli_user_accept_award_task_in, no_body) \
    X(upgradeWantedTask, 593, cli_user_upgrade_award_task_in, cli_user_upgrade_award_task_out) \
    X(rushWantedTask, 594, cli_user_set_award_task_finish_in, cli_user_upgrade_award_task_out) \
    X(finishWantedTask, 595, cli_user_finish_award_task_in, cli_user_finish_award_task_out) \
    X(refreshWantedTasks, 596, no_body, cli_user_refresh_award_task_out) \
    X(setGuideStep, 597, cli_user_set_guide_step_in, no_body) \
    /* Activity */ \
    X(getDailyEvent, 534, cli_user_get_daily_event_in, cli_user_get_daily_event_out) \
    X(getEventCount, 536, cli_user_get_daily_event_in, cli_user_get_daily_event_out) \
    X(getActivityTimes, 701, cli_user_get_activity_info_in, cli_user_get_activity_info_out) \
    X(getBulletinHeads, 702, no_body, cli_user_get_activity_bulletin_out) \
    X(getBulletin, 703, cli_user_get_one_bulletin_info_in, cli_user_get_one_bulletin_info_out) \
    X(getBulletins, 704, cli_user_get_bullentin_show_list_in, cli_user_get_bullentin_show_list_out) \
    X(systemMessages, 710, no_body, cli_user_sys_msg_noti_out) \
    X(readSystemMessage, 711, cli_user_set_read_sys_msg_in, no_body) \
    X(getActivityLog, 744, cli_user_get_activity_msglog_in, cli_user_get_activity_msglog_out) \
    X(buyFund, 749, cli_user_growth_fund_in, no_body) \
    /* Bonus */ \
    X(claimBonus, 620, cli_user_get_platform_bonus_in, cli_user_get_platform_bonus_out) \
    X(signIn, 621, cli_user_login_sign_in, cli_user_login_sign_out) \
    X(claimGiftCode, 623, cli_user_get_cdkey_prize_in, cli_user_get_cdkey_prize_out) \
    X(getMembership, 806, cli_user_get_qq_vip_in, cli_user_get_qq_vip_out) \
    /* Villa */ \
    X(getVilla, 660, cli_user_get_villa_info_in, cli_user_get_villa_info_out) \
    X(plant, 661, cli_user_plant_in, cli_user_plant_out) \
    X(speedPlant, 662, cli_user_speed_plant_in, cli_user_speed_plant_out) \
    X(harvest, 663, cli_user_havest_plant_in, cli_user_havest_plant_out) \
    X(expandLand, 664, cli_user_expand_land_in, cli_user_expand_land_out) \
    X(shakeMoneyTree, 665, cli_user_shake_money_in, cli_user_shake_money_out) \
    X(throwDice, 666, cli_user_activity_dice_in, cli_user_activity_dice_out) \
    X(getVillaState, 676, no_body, cli_user_get_villa_state_out) \
    /* Payment */ \
    X(updatePayToken, 511, cli_user_update_pay_token_in, no_body) \
    X(getGoldBalance, 512, no_body, cli_user_get_gold_balance_out) \
    X(orderBill, 800, cli_user_get_pay_bill_no_in, cli_user_get_pay_bill_no_out) \
    X(checkBill, 801, cli_user_check_pay_bill_no_in, cli_user_check_pay_bill_no_out) \
    X(getOpenBills, 805, no_body, cli_user_get_bill_no_list_out) \
    X(checkCharge, 807, no_body, cli_user_check_charge_out) \
    X(checkReceipt, 808, cli_user_check_iap_receipt_in, cli_user_check_pay_bill_no_out) \
    X(orderPlatformBill, 900, cli_user_get_spec_plat_pay_bill_no_in, cli_user_get_spec_plat_pay_bill_no_out) \
    X(getVipShopState, 966, no_body, cli_get_vip_shop_state_out) \
    /* Town */ \
    X(townAction, 504, cli_user_action_in, cli_user_action_out) \
    X(chat, 630, cli_user_chat_in, cli_user_chat_out) \
    X(getOnlineStatus, 639, cli_user_get_user_online_status_in, cli_user_get_user_online_status_out) \
    X(getOtherUser, 640, cli_user_get_other_user_in, cli_user_get_other_user_out) \
    X(hidePlayers, 741, cli_user_hide_player_in, no_body) \
    X(getRemoteUser, 820, cli_user_get_other_user_in, cli_user_get_other_user_out) \
    /* Friend */ \
    X(buyRedHearts, 560, cli_user_buy_red_heart_in, cli_user_buy_red_heart_out) \
    X(getFriends, 670, cli_user_get_friend_list_in, cli_user_get_friend_list_out) \
    X(addFriend, 671, cli_user_add_friend_in, no_body) \
    X(answerFriendRequests, 672, cli_user_deal_friend_reqeust_in, no_body) \
    X(removeFriend, 673, cli_user_add_friend_in, no_body) \
    X(findUser, 675, cli_user_find_user_from_nick_in, cli_user_find_user_from_nick_out) \
    X(getInviteInfo, 694, no_body, cli_user_invite_info_out) \
    X(enterInviteCode, 705, cli_user_by_invite_code_in, cli_user_by_invite_code_out) \
    X(addFriends, 706, cli_user_add_friend_list_in, no_body) \
    X(getStrongestRole, 810, cli_get_max_fight_role_in, cli_get_max_fight_role_out) \
    X(startFriendFight, 811, cli_start_friend_compete_in, cli_user_start_arena_battle_out) \
    X(endFriendFight, 812, cli_user_over_arena_battle_in, cli_user_over_arena_battle_out) \
    X(touchFriend, 813, cli_touch_friend_in, cli_touch_friend_out) \
    X(sendEnergy, 814, cli_send_friend_energy_in, no_body) \
    X(collectEnergy, 815, cli_recv_friend_energy_in, cli_recv_friend_energy_out) \
    X(countFriendMessages, 816, no_body, cli_get_friend_msg_cnt_out) \
    X(getFriendMessages, 817, no_body, cli_get_friend_msg_list_out) \
    X(getEnergySent, 818, no_body, cli_get_send_energy_list_out) \
    /* Arena */ \
    X(getArena, 641, no_body, cli_user_get_arena_info_out) \
    X(getArenaTop, 642, cli_user_get_arena_top_100_in, cli_user_get_arena_top_100_out) \
    X(getArenaReports, 643, no_body, cli_user_get_arena_file_out) \
    X(worship, 644, cli_user_worship_top_user_in, cli_user_worship_top_user_out) \
    X(startArenaBattle, 645, cli_user_start_arena_battle_in, cli_user_start_arena_battle_out) \
    X(endArenaBattle, 646, cli_user_over_arena_battle_in, cli_user_over_arena_battle_out) \
    X(getArenaPrize, 647, cli_user_get_arena_rank_prize_in, cli_user_get_arena_rank_prize_out) \
    X(getWorshipInfo, 648, no_body, cli_user_get_worship_info_out) \
    X(getRanking, 653, cli_user_rank_info_in, cli_user_rank_info_out) \
    /* Team */ \
    X(getTeams, 720, cli_user_get_team_list_in, cli_user_get_team_list_out) \
    X(createTeam, 721, cli_user_create_team_in, cli_user_create_team_out) \
    X(recruit, 722, no_body, no_body) \
    X(kickTeamMember, 723, cli_user_kick_out_team_member_in, cli_user_kick_out_team_member_out) \
    X(joinTeam, 724, cli_user_join_team_in, cli_user_join_team_out) \
    X(quitTeam, 725, no_body, no_body) \
    X(teamEntered, 726, no_body, cli_user_enter_team_noti_out) \
    X(teamLeft, 727, no_body, cli_user_leave_team_noti_out) \
    X(teamRecruits, 728, no_body, cli_user_recruit_team_member_noti_out) \
    X(startTeamBattle, 729, no_body, no_body) \
    X(teamBattleStarts, 730, no_body, no_body) \
    X(getFightInfo, 731, cli_user_get_player_fight_info_in, cli_user_start_arena_battle_out) \
    X(getTeamFriends, 819, no_body, cli_get_invite_team_friend_list_out) \
    /* Escort */ \
    X(chooseHorse, 684, no_body, cli_user_choose_horse_out) \
    X(refreshHorse, 685, cli_user_refresh_horse_in, cli_user_refresh_horse_out) \
    X(getEscortRoad, 686, cli_user_get_escort_info_in, cli_user_get_escort_info_out) \
    X(getEscortReports, 687, no_body, cli_user_escort_combat_info_out) \
    X(startInterception, 688, cli_user_start_keap_horse_in, cli_user_start_arena_battle_out) \
    X(endInterception, 689, cli_user_over_arena_battle_in, cli_user_over_keap_horse_out) \
    X(getEscortOwner, 690, cli_user_get_escort_user_info_in, cli_user_get_escort_user_info_out) \
    X(startEscort, 691, no_body, no_body) \
    X(claimEscortGift, 692, no_body, cli_user_escort_gift_out) \
    X(getEscortGifts, 693, no_body, cli_user_escort_exists_gift_out) \
    /* Boss */ \
    X(getBoss, 695, cli_user_get_world_boss_info_in, cli_user_get_world_boss_info_out) \
    X(startBossBattle, 696, cli_user_world_boss_btl_start_in, cli_user_world_boss_btl_start_out) \
    X(endBossBattle, 697, cli_user_world_boss_btl_over_in, cli_user_world_boss_btl_over_out) \
    X(bossOver, 699, no_body, cli_user_world_boss_over_noti_out) \
    X(checkBoss, 700, cli_user_check_world_boss_in, cli_user_check_world_boss_out) \
    X(getGuildBoss, 774, no_body, cli_guild_wareve_state_out) \
    /* Guild */ \
    X(getGuildRanking, 750, no_body, cli_guild_get_list_out) \
    X(getOpenGuilds, 751, no_body, cli_guild_get_list_out) \
    X(searchGuild, 752, cli_guild_search_by_name_in, cli_guild_get_list_out) \
    X(createGuild, 753, cli_guild_search_by_name_in, cli_guild_create_out) \
    X(applyToGuild, 754, cli_guild_request_join_in, no_body) \
    X(getGuildApplicants, 755, no_body, cli_guild_get_requests_out) \
    X(answerGuildApplicant, 756, cli_guild_deal_request_in, no_body) \
    X(assignGuildPost, 757, cli_guild_assign_position_in, no_body) \
    X(expelFromGuild, 758, cli_guild_expel_member_in, no_body) \
    X(dismissGuild, 759, no_body, no_body) \
    X(quitGuild, 760, no_body, no_body) \
    X(setGuildBulletin, 761, cli_guild_set_bulletin_in, no_body) \
    X(getGuild, 762, no_body, cli_guild_get_detail_out) \
    X(getGuildMembers, 763, no_body, cli_guild_get_member_list_out) \
    X(getGuildLog, 764, cli_guild_get_log_list_in, cli_guild_get_log_list_out) \
    X(donateToGuild, 765, cli_guild_contribute_in, cli_guild_contribute_out) \
    X(guildAnswered, 766, no_body, cli_guild_request_result_noti_out) \
    X(guildEvent, 767, no_body, cli_guild_event_noti_out) \
    X(learnGuildSkill, 771, cli_guild_learn_skill_in, cli_guild_learn_skill_out) \
    X(impeachGuildLeader, 772, no_body, cli_guild_impeach_leader_out) \
    X(renameGuild, 773, cli_user_change_nick_in, no_body)
// clang-format on

// An id that knows its messages, so that no request is sent and no reply is read as another's.
template <class In, class Out> struct Command {
    using Request = In;
    using Reply = Out;

    // Lets a command stand wherever a plain id is expected, as in denies(Cmd::addFriend) or a
    // comparison with the id of a frame. The conversion drops In and Out: a function that takes
    // the number can no longer check which messages belong to it. One that sends or handles a
    // message should therefore take the Command itself. The requests in the Commands folder rely
    // on this, since a braced list such as {.page = page} has no type of its own and needs the
    // command to supply it.
    constexpr operator std::uint16_t() const { return id; }

    // The only thing a command holds at run time; In and Out exist in its type alone. Two commands
    // with the same messages also have the same type: getMissions (540) and getHardMissions (539)
    // are both Command<cli_user_get_mission_in, cli_user_get_mission_out>. Whoever must tell such
    // a pair apart has to compare this number, and a template that is chosen by the type serves
    // both. The member must stay public and without a constructor beside it, because the constants
    // below are made by filling it in braces.
    std::uint16_t id;
};

// Makes two declarations from each entry: chat gives "struct cli_user_chat_in; struct
// cli_user_chat_out;". The name and the id go unused, but the list hands four arguments to
// whatever macro it is given, so all four must be accepted. Repeats do no harm, as a struct may be
// declared any number of times; no_body is declared again with each command that has nothing to
// say. An entry must be the plain name of a struct: an alias made with "using" would clash with
// its declaration, and a template argument list with a comma would be split in two.
#define ANNOUNCE_MESSAGES(name, id, In, Out)                                                                 \
    struct In;                                                                                               \
    struct Out;
// This has to stand outside of Cmd, since a struct declared in there would be another type,
// Cmd::cli_user_chat_in, and not the one that the message headers define globally. A declaration
// is enough for Command, which names In and Out but never creates one or asks for its size. Code
// that fills in a request or reads a reply needs the full class and must include its header, as
// the files in the Commands folder do. A changed field thus concerns the users of that header,
// while a changed entry of the list concerns all who include this one.
ALL_COMMANDS(ANNOUNCE_MESSAGES)
#undef ANNOUNCE_MESSAGES

namespace Cmd {
// Gives chat as "inline constexpr Command<cli_user_chat_in, cli_user_chat_out> chat{630};". With
// "inline" all source files share one object, though each of them includes this header. The braces
// refuse a number that does not fit: an id above 65535 fails to compile instead of being cut to 16
// bits. Two entries of one name fail here as well, because the constant would be defined twice,
// but two names with one id pass; that is caught by the switch in CommandInfo.cpp. The namespace
// keeps short names such as swap, train or login away from functions that are called the same.
#define NAME_COMMAND(name, id, In, Out) inline constexpr Command<In, Out> name{id};
ALL_COMMANDS(NAME_COMMAND)
#undef NAME_COMMAND

// Not among them: the game would not know what to do with a reply.
inline constexpr Command<no_body, no_body> getGuildBossReward{775};
} // namespace Cmd

// Comes with "REFUSED_NOTE": no reply will follow this request, so its button may come back.
struct Refusal {
    // Shares the field `result` with the server's codes, so it must stay a number that the server
    // does not use; otherwise a real refusal could not be told from a request that got no answer.
    // It says nothing about what the server did: a request that timed out may have been carried
    // out with only its reply missing. Code that hears of it should not conclude that the player's
    // data is unchanged. Being static, it takes no room in a Refusal and has no place in the
    // braces that fill one.
    static constexpr int lost = -1; // it was not sent, timed out, or went down with the connection

    // A bare id and not a Command, because one type has to serve the refusals of all commands,
    // whatever their messages are. A receiver must compare it before acting, or it reacts to the
    // failure of somebody else's request. The messages would not help to tell them apart:
    // addFriend (671) and removeFriend (673) are asked with the same class. The Cmd constants
    // convert to this type, so they can be compared with it directly.
    std::uint16_t command;
    // Only failures belong in here. A zero counts as success in logMessage, but `denies` tests for
    // `lost` alone and would take a zero for a refusal. With {671, 10127}, denies(Cmd::addFriend)
    // is true and denies(Cmd::removeFriend) is false, since 671 is not 673. With {671, lost} both
    // are false: the request did fail, but the server has not said no, so there is no reason to
    // think that the panel is out of date. A button that only waits for the end of its request
    // must therefore look at `command` and not at `denies`.
    int result; // the server's error code, or `lost`

    // The server's no: what the panel shows may be out of date, and the line is there to ask.
    bool denies(std::uint16_t asked) const { return command == asked && result != lost; }

    // Compares `command` and then `result`, and gives != along with it. {671, 10127} and {671,
    // lost} differ, though they concern the same command. Two refusals of one command with the
    // same code are equal even if they belong to different requests, so equality cannot show which
    // of two attempts failed. A member that is added later is compared too, without a change here.
    bool operator==(const Refusal&) const = default;
};
