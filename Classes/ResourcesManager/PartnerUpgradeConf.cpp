/*
 * Reads the UPGRADE_QUARTY rows of an XML table, keyed by QuartyLevel, for getItem() to look up.
 */
#include "ResourcesManager/PartnerUpgradeConf.h"

bool PartnerUpgradeConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"PartnerUpgradeConf::loadFromFile xmlParseDoc shop.xml failded"};
    // Empties the table first, so no rows of an earlier load remain if this one fails.
    unload();
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        return root.readMap("UPGRADE_QUARTY", rows, &PartnerUpgradeItem_t::QuartyLevel);
    });
}

void PartnerUpgradeConf::unload() { *this = {}; }

const PartnerUpgradeItem_t* PartnerUpgradeConf::getItem(u32 quartyLevel) const {
    return rows.find(quartyLevel);
}
