// The world's boss and the guild's: timed events, each on a map of its own that stands in for the town.
#include "Network/Messages/Boss.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/BossRules.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"

// Requests

int OnlineManager::userGetWorldBossInfo(u32 bossKind) {
    return sendDataToOnline(Cmd::getBoss, {.boss_kind = bossKind});
}

int OnlineManager::userWorldBossBTLStart(u32 reviveGold, bool inFull, u32 bossKind) {
    return sendDataToOnline(Cmd::startBossBattle,
                            {.boss_kind = bossKind, .revive_gold = reviveGold, .in_full = inFull},
                            Price{{ItemId::gold, reviveGold}});
}

int OnlineManager::userWorldBossBTLOver(u32 result, u32 bossKind) {
    return sendDataToOnline(Cmd::endBossBattle, {.boss_kind = bossKind, .result = result});
}

int OnlineManager::userWorldBossOverNoti() { return sendDataToOnline(Cmd::bossOver); }

int OnlineManager::userCheckWorldBoss(u32 bossKind, bool lookOnly) {
    const bool goes = !lookOnly;
    return sendDataToOnline(Cmd::checkBoss, {.boss_kind = bossKind, .look_only = lookOnly}, goes);
}

int OnlineManager::userUnionBossStateAndRank() { return sendDataToOnline(Cmd::getGuildBoss); }

int OnlineManager::userUnionBossReward() { return sendDataToOnline(Cmd::getGuildBossReward); }

// Replies

static void userGetWorldBossInfoCbk(const cli_user_get_world_boss_info_out& reply) {
    UserData::sharedInstance()->bossPlayerCount = reply.player_count;
    post("USER_GET_WORLD_BOSS_INFO_NOTE", reply);
}

static void fall(u32 bossKind) {
    UserDataEx::shareInstance()->bossRevivals[bossKind] = Clock::now() + BossRules::freeReviveSeconds;
}

static void userWorldBossBTLStartCbk(const cli_user_world_boss_btl_start_out& reply, const Price& price) {
    pay(price);
    if (!reply.in_full) fall(reply.boss_kind);
    UserData& user = *UserData::sharedInstance();
    user.medicineCount = 0; // there are none in this fight
    user.addYXB(reply.silver_gain);
    user.addNerve(reply.nerve_gain);
    post("USER_WORLD_BOSS_BTL_START_NOTE", reply);
}

static void userWorldBossBTLOverCbk(const cli_user_world_boss_btl_over_out& reply) {
    fall(reply.boss_kind);
    UserData& user = *UserData::sharedInstance();
    user.addYXB(reply.silver_gain);
    user.addPrestige(reply.prestige_gain);
    post("USER_WORLD_BOSS_BTL_OVER_NOTE", reply);
}

// It comes wherever he is, also while a scene is loading: the boss's map and its battle look for it then. His
// prize is a gift box.
static void userWorldBossOverNotiCbk(const cli_user_world_boss_over_noti_out& news) {
    UserDataEx::shareInstance()->bossResult = news;
    if (news.own_harm != 0) {
        const Unasked ask;
        OnlineManager::sharedManager()->userGetGiftBoxInfo(1);
    }
    post("USER_WORLD_BOSS_OVER_NOTI_NOTE", news);
}

// Whoever is on its map leaves it, but for one who can read the result there. Elsewhere he comes from a page
// or a button that knows nothing of it yet.
static void turnAway(const cli_user_check_world_boss_out& reply) {
    NetworkHooks& hooks = networkHooks();
    OnlineManager& online = *OnlineManager::sharedManager();
    if (UserData::sharedInstance()->getCurCommunityID() >= UserData::worldBossMap) {
        const bool hasResult = reply.ended || !reply.ranks.empty();
        const bool hasScene = hooks.isInTown() || hooks.battle(); // else he has just logged in
        if (!hasResult || !hasScene) hooks.exitWorldBossCommunity();
        return;
    }
    hooks.showTip(LocalLanguage::getLocalString(
        reply.closed == BossRules::notNow ? "txt_world_boss_is_close_plzWait" : "txt_world_boss_wait_next"));
    if (reply.boss_kind == BossKind::guild) online.userUnionBossStateAndRank();
    else online.userCheckWorldBoss(reply.boss_kind, true);
}

// Whoever only looks stays where he is, whatever the reply says.
static void userCheckWorldBossCbk(const cli_user_check_world_boss_out& reply, bool goes) {
    if (!goes) return post("USER_CHECK_WORLD_BOSS_NOTE", reply);
    if (reply.ended || reply.closed || !reply.ranks.empty()) return turnAway(reply);
    UserDataEx::shareInstance()->bossResult.reset();
    networkHooks().enterWorldBossCommunity(reply.boss_kind);
}

static void userUnionBossStateAndRankCbk(const cli_guild_wareve_state_out& reply) {
    constexpr const char* noteByState[] = {
        "UNOIN_WAR_ATTACK_BOSS_STATE", "UNOIN_WAR_BOSS_OUTTIME_STATE", "UNOIN_WAR_PERSONAL_REWARD_STATE"};
    post("UNOIN_WAR_GROUP_REWARD_STATE", reply);
    if (reply.state < std::size(noteByState)) post(noteByState[reply.state], reply);
}

static const Replies bossReplies = {
    handled(Cmd::getBoss, userGetWorldBossInfoCbk),
    handled(Cmd::startBossBattle, userWorldBossBTLStartCbk),
    handled(Cmd::endBossBattle, userWorldBossBTLOverCbk),
    handled(Cmd::bossOver, userWorldBossOverNotiCbk),
    handled(Cmd::checkBoss, userCheckWorldBossCbk),
    handled(Cmd::getGuildBoss, userUnionBossStateAndRankCbk, checked),
};
