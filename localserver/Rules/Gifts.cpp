// The gifts for growing, for VIP levels and for the day's activity, and the daily thanks for a payment.
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/CostFormulas.h"
#include "Rules/GiftRules.h"
#include "Rules/RewardTiers.h"
#include "Rules/WelfareRules.h"
#include "Utility/Bits.h"
#include "localserver/Rules/Claims.h"
#include "localserver/Rules/Common.h"

namespace Server {
namespace {

// Each claim first demands that its step was earned, then marks a bit in a claimed mask, and only
// then hands out the recipe. Steps count from 1 and bits from 0, hence the step - 1. The new day
// pays out reached but unopened activity chests before it wipes the counters and the mask that
// claimActivityChest works on, and it counts down the days of thanks that claimGratitude asks for.
Claim claimLevelGift(World& world, Role& role, u32 step) {
    role.requireLevel(tierOf(RewardTiers::level, step));
    claimBit(role.progress.sealed_level_claimed, step - 1);
    return grantRecipe(world, role, GiftRules::levelRecipe(step));
}

Claim claimFightGift(World& world, Role& role, u32 step) {
    require(role.fightPoints() >= tierOf(RewardTiers::fightPoint, step), Error::notEarned);
    claimBit(role.progress.sealed_fight_claimed, step - 1);
    return grantRecipe(world, role, GiftRules::fightPointRecipe(step));
}

Claim claimVipGift(World& world, Role& role, u32 level) {
    // Level 0 must be refused here, for level - 1 is unsigned and would wrap to a huge bit number.
    require(level >= 1 && level <= role.vipLevel(), Error::notEarned);
    claimBit(role.progress.vip_gift_claimed, level - 1);
    return grantRecipe(world, role, GiftRules::vipRecipe(level));
}

Claim claimActivityChest(World& world, Role& role, u32 chest) {
    const u32 points = LIB_FORMULA::user_cal_active_degree(role.progress.activity_counters);
    require(points >= tierOf(RewardTiers::activeDegree, chest), Error::notEarned);
    claimBit(role.progress.help_award_claimed, chest - 1);
    return grantRecipe(world, role, GiftRules::activityRecipe(chest));
}

// One word holds two things: beginGiftDay writes the days that are left from bit 16 up, and bit 0
// marks today's thanks as taken.
u32& gratitudeOf(Role& role) { return role.progress.extension.triple_first_recharge; }

Claim claimGratitude(World& world, Role& role, u32) {
    require(GiftRules::gratitudeDaysIn(gratitudeOf(role)) > 0, Error::notEarned);
    claimBit(gratitudeOf(role), 0);
    return grantRecipe(world, role, GiftRules::gratitudeRecipe);
}

// The chests that he had reached and not opened wait among his gifts, once he knows of them.
void beginGiftDay(World& world, Role& role) {
    const bool knowsChests = hasOpened(role, Function::dailyActivity);
    const u32 points = LIB_FORMULA::user_cal_active_degree(role.progress.activity_counters);
    for (u32 chest = 1; chest <= std::size(RewardTiers::activeDegree); ++chest) {
        const SwapItem_t* const content = GameData::getSwapItem(GiftRules::activityRecipe(chest));
        const bool isReached = knowsChests && points >= tierOf(RewardTiers::activeDegree, chest);
        // A chest without a recipe in the table is passed over, so the day still begins for him.
        if (content && isReached && !hasBit(role.progress.help_award_claimed, chest - 1))
            sendGiftBox(world, role, "dailyChest", outcomeOf(world, *content), noonOfLastVisit(role));
    }
    // The mask may be cleared only after the loop, which still reads which chests were opened on
    // the day gone by.
    role.progress.activity_counters = {};
    role.progress.help_award_claimed = 0;

    // last_login_date must still name the earlier visit here; were it today's date already, no day
    // would be counted off.
    const i64 passed = WelfareRules::daysBetween(role.progress.last_login_date, dateOf(world.now()));
    const i64 left = GiftRules::gratitudeDaysIn(gratitudeOf(role));
    // With 5 days left and 2 passed, 3 << 16 is stored, and bit 0 comes out clear, so today's
    // thanks can be claimed. After 9 days the clamp gives 0 rather than -4, and a clock set back
    // cannot add days.
    gratitudeOf(role) = u32(std::clamp<i64>(left - passed, 0, left)) << 16;
}

const Rules giftsRules = {
    claim(PlatformBonusType::levelTarget, claimLevelGift),
    claim(PlatformBonusType::fightTarget, claimFightGift),
    claim(GiftRules::vipGiftType, claimVipGift),
    claim(PlatformBonusType::activeDegree, claimActivityChest),
    claim(PlatformBonusType::gratitude, claimGratitude),
    at(Occasion::newDay, beginGiftDay),
};

} // namespace
} // namespace Server
