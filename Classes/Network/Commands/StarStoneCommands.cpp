// Star stones and the astrologers.
#include "Network/Messages/StarStone.h"
#include "Network/Replies.h"
#include "OutsideCounts.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"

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

// Null for a stone that does not lie in the star bag. With 0, the first free square.
static star_ston_info_t* squareOf(u32 starKey) {
    auto& squares = UserDataEx::shareInstance()->spareStars;
    const auto found = std::ranges::find(squares, starKey, &star_ston_info_t::star_key);
    return found == squares.end() ? nullptr : &*found;
}

// A place is a role's id * 1000 + a seat. Null for one that is not the player's.
static star_ston_info_t* wornStoneAt(u32 place) {
    RoleData* const role = UserData::sharedInstance()->getRoleByID(place / 1000);
    const u32 seat = place % 1000;
    return role && seat >= 1 && seat <= role->starStones.size() ? &role->starStones[seat - 1] : nullptr;
}

static void userGetStarListCbk(const cli_user_get_star_list_out& reply) {
    auto& squares = UserDataEx::shareInstance()->spareStars;
    squares = reply.stones;
    squares.resize(std::max<std::size_t>(squares.size(), LIB_FORMULA::starBagSize));
    for (star_ston_info_t& square : squares)
        if (square.slot != 0) square = {}; // it is worn
    OutsideCounts::store({LIB_FORMULA::starShards}, {{LIB_FORMULA::starShards, reply.shards}});
    post("REFRESH_ALLITEM_COUNT_NOTE");
    post("GET_STAR_LIST_NOTE", reply);
}

static void userAstrologyCbk(const cli_user_astrology_out& reply) {
    applyCost(ItemId::silver, reply.silver_cost);
    for (const star_ston_info_t& stone : reply.stones)
        if (star_ston_info_t* const square = squareOf(0)) *square = stone;
    post("ASTROLOGY_NOTE", reply);
}

// Which stones are left after a conversion, and how many shards it has brought, only the list tells.
static void userTransformStarCbk(const cli_user_transform_star_out& reply) {
    applyReward(ItemId::starExp, reply.exp_gain);
    OnlineManager::sharedManager()->userGetStarList();
    post("TRANSFORM_STAR_NOTE", reply);
}

static void userAutoTransformStarCbk(const cli_user_auto_transform_star_out& reply) {
    applyReward(ItemId::starExp, reply.exp_gain);
    OnlineManager::sharedManager()->userGetStarList();
    post("AUTO_TRANSFORM_STAR_NOTE", reply);
}

// 0 for one that is not worn.
static u32 placeOf(u32 starKey) {
    for (const RoleData* role : UserData::sharedInstance()->getAllRoleArray()) {
        const auto& stones = role->starStones;
        const auto worn = std::ranges::find(stones, starKey, &star_ston_info_t::star_key);
        if (worn != stones.end()) return role->roleId * 1000 + u32(worn - stones.begin()) + 1;
    }
    return 0;
}

// Wearing and taking off are both an exchange between a square and a seat, of which one may be empty. For a
// stone that was taken off, some servers name its new place.
static void userEquipStarCbk(const cli_user_equip_star_out& reply) {
    const bool wears = reply.operation == StarOperation::wear;
    cli_user_equip_star_out move = reply;
    if (!wears) move.slot = placeOf(reply.star_key);

    star_ston_info_t* const worn = wornStoneAt(move.slot);
    star_ston_info_t* const spare = squareOf(wears ? reply.star_key : 0);
    if (worn && spare) {
        std::swap(*worn, *spare);
        spare->slot = 0;
        if (worn->item_id != 0) worn->slot = move.slot;
    }
    post("ATTRBITECHANGE_NOTE");
    post("EQUIP_STAR_NOTE", move);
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
    handled(Cmd::getStars, userGetStarListCbk, checked),
    handled(Cmd::astrology, userAstrologyCbk, checked),
    handled(Cmd::transformStar, userTransformStarCbk, checked),
    handled(Cmd::autoTransformStars, userAutoTransformStarCbk, checked),
    handled(Cmd::equipStar, userEquipStarCbk, checked),
    handled(Cmd::upgradeStar, userUpgradeStarCbk, checked),
    handled(Cmd::callAstrologer, userCallAstrologerCbk, checked),
};
