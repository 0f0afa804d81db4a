// The world's boss and the guild's: timed events, each on a map of its own that stands in for the town.
#include "Network/Messages/Boss.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"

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
    return sendDataToOnline(Cmd::checkBoss, {.boss_kind = bossKind, .look_only = lookOnly});
}

int OnlineManager::userUnionBossStateAndRank() { return sendDataToOnline(Cmd::getGuildBoss); }

int OnlineManager::userUnionBossReward() { return sendDataToOnline(Cmd::getGuildBossReward); }

// Replies

static void userGetWorldBossInfoCbk(const cli_user_get_world_boss_info_out& reply) {
    UserData::sharedInstance()->bossPlayerCount = reply.player_count;
    post("USER_GET_WORLD_BOSS_INFO_NOTE", reply);
}

static void userWorldBossBTLStartCbk(const cli_user_world_boss_btl_start_out& reply, const Price& price) {
    pay(price);
    UserData& user = *UserData::sharedInstance();
    user.addYXB(reply.silver_gain);
    user.addNerve(reply.nerve_gain);
    post("USER_WORLD_BOSS_BTL_START_NOTE", reply);
}

static void userWorldBossBTLOverCbk(const cli_user_world_boss_btl_over_out& reply) {
    UserData& user = *UserData::sharedInstance();
    user.addYXB(reply.silver_gain);
    user.addPrestige(reply.prestige_gain);
    post("USER_WORLD_BOSS_BTL_OVER_NOTE", reply);
}

static bool isAtBoss() {
    const u32 place = UserData::sharedInstance()->getCurCommunityID();
    return place == UserData::worldBossMap || place == UserData::guildBossMap;
}

// His prize is a gift box, of which a system message tells him only elsewhere.
static void userWorldBossOverNotiCbk(const cli_user_world_boss_over_noti_out& news) {
    if (news.own_harm != 0 && isAtBoss()) ++UserDataEx::shareInstance()->giftBoxes;
    post("HAS_DAILY_NOTE");
    post("USER_WORLD_BOSS_OVER_NOTI_NOTE", news);
}

static void leaveBossMap() {
    UserData& user = *UserData::sharedInstance();
    if (!isAtBoss()) return;
    user.setCurCommunityID(user.prevMapId, UserData::inTown);
    networkHooks().enterCommunity();
}

static void userCheckWorldBossCbk(const cli_user_check_world_boss_out& reply) {
    // A ranking is there to be read, and who only looks stays where he is.
    if (reply.ranks.empty() && !reply.look_only) {
        if (reply.closed) leaveBossMap();
        else if (reply.boss_kind == BossKind::world || reply.boss_kind == BossKind::guild)
            networkHooks().enterWorldBossCommunity(reply.boss_kind);
    }
    post("USER_CHECK_WORLD_BOSS_NOTE", reply);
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
