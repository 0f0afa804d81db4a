/*
 * Keeps each level of force twice: as the file gives it, and as a running sum with the levels
 * below. The sums answer both what a level is worth in total and which level an amount of
 * experience reaches. Their index is the level, with an all-zero row at 0 that the first real
 * level builds on.
 */
#include "ResourcesManager/RoleForceConfig.h"

#include "Utility/Saturating.h"

namespace {

using Row = RoleForceConf_t;

// Adding in double keeps two large i32 values from overflowing before the result is brought back
// to i32. The id is not summed, so a sum keeps the id of its own level.
Row summed(Row row, const Row& below) {
    for (i32 Row::*field : {&Row::forceExp,
                            &Row::life,
                            &Row::outAttack,
                            &Row::outDef,
                            &Row::inAttack,
                            &Row::inDef,
                            &Row::crit,
                            &Row::toughness,
                            &Row::reduceHurt,
                            &Row::addHurt,
                            &Row::recoverHP})
        row.*field = truncated<i32>(double(row.*field) + below.*field);
    return row;
}

} // namespace

bool RoleForceConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"RoleForceConf::loadFromFile xmlParseDoc role_force_config.xml failded"};
    // Levels are numbered by what is already stored, so old rows would make the first id fail.
    unload();
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("FORCE_CONF")) {
            const u32 level = levels.size() + 1;
            // Rows past level 99 are ignored, and the load still succeeds.
            if (level > maxLevels) break;
            Row row;
            if (!element.read(row) || u32(row.id) != level) return false;
            levels.add(level, row);
            sums.push_back(summed(row, sums.back()));
        }
        return true;
    });
}

void RoleForceConfig::unload() { *this = {}; }

u32 RoleForceConfig::getRoleForceLevel(i32 exp) const {
    // If levels 1 and 2 need 100 and 200, their sums are 100 and 300: 99 gives level 0, 250 gives
    // 1 and 300 gives 2. The search relies on sums that never fall.
    const auto first = sums.begin() + 1;
    return std::ranges::upper_bound(first, sums.end(), exp, {}, &Row::forceExp) - first;
}

const RoleForceConf_t* RoleForceConfig::getRoleForceSum(u32 level) const {
    return level < sums.size() ? &sums[level] : nullptr;
}

const RoleForceConf_t* RoleForceConfig::getRoleForceConf(u32 level) const { return levels.find(level); }
