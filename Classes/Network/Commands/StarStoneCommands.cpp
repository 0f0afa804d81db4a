// Star stones and the astrologers. The star bag is kept by its window, which also moves the stones into
// their seats.
#include "Network/Messages/StarStone.h"
#include "Network/Replies.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "UserDataEx.h"
#include "Utility/Reward.h"

// Requests

int OnlineManager::userGetStarList() { return sendDataToOnline(Cmd::getStars); }

int OnlineManager::userAstrology(u32 drawMode, u32 astrologer) {
    return sendDataToOnline(Cmd::astrology, {.draw_mode = drawMode, .astrologer = astrologer});
}

int OnlineManager::userTransformStar(u32 starKey) {
    return sendDataToOnline(Cmd::transformStar, {.star_key = starKey});
}

int OnlineManager::userAutoTransformStar(u32 qualityMask) {
    return sendDataToOnline(Cmd::autoTransformStars, {.quality_mask = qualityMask});
}

int OnlineManager::userEquipStar(u32 operation, u32 starKey, u32 slot) {
    return sendDataToOnline(Cmd::equipStar, {.operation = operation, .star_key = starKey, .slot = slot});
}

int OnlineManager::userUpgradeStar(u32 starKey) {
    return sendDataToOnline(Cmd::upgradeStar, {.star_key = starKey});
}

int OnlineManager::userCallAstrologer() { return sendDataToOnline(Cmd::callAstrologer); }

// Replies

static void userAstrologyCbk(const cli_user_astrology_out& reply) {
    applyCost(ItemId::silver, reply.silver_cost);
    post("ASTROLOGY_NOTE", reply);
}

static void userTransformStarCbk(const cli_user_transform_star_out& reply) {
    applyReward(ItemId::starExp, reply.exp_gain);
    post("TRANSFORM_STAR_NOTE", reply);
}

static void userAutoTransformStarCbk(const cli_user_auto_transform_star_out& reply) {
    applyReward(ItemId::starExp, reply.exp_gain);
    post("AUTO_TRANSFORM_STAR_NOTE", reply);
}

static void userUpgradeStarCbk(const cli_user_upgrade_star_out& reply) {
    applyCost(ItemId::starExp, reply.exp_cost);
    for (RoleData* role : UserData::sharedInstance()->getAllRoleArray()) {
        for (star_ston_info_t& stone : role->starStones)
            if (stone.item_id != 0 && stone.star_key == reply.star_key) ++stone.level;
    }
    post("UPGRADE_STAR_NOTE", reply);
    post("ATTRBITECHANGE_NOTE");
}

static void userCallAstrologerCbk(const cli_user_call_astrologer_out& reply) {
    applyCost(ItemId::gold, reply.gold_cost);
    post("CALL_ASTROLOGER_NOTE", reply);
}

static const Replies starStoneReplies = {
    posted(Cmd::getStars, "GET_STAR_LIST_NOTE", checked),
    handled(Cmd::astrology, userAstrologyCbk, checked),
    handled(Cmd::transformStar, userTransformStarCbk, checked),
    handled(Cmd::autoTransformStars, userAutoTransformStarCbk, checked),
    posted(Cmd::equipStar, "EQUIP_STAR_NOTE", checked),
    handled(Cmd::upgradeStar, userUpgradeStarCbk, checked),
    handled(Cmd::callAstrologer, userCallAstrologerCbk, checked),
};
