// What it takes to raise a partner's quality. Nothing in the game reads this table today.
#pragma once

#include "Utility/ConfReader.h"

struct PartnerUpgradeItem_t {
    CONF_FIELDS((i32, QuartyLevel), (i32, UpgradeRate), (i32, CostGold), (i32, StoneNum))
};

class PartnerUpgradeConf {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const PartnerUpgradeItem_t* getItem(u32 quartyLevel) const;

private:
    RecordMap<u32, PartnerUpgradeItem_t> rows;
};
