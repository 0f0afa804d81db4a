/*
 * Works out calendar days, login streaks, opening targets and friend brackets from plain numbers,
 * without reading a clock.
 */
#include "Rules/WelfareRules.h"

#include <algorithm>
#include <chrono>

namespace WelfareRules {

static std::chrono::sys_days dayOf(uint32_t date) {
    using namespace std::chrono;
    // Takes the decimal digits apart: 20240229 is 29 February 2024.
    return year(int(date / 10000)) / month(date / 100 % 100) / day(date % 100);
}

int weekdayOf(uint32_t date) { return int(std::chrono::weekday(dayOf(date)).iso_encoding()); }

int daysBetween(uint32_t firstDate, uint32_t lastDate) {
    return int((dayOf(lastDate) - dayOf(firstDate)).count());
}

uint32_t longestStreak(uint32_t week) {
    uint32_t longest = 0, run = 0;
    for (uint32_t day = 1; day <= 7; ++day) {
        // A missed day starts the run again; days 1, 2, 4, 5 and 6 give 3.
        run = hasBit(week, dayBit(day)) ? run + 1 : 0;
        longest = std::max(longest, run);
    }
    return longest;
}

// Numbers count from 1 to 16 across the three tables: 12 is the second VIP target, level 7.
Target targetOf(uint32_t number) {
    if (number <= 5) return {Target::sword, RewardTiers::targetSwordLevel[number - 1]};
    if (number <= 10) return {Target::recharge, RewardTiers::targetRecharges[number - 6]};
    return {Target::vip, RewardTiers::targetVipLevel[number - 11]};
}

std::optional<uint32_t> openFriendBracket(uint32_t level, uint32_t taken) {
    constexpr uint32_t fromLevels[] = {10, 15, 20, 30};
    // Finds the last bracket begun: level 17 gives 1, and below 10 gives -1, hence none.
    const auto bracket = std::ranges::upper_bound(fromLevels, level) - fromLevels - 1;
    if (bracket < 0 || hasBit(taken, bracket)) return std::nullopt;
    return uint32_t(bracket);
}

} // namespace WelfareRules
