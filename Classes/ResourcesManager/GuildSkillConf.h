// The skills that a guild teaches: what they need and what they add.
#pragma once

#include "Utility/ConfReader.h"

struct GuildSkill_t {
    CONF_FIELDS((i32, index), // its bit among those learned, counted from 1
                (i32, ID),
                (CommaList<3>, preSkill),
                (Str<31>, name, required),
                (i8, guild_level),
                (i8, page), // counted from 1
                (i32, tribute),
                (i32, costPower),
                (i32, HpValue),
                (i32, OutAttackValue),
                (i32, OutDefValue),
                (i32, InAttackValue),
                (i32, InDefValue),
                (i32, ToughnessValue),
                (i32, CritValue))
};

class GuildSkillConf {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const std::vector<GuildSkill_t>& getGuildSkillVec() const { return skills; } // as in the file
    const GuildSkill_t* getGuildSkillData(u32 id) const;

    // How many skills of guild level 1 each page has; the first is page 1.
    const std::vector<int>& getPageCounts() const { return pageCounts; }

private:
    void calculateAllSkillCount();

    std::vector<GuildSkill_t> skills;
    RecordMap<u32, std::size_t> placeById;
    std::vector<int> pageCounts;
};
