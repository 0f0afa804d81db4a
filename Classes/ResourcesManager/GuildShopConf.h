// The goods of the guild's shop. Nothing in the game reads this table today.
#pragma once

#include "Utility/ConfReader.h"

struct GuildShopItem_t {
    CONF_FIELDS((i32, ID), (i32, level), (i32, count), (i32, price))
};

class GuildShopConf {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const GuildShopItem_t* getGuildShopData(u32 id) const;

private:
    RecordMap<u32, GuildShopItem_t> goods;
};
