// A mission's battle, from its start to its prizes.
#include "Network/BattleReport.h"
#include "Network/Messages/Battle.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/ItemConfig.h"
#include "Reward.h"
#include "Rules/MissionRules.h"
#include "UserData.h"

// Requests

int OnlineManager::userBattleStart(u32 missionId, u32 fightPoint, u8 teamMode, u32 friendId) {
    // Set on sending, so it names the mission whether or not a reply comes.
    UserDataEx::shareInstance()->battleTarget = missionId;
    // The friend's id goes out twice: in the request, and beside it for userBattleStartCbk, where
    // 0 means that nobody helps.
    return sendDataToOnline(
        Cmd::battleStart,
        {.mission_id = missionId, .fight_point = fightPoint, .team_mode = teamMode, .friend_id = friendId},
        friendId);
}

int OnlineManager::battleOverToOnline(const BattleReport& report) {
    cli_user_battle_over_in request = {.mission_id = report.missionId,
                                       .result = report.result,
                                       .kill_counts = report.killCounts,
                                       .silver = report.silver,
                                       .exp = report.exp,
                                       .gold = report.gold,
                                       .max_combo = report.maxCombo,
                                       .hits_taken = report.hitsTaken,
                                       .hp_percent = report.hpPercent,
                                       .medicines_used = report.medicinesUsed};
    // Kills travel as pairs of 16 bits, so id and count must each stay within 65535. The items
    // below are not narrowed.
    for (const auto& [id, count] : report.kills) request.kills.push_back({u16(id), u16(count)});
    for (const auto& [id, count] : report.pickedItems) request.picked_items.push_back({id, count});
    for (const auto& [id, count] : report.specialItems) request.special_items.push_back({id, count});

    // The reply names neither the mission nor what was picked up.
    return sendDataToOnline(Cmd::battleOver, request, report);
}

int OnlineManager::getCardPrizeToOnline(u32 missionId, u32 price, u32 slot) {
    // The same price is told to the server and kept as gold to pay once the reply arrives.
    return sendDataToOnline(Cmd::getCardPrize,
                            {.mission_id = missionId, .price = price, .slot = slot},
                            Price{{ItemId::gold, price}});
}

int OnlineManager::userBallot(u32 ballotId) { return sendDataToOnline(Cmd::ballot, {.ballot_id = ballotId}); }

// The request has no content of its own. The prizes wait beside it, because the handler credits
// this list and takes just the gold cost from the reply.
int OnlineManager::userGetAllBattlePrize(const List<item_unit_t>& prizes) {
    return sendDataToOnline(Cmd::getAllBattlePrizes, {}, prizes);
}

// Nothing is kept here: the reply has the request's own type and brings both costs back.
int OnlineManager::userReviveInBattle(u32 silverCost, u32 goldCost) {
    return sendDataToOnline(Cmd::reviveInBattle, {.silver_cost = silverCost, .gold_cost = goldCost});
}

// Replies

static void userBattleStartCbk(const cli_user_battle_start_out& reply, u32 friendId) {
    UserData& user = *UserData::sharedInstance();
    // Cut to the limit while still unsigned, so a huge count cannot turn negative in the cast.
    user.medicineCount = i32(std::min(reply.medicine_count, MissionRules::mostMedicines));
    // Hearts are unsigned, so raising them to at least 1 before subtracting keeps 0 at 0 instead
    // of wrapping around; 5 become 4.
    if (friendId != 0) user.setredHearts(std::max(user.getredHearts(), 1u) - 1); // his help costs one
    post("BATTLESTART_NOTE", reply);
}

// A pass may have earned stars: the sums are dropped, and the mission lists bring them anew.
static void recordProgress(const cli_user_battle_over_out& reply, u32 missionId) {
    // Repeating an old mission must not lower the mark: with 105 passed, mission 103 leaves 105
    // and mission 106 makes it 106.
    const auto furthest = [=](i32 passed) { return i32(std::max(u32(passed), missionId)); };

    UserDataEx& ex = *UserDataEx::shareInstance();
    // What counts as a pass differs by kind. Normal and hard missions need a star, elite ones a
    // win, and treasure ones anything but a loss. Other kinds record nothing here.
    if (reply.mission_kind == MissionKind::normal && reply.stars != 0) {
        ex.setMaxMission(furthest(ex.getMaxMission()));
        ex.normalStars.clear();
    } else if (reply.mission_kind == MissionKind::hard && reply.stars != 0) {
        ex.setMaxHardMission(furthest(ex.getMaxHardMission()));
        ex.hardStars.clear();
    } else if (reply.mission_kind == MissionKind::elite && reply.outcome == BattleOutcome::won) {
        ex.setMaxEliteMission(furthest(ex.getMaxEliteMission()));
        // Taken off for a win alone, so a lost elite battle uses up no try here.
        --ex.eliteLeft;
    } else if (reply.mission_kind == MissionKind::treasure && reply.outcome != BattleOutcome::lost) {
        ex.addTreasureVisits(missionId, 1);
    }
}

// Only the temple leaves the spoils to one who has lost. The attributes come after this, and with them alone
// a new level would pass unnoticed.
static void creditSpoils(const cli_user_battle_over_out& reply, const BattleReport& report) {
    const bool isTower = reply.mission_kind == MissionKind::tower;
    // The temple is credited whatever the outcome. Elsewhere a loss brings nothing, and neither
    // does a won tower battle; a tower battle that ends in some other way than won or lost is
    // credited.
    if (reply.mission_kind != MissionKind::temple &&
        (reply.outcome == BattleOutcome::lost || (isTower && reply.outcome == BattleOutcome::won)))
        return;

    // What the battle itself earned comes from the client's report, the rest from the reply. An id
    // may occur several times, say gold in the report and again among the rewards; each entry is
    // applied by itself, so the amounts add up.
    List<item_unit_t> spoils = {
        {ItemId::silver, report.silver}, {ItemId::heroExp, report.exp}, {ItemId::gold, report.gold}};
    std::ranges::copy(reply.rewards, std::back_inserter(spoils));
    std::ranges::copy(reply.items_won, std::back_inserter(spoils));
    for (const auto& [id, count] : spoils) applyReward(id, count, RewardScope::battleRoles);
}

static void battleOverCbk(const cli_user_battle_over_out& reply, const BattleReport& report) {
    // Picked items are credited before the outcome is looked at, so they are kept even after a
    // loss, unlike the spoils.
    for (const auto& [id, count] : report.pickedItems) applyReward(id, count, RewardScope::battleRoles);
    creditSpoils(reply, report);
    recordProgress(reply, report.missionId);
    // Asked for after any outcome but a loss.
    if (reply.outcome != BattleOutcome::lost) OnlineManager::sharedManager()->userGetTaskList();
    // The hook comes last, when spoils and progress are already in the player's state.
    networkHooks().battleOverToOnlineSucc(reply);
}

static void getCardPrizeToOnlineCbk(const cli_user_get_battle_prize_out& reply, const Price& price) {
    pay(price);
    // Credited even when the reply says the bag is full; that flag is merely passed on to the
    // hook.
    applyReward(reply.prize.item_id, reply.prize.count, RewardScope::battleRoles);
    networkHooks().getCardPrizeToOnlineSucc(reply.prize, reply.bag_full != 0);
}

static void userBallotCbk(const cli_user_ballot_out& reply) {
    applyCost(ItemId::gold, reply.gold_cost);
    applyCost(ItemId::silver, reply.silver_cost);
    post("BALLOTCOMPLETE_NOTE", reply);
}

static void userGetAllBattlePrizeCbk(const cli_user_get_all_battle_prize_out& reply,
                                     const List<item_unit_t>& prizes) {
    applyCost(ItemId::gold, reply.gold_cost);
    // Credits the list the caller gave when asking, not one from the reply.
    for (const auto& [id, count] : prizes) applyReward(id, count, RewardScope::battleRoles);
    post("USER_GET_ALL_BATTLE_PRIZE_NOTE", reply);
}

// Either cost may be named by the request, so both are applied from what the reply repeats.
static void userReviveInBattleCbk(const cli_user_revive_in_battle_in& paid) {
    applyCost(ItemId::silver, paid.silver_cost);
    applyCost(ItemId::gold, paid.gold_cost);
    post("REVIVE_IN_BATTLE_NOTE", paid);
}

// Each second parameter must have the type its request passed along: the friend's id, the
// BattleReport, the Price or the list of prizes. The ballot and the revival pass none.
static const Replies battleReplies = {
    handled(Cmd::battleStart, userBattleStartCbk, checked),
    handled(Cmd::battleOver, battleOverCbk, checked),
    handled(Cmd::getCardPrize, getCardPrizeToOnlineCbk, checked),
    handled(Cmd::ballot, userBallotCbk),
    handled(Cmd::getAllBattlePrizes, userGetAllBattlePrizeCbk, checked),
    handled(Cmd::reviveInBattle, userReviveInBattleCbk, checked),
};
