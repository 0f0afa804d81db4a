// The arena's ladder, its fights and prizes, the worship of its best three, and the other rankings.
#include "HelpUtility.h"
#include "Network/Messages/Arena.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/ArenaRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/CommonUtility.h"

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
    const cli_user_get_arena_rank_prize_in request = {.prize_kind = prizeKind, .prize_index = prizeIndex};
    // The request is passed twice: once to be sent, once to be given back to
    // userGetArenaRankPrizeCbk as `claimed`. That handler reads the kind and index from there and
    // takes only the gains from the reply.
    return sendDataToOnline(Cmd::getArenaPrize, request, request);
}

int OnlineManager::userGetRankInfo(u32 rankKind) {
    return sendDataToOnline(Cmd::getRanking, {.rank_kind = rankKind});
}

// Replies

static void userGetArenaInfoCbk(const cli_user_get_arena_info_out& reply) {
    UserData& user = *UserData::sharedInstance();
    // These are the server's totals and replace what was there, including the marks that
    // userGetArenaRankPrizeCbk has set in the meantime. They are stored before either note is
    // posted.
    user.setPrestige(reply.prestige);
    user.ex->arenaRankRewardReached = reply.ranks_reached;
    user.ex->arenaRankRewardTaken = reply.ranks_rewarded;
    user.ex->arenaPrize2State = reply.rank_prize;
    user.ex->arenaPrize3State = reply.duels_prize;
    user.ex->arenaPrize4State = reply.victory_prize;
    post("SETUSERATTR_NOTE");
    post("ANENAINFO_NOTE", reply);
}

static void userWorshipTopCbk(const cli_user_worship_top_user_out& reply) {
    // Both costs come from the reply, so the price of worship is not repeated here. The gain is a
    // bare number, which is why the list for the tip is made by hand.
    applyCost(ItemId::silver, reply.silver_cost);
    applyCost(ItemId::gold, reply.gold_cost);
    UserData::sharedInstance()->addPrestige(reply.prestige_gain);
    networkHooks().showRewardTip({{.item_id = ItemId::prestige, .count = reply.prestige_gain}});
    post("WORSHIP_NOTE");
}

static void userStartArenaBattleCbk(const cli_user_start_arena_battle_out& reply) {
    // The energy is taken when the server has accepted the start, by the game's own rule, as the
    // reply is not asked for a cost. Nothing is taken at the end of the fight, so a duel is paid
    // for once.
    applyCost(ItemId::energy, ArenaRules::energyPerDuel);
    post("ARENAFIGHT_NOTE", reply);
}

static void userOverArenaBattleCbk(const cli_user_over_arena_battle_out& reply) {
    // A fight without gains skips the loop, and the note is posted all the same.
    for (const auto& [id, count] : reply.gains) applyReward(id, count, RewardScope::battleRoles);
    post("ARENAFIGHTOVER_NOTE", reply);
}

static void userGetArenaRankPrizeCbk(const cli_user_get_arena_rank_prize_out& reply,
                                     const cli_user_get_arena_rank_prize_in& claimed) {
    using namespace ArenaRules;
    UserDataEx& ex = *UserDataEx::shareInstance();
    // Prizes for a reached rank are counted from one and their bits from zero: index 1 sets bit 0,
    // index 10 sets bit 9. The index is widened before the subtraction, so that 0 becomes -1 and
    // does not wrap around to 4294967295.
    if (claimed.prize_kind == forRankReached) setBit(ex.arenaRankRewardTaken, i64(claimed.prize_index) - 1);
    // The other three kinds have a single state each instead of a set of bits, and prize_index
    // plays no part for them. The -1 stands until the next reply to getArena overwrites it.
    if (claimed.prize_kind == forRankHeld) ex.arenaPrize2State = -1;
    if (claimed.prize_kind == forFiveDuels) ex.arenaPrize3State = -1;
    if (claimed.prize_kind == forVictory) ex.arenaPrize4State = -1;

    networkHooks().showRewardTip(reply.gains);
    // The gains are booked, and the prize marked above, before the note goes out, so a panel that
    // redraws on it sees both.
    CommonUtility::addLocalItems(reply.gains);
    post("ARENAPRIZE_NOTE", reply);
}

// Replies that change nothing in the player's data are posted directly under their note; the
// others pass through a handler first, which posts when it is done.
static const Replies arenaReplies = {
    handled(Cmd::getArena, userGetArenaInfoCbk),
    posted(Cmd::getArenaTop, "ARENATOP100_NOTE"),
    posted(Cmd::getArenaReports, "ARENAFILE_NOTE"),
    posted(Cmd::getWorshipInfo, "WORSHIPINFO_NOTE"),
    handled(Cmd::worship, userWorshipTopCbk),
    handled(Cmd::startArenaBattle, userStartArenaBattleCbk),
    handled(Cmd::endArenaBattle, userOverArenaBattleCbk),
    handled(Cmd::getArenaPrize, userGetArenaRankPrizeCbk),
    posted(Cmd::getRanking, "GET_USER_RANK_NOTE"),
};
