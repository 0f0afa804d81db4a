// The heroes' skills, and what each level of them costs and does.
#pragma once

#include "Utility/ConfReader.h"

struct SkillBaseConf_t {
    CONF_FIELDS((u32, ID, required), (Str<31>, name, required), (Str<127>, desc), (u32, LEVEL), (u32, taskID))
};

// The percentages are fractions: 0.5 adds a half.
struct SkillLevelBase_t {
    CONF_FIELDS((u16, skillLevel, required),
                (bool, bBuff),
                (f32, effectVal),
                (f32, cdTime, 1),
                (u32, costEnergy),
                (Str<255>, desc, required),
                (u32, InAttackValue),
                (f32, InAttackPrecent),
                (u32, OutAttackValue),
                (f32, OutAttackPrecent),
                (u32, InDefValue),
                (f32, InDefPrecent),
                (u32, OutDefValue),
                (f32, OutDefPrecent),
                (u32, AddhurtValue),
                (f32, AddhurtPrecent),
                (u32, ReducehurtValue),
                (f32, ReducehurtPrecent),
                (u32, HPValue),
                (u32, defCritValue),
                (u32, CritPrecent)) // despite its name, an amount
};

struct SkillLevel_t {
    CONF_FIELDS((u32, costPower, required), (u32, costYXB))

    SkillLevelBase_t base;
};

struct SkillConf_t : SkillBaseConf_t {
    CONF_FIELDS((u32[2], preSkill)) // to be learned first

    u32 roleType = 0;
    u16 levelCount = 0;
    std::vector<SkillLevel_t> levels; // from level 1 to levelCount
};

class SkillConf {
public:
    static constexpr u32 maxLevel = 110;
    using LearnedLevel = std::function<u32(u32 skillId)>; // 0 for a skill that the player lacks

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const SkillConf_t* getSkill(u32 id) const;

    // Null outside 1 to maxLevel; a level that the skill does not reach costs and does nothing.
    const SkillLevel_t* getSkillLevel(u32 id, u32 level) const;

    const std::vector<const SkillConf_t*>& getHeroSkillVec(u32 roleType) const; // 1 to 3; as in the file
    bool isEnableUnlockSkill(u32 id, const LearnedLevel& learned) const;

private:
    RecordMap<u32, SkillConf_t> skills;
    std::array<std::vector<const SkillConf_t*>, 3> byRoleType;
};
