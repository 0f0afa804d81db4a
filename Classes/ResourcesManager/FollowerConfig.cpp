/*
 * Converts between a follower's experience and level, separately for eight qualities. Loading adds
 * up the costs per level and notes where each quality's growth ends; indexLevels then turns the
 * sums into a lookup from experience to level. The getters rest on both, so the index must be
 * rebuilt whenever the levels change.
 */
#include "ResourcesManager/FollowerConfig.h"

namespace {

constexpr int qualityCount = FollowerConf_t::qualityCount;
constexpr const char* expAttributes[qualityCount] = {
    "green_exp", "blue_exp", "purple_exp", "orange_exp", "red_exp", "star1_exp", "star2_exp", "star3_exp"};

} // namespace

bool FollowerConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"FollowerConf::loadFromFile xmlParseDoc Follower.xml failded",
                                     "FollowerConf::loadFromFile xmlDocGetRootElement Follower.xmlfailded"};
    unload();
    const bool loaded = loadTable(path, scrambled, messages, [&](ConfReader root) {
        std::array<u32, qualityCount> sums{};
        for (ConfReader element : root.children("LEVEL"))
            if (!addLevel(element, sums)) return false;
        return true;
    });
    // Runs after a failed load too, so that the levels read so far can be looked up.
    indexLevels();
    return loaded;
}

bool FollowerConfig::addLevel(ConfReader element, std::array<u32, qualityCount>& sums) {
    FollowerConf_t row;
    if (!element.read(row)) return false;
    const FollowerConf_t* below = row.LV > 1 ? levels.find(row.LV - 1) : nullptr;
    for (int slot = 0; slot < qualityCount; ++slot) {
        row.exp[slot] = element.get<u32>(expAttributes[slot]);
        // Costs of 10, 20 and 0 give totals of 10, 30 and 30.
        row.totalExp[slot] = sums[slot] += row.exp[slot];
        // The top is the level whose cost falls to 0 after one that had a cost: with 10, 20, 0 it
        // is level 3, at 30 experience.
        if (below && below->exp[slot] != 0 && row.exp[slot] == 0) {
            curves[slot].topLevel = row.LV;
            curves[slot].topExp = sums[slot];
        }
    }
    return levels.add(row.LV, row);
}

void FollowerConfig::indexLevels() {
    for (int slot = 0; slot < qualityCount; ++slot) {
        auto& levelBelow = curves[slot].levelBelow;
        for (const auto& [level, row] : levels) {
            const u32 total = row.totalExp[slot];
            if (total == 0) { // a quality that has needed nothing so far stays on the next level
                levelBelow.emplace(UINT64_MAX, level + 1);
                break;
            }
            // Only a growing total gets an entry, so totals of 10, 30, 30 leave 10 for level 1 and
            // 30 for level 2.
            if (levelBelow.empty() || total > levelBelow.rbegin()->first) levelBelow.emplace(total, level);
        }
    }
}

void FollowerConfig::unload() { *this = {}; }

const FollowerConf_t* FollowerConfig::getFollowerConf(u32 level) const { return levels.find(level); }

const FollowerConfig::Curve& FollowerConfig::curveOf(int quality) const {
    static const Curve none;
    // A quality below the first wraps round to a huge number, so one comparison catches both ends.
    const u32 slot = u32(quality) - FollowerConf_t::firstQuality;
    return slot < curves.size() ? curves[slot] : none;
}

u32 FollowerConfig::getFollowerMaxLv(int quality) const { return curveOf(quality).topLevel; }

u32 FollowerConfig::getFollowerMaxExp(int quality) const { return curveOf(quality).topExp; }

u32 FollowerConfig::getLevelByExp(u32 exp, int quality) const {
    const Curve& curve = curveOf(quality);
    // Finds the first total above exp. With totals of 10 and 30, 9 is still level 1, while 10 and
    // 29 are level 2; 30 reaches the top.
    const auto found = curve.levelBelow.upper_bound(exp);
    return exp >= curve.topExp || found == curve.levelBelow.end() ? curve.topLevel : found->second;
}

u32 FollowerConfig::getExpAtEndOf(u32 level, int quality) const {
    const Curve& curve = curveOf(quality);
    const FollowerConf_t* const row = level < curve.topLevel ? levels.find(level) : nullptr;
    // One point short of the next level: with a total of 10, level 1 ends at 9.
    return row ? row->totalExp[quality - FollowerConf_t::firstQuality] - 1 : curve.topExp;
}

u32 FollowerConfig::getFollowerExpPrecent(u32 exp, int quality) const {
    const u32 level = getLevelByExp(exp, quality);
    if (level == getFollowerMaxLv(quality)) return 0;

    const auto totalOf = [&](u32 number) -> u64 {
        const FollowerConf_t* row = levels.find(number);
        return row ? row->totalExp[quality - FollowerConf_t::firstQuality] : 0;
    };
    // With bounds of 10 and 30, 15 experience gives 5 * 100 / 20 = 25. The u64 keeps the product
    // from overflowing, and the test below also rules out a division by zero.
    const u64 low = level > 1 ? totalOf(level - 1) : 0, high = totalOf(level);
    return exp >= low && exp < high ? (exp - low) * 100 / (high - low) : 0;
}
