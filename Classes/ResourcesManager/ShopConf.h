// The goods of each shop.
#pragma once

#include "ResourcesManager/ItemLists.h"

class ShopConf {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    // Null for an unknown shop. The list belongs to the table and ends with it.
    const std::vector<ItemUnit_t>* getItemVec(u32 shopId) const;

private:
    RecordMap<u32, std::vector<ItemUnit_t>> shops;
};
