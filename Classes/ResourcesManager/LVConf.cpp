/*
 * Turns the experience needed for each level into running totals and finds levels by binary search
 * in them. Level n runs from totals[n - 1] up to, but not including, totals[n]. The leading 0 must
 * always be there, since the limits read the last element and subtract one from the size.
 */
#include "ResourcesManager/LVConf.h"

namespace {

struct Level {
    CONF_FIELDS((u32, LV, required), (u64, EXP, required))
};

} // namespace

bool LVConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{
        "BattleMissionConf::loadFromFile xmlParseDoc level_config.xml failded",
        "BattleMissionConf::loadFromFile xmlDocGetRootElement level_config.xml failded"};
    unload();
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("LEVEL")) {
            if (getLVLimit() == maxLevels) break;
            Level level;
            // Levels must come as 1, 2, 3 and so on without gaps, because a level's number is its
            // place in totals.
            if (!element.read(level) || level.LV != getLVLimit() + 1) return false;
            totals.push_back(totals.back() + level.EXP);
        }
        return true;
    });
}

// Assigning a fresh object brings back the single 0 that the other methods need.
void LVConf::unload() { *this = {}; }

u32 LVConf::getLevelFromExp(u64 exp) const {
    // With totals 0, 100, 300 and 600, an exp of 150 gives level 2, and 600 is capped at 3.
    return std::min<u32>(std::ranges::upper_bound(totals, exp) - totals.begin(), getLVLimit());
}

u32 LVConf::getLVLimit() const { return totals.size() - 1; }

u64 LVConf::getExpLimit() const { return totals.back(); }

// One past the top level is allowed and gives the end of the table; lower and higher numbers are
// clamped.
u64 LVConf::getLVExp(int level) const { return totals[std::clamp<int>(level, 1, totals.size()) - 1]; }

f32 LVConf::getExpPercent(u64 exp) const {
    const u32 level = getLevelFromExp(exp);
    // This also covers an empty table, where level is 0 and totals[level - 1] would be out of
    // range. Below the top, exp 150 with the totals above gives (150 - 100) / (300 - 100) = 0.25.
    if (level == getLVLimit()) return 0;
    return static_cast<f32>(double(exp - totals[level - 1]) / double(totals[level] - totals[level - 1]));
}
