// Whether a reward waits for the player: what the red dots of the town and the welfare windows ask.
#include "ResourcesManager/Functions.h"
#include "Rules/CommerceRules.h"
#include "Rules/EventRules.h"
#include "Rules/GiftRules.h"
#include "Rules/PastimeRules.h"
#include "Rules/RewardTiers.h"
#include "Rules/WelfareRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "engine/clock.h"

namespace {

// Only the upper end is tested, so day 0 or a negative day counts as inside the week.
bool isOpeningWeek(int day) { return std::cmp_less_equal(day, WelfareRules::targetDays); }

UserData* player() { return UserData::sharedInstance(); }

} // namespace

// Coming back

bool UserDataEx::hasLoginBonus() const {
    // Each login day has one claim bit, lowest first, and days past the seventh ask for no further
    // bit. After 3 days the mask is 0b111, so claims of 0b101 leave the second day waiting.
    return !hasLowBits(EventRules::loginClaimsIn(loginBonus),
                       std::min(EventRules::loginDaysIn(loginBonus), 7u));
}

int UserDataEx::getContinueMaxDayCountInWeek() const { return int(WelfareRules::longestStreak(weekLogin)); }

bool UserDataEx::hasSealedLoginBonus() const {
    // weekLogin serves three ends: the streak is counted from it, its lowest bits hold the claims
    // of the streak tiers, and a mark at dayBit belongs to the weekday of the last login.
    return hasUnclaimedTier(RewardTiers::loginStreak, getContinueMaxDayCountInWeek(), weekLogin) ||
           !hasBit(weekLogin, WelfareRules::dayBit(WelfareRules::weekdayOf(lastLoginDate)));
}

bool UserDataEx::hasBookedBonus() const {
    const u32 days = u32(std::popcount(bookedBits));
    const auto earned =
        std::ranges::count_if(RewardTiers::bookedDays, [&](u32 tier) { return days >= tier; });
    // Compares numbers, not tier with tier: two tiers earned and one claim bit set give 1 < 2, so
    // a reward waits. The mask drops bits beyond the tiers, which would otherwise count as claims.
    return std::popcount(bookedClaimed & lowBits(std::size(RewardTiers::bookedDays))) < earned;
}

bool UserDataEx::hasCanGetGiveVIP() const {
    using namespace WelfareRules;
    return bitField(giveVip, 0, 8) >= freeVipDays && !hasBit(giveVip, freeVipClaimedBit);
}

// Growing

bool UserDataEx::hasSealedLvBonus() const {
    return hasUnclaimedTier(RewardTiers::level, player()->hero->getLV(), levelClaimed);
}

bool UserDataEx::hasSealedBattleValueBonus() const {
    return hasUnclaimedTier(RewardTiers::fightPoint, player()->hero->getFightPoint(), fightClaimed);
}

bool UserDataEx::hasSealedBonus() const {
    return hasSealedLvBonus() || hasSealedBattleValueBonus() || giftBoxes != 0;
}

bool UserDataEx::hasHelpAward() const {
    return isFuncEnabled(Function::dailyActivity) &&
           hasUnclaimedTier(RewardTiers::activeDegree, getActiveDegreeTotal(), helpClaimed);
}

// Bits 16 to 23 mark what is reached, bits 0 to 7 what is claimed. For 0x00030001 the field is 3
// and bit 0 is claimed, which leaves 2: one reward waits.
bool UserDataEx::hasInviteBonus() const { return (bitField(invite, 16, 8) & ~invite) != 0; }

// The opening week

bool UserDataEx::hasOpenTargetBonus() const {
    // newTarget packs three groups of claims, from bits 0, 5 and 10, so the first two tables can
    // hold at most five tiers before they read their neighbour's claims. The recharge count comes
    // from the same word.
    return isOpeningWeek(openDay) &&
           (hasUnclaimedTier(RewardTiers::targetSwordLevel, player()->hero->swordLevel, newTarget) ||
            hasUnclaimedTier(
                RewardTiers::targetRecharges, WelfareRules::rechargesIn(newTarget), newTarget >> 5) ||
            hasUnclaimedTier(RewardTiers::targetVipLevel, player()->getVipLevel(), newTarget >> 10));
}

bool UserDataEx::hasOpenVip6Bonus() const {
    using namespace WelfareRules;
    // The shift binds before the comparison, so a set bit anywhere from vipSixBit upwards counts
    // as claimed.
    return openServer >> vipSixBit == 0 && player()->getVipLevel() >= vipSixLevel;
}

bool UserDataEx::hasOpenCountryBonus() const {
    using namespace WelfareRules;
    for (u32 goal = 1; goal <= partnerGoals; ++goal)
        if (meetsPartnerGoal(openServer, goal) && !hasBit(openServer, partnerGoalBit(goal))) return true;
    return false;
}

// Bits 0 to 4 must all be set and bit 7 clear: 0x1F waits, 0x0F is incomplete, 0x9F is claimed.
bool UserDataEx::hasOpenDoubleBonus() const { return hasLowBits(openServer, 5) && !hasBit(openServer, 7); }

bool UserDataEx::hasOpenServerBonus() const {
    return hasOpenTargetBonus() || hasOpenVip6Bonus() || hasOpenCountryBonus() || hasOpenDoubleBonus();
}

bool UserDataEx::hasRechargeBonus() const {
    return isOpeningWeek(openDay) &&
           hasUnclaimedTier(RewardTiers::openingGold, player()->getBuyGold(), rechargeActivity);
}

bool UserDataEx::hasConsumeBonus() const {
    return isOpeningWeek(openDay) &&
           hasUnclaimedTier(RewardTiers::openingGold, player()->getCostGold(), consumeActivity);
}

// Paying

void UserDataEx::startGratitude() { GiftRules::startGratitude(gratitude); }

bool UserDataEx::hasRechargeFirstBonusGotYet() const {
    return hasBit(rechargeFlags, CommerceRules::firstGiftTaken);
}

bool UserDataEx::hasRechargeFirstBonus() const {
    return !hasRechargeFirstBonusGotYet() && player()->getBuyGold() > 0;
}

bool UserDataEx::hasRechargeTotalBonus() const {
    return hasUnclaimedTier(RewardTiers::rechargeTotal, player()->getBuyGold(), rechargeFlags);
}

bool UserDataEx::hasDailyRechargeBonus() const {
    return hasBit(rechargeFlags, CommerceRules::paidToday) &&
           !hasBit(rechargeFlags, CommerceRules::dailyGiftTaken);
}

bool UserDataEx::hasVipLevelBonus() const {
    return !hasLowBits(vipGiftClaimed, std::min<u32>(player()->getVipLevel(), GiftRules::vipLevels));
}

// Rounded, because a day on which the clocks change is an hour shorter or longer.
int UserDataEx::getFreshmanFundDays() const {
    constexpr i64 day = Clock::secondsADay;
    // Half a day is added because the division truncates: midnights 23 hours apart give (82800 +
    // 43200) / 86400 = 1, where 82800 / 86400 would give 0.
    return int((Clock::midnight(serverTime) - Clock::midnight(freshFundTime) + day / 2) / day);
}

bool UserDataEx::hasFreshmanFundBonus() const {
    // A time of 0 means no fund and is ruled out first, since the days counted from time 0 would
    // reach the tiers.
    return freshFundTime != 0 &&
           hasUnclaimedTier(RewardTiers::freshmanFund, getFreshmanFundDays(), freshFundClaimed);
}

bool UserDataEx::hasFreshmanFundBonusAllGotYet() const {
    // The last stage's day must be past, so this stays false on that day even when all is claimed;
    // the level fund below needs its last level only reached.
    return freshFundTime != 0 &&
           std::cmp_greater(getFreshmanFundDays(), CommerceRules::freshmanFund.stages.back()) &&
           hasLowBits(freshFundClaimed, CommerceRules::freshmanFund.stages.size());
}

bool UserDataEx::hasLevelFundBonus() const {
    return levelFund != 0 &&
           hasUnclaimedTier(CommerceRules::levelFund.stages, player()->hero->getLV(), levelFundClaimed);
}

bool UserDataEx::hasLevelFundBonusAllGotYet() const {
    const std::span stages = CommerceRules::levelFund.stages;
    return levelFund != 0 && player()->hero->getLV() >= stages.back() &&
           hasLowBits(levelFundClaimed, stages.size());
}

bool UserDataEx::isLevelBlueVipGiftCanGet() const {
    // One gift for every five levels up to 100, so 20 bits at most. Level 47 gives 47 / 5 = 9
    // gifts and the mask 0x1FF; below level 5 nothing waits.
    return isBlueVip() && !hasLowBits(blueVipLevelGifts, std::min(player()->hero->getLV(), 100u) / 5);
}

// Shops and pastimes

bool UserDataEx::hasLimitShopTip() const {
    const std::tm time = Clock::local(serverTime);
    return limitShop == 1 && (time.tm_hour == 11 || (time.tm_hour == 23 && time.tm_min < 30));
}

bool UserDataEx::hasWorshipFairy() const { return hasBit(fairy, Pastimes::worshippedBit); }
