// The arena's ladder, its fights and prizes, the worship of its best three, and the other rankings.
#include "Network/Messages/Arena.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/Reward.h"

// Requests

int OnlineManager::userGetArenaInfo() { return sendDataToOnline(Cmd::getArena); }

int OnlineManager::userGetArenaTop100(u32 page) { return sendDataToOnline(Cmd::getArenaTop, {.page = page}); }

int OnlineManager::userGetArenaFile() { return sendDataToOnline(Cmd::getArenaReports); }

int OnlineManager::userGetWorshipInfo() { return sendDataToOnline(Cmd::getWorshipInfo); }

int OnlineManager::userWorshipTop(u32 topIndex) {
    return sendDataToOnline(Cmd::worship, {.top_index = topIndex});
}

int OnlineManager::userStartArenaBattle(u32 targetId, u32 fightPoint) {
    return sendDataToOnline(Cmd::startArenaBattle, {.target_id = targetId, .fight_point = fightPoint});
}

int OnlineManager::userOverArenaBattle(u32 result, u32 target) {
    return sendDataToOnline(Cmd::endArenaBattle, {.result = result, .target = target});
}

int OnlineManager::userGetArenaRankPrize(u32 prizeKind, u32 prizeIndex) {
    return sendDataToOnline(Cmd::getArenaPrize, {.prize_kind = prizeKind, .prize_index = prizeIndex});
}

int OnlineManager::userGetRankInfo(u32 rankKind) {
    return sendDataToOnline(Cmd::getRanking, {.rank_kind = rankKind});
}

// Replies

static void userWorshipTopCbk(const cli_user_worship_top_user_out& reply) {
    applyCost(ItemId::silver, reply.silver_cost);
    applyCost(ItemId::gold, reply.gold_cost);
    UserData::sharedInstance()->addPrestige(reply.prestige_gain);
    networkHooks().showRewardTip({{.item_id = ItemId::prestige, .count = reply.prestige_gain}});
    post("WORSHIP_NOTE");
}

static void userStartArenaBattleCbk(const cli_user_start_arena_battle_out& reply) {
    post("ARENAFIGHT_NOTE", reply);
}

static void userGetArenaRankPrizeCbk(const cli_user_get_arena_rank_prize_out& reply) {
    networkHooks().showRewardTip(reply.gains);
    CommonUtility::addLocalItems(reply.gains);
    post("ARENAPRIZE_NOTE", reply);
}

static const Replies arenaReplies = {
    posted(Cmd::getArena, "ANENAINFO_NOTE"),
    posted(Cmd::getArenaTop, "ARENATOP100_NOTE"),
    posted(Cmd::getArenaReports, "ARENAFILE_NOTE"),
    posted(Cmd::getWorshipInfo, "WORSHIPINFO_NOTE"),
    handled(Cmd::worship, userWorshipTopCbk),
    handled(Cmd::startArenaBattle, userStartArenaBattleCbk),
    posted(Cmd::endArenaBattle, "ARENAFIGHTOVER_NOTE"),
    handled(Cmd::getArenaPrize, userGetArenaRankPrizeCbk),
    posted(Cmd::getRanking, "GET_USER_RANK_NOTE"),
};
