// What a piece of equipment can be forged into, and what that takes.
#pragma once

#include "ResourcesManager/ItemLists.h"

struct EquipUpgradeConf_t {
    static std::vector<ItemUnit_t> parseMaterials(const char* text);

    CONF_FIELDS((i32, equip_id, required),
                (i32, next_equip, required),
                (i32, book_id, required),
                (Parsed<parseMaterials>, need), // at most four
                (i32, money))
};

class EquipUpgradeConfig {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const EquipUpgradeConf_t* getEquipUpgrade(u32 equipId) const;

private:
    RecordMap<u32, EquipUpgradeConf_t> upgrades;
};
