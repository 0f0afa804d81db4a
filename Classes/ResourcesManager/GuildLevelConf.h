// The levels of a guild, which grows with the tribute of its members.
#pragma once

#include "Utility/ConfReader.h"

struct GuildLevelConf_t {
    CONF_FIELDS((i32, level, optional, "lv"), (i32, exp), (i32, member_num), (i32, shop_product_num))

    i32 totalExp = 0; // with which this level ends
};

class GuildLevelConf {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const GuildLevelConf_t* getGuildLevelConfData(int level) const;
    int GetGuildLevelFromTribute(i64 tribute) const;

private:
    std::vector<GuildLevelConf_t> rows;
    RecordMap<i32, std::size_t> placeByLevel;
};
