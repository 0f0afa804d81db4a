// What each VIP level costs and grants.
#pragma once

#include "Utility/ConfReader.h"

// The rows of the table. Those without a name are only shown, in the list of privileges.
enum eVipFunc : int {
    vipNeedGold = 0,        // recharged in all, to reach the level
    vipEnergyPurchases = 2, // this and the following: a day
    vipMoneyTreeShakes = 4,
    vipEliteFights = 6,
    vipTreasureFights = 15,
    vipPrayers = 17,
    vipTreasureBonus = 18,
};

class VipConf {
public:
    static constexpr int maxLevel = 16, rowCount = 20;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    i32 getVipFunction(int vipLevel, eVipFunc row) const; // 0 outside the table
    int getVipLvByCostGold(i32 gold) const;
    const std::string& getVipText(int vipLevel) const; // '#' ends a line; outside the table, that of level 0

private:
    std::array<std::array<i32, rowCount>, maxLevel + 1> values{};
    std::array<std::string, maxLevel + 1> texts;
};
