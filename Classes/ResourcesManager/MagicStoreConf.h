// The goods of the magic store, by its level. Nothing in the game reads this table today.
#pragma once

#include "Utility/ConfReader.h"

struct storeItemInfo_t {
    CONF_FIELDS((i32, ID, required), (i32, level, required), (i32, count, required), (i32, price, required))
};

class MagicStoreConf {
public:
    static constexpr std::size_t maxGoods = 500, shelfSize = 6;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    // A shelf of different goods, drawn by chance; fewer if the level has no more.
    std::vector<storeItemInfo_t> getRandStoreArray(int level) const;

private:
    std::map<i32, std::vector<storeItemInfo_t>> byLevel;
};
