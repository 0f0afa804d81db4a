/*
 * Turns the table round while loading: the file has one element for each privilege with a column
 * for each level, while the arrays are indexed by level first. The lookups then only check their
 * bounds and index.
 */
#include "ResourcesManager/VipConf.h"

bool VipConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"VipConf::loadFromFile xmlParseDoc vip_config failded"};
    unload();
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        // One element for each row of numbers, and then one for the texts.
        const std::vector<ConfReader> rows = root.children("VIP");
        // Elements 0 to 19 hold numbers and element 20 the texts; further ones are ignored.
        // Missing elements leave the zeros and empty texts that unload has set.
        for (int row = 0; row < std::ssize(rows) && row <= rowCount; ++row) {
            for (int level = 0; level <= maxLevel; ++level) {
                const std::string column = "VIP" + std::to_string(level);
                if (row == rowCount) texts[level] = rows[row].get<Str<1023>>(column.c_str());
                else if (!rows[row].require<i32>(column.c_str(), values[level][row])) return false;
            }
        }
        return true;
    });
}

void VipConf::unload() { *this = {}; }

i32 VipConf::getVipFunction(int vipLevel, eVipFunc row) const {
    const bool inside = vipLevel >= 0 && vipLevel <= maxLevel && row >= 0 && row < rowCount;
    return inside ? values[vipLevel][row] : 0;
}

int VipConf::getVipLvByCostGold(i32 gold) const {
    // Climbs until the next level costs more than gold, so the costs have to rise with the level.
    // If levels 1 to 3 cost 100, 500 and 1000, then 600 gives level 2.
    int level = 0;
    while (level < maxLevel && gold >= values[level + 1][vipNeedGold]) ++level;
    return level;
}

const std::string& VipConf::getVipText(int vipLevel) const {
    return texts[vipLevel >= 0 && vipLevel <= maxLevel ? vipLevel : 0];
}
