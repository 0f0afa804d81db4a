// The rules of the gifts for coming back and for the first week, by which game and server both go. Gifts,
// days and steps count from 1; dates are written yyyymmdd.
#pragma once

#include "Rules/RewardTiers.h"
#include "Utility/Bits.h"

#include <optional>

namespace WelfareRules {

using std::uint32_t;

int weekdayOf(uint32_t date); // 1 for Monday
int daysBetween(uint32_t firstDate, uint32_t lastDate);

// Time on line

inline constexpr uint32_t onlineGifts = 7;
constexpr uint32_t onlineRecipe(uint32_t gift) { return 3045 + gift; }

// Signing in. The week's word has a bit for each day, and one for each streak's reward.

inline constexpr uint32_t signInType = 1127, repairPrice = 70;
inline constexpr uint32_t todayIds = 10, streakIds = 20, repairIds = 30; // a claim's id adds day or step

constexpr uint32_t dayBit(uint32_t day) { return 7 + day; }
constexpr uint32_t signInBit(uint32_t claimId) {
    const uint32_t number = claimId % 10;
    return claimId - number == streakIds ? number - 1 : dayBit(number);
}
constexpr uint32_t dayRecipe(uint32_t day) { return 3170 + day; }
constexpr uint32_t streakRecipe(uint32_t step) { return 3177 + step; }
uint32_t longestStreak(uint32_t week);

// The free VIP level. Its word counts the days in its lower byte.

inline constexpr uint32_t freeVipDays = 7, freeVipClaimedBit = 8;
constexpr uint32_t freeVipGold(uint32_t vipLevel) { return vipLevel == 0 ? 100 : 500; }

// The targets of a hero's first days

inline constexpr uint32_t targetType = 1107, targetCount = 16, targetDays = 7;

struct Target {
    enum Kind { sword, recharge, vip } kind;
    uint32_t goal;
};
Target targetOf(uint32_t number);
constexpr uint32_t targetRecipe(uint32_t number) { return 4600 + number; }
constexpr uint32_t rechargesIn(uint32_t targetWord) { return bitField(targetWord, 16, 8); }

// A payment adds to their word and to the week's: each counts up to fifteen of them, and the second their
// gold.
constexpr void countPayment(uint32_t& targetWord, uint32_t& weekWord, uint32_t gold) {
    constexpr uint32_t mostCounted = 15;
    if (rechargesIn(targetWord) < mostCounted) targetWord += 1 << 16;
    if (weekWord >> 16 < mostCounted) weekWord += 1 << 16;
    addToBitField(weekWord, 0, 16, gold);
}

// The opening's two windows, which share a word

inline constexpr uint32_t vipSixType = 1110, vipSixLevel = 6, vipSixBit = 24, vipSixRecipe = 3161;
inline constexpr uint32_t partnerGoalType = 1111, partnerGoals = 3;

constexpr uint32_t partnerGoalBit(uint32_t goal) { return 7 + goal; }
constexpr uint32_t partnerGoalRecipe(uint32_t goal) { return 3161 + goal; }
constexpr uint32_t partnerGoalTier(uint32_t goal) {
    return goal == 1 ? RewardTiers::partnerLevel[0] : RewardTiers::partnerSkillLevel[goal - 2];
}
constexpr bool meetsPartnerGoal(uint32_t word, uint32_t goal) {
    return (goal == 1 ? bitField(word, 16, 8) : bitField(word, 12, 4)) >= partnerGoalTier(goal);
}

// Recommended friends

// The bracket of that level, from 0, unless there is none or its reward has been taken.
std::optional<uint32_t> openFriendBracket(uint32_t level, uint32_t taken);
constexpr uint32_t friendRecipe(uint32_t bracket) { return 10110 + bracket; }

} // namespace WelfareRules
