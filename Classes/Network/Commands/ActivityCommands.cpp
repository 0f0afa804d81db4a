// The counters that the server keeps, the activities and their bulletin board, system messages, growth funds.
#include "Network/Messages/Activity.h"
#include "Network/Replies.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CommerceRules.h"
#include "TimerManager.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/FormatText.h"
#include "Utility/Saturating.h"
#include "engine/settings.h"

// Requests

int OnlineManager::getDailyEvent(u32 eventId, bool buyEnergy) {
    // buyEnergy is not a field of the request. It is handed over beside it and comes back as the
    // second parameter of getDailyEventCbk, where it decides which note is posted.
    return sendDataToOnline(Cmd::getDailyEvent, {.event_id = eventId}, buyEnergy);
}

int OnlineManager::getEventCountToOnline(u32 eventId, bool buyEnergy) {
    return sendDataToOnline(Cmd::getEventCount, {.event_id = eventId}, buyEnergy);
}

int OnlineManager::userGetActivityInfo(const List<u32>& activityIds) {
    return sendDataToOnline(Cmd::getActivityTimes, {.activity_ids = activityIds});
}

int OnlineManager::userGetActivityBulletinInfo() { return sendDataToOnline(Cmd::getBulletinHeads); }

int OnlineManager::userGetOneActivityBulletinInfo(u32 bulletinId) {
    return sendDataToOnline(Cmd::getBulletin, {.bulletin_id = bulletinId});
}

int OnlineManager::userGetActivityBulletinInfoList(u32 value) {
    return sendDataToOnline(Cmd::getBulletins, {.value = value});
}

int OnlineManager::userGetActivityMsgLog(u32 value) {
    return sendDataToOnline(Cmd::getActivityLog, {.value = value});
}

int OnlineManager::userSysMsgNoti() { return sendDataToOnline(Cmd::systemMessages); }

int OnlineManager::userSetReadSysMsg(u32 msgId) {
    return sendDataToOnline(Cmd::readSystemMessage, {.msg_id = msgId});
}

int OnlineManager::userBuyFundWithType(u32 fundType) {
    // The type goes out in the request and is also kept beside it, because the reply has no body
    // and userBuyFundCbk could not know otherwise which fund was bought.
    return sendDataToOnline(Cmd::buyFund, {.fund_type = fundType}, fundType);
}

// Counters

namespace {

// A counter that is only passed on to its panel.
struct Counter {
    // Decides the type that travels with the note: the complete reply, or its `value` as an int.
    // The receiver has to read the same type, so changing this for a row means changing its panel
    // too.
    enum Payload { wholeReply, valueAlone };

    u32 id;
    const char* note;
    Payload payload = wholeReply;
};

constexpr Counter dailyCounters[] = {
    {DailyEvent::prestigeChallenges, "GET_PRESTIGE_CHALLENGE_COUNT"},
    {DailyEvent::hammerPurchases, "GET_BUY_HAMMER_COUNT_TIMES_NOTE", Counter::valueAlone},
};

// Apart from the daily ones, as the two commands share a reply class but not their counters. An id
// that stands only in the other table is logged here and not posted.
constexpr Counter eventCounters[] = {
    {DailyEvent::invitations, "GET_BONUS_INVITE_NOTE"},
    {DailyEvent::tripleRecharge, "FIRST_RECHARGE_X3_NOTE", Counter::valueAlone},
    {DailyEvent::titles, "GET_ALL_HEROTITLE_INFO"},
    {DailyEvent::titlePrize, "GET_HEROTITLE_PRIZE_INFO"},
    {DailyEvent::chaosPrize, "GET_CHAOS_PRIZE_INFO"},
    {DailyEvent::moneyTreeShakes, "GET_SHAKE_MONEY_COUNT_NOTE", Counter::valueAlone},
    {DailyEvent::diceThrows, "ACTIVITY_DICE_COUNT_NOTE", Counter::valueAlone},
    {DailyEvent::tutorialStep, "GET_TUTORIAL_STEP_INFO"},
    {DailyEvent::firstFollowerDraw, "TAKE_FOLLOWER_CARD_1_INFO"},
    {DailyEvent::secondFollowerDraw, "TAKE_FOLLOWER_CARD_2_INFO"},
    {DailyEvent::bookCollection, "UNIQUE_KUNG_FU_COLLECT"},
    {DailyEvent::tutorialStepEx, "GET_TUTORIAL_STEP_INFO_EX"},
};

} // namespace

static void
postCounter(std::span<const Counter> counters, const cli_user_get_daily_event_out& reply, bool buyEnergy) {
    // Both commands can bring this counter, and its note depends on the question and not on the id
    // alone, so it is settled before the tables are searched.
    if (reply.event_id == DailyEvent::energyPurchases)
        return post(buyEnergy ? "GET_AND_BUY_ENERY_COUNT" : "GET_ENERY_COUNT", int(reply.value));

    const auto counter = std::ranges::find(counters, reply.event_id, &Counter::id);
    if (counter == counters.end())
        return logLine("Counter %u has no line here, so nobody hears of it", reply.event_id);
    if (counter->payload == Counter::valueAlone) post(counter->note, int(reply.value));
    else post(counter->note, reply);
}

static void getDailyEventCbk(const cli_user_get_daily_event_out& reply, bool buyEnergy) {
    postCounter(dailyCounters, reply, buyEnergy);
}

// What the player's data has to remember is stored first and posted afterwards, so a panel that
// reads UserData on hearing the note finds the new values.
static void getEventCountToOnlineCbk(const cli_user_get_daily_event_out& reply, bool buyEnergy) {
    UserData& user = *UserData::sharedInstance();
    switch (reply.event_id) {
    case DailyEvent::secondRecharge:
        user.ex->secondRecharge = u8(reply.value);
        user.ex->secondRechargeGold = u16(reply.value_b);
        // Returns instead of breaking: this id has no row in eventCounters, and postCounter would
        // only log that nobody hears of it.
        return post("HAS_DAILY_NOTE");
    case DailyEvent::tripleRecharge:
        // The mask keeps other flags of the same field from being touched by the reply, and the
        // "or" means that bits can be set here but not cleared.
        user.ex->rechargeFlags |= reply.value & CommerceRules::tripleBits;
        break;
    case DailyEvent::energyPurchases:
        // Two numbers of one reply are used: value_b is stored here, while postCounter sends
        // `value` with the note.
        user.setBuyEneryCount(reply.value_b);
        break;
    case DailyEvent::titlePrize:
        user.ex->titlePrize = u8(reply.value);
        break;
    case DailyEvent::chaosPrize:
        user.ex->chaosPrize = u8(reply.value);
        break;
    case DailyEvent::invitations:
        user.ex->invite = reply.value;
        break;
    case DailyEvent::titles:
        user.hero->titleIndex = u8(reply.value);
        user.ex->titlesOwned = {reply.value_c, reply.value_b};
        post("ATTRBITECHANGE_NOTE"); // the one that he wore may have ended
        break;
    }
    postCounter(eventCounters, reply, buyEnergy);
}

// The town's dot for what the server has announced goes out with it.
static void userGetActivityInfoCbk(const cli_user_get_activity_info_out& reply, bool announced) {
    TimerManager& clock = *TimerManager::getInstance();
    // The time only moves forward. With 500 stored and windows that end at 300 and 900, it stays
    // 500 and then becomes 900, so the order of the windows does not matter. Without `announced`
    // the clock is left alone and the reply is merely posted.
    for (const activity_time_t& window : reply.activities)
        if (announced) clock.setActivityTime(std::max(clock.getActivityTime(), i32(window.end_time)));
    post("USER_GET_ACTIVITY_INFO_NOTE", reply);
}

// System messages

// It is kept on the device until the player has read it.
static void countUnread(const UserData& user, const sys_noti_info_t& message) {
    if (!hasSysMsgIcon(message.msg_type)) return; // nobody could ever read it
    const std::string key = user.settingsKey(formatText("msg_type_%d", i32(message.msg_type)));
    // Adds to what is stored, so 2 unread and a message with the value 3 make 5. The sum is formed
    // as a double because two large ints could overflow before the result is narrowed.
    Settings::setInt(key, truncated<i32>(double(Settings::getInt(key)) + message.value));
    Settings::flush();
}

static void userSysMsgNotiCbk(const cli_user_sys_msg_noti_out& reply) {
    UserData& user = *UserData::sharedInstance();
    UserDataEx& ex = *user.ex;
    for (const sys_noti_info_t& message : reply.messages) {
        switch (message.msg_type) {
        case SysMsg::giftsWaiting:
            ex.giftBoxes = saturatingSum(ex.giftBoxes, message.value);
            post("HAS_DAILY_NOTE");
            break;
        case SysMsg::tripleBonusUsed:
            // Shifts the value up to its place: 1 sets the bit firstTripleUsed, 2 the one after
            // it. The same message twice changes nothing.
            ex.rechargeFlags |= message.value << CommerceRules::firstTripleUsed;
            post("FIRST_RECHARGE_X3_NOTE");
            break;
        case SysMsg::rechargedToday:
            // Unlike the case above this one can also clear its bit, when the value is 0. Any
            // other value counts as 1.
            setBitField(ex.rechargeFlags, CommerceRules::paidToday, 1, message.value != 0);
            post("DAILY_RECHARGE_NOTE");
            break;
        default:
            // Only kinds without a case of their own are counted as unread; the three above change
            // the player's data instead.
            countUnread(user, message);
        }
    }
    // Posted once after the loop, when all messages of the reply have been stored and counted.
    post("USER_SYS_MSG_NOTE", reply);
    OnlineManager::sharedManager()->answerNotice();
}

static void userBuyFundCbk(const no_body&, u32 fundType) {
    using namespace CommerceRules;
    UserDataEx& ex = *UserDataEx::shareInstance();
    // Any type that is not the level fund's is booked as the freshman fund, both in its price and
    // in the time that is set.
    const bool byLevel = fundType == levelFund.type;
    applyCost(ItemId::gold, (byLevel ? levelFund : freshmanFund).price);
    (byLevel ? ex.levelFund : ex.freshFundTime) = ex.serverTime;
    post("HAS_DAILY_NOTE");
    post("USER_BUY_FUND_SUCC");
}

// A handler with a second parameter receives what its request handed over beside the message, so
// the types on both sides must agree.
static const Replies activityReplies = {
    handled(Cmd::getDailyEvent, getDailyEventCbk, checked),
    handled(Cmd::getEventCount, getEventCountToOnlineCbk, checked),
    handled(Cmd::getActivityTimes, userGetActivityInfoCbk),
    posted(Cmd::getBulletinHeads, "USER_GET_ACTIVITY_BULLETIN_INFO_NOTE"),
    posted(Cmd::getBulletin, "USER_GET_ONE_ACTIVITY_BULLETIN_INFO_NOTE"),
    posted(Cmd::getBulletins, "USER_GET_ONE_ACTIVITY_BULLETIN_INFO_LIST_NOTE", checked),
    posted(Cmd::getActivityLog, "GET_ACTIVITY_MSG_LOG", checked),
    handled(Cmd::systemMessages, userSysMsgNotiCbk),
    ignored(Cmd::readSystemMessage),
    handled(Cmd::buyFund, userBuyFundCbk),
};
