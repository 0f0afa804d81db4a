// Followers: drawing, placing, raising and collecting them. The list is kept up to date here, before their
// panels hear of a change.
#include "HelpUtility.h"
#include "Network/AskCounts.h"
#include "Network/Messages/Follower.h"
#include "Network/Replies.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "Reward.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"

// Requests

int OnlineManager::userGetFollowerList() { return sendDataToOnline(Cmd::getFollowers); }

int OnlineManager::userFollowerDrawCard(u8 drawKind, u8 drawCount, item_unit_t price) {
    // Only a gold price fills gold_cost; any other leaves it at 0. The whole price is kept with
    // the request, so the handler can take it when the draw has succeeded.
    const u32 gold = price.item_id == ItemId::gold ? price.count : 0;
    return sendDataToOnline(
        Cmd::drawFollower, {.draw_kind = drawKind, .draw_count = drawCount, .gold_cost = gold}, Price{price});
}

int OnlineManager::userFollowerCollectReward(u32 atlasId, u32 awardIndex) {
    // The request is sent and also kept, because the handler needs the atlas and the award index
    // to mark what was claimed.
    const cli_user_follower_collect_reward_in request = {.atlas_id = atlasId, .award_index = awardIndex};
    return sendDataToOnline(Cmd::claimAtlasReward, request, request);
}

int OnlineManager::userFollowerOnBattle(bool on, u8 position, u32 followerId, u32 itemId) {
    // The reply to this command has no body, so the kept copy of the request is all that tells the
    // handler who was placed where.
    const cli_user_follower_on_battle_in request = {
        .on = on, .position = position, .follower_id = followerId, .item_id = itemId};
    return sendDataToOnline(Cmd::placeFollower, request, request);
}

int OnlineManager::userFollowerUpgrade(u32 followerId, u32 itemId, const List<follower_id_t>& materials) {
    // The materials are kept with the request: the handler removes them from the list once the
    // server has agreed, not before.
    return sendDataToOnline(Cmd::upgradeFollower,
                            {.follower_id = followerId, .item_id = itemId, .materials = materials},
                            materials);
}

int OnlineManager::userFollowerPromote(u32 followerId,
                                       u32 itemId,
                                       u32 materialFollowerId,
                                       u32 materialItemId) {
    return sendDataToOnline(Cmd::promoteFollower,
                            {.follower_id = followerId,
                             .item_id = itemId,
                             .material_follower_id = materialFollowerId,
                             .material_item_id = materialItemId},
                            materialFollowerId);
}

int OnlineManager::userFollowerUpgradeSkill(u32 followerId, u32 skillLevel) {
    return sendDataToOnline(Cmd::upgradeFollowerSkill,
                            {.follower_id = followerId, .skill_level = skillLevel});
}

int OnlineManager::userFollowercompose(u32 itemId, bool useWild) {
    return sendDataToOnline(Cmd::composeFollower, {.item_id = itemId, .use_wild = useWild});
}

int OnlineManager::userFollowGetAtlasInfo() { return sendDataToOnline(Cmd::getAtlas); }

int OnlineManager::userFollowerExchange(u32 targetId, u32 goldCost, const List<u32>& followerIds) {
    // The ids given away are kept for the handler, which removes them when the reply arrives.
    return sendDataToOnline(Cmd::exchangeFollowers,
                            {.target_id = targetId, .gold_cost = goldCost, .follower_ids = followerIds},
                            followerIds);
}

int OnlineManager::userDecomposeFollower(u32 first, u32 second) {
    return sendDataToOnline(Cmd::decomposeFollower, {.value_a = first, .value_b = second});
}

// Replies

static follower_info_t* findOwnFollower(u32 followerId) {
    // Gives a pointer into the list itself, so a change through it changes the follower. Use it
    // before followers are added or removed, as that may move the elements. An unknown id gives
    // null.
    auto& followers = UserDataEx::shareInstance()->followers;
    const auto found = std::ranges::find(followers, followerId, &follower_info_t::follower_id);
    return found == followers.end() ? nullptr : &*found;
}

static void refreshUserFollowerInfo(const follower_info_t& follower) {
    // Overwrites the whole record of a follower that is already in the list. One that is not there
    // is left out, not added.
    if (follower_info_t* const kept = findOwnFollower(follower.follower_id)) *kept = follower;
}

// Any follower may be one of those who fight or help, and so count for the hero's fight points.
static void announceFollowers() {
    post("ATTRBITECHANGE_NOTE");
    post("USER_FOLLOWER_REFRESH_CARD_LIST");
}

static void userGetFollowerListCbk(const cli_user_follower_get_list_out& reply) {
    // The list is rebuilt before the note goes out, so that listeners find the new followers.
    UserDataEx::shareInstance()->initFollowerList(reply.followers, reply.resources);
    post("USER_GET_FOLLOWER_LIST_NOTE", reply);
}

static void userFollowerDrawCardCbk(const cli_user_follower_draw_card_out& reply, const Price& price) {
    pay(price);
    // An id without an item class is left to the payment above. The ids that have one are taken
    // from the bag at once, so a second draw is not priced with an item that has just been spent.
    for (const auto& [id, count] : price) // the bag is on its way, and the next price cannot wait for it
        if (itemClassOf(id) != ItemClass::none) UserData::sharedInstance()->removeBagItemByID(int(id));
    // The drawn followers are not added from this reply; they come with the list that is asked for
    // here.
    OnlineManager::sharedManager()->userGetFollowerList();
    OnlineManager::sharedManager()->userGetPackageToOnline();
    post("USER_DRAW_CARD_SUCC", reply);
}

static void userFollowerCollectRewardCbk(const cli_user_follower_collect_reward_out& reply,
                                         const cli_user_follower_collect_reward_in& request) {
    if (const PartnerConf_t* const partner = GameData::getPartnerConf(request.atlas_id)) {
        // The claim is marked only if the atlas has a record and the index leads to a slot. The
        // rewards below are added in either case.
        if (const auto slot = LIB_FORMULA::get_atlas_slot(*partner, request.award_index))
            UserDataEx::shareInstance()->setAward(partner->ID, *slot);
    }
    CommonUtility::addLocalItems(reply.rewards);
    OnlineManager::sharedManager()->userGetPackageToOnline();
    post("USER_FOLLOWER_COLLECT_NOTE", reply);
}

static void userFollowerOnBattleCbk(const no_body&, const cli_user_follower_on_battle_in& request) {
    for (follower_info_t& follower : UserDataEx::shareInstance()->followers) {
        // The order of the two tests matters. If B is put at position 2 where A stands, A becomes
        // idle and B gets 2. If B stood there already, he is made idle by the first test and put
        // back by the second. Taking off needs the first test alone, so it goes by the position
        // and not by the follower.
        if (follower.position == request.position) follower.position = followerIdle;
        if (request.on && follower.follower_id == request.follower_id) follower.position = request.position;
    }
    announceFollowers();
    post("CMPPARNTER_CHANGE");
    post("USER_SETPOSITION_FOR_FOLLOWER_SUCC");
}

static void userFollowerUpgradeCbk(const cli_user_follower_upgrade_out& reply,
                                   const List<follower_id_t>& eaten) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    for (const follower_id_t& food : eaten) {
        // The subtraction is unsigned: an id of firstExpCard + 2 gives index 2, while an id below
        // firstExpCard wraps to a huge number and fails the size test. One test thus covers both
        // ends of the range.
        const u32 tea = food.item_id - UserDataEx::firstExpCard;
        // A material with a follower id is a follower and leaves the list. One with id 0 is an
        // experience card, of which only a count is kept; the test for more than 0 keeps that
        // count from wrapping.
        if (food.follower_id != 0) ex.removeFollowerInfo(food.follower_id);
        else if (tea < ex.expCards.size() && ex.expCards[tea] > 0) --ex.expCards[tea];
    }
    // The raised follower is replaced by the record in the reply, so neither his level nor his
    // experience is worked out here.
    refreshUserFollowerInfo(reply.follower);
    announceFollowers();
    post("USER_FOLLOWER_UPGRADE_NOTE", reply);
}

static void userFollowerPromoteCbk(const cli_user_follower_upgrade_out& reply, u32 twinId) {
    // The follower used as material is the one named in the request. The promoted one is looked up
    // by the id in the reply and overwritten in place.
    UserDataEx::shareInstance()->removeFollowerInfo(twinId);
    refreshUserFollowerInfo(reply.follower);
    announceFollowers();
    post("CMPPARNTER_CHANGE"); // his card is another one now
    post("USER_PROMOTE_FOLLOWER_SUCC", reply);
}

static void userFollowerUpgradeSkillCbk(const cli_user_follower_upgrade_skill_out& reply) {
    // The level is set to the one in the reply, not raised by one, so a repeated reply does no
    // harm. A follower who has left the list is passed over, and the notes still go out.
    if (follower_info_t* const follower = findOwnFollower(reply.follower_id))
        follower->skill_level = u8(reply.skill_level);
    askOutsideCounts({LIB_FORMULA::skillNotes});
    announceFollowers();
    post("USER_UPGRADE_FOLLOWER_SKILL_SUCC", reply);
}

static void userFollowercomposeCbk(const cli_user_follower_compose_out& reply) {
    // The reply brings just the ids, so the new record is made here with skill level 1 and the
    // defaults of its type for the rest.
    UserDataEx::shareInstance()->addFollowerInfo(
        {.follower_id = reply.follower_id, .item_id = reply.item_id, .skill_level = 1});
    // The handler is not told whether wild fragments were used, so both the card's own chips and
    // the wild ones are counted anew. Without a record of the card neither is asked for.
    if (const item* const card = GameData::getItem(reply.item_id))
        askOutsideCounts({u32(card->chip_id), wildFragment});
    post("USER_COMPOSE_NEW_FOLLOWER_SUCC", reply);
}

static void userFollowGetAtlasInfoCbk(const cli_user_follow_get_atlas_info_out& reply) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    // What is collected and what is claimed are replaced together, so the two keep describing the
    // same state of the atlas.
    ex.collected = reply.collected;
    ex.collectionClaimed = reply.claimed;
    post("USER_FOLLOWER_GETATLAS_NOTE");
}

static void userFollowerExchangeCbk(const cli_user_follower_exchange_out& reply, const List<u32>& usedIds) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    applyCost(ItemId::gold, reply.gold_cost);
    // The followers given away go by the ids of the request and the new one comes whole from the
    // reply. The removal and the addition are both done before the note, so no listener sees a
    // list halfway.
    for (const u32 followerId : usedIds) ex.removeFollowerInfo(followerId);
    ex.addFollowerInfo(reply.follower);
    askOutsideCounts({wildFragment});
    post("FOLLOWER_EXCHANGE_SUCC", reply);
}

static const Replies followerReplies = {
    handled(Cmd::getFollowers, userGetFollowerListCbk),
    handled(Cmd::drawFollower, userFollowerDrawCardCbk, checked),
    handled(Cmd::claimAtlasReward, userFollowerCollectRewardCbk),
    handled(Cmd::placeFollower, userFollowerOnBattleCbk),
    handled(Cmd::upgradeFollower, userFollowerUpgradeCbk),
    handled(Cmd::promoteFollower, userFollowerPromoteCbk, checked),
    handled(Cmd::upgradeFollowerSkill, userFollowerUpgradeSkillCbk, checked),
    handled(Cmd::composeFollower, userFollowercomposeCbk, checked),
    handled(Cmd::getAtlas, userFollowGetAtlasInfoCbk),
    handled(Cmd::exchangeFollowers, userFollowerExchangeCbk),
    ignored(Cmd::decomposeFollower),
};
