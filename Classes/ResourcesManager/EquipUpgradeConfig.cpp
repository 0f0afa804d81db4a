/*
 * Loads the forging recipes into a table keyed by equip_id, the piece one starts from, and looks
 * them up by it.
 */
#include "ResourcesManager/EquipUpgradeConfig.h"

std::vector<ItemUnit_t> EquipUpgradeConf_t::parseMaterials(const char* text) {
    // Reads up to four pairs; the test picks out those with an id or a count of 0.
    return Conf::parseItemPairs(
        text, 4, [](ItemUnit_t pair) { return pair.item_id == 0 || pair.count == 0; });
}

bool EquipUpgradeConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{
        "EquipUpgradeConfig::loadFromFile xmlParseDoc EquipmentUpgrade.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        return root.readMap("ITEM", upgrades, &EquipUpgradeConf_t::equip_id);
    });
}

void EquipUpgradeConfig::unload() { *this = {}; }

const EquipUpgradeConf_t* EquipUpgradeConfig::getEquipUpgrade(u32 equipId) const {
    return upgrades.find(equipId);
}
