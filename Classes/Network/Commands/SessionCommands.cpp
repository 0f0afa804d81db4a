// Logging in, staying logged in, and the small matters of the account. A session goes: connect, login, its
// reply, then unasked the login extension, with which the player enters the town. A reconnect repeats all of
// it.
#include "Network/ChatLines.h"
#include "Network/Membership.h"
#include "Network/Messages/Session.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "Network/TaskLists.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TaskConfig.h"
#include "TimerManager.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/Saturating.h"
#include "engine/clock.h"
#include "engine/settings.h"
#include "engine/timers.h"
#include "platform/OcProxy.h"
#include "platform/SDKInterface.h"
#include "platform/TDInterface.h"
#include "platform/ThirdPlatform.h"

// Signs the player in and keeps his stored data in step with the server while he plays. The login
// reply fills in player, hero and wealth and sets loginReplySeen; the extension after it fills in
// tasks, rewards and events, and finds in that flag whether to enter the town or return to a
// battle. A timer started by the login reply sends keep-alives, whose answers bring the server's
// time and, when the day has changed, ask for the extension again. The other replies update a
// small part of the same data or only post an event.
static constexpr double heartbeatSeconds = 30;

// Whether the next extension completes a login, or brings a new day.
static bool loginReplySeen = false;

static int noticesAnswered = 0; // since the last heartbeat

// Requests

static session_t sessionAt(u32 stamp) {
    session_t session = {.stamp = stamp};
    const std::string token = hex2str(UserData::sharedInstance()->sessionToken);
    // The smaller of the two sizes bounds the copy: a token longer than the field is cut, and a
    // shorter one leaves the rest of the field as it was initialised.
    std::copy_n(token.begin(), std::min(token.size(), session.token.size()), session.token.begin());
    return session;
}

int OnlineManager::userLoginToOnline(u32 zoneId, u32 roleId, u16 roleType, std::string_view nickname) {
    UserData* const user = UserData::sharedInstance();
    // Kept before the reply comes, because storePlayer reads it there: 0 means that the role was
    // still to be created, and the reply's id then takes its place.
    user->loginRoleId = roleId;

    // Read once, so that login_time and the stamp within the session are the same second even if
    // the clock moves on between them.
    const u32 now = Clock::now();
    const UserToken device = OcProxy::Inst()->getUserToken();
    return sendDataToOnline(Cmd::login,
                            {.login_time = now,
                             .session = sessionAt(now),
                             .zone_id = zoneId,
                             .role_id = roleId,
                             .role_type = roleType,
                             .platform_id = u8(ThirdPlatform::LoginPlatformId()),
                             .nickname = nickname,
                             .sdk_account_id = user->sdkAccountId,
                             .channel_id = device.channelId,
                             .access_token = device.accessToken,
                             .mac = device.mac,
                             .imei = device.imei,
                             .open_id = ThirdPlatform::LoginOpenId()});
}

// The extension follows a login unasked, so this is sent only when a keep-alive shows that the day
// has changed.
int OnlineManager::userLoginExToOnline() { return sendDataToOnline(Cmd::loginEx); }

void OnlineManager::beginHeartbeat() {
    scheduleFree(this, &OnlineManager::heartbeat, every(heartbeatSeconds));
}

// A user id of 0 means that no login has been answered yet, and then nothing is sent. The timer
// and answerNotice both go through here, so neither has to check it.
static void keepAlive() {
    if (UserData::sharedInstance()->userId != 0)
        OnlineManager::sharedManager()->sendDataToOnline(Cmd::keepAlive);
}

void OnlineManager::heartbeat() {
    // Each heartbeat opens a new allowance of answers. The login's reply also calls this directly,
    // so that the first keep-alive does not wait out the 30 seconds.
    noticesAnswered = 0;
    keepAlive();
}

// At once, so that the server need not tell it again. But some tell one with each keep-alive.
void OnlineManager::answerNotice() {
    // The count is compared before it is raised: the first five notices see 0 to 4 and are
    // answered, the sixth sees 5 and is not. Without a limit, a server that sends a notice with
    // each keep-alive would be answered without end; so it gets at most five answers between two
    // heartbeats.
    constexpr int mostAnswers = 5;
    if (noticesAnswered++ < mostAnswers) keepAlive();
}

// Brings wealth, experience and bag size up to date without a new login; getUserAttrToOnlineCbk
// takes the answer.
int OnlineManager::getUserAttrToOnline() { return sendDataToOnline(Cmd::getAttributes); }

// Asked after every login extension, since its answer is what reports the role to the platform's
// SDK.
int OnlineManager::getCreateRoleTime() { return sendDataToOnline(Cmd::getCreateRoleTime); }

int OnlineManager::userAskForChangeUserName(std::string_view nickname) {
    // The name goes along twice: in the request for the server, and as a string of its own for
    // userAskForChangeUserNameCbk, because the reply has no body to read it from. A view could
    // outlive the caller's text, hence the copy.
    return sendDataToOnline(Cmd::changeNick, {.nickname = nickname}, std::string(nickname));
}

int OnlineManager::userAddFeedback(u32 clientVersion,
                                   std::string_view contact,
                                   u32 kind,
                                   std::string_view text) {
    return sendDataToOnline(Cmd::addFeedback,
                            {.version = clientVersion, .contact = contact, .kind = kind, .text = text});
}

int OnlineManager::userGetFeedback() { return sendDataToOnline(Cmd::getFeedback); }

int OnlineManager::userBindOpenId(std::string_view first, std::string_view second) {
    return sendDataToOnline(Cmd::bindOpenId, {.id_text_1 = first, .id_text_2 = second});
}

// The login's reply

// Some servers answer with the last map that they were told of: a boss's, or none.
static u32 townOf(const UserData& user, u32 mapId) {
    constexpr u32 firstTown = 1;
    // The server's map is tried first, then the town saved in the settings, and the first one that
    // is below the world boss's map and has a configuration wins. A negative setting fails too, as
    // the cast makes 4294967295 of -1. If neither will do, he starts in town 1.
    for (const u32 id : {mapId, u32(Settings::getInt(user.settingsKey("town")))})
        if (id < UserData::worldBossMap && GameData::getCmdMapConf(id)) return id;
    return firstTown;
}

// Everything about the player himself, with his place, guild and counters. It runs before
// storeHero and storeWealth, and on a reconnect it has to tell what the game still knows from what
// the reply knows better.
static void storePlayer(UserData& user, const cli_user_login_out& reply) {
    user.userId = reply.user_id;
    if (user.loginRoleId == 0) user.loginRoleId = reply.user_id; // a new role: a reconnect must find it
    user.nickname = reply.nickname.str();
    user.shownExp = reply.exp;
    user.loginExtra = reply.login_extra;
    user.inviteCodeUsed = reply.friend_tab_flag;
    user.swordState = reply.sword_state;
    user.bagUsed = reply.bag_used;
    user.bagCapacity = reply.bag_capacity;
    const bool hasJustBegun = user.curMapId == 0; // else the game knows better whether he is at a boss
    // A mark left by the running game counts in any case, but the reply's map only while curMapId
    // is 0, that is, when no map has been entered yet.
    const bool wasAtGuildBoss =
        user.guildBossMark || (hasJustBegun && reply.map_id == UserData::guildBossMap);
    const bool wasAtWorldBoss =
        user.worldBossMark || (hasJustBegun && (reply.in_boss_map || reply.map_id == UserData::worldBossMap));
    // The guild's boss goes before the world's, and needs a guild. With both marks set and a
    // guild_id of 0 he is put in town, not at the world boss, since the last case also requires
    // that he was not at the guild's.
    user.setCurCommunityID(townOf(user, reply.map_id),
                           wasAtGuildBoss && reply.guild_id != 0 ? UserData::atGuildBoss
                           : wasAtWorldBoss && !wasAtGuildBoss   ? UserData::atWorldBoss
                                                                 : UserData::inTown);

    renewMembership(reply.guild_id, reply.guild_name.str(), reply.guild_post, reply.guild_apply);

    UserDataEx& ex = *user.ex;
    ex.contribution = reply.guild_contribution;
    ex.followers = reply.followers;
    // The exchange stores the new key and hands back the old one. For the same hero they are equal
    // and the block is skipped, so a reconnect keeps his washing and training results that still
    // wait for a decision; another hero must not inherit them.
    if (const std::string hero = user.settingsKey(""); std::exchange(ex.lastHero, hero) != hero) {
        // The level is worked out from the reply's experience, because storeHero has not yet given
        // it to the hero.
        ex.celebratedLevel = GameData::getLV(reply.exp); // he has come as he is
        user.washed = {};
        user.trained.reset();
    }
    ex.loginTime = Clock::now();
}

static void storeHero(HeroData& hero, const cli_user_login_out& reply) {
    hero.roleId = reply.role_id;
    hero.unit.unitId = reply.role_id;
    hero.unit.name = reply.nickname.str();
    hero.setExp(reply.exp);
    hero.setInForceExp(reply.inforce_exp);
    hero.setNerveLevel(reply.nerve_level);
    hero.trainAttribute = {.hp = reply.trained_hp,
                           .outAttack = reply.trained_out_attack,
                           .outDefence = reply.trained_out_defence,
                           .inAttack = reply.trained_in_attack,
                           .inDefence = reply.trained_in_defence,
                           .toughness = reply.trained_toughness};
    hero.swordLevel = reply.sword_level;
    hero.swordStars = reply.sword_value;
    hero.swordStrengthen = reply.sword_strengthen;
    hero.guildSkillBits = reply.guild_skill_bits;
    hero.skills[0] = reply.skill_slot_0;
    // Slot 0 has a field of its own in the reply, so the others move up by one: reply.skills[0]
    // lands in hero.skills[1]. The hero's array must therefore have room for one more than the
    // reply's.
    std::ranges::copy(reply.skills, hero.skills.begin() + 1);
    hero.passiveLevels = reply.passive_levels;
    std::ranges::copy(reply.star_stones, hero.starStones.begin());
    hero.sumAllUnionSkillAttributes();

    for (const package_book_t& book : reply.books) hero.addUniqueKungFuItem(book);
    for (const package_equipment_t& piece : reply.equipment) hero.addEquipItem(piece);
}

// The reply brings totals and not changes, so each value is set outright, and nothing here is
// applied as a cost or a reward.
static void storeWealth(UserData& user, const cli_user_login_out& reply) {
    user.setyxb(reply.silver);
    user.setGold(reply.gold);
    user.setPower(reply.power);
    user.setPrestige(reply.prestige);
    user.setNerveValue(reply.nerve_value);
    user.setStarStoneExp(reply.star_stone_exp);
    user.setredHearts(reply.red_hearts);
    user.setMaxEnery(reply.max_energy);
    user.setEneryTime(reply.energy_countdown);
    user.setEnery(reply.energy);
    user.setCostGold(reply.cost_gold);
    user.resetBuyGold(reply.buy_gold);
    user.setBuyGoldSpec(reply.buy_gold_spec); // and with it the VIP level
}

static void userLoginToOnlineCbk(const cli_user_login_out& reply) {
    OnlineManager& online = *OnlineManager::sharedManager();
    UserData& user = *UserData::sharedInstance();

    online.beginHeartbeat();
    // Has to come before the three stores below, which write into the data that it has reset.
    user.resetData(reply.user_id);

    // Wealth comes last: it is announced, and whoever listens finds a whole player.
    storePlayer(user, reply);
    storeHero(*user.hero, reply);
    // Must follow storeHero, which has just set trainAttribute from the server. If the values
    // before training had 100 hp and the server now says 120, the result was accepted and is
    // dropped; if it still says 100, the choice stays open.
    if (user.trained && user.trained->before != user.hero->trainAttribute)
        user.trained.reset(); // he has kept it, and only that reply was lost
    storeWealth(user, reply);

    loadChatLines();

    // Set only here and cleared by the next extension, which thereby knows that it belongs to a
    // login.
    loginReplySeen = true;
    online.setInLoginUI(false);
    networkHooks().removeBox(MessageBox::connectionLost); // a request has connected again before he answered
    ThirdPlatform::getInstance()->onTarnixServerLoginSucc();

    post("NEW_LINE_NOTE"); // his team and whom he saw in the street are gone with the one before
    if (reply.raid_running) online.userGetRoundsBattle();
    else user.ex->endRaid(); // also when the reply to his stop was lost
    online.userGetMaxMissionList();
    // Needs the user id that storePlayer has set, as keepAlive sends nothing without one.
    online.heartbeat();
    online.userGetPackageToOnline();
}

// The login extension

static void storeTasks(UserDataEx& ex, const cli_user_login_ex_out& reply) {
    setTasks(reply.tasks);
    // The comparison is by value even where the two types differ in sign. An id beyond the last
    // main task that the configuration knows is not taken over, and the former one stays.
    if (std::cmp_less_equal(reply.last_main_task, TaskConfig_t::lastMainLineId))
        ex.lastMainTask = reply.last_main_task;
    ex.wantedRefresh = reply.wanted_refresh;
    setWantedTasks(reply.wanted);
}

static void storeRewards(UserDataEx& ex, const cli_user_login_ex_out& reply) {
    ex.luckyDialCount = reply.lucky_dial_count;
    ex.loginBonus = reply.login_bonus;
    ex.bonusWindow = reply.bonus_window;
    ex.rechargeActivity = reply.recharge_activity;
    ex.consumeActivity = reply.consume_activity;
    ex.setDailyShare(reply.daily_share);
    ex.valueList = reply.values;
    ex.lastLoginDate = reply.last_login_date;
    ex.bookedBits = reply.booked_bits;
    ex.bookedClaimed = reply.booked_claimed;
    ex.vipSalary = reply.vip_salary;
    ex.vipGiftClaimed = reply.vip_gift_claimed;
    ex.rechargeFlags = reply.recharge_flags;
    ex.daily = reply.daily;
    ex.moneyTree.fill(reply.money_tree); // every shake brings prestige
    ex.openDay = reply.target_day;
    ex.newTarget = reply.new_target;
    ex.openServer = reply.open_server_window;
    ex.levelClaimed = reply.sealed_level_claimed;
    ex.fightClaimed = reply.sealed_fight_claimed;
    ex.fairy = reply.worship;
    ex.invite = reply.invite;
    // Bit 0 of the flags can only say that there is something, not how much. A count of 3 stays 3
    // with or without the bit, and a count of 0 becomes 1 with it.
    ex.unreadFriendMessages = std::max(ex.unreadFriendMessages, reply.flags & 1); // it may know of more
    ex.giftBoxes = reply.sealed_extra;
    ex.helpClaimed = reply.help_award_claimed;
    ex.activityCounters = reply.activity_counters;
    ex.limitShop = reply.limited_shop;
    // Without exactly two values both counts keep what they had. The hammers are afterwards
    // counted on by the replies to buying them and to breaking jars.
    if (reply.pair.size() == 2) {
        ex.wantedAcceptsLeft = reply.pair[0];
        ex.hammerCount = reply.pair[1];
    }
}

// Takes the nested block of the same reply. The block's active title, double experience time,
// energy purchases and tutorial values are not stored here but by the caller, since they belong to
// other objects.
static void storeExtension(UserDataEx& ex, const login_extension_t& block) {
    ex.weekLogin = block.sealed_login_bits;
    ex.normalStarClaimed = block.normal_star_claimed;
    ex.hardStarClaimed = block.hard_star_claimed;
    ex.setExEventFlag(block.ex_event_flag);
    ex.treasureBowl = block.treasure_bowl;
    ex.donationsToday = block.guild_donations_today;
    ex.prayCount = block.pray_count;
    ex.freshFundTime = block.freshman_fund_time;
    ex.freshFundClaimed = block.freshman_fund_claimed;
    ex.levelFund = block.level_fund_bought;
    ex.levelFundClaimed = block.level_fund_claimed;
    ex.bonusItem = block.bonus_item;
    ex.blueVipLevelGifts = block.blue_vip_level_gifts;
    ex.blueVipGot = {block.newbie_gift_got, block.daily_level_gift_got, block.daily_year_gift_got};
    ex.secondRecharge = block.second_recharge_state;
    ex.secondRechargeGold = block.second_recharge_value;
    ex.recommendFlags = block.recommendation_rewards;
    ex.giveVip = block.give_vip;
    ex.gratitude = block.triple_first_recharge;
    ex.weekTarget = block.week_targets;
    ex.titlesOwned = block.hero_title_values;
    ex.titlePrize = block.title_prize_state;
    ex.chaosPrize = block.chaos_prize_state;
}

static void completeLogin() {
    // There may be no battle at all, so the pointer is tested first. One that lost its connection
    // before its result came is told to go on; in every other case the login ends in the usual
    // way.
    const auto battle = networkHooks().battle();
    if (battle && battle->disconnected && !battle->resultReceived) post("BATTLERECONNECT_NOTE");
    else networkHooks().loginToOnlineSucc();
}

// Runs with every extension, thus also on a new day, and after the hero has been stored, so that
// the level reported is the current one.
static void reportLogin(const UserData& user) {
    logLine(
        "accountid_sdk:%s, accountid:%d, userid:%d", user.sdkAccountId.c_str(), user.accountId, user.userId);
    TDInterface* const analytics = TDInterface::getInstance();
    analytics->setAccount(std::to_string(user.userId));
    analytics->setAccountName(user.nickname);
    analytics->setLevel(user.hero->getLV());
    analytics->setGameServer(std::to_string(user.zoneId));
}

static void userLoginExToOnlineCbk(const cli_user_login_ex_out& reply) {
    UserData& user = *UserData::sharedInstance();
    const login_extension_t& block = reply.extension;

    // What he has looked at is no news again each time that the server sends this.
    const bool isNewDay = Clock::midnight(user.ex->dayToldAt) != Clock::midnight(user.ex->serverTime);
    if (isNewDay) user.ex->foreshowKnown = 0;
    // Bit 1 is taken over at a login or on a new day. Otherwise the present value stays, which the
    // player may have changed by looking.
    if (isNewDay || loginReplySeen) user.ex->friendRequests = reply.flags & 2;
    user.ex->dayToldAt = user.ex->serverTime;
    storeTasks(*user.ex, reply);
    storeRewards(*user.ex, reply);
    storeExtension(*user.ex, block);
    user.hero->titleIndex = block.active_title;
    post("ATTRBITECHANGE_NOTE"); // what he did may have counted though its reply was lost
    networkHooks().resetRecharge(reply.recharge_reset);
    TimerManager::getInstance()->synchTime(
        reply.online_bonus_timer, reply.online_bonus_id, reply.lucky_dial_id, block.double_exp_timer);
    user.setBuyEneryCount(block.energy_purchases);

    post("FIRST_RECHARGE_X3_NOTE");
    if (!networkHooks().isInTown()) // else a lesson may be under way
        networkHooks().loadTutorialValues(block.tutorial_words, block.tutorial_bytes);
    post("UPDATE_TASK_LIST_NOTE");
    post("HAS_DAILY_NOTE");

    // A new day and a lost connection leave the player where he is, with all that is open. Whatever shows him
    // more than this reply has brought asks for it again.
    if (std::exchange(loginReplySeen, false)) completeLogin();
    post("RENEW_NOTE");
    OnlineManager::sharedManager()->getCreateRoleTime();
    reportLogin(user);
}

// The other replies

static void userKeepAliveCbk(const cli_user_keep_alive_out& reply) {
    TimerManager::getInstance()->synchServerTime(reply.server_time);

    // A reference, so that the first keep-alive can store its time directly. A later day is not
    // stored here: each further keep-alive asks again until the extension's reply moves dayToldAt
    // on.
    u32& toldAt = UserDataEx::shareInstance()->dayToldAt;
    if (toldAt == 0) toldAt = reply.server_time;
    else if (Clock::midnight(toldAt) != Clock::midnight(reply.server_time))
        OnlineManager::sharedManager()->userLoginExToOnline(); // until it is answered
    post("KEEP_ALIVE_NOTE");
}

static void getUserAttrToOnlineCbk(const cli_user_get_attr_item_out& reply) {
    UserData& user = *UserData::sharedInstance();
    user.setyxb(reply.silver);
    // Only a gain goes through addExp, and as a difference: 1500 from the server against 1200 held
    // adds 300. An equal or lower total is simply set.
    if (reply.exp > user.hero->getExp())
        user.hero->addExp(reply.exp - user.hero->getExp()); // perhaps a level
    else user.hero->setExp(reply.exp);
    // Subtracted as doubles, so that a smaller total gives a negative step and does not wrap
    // round: 80 against 100 held adds -20.
    user.addGold(truncated<int>(double(reply.gold) - user.getGold())); // so that less counts as spent
    user.setGold(reply.gold);                                          // also beyond what one step can add
    user.setPower(reply.power);
    user.setNerveValue(reply.nerve_value);
    user.setEnery(reply.energy);
    user.setEneryTime(reply.energy_countdown);
    user.setredHearts(reply.red_hearts);
    user.bagUsed = reply.bag_used;
    user.bagCapacity = reply.bag_capacity;
}

static void getCreateRoleTimeCbk(const cli_get_create_role_time_out& reply) {
    UserDataEx::shareInstance()->roleCreateTime = reply.creation_time;
    SDKInterface* const sdk = SDKInterface::getInstance();
    // Equal times mark a role that has just been created. The SDK then hears of both events, the
    // creation first; for an older role it hears only of the entry.
    if (reply.creation_time == reply.reference_time) sdk->submitLoginGameRole(SDKInterface::roleCreated);
    sdk->submitLoginGameRole(SDKInterface::roleEntered);
}

static void userAskForChangeUserNameCbk(const no_body&, const std::string& name) {
    if (name.empty()) return; // nobody has asked
    UserData& user = *UserData::sharedInstance();
    // The name is held both by the player and by his hero's unit, and both must change before the
    // events are posted, or a listener could still show the old one.
    user.nickname = name;
    user.hero->unit.name = name;
    post("MESSAGE_FOR_CHANGE_NAME", name);
    post("CHANGE_NAME_SUCCESS");
    OnlineManager::sharedManager()->userGetPackageToOnline(); // it has cost a card
}

// Ties each command's reply to a callback above or straight to an event's name. What a request
// passes to sendDataToOnline after its body, as with changeNick, reaches the callback as its
// second parameter.
static const Replies sessionReplies = {
    handled(Cmd::login, userLoginToOnlineCbk),
    handled(Cmd::loginEx, userLoginExToOnlineCbk, checked),
    handled(Cmd::keepAlive, userKeepAliveCbk),
    handled(Cmd::kicked, [] { OnlineManager::sharedManager()->kickUserOfflineCbk(); }),
    handled(Cmd::getAttributes, getUserAttrToOnlineCbk, checked),
    handled(Cmd::getCreateRoleTime, getCreateRoleTimeCbk),
    handled(Cmd::changeNick, userAskForChangeUserNameCbk),
    signalled(Cmd::addFeedback, "USER_ADD_FEEDBACK_NOTE"),
    posted(Cmd::getFeedback, "USER_GET_FEEDBACK_NOTE", checked),
    posted(Cmd::bindOpenId, "BIND_ID_OK_NOTE"),
};
