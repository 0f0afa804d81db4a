// Friends: the lists, invitations and red hearts; and what friends do with each other, which is to fight, to
// touch and to give energy.
#include "HelpUtility.h"
#include "Network/ChatLines.h"
#include "Network/Messages/Arena.h"
#include "Network/Messages/Friend.h"
#include "Network/Replies.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/MissionRules.h"
#include "Rules/WelfareRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/CommonUtility.h"
#include "Utility/Saturating.h"

// Lists and invitations

int OnlineManager::userGetFriendListToOnline(u32 listKind) {
    // The kind goes out in the request and is also kept as the context of the call, which
    // userGetFriendListToOnlineCbk gets as its second argument once the list arrives.
    return sendDataToOnline(Cmd::getFriends, {.list_kind = listKind}, listKind);
}

// The flag doubles as the kind of list: false is sent as 0 and true as 1. It also waits as a bool
// context, since the reply has no body and userAddFriendToOnlineCbk must still say which list was
// meant.
int OnlineManager::userAddFriendToOnline(u32 zoneId, u32 targetId, bool black) {
    return sendDataToOnline(
        Cmd::addFriend, {.target_id = targetId, .zone_id = zoneId, .list_kind = black}, black);
}

// No context is kept here, unlike in userAddFriendToOnline: the route for this command merely
// names a note and has no handler that could take one.
int OnlineManager::userDelFriendToOnline(u32 zoneId, u32 targetId, bool black) {
    return sendDataToOnline(Cmd::removeFriend,
                            {.target_id = targetId, .zone_id = zoneId, .list_kind = black});
}

int OnlineManager::userDealFriendRequestToOnline(u32 userId, bool accept) {
    // A single answer travels as a list of one id, because the command takes many at once;
    // userRefuseFriendRequest sends a whole list through the same command.
    return sendDataToOnline(Cmd::answerFriendRequests, {.accept = accept, .user_ids = {userId}});
}

int OnlineManager::userRefuseFriendRequest(const List<u32>& userIds) {
    return sendDataToOnline(Cmd::answerFriendRequests, {.accept = false, .user_ids = userIds});
}

int OnlineManager::userFindUserFromNickToOnline(std::string_view nick) {
    return sendDataToOnline(Cmd::findUser, {.nick = nick});
}

int OnlineManager::userInviteInfo() { return sendDataToOnline(Cmd::getInviteInfo); }

int OnlineManager::userByInviteCode(u32 inviteId) {
    return sendDataToOnline(Cmd::enterInviteCode, {.invite_id = inviteId});
}

int OnlineManager::useraddFriendListCode(const List<add_friend_info_t>& players) {
    const UserData& user = *UserData::sharedInstance();
    // The bracket is worked out as the request leaves, from the level and flags of that moment,
    // and waits as the context. Were it worked out on the reply, a level gained in between could
    // mark a different bracket.
    return sendDataToOnline(Cmd::addFriends,
                            {.players = players},
                            WelfareRules::openFriendBracket(user.hero->getLV(), user.ex->recommendFlags));
}

int OnlineManager::userBuyRedHeart() {
    return sendDataToOnline(Cmd::buyRedHearts, {.amount = MissionRules::redHeartsPrice});
}

// Fights, touches and gifts

int OnlineManager::userGetMaxFightRole(std::string_view openId) {
    return sendDataToOnline(Cmd::getStrongestRole, {.open_id = OpenIdText(openId)});
}

int OnlineManager::userStartFriendFight(u32 accountId, u32 userId) {
    // The fight point is read at the moment of the request, so it must be up to date in the hero
    // before this is called.
    const u32 fightPoint = UserData::sharedInstance()->hero->getFightPoint();
    return sendDataToOnline(Cmd::startFriendFight,
                            {.account_id = accountId, .user_id = userId, .fight_point = fightPoint});
}

int OnlineManager::userFinishedFriendFight(u32 result, u32 target) {
    return sendDataToOnline(Cmd::endFriendFight, {.result = result, .target = target});
}

int OnlineManager::userTouchFriendForBouns(u32 accountId, u32 userId) {
    return sendDataToOnline(Cmd::touchFriend, {.account_id = accountId, .user_id = userId});
}

int OnlineManager::userSendEnergyToQQFriend(u32 accountId) {
    return sendDataToOnline(Cmd::sendEnergy, {.account_id = accountId});
}

int OnlineManager::userGetEnergyByQQFriend(
    u32 msgId, u8 msgKind, u8 friendKind, u16 platformGifts, u16 gameGifts) {
    return sendDataToOnline(Cmd::collectEnergy,
                            {.msg_id = msgId,
                             .msg_kind = msgKind,
                             .friend_kind = friendKind,
                             .platform_gifts = platformGifts,
                             .game_gifts = gameGifts});
}

int OnlineManager::userGetFriendMsgCnt() { return sendDataToOnline(Cmd::countFriendMessages); }

int OnlineManager::userGetFriendMsgList() { return sendDataToOnline(Cmd::getFriendMessages); }

int OnlineManager::userGetSendEnergyList() { return sendDataToOnline(Cmd::getEnergySent); }

// Replies

// The lines are filed here, and once, however many panels hear of the list.
static void userGetFriendListToOnlineCbk(const cli_user_get_friend_list_out& reply, u32 listKind) {
    for (const friend_info_t& entry : reply.friends) addOfflineLines(entry);
    // The reply is rebuilt with the kind that was asked for, so that a listener can tell the lists
    // apart. Both values are given by position, friends first and kind second. The offline lines
    // are already filed when the note goes out.
    post("GET_FRIEND_LIST_NOTE", cli_user_get_friend_list_out{reply.friends, listKind});
}

static void userAddFriendToOnlineCbk(const no_body&, bool black) { post("ADD_FRIEND_NOTE", black); }

static void userByInviteCodeCbk(const cli_user_by_invite_code_out& reply) {
    // The result field is used as the amount of gold here, not as a success code: a result of 50
    // is a reward of 50.
    applyReward(ItemId::gold, reply.result);
    UserData::sharedInstance()->inviteCodeUsed = 1;
    post("USER_BY_INVITE_CODE_NOTE", reply);
}

// The first time in each bracket of levels brings a reward, which comes with the attributes.
static void useraddFriendListCodeCbk(const no_body&, std::optional<u32> bracket) {
    // An empty bracket means that this request earned nothing: the flags stay as they are, no
    // attributes are fetched, and the note is posted all the same.
    if (bracket) {
        setBit(UserDataEx::shareInstance()->recommendFlags, *bracket);
        OnlineManager::sharedManager()->getUserAttrToOnline();
    }
    post("USER_BY_ADD_FRIEND_LIST_CMD");
}

static void userBuyRedHeartCbk(const cli_user_buy_red_heart_out& reply) {
    // The price is applied as a difference, whereas the hearts are set to the total in the reply.
    applyCost(ItemId::gold, reply.gold_cost);
    UserData::sharedInstance()->setredHearts(reply.red_hearts);
}

// The error route of startFriendFight. It posts the same note as a success but without the reply,
// so a listener must cope with both forms.
static void announceNoFriendFight() { post("USER_START_FRIEND_FIGHT_NOTE"); }

static void userFinishedFriendFightCbk(const cli_user_over_arena_battle_out& reply) {
    for (const auto& [id, count] : reply.gains) applyReward(id, count, RewardScope::battleRoles);
    post("USER_FINISHED_FRIEND_FIGHT_NOTE", reply);
}

static void userTouchFriendForBounsCbk(const cli_touch_friend_out& reply) {
    CommonUtility::addLocalItems(reply.gains);
    post("USER_GET_FRIEND_TOUCH_BONUS", reply);
}

static void userGetEnergyByQQFriendCbk(const cli_recv_friend_energy_out& reply) {
    // The multiplication is done in double and cut to an int only at the end, so that fractions
    // add up over several gifts. At half a point per gift, 5 gifts would make 2.5 and add 2.
    UserData::sharedInstance()->addEnery(truncated<int>(double(reply.count) * FriendList::energyPerGift));
    post("USER_RECV_FRIEND_ENERGY_NOTE", reply);
}

// Each command sent above has its route here. Where a handler takes a second argument, its type
// must match the context given to sendDataToOnline: u32 for getFriends, bool for addFriend, an
// optional u32 for addFriends. Change one side and the other must follow.
static const Replies friendReplies = {
    handled(Cmd::getFriends, userGetFriendListToOnlineCbk, checked),
    handled(Cmd::addFriend, userAddFriendToOnlineCbk),
    signalled(Cmd::removeFriend, "DEL_FRIEND_NOTE"),
    signalled(Cmd::answerFriendRequests, "DEAL_FRIEND_REQUEST_NOTE"),
    posted(Cmd::findUser, "FIND_USER_FROM_NICK_NOTE", checked),
    posted(Cmd::getInviteInfo, "INVITE_INFO_NOTE", checked),
    handled(Cmd::enterInviteCode, userByInviteCodeCbk, checked),
    handled(Cmd::addFriends, useraddFriendListCodeCbk),
    handled(Cmd::buyRedHearts, userBuyRedHeartCbk),

    posted(Cmd::getStrongestRole, "GET_USER_MAX_FIGHT_ROLE_NOTE"),
    posted(Cmd::startFriendFight, "USER_START_FRIEND_FIGHT_NOTE", checked).onError(announceNoFriendFight),
    handled(Cmd::endFriendFight, userFinishedFriendFightCbk, checked),
    handled(Cmd::touchFriend, userTouchFriendForBounsCbk, checked),
    signalled(Cmd::sendEnergy, "USER_SEND_ENEGY_TO_FRIEND_SUCC"),
    handled(Cmd::collectEnergy, userGetEnergyByQQFriendCbk),
    posted(Cmd::countFriendMessages, "USER_GET_FRIEND_MSG_CNT_NOTE"),
    posted(Cmd::getFriendMessages, "USER_FRIEND_MSG_LIST_NOTE"),
    posted(Cmd::getEnergySent, "USER_GET_SEND_ENERGY_LIST_NOTE"),
};
