// The caravan road: the player's own escort with its rewards, and the interception of others.
#include "Network/Messages/Activity.h"
#include "Network/Messages/Arena.h"
#include "Network/Messages/Escort.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "ResourcesManager/ItemConfig.h"
#include "Reward.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

// Requests

int OnlineManager::userChooseHorse() { return sendDataToOnline(Cmd::chooseHorse); }

int OnlineManager::userRefreshHorse(u32 mode) { return sendDataToOnline(Cmd::refreshHorse, {.mode = mode}); }

int OnlineManager::userGetEscortInfo(u32 more) {
    // The reply carries a more of its own, and its handler goes by that one to tell a further
    // batch from a fresh list.
    return sendDataToOnline(Cmd::getEscortRoad, {.more = more});
}

int OnlineManager::userEscortCombatInfo() { return sendDataToOnline(Cmd::getEscortReports); }

int OnlineManager::userStartKeapHorse(u32 targetId) {
    return sendDataToOnline(Cmd::startInterception, {.target_id = targetId});
}

int OnlineManager::userOverKeapHorse(u32 result, u32 target) {
    return sendDataToOnline(Cmd::endInterception, {.result = result, .target = target});
}

int OnlineManager::userGetEscortUserInfo(u32 userId) {
    return sendDataToOnline(Cmd::getEscortOwner, {.user_id = userId});
}

int OnlineManager::userStartEscort() { return sendDataToOnline(Cmd::startEscort); }

int OnlineManager::userEscortGift() { return sendDataToOnline(Cmd::claimEscortGift); }

int OnlineManager::userEscortExistsGift() { return sendDataToOnline(Cmd::getEscortGifts); }

// Replies

static void userRefreshHorseCbk(const cli_user_refresh_horse_out& reply) {
    applyCost(ItemId::gold, reply.gold_cost);
    post("USER_REFRESH_HORSE_NOTE", reply);
}

static void userGetEscortInfoCbk(const cli_user_get_escort_info_out& reply) {
    NetworkHooks& hooks = networkHooks();
    // A further batch is added to the caravans already on the road and ends here. Going on would
    // replace the list, post the note again and add the player's own caravan once more.
    if (reply.more) return hooks.increaseHorse(reply.caravans);

    // The fresh list must be set before the player's own caravan is added to it below.
    hooks.setHorse(reply.caravans);
    post("USER_GET_ESCORT_INFO_NOTE", reply);
    // With no seconds left there is no escort of the player's own to show. The note has been
    // posted by then, so panels hear of the list in both cases.
    if (reply.own_seconds == 0) return;

    const UserData& user = *UserData::sharedInstance();
    // The player's caravan is put together from two sources: the id and nickname are known here,
    // while its quality and remaining seconds come from the reply.
    hooks.addHorse({.user_id = user.userId,
                    .nick = user.nickname,
                    .quality = reply.own_quality,
                    .seconds_left = reply.own_seconds});
}

static void userStartEscortCbk() { post("USER_START_ESCORT_NOTE"); }

static void userEscortGiftCbk(const cli_user_escort_gift_out& reply) {
    // The message about the arrival is withdrawn first, since the gift it speaks of has now been
    // claimed.
    post("USER_REMOVE_SYS_MSG_NOTE", int(SysMsg::escortArrived));
    networkHooks().showRewardTip(reply.gains);
    // Gains of 500 silver and one other item add 500 to the silver here and leave the item alone.
    // Several silver entries would each be added.
    for (const item_unit_t& gain : reply.gains) // the other gains come with the bag
        if (gain.item_id == ItemId::silver) UserData::sharedInstance()->addYXB(gain.count);
    // Only the value 1 brings up the tip about the full bag; it comes after the reward tip and
    // does not hold back the silver.
    if (reply.bag_full == 1) networkHooks().showTip(LocalLanguage::getLocalString("bag_full_tip"));
}

// The interception and report replies change no data here and are passed straight to their notes.
// The refresh, the road and the gift need handlers, because they take gold, fill the road or add
// silver.
static const Replies escortReplies = {
    posted(Cmd::chooseHorse, "USER_CHOOSE_HORSE_NOTE"),
    handled(Cmd::refreshHorse, userRefreshHorseCbk),
    handled(Cmd::getEscortRoad, userGetEscortInfoCbk),
    posted(Cmd::getEscortReports, "USER_GET_ESCORT_COMBATINFO_NOTE"),
    posted(Cmd::startInterception, "USER_START_KEAP_HORSE_NOTE"),
    posted(Cmd::endInterception, "USER_END_KEAP_HORSE_NOTE"),
    posted(Cmd::getEscortOwner, "USER_GET_ESCORT_USERINFO_NOTE"),
    handled(Cmd::startEscort, userStartEscortCbk),
    handled(Cmd::claimEscortGift, userEscortGiftCbk),
    posted(Cmd::getEscortGifts, "USER_ESCORT_EXISTS_GIFT_NOTE"),
};
