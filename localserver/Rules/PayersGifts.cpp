// The gifts for the first payment, for the second and for one each day, and the two funds.
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/CommerceRules.h"
#include "Rules/EventRules.h"
#include "Utility/Bits.h"
#include "Utility/CommonUtility.h"
#include "engine/clock.h"
#include "localserver/Rules/Claims.h"
#include "localserver/Rules/Common.h"

namespace Server {

namespace {

using namespace CommerceRules;

Claim claimFirstGift(World& world, Role& role, u32) {
    require(role.buy_gold > 0, Error::notEarned);
    claimBit(role.progress.recharge_flags, firstGiftTaken);
    return grantRecipe(world, role, firstGiftRecipe);
}

// With it comes the gold of that payment once more.
Claim claimSecondGift(World& world, Role& role, u32) {
    login_extension_t& kept = role.progress.extension;
    require(kept.second_recharge_state != EventRules::claimed, Error::alreadyTaken);
    require(kept.second_recharge_state == EventRules::claimable, Error::notEarned);
    kept.second_recharge_state = EventRules::claimed;

    List<item_unit_t> gift =
        outcomeOf(world, required(GameData::getSwapItem(secondGiftRecipe), Error::badData));
    gift.push_back({ItemId::gold, kept.second_recharge_value});
    return grantItems(role, gift);
}

Claim claimDailyGift(World& world, Role& role, u32) {
    require(hasBit(role.progress.recharge_flags, paidToday), Error::notEarned);
    claimBit(role.progress.recharge_flags, dailyGiftTaken);
    return grantRecipe(world, role, dailyGiftRecipe(Clock::local(world.now()).tm_wday));
}

void beginPayersDay(World&, Role& role) { setBitField(role.progress.recharge_flags, paidToday, 2, 0); }

// Funds

void buyFund(World& world, Role& role, const cli_user_growth_fund_in& request) {
    require(request.fund_type <= levelFund.type, Error::badData);
    const bool byLevel = request.fund_type == levelFund.type;
    login_extension_t& kept = role.progress.extension;
    u32& boughtAt = byLevel ? kept.level_fund_bought : kept.freshman_fund_time;

    require(boughtAt == 0, Error::alreadyTaken);
    require(role.vipLevel() >= fundVipLevel, Error::notOpen);
    role.take(ItemId::gold, (byLevel ? levelFund : freshmanFund).price);
    boughtAt = world.now();
}

Claim claimFreshmanFund(World& world, Role& role, u32 stage) {
    login_extension_t& kept = role.progress.extension;
    require(kept.freshman_fund_time != 0, Error::notOpen);
    const i64 dueAt =
        CommonUtility::GetTimeStamp(dateOf(kept.freshman_fund_time) + tierOf(freshmanFund.stages, stage));
    require(world.now() >= dueAt, Error::notEarned);
    claimBit(kept.freshman_fund_claimed, stage - 1);
    return grantRecipe(world, role, freshmanFund.recipeBefore + stage);
}

Claim claimLevelFund(World& world, Role& role, u32 stage) {
    require(role.progress.extension.level_fund_bought != 0, Error::notOpen);
    role.requireLevel(tierOf(levelFund.stages, stage));
    claimBit(role.progress.extension.level_fund_claimed, stage - 1);
    return grantRecipe(world, role, levelFund.recipeBefore + stage);
}

const Rules payersGiftsRules = {
    claim(giftType, firstGiftId, firstGiftId, claimFirstGift),
    claim(giftType, dailyGiftId, dailyGiftId, claimDailyGift),
    claim(PlatformBonusType::secondRecharge, claimSecondGift),
    at(Occasion::newDay, beginPayersDay),
    rule(Cmd::buyFund, buyFund),
    claim(freshmanFund.claimType, claimFreshmanFund),
    claim(levelFund.claimType, claimLevelFund),
};

} // namespace

} // namespace Server
