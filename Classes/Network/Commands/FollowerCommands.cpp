// Followers: drawing, placing, raising and collecting them. Their panels keep the list up to date.
#include "Network/Messages/Follower.h"
#include "Network/Replies.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserDataEx.h"
#include "Utility/CommonUtility.h"
#include "Utility/Reward.h"

// Requests

int OnlineManager::userGetFollowerList() { return sendDataToOnline(Cmd::getFollowers); }

int OnlineManager::userFollowerDrawCard(u8 drawKind, u8 drawCount, u32 costType) {
    return sendDataToOnline(Cmd::drawFollower,
                            {.draw_kind = drawKind, .draw_count = drawCount, .cost_type = costType});
}

int OnlineManager::userFollowerCollectReward(u32 atlasId, u32 awardIndex) {
    return sendDataToOnline(Cmd::claimAtlasReward, {.atlas_id = atlasId, .award_index = awardIndex});
}

int OnlineManager::userFollowerOnBattle(bool on, u8 position, u32 followerId, u32 itemId) {
    return sendDataToOnline(Cmd::placeFollower,
                            {.on = on, .position = position, .follower_id = followerId, .item_id = itemId});
}

int OnlineManager::userFollowerUpgrade(u32 followerId, u32 itemId, const List<follower_id_t>& materials) {
    return sendDataToOnline(Cmd::upgradeFollower,
                            {.follower_id = followerId, .item_id = itemId, .materials = materials});
}

int OnlineManager::userFollowerPromote(u32 followerId,
                                       u32 itemId,
                                       u32 materialFollowerId,
                                       u32 materialItemId) {
    return sendDataToOnline(Cmd::promoteFollower,
                            {.follower_id = followerId,
                             .item_id = itemId,
                             .material_follower_id = materialFollowerId,
                             .material_item_id = materialItemId});
}

int OnlineManager::userFollowerUpgradeSkill(u32 followerId, u32 skillLevel) {
    return sendDataToOnline(Cmd::upgradeFollowerSkill,
                            {.follower_id = followerId, .skill_level = skillLevel});
}

int OnlineManager::userFollowercompose(u32 itemId, u32 count) {
    return sendDataToOnline(Cmd::composeFollower, {.item_id = itemId, .count = count});
}

int OnlineManager::userFollowGetAtlasInfo() { return sendDataToOnline(Cmd::getAtlas); }

int OnlineManager::userFollowerExchange(u32 targetId, u32 goldCost, const List<u32>& followerIds) {
    return sendDataToOnline(Cmd::exchangeFollowers,
                            {.target_id = targetId, .gold_cost = goldCost, .follower_ids = followerIds});
}

int OnlineManager::userDecomposeFollower(u32 first, u32 second) {
    return sendDataToOnline(Cmd::decomposeFollower, {.value_a = first, .value_b = second});
}

// Replies

static void userGetFollowerListCbk(const cli_user_follower_get_list_out& reply) {
    UserDataEx::shareInstance()->initFollowerList(reply.followers, reply.resources);
    post("USER_GET_FOLLOWER_LIST_NOTE", reply);
}

static void userFollowerCollectRewardCbk(const cli_user_follower_collect_reward_out& reply) {
    CommonUtility::addLocalItems(reply.rewards);
    post("USER_FOLLOWER_COLLECT_NOTE");
}

static void userFollowGetAtlasInfoCbk(const cli_user_follow_get_atlas_info_out& reply) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    ex.collected = reply.atlas_a;
    ex.collectionClaimed = reply.atlas_b;
    post("USER_FOLLOWER_GETATLAS_NOTE");
}

static void userFollowerExchangeCbk(const cli_user_follower_exchange_out& reply) {
    applyCost(ItemId::gold, reply.gold_cost);
    post("FOLLOWER_EXCHANGE_SUCC", reply);
}

static const Replies replies = {
    handled(Cmd::getFollowers, userGetFollowerListCbk),
    posted(Cmd::drawFollower, "USER_DRAW_CARD_SUCC", checked),
    handled(Cmd::claimAtlasReward, userFollowerCollectRewardCbk),
    signalled(Cmd::placeFollower, "USER_SETPOSITION_FOR_FOLLOWER_SUCC"),
    posted(Cmd::upgradeFollower, "USER_FOLLOWER_UPGRADE_NOTE"),
    posted(Cmd::promoteFollower, "USER_PROMOTE_FOLLOWER_SUCC", checked),
    posted(Cmd::upgradeFollowerSkill, "USER_UPGRADE_FOLLOWER_SKILL_SUCC", checked),
    posted(Cmd::composeFollower, "USER_COMPOSE_NEW_FOLLOWER_SUCC", checked),
    handled(Cmd::getAtlas, userFollowGetAtlasInfoCbk),
    handled(Cmd::exchangeFollowers, userFollowerExchangeCbk),
    ignored(Cmd::decomposeFollower),
};
