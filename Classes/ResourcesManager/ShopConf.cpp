/*
 * Reads each shop's goods into a list in the order of the file, and finds that list by the shop's
 * ID.
 */
#include "ResourcesManager/ShopConf.h"

bool ShopConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"ShopConf::loadFromFile xmlParseDoc shop.xml failded"};
    unload();
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader shop : root.children("SHOP")) {
            // Built whole before it is stored, so a shop without an ITEM still gets an empty list.
            // A good without a count counts as one.
            std::vector<ItemUnit_t> goods;
            for (ConfReader good : shop.children("ITEM"))
                goods.push_back({good.get<u32>("ID"), good.get<u32>("count", 1)});
            shops.add(shop.get<u32>("ID"), std::move(goods));
        }
        return true;
    });
}

void ShopConf::unload() { *this = {}; }

const std::vector<ItemUnit_t>* ShopConf::getItemVec(u32 shopId) const { return shops.find(shopId); }
