// The player's own character, or another player's in a profile: a role with skills, meridians, a flying
// sword, guild skills and a title.
#pragma once

#include "ResourcesManager/RoleAttrConf.h"
#include "RoleData.h"

struct HeroTitleinfo_t;

struct HeroUnionSkillAttrConf_t {
    u32 hp = 0, outAttack = 0, outDefence = 0, inAttack = 0, inDefence = 0, crit = 0, toughness = 0;
};

class HeroData : public RoleData {
public:
    static HeroData* create() { return new HeroData; }

    // The last two digits of a skill's id are its slot: 0 the combo skill, 1 to 4 those in battle, 8 to 11
    // the passive ones.
    std::array<u32, 8> skills{};        // each as id * 1000 + level; 0: not learned
    std::array<u16, 4> passiveLevels{}; // of the slots 8 to 11
    int getSKillLv(int skillId) const;
    void skillLvChange(int skillId, int level);

    u32 swordStrengthen = 0;
    u32 titleIndex = 0;                  // worn, 1 to 64; 0: none
    std::array<u8, 64> guildSkillBits{}; // bit n - 1: the skill whose index is n

    HeroUnionSkillAttrConf_t unionSkillAttr; // as of the last sum
    void sumAllUnionSkillAttributes();

    u32 getNerveLevel() const { return nerveLevel; } // meridian points opened
    void setNerveLevel(u32 level) { nerveLevel = level; }
    void addNerveLevel(int levels);

    u32 getInForceExp() const { return inForceExp; }
    void setInForceExp(u32 value) { inForceExp = value; }
    void addInForceExp(i64 amount);

    void addExp(u64 amount) override; // and announces a new level
    int getExtraAttr(u32 kind) const override;
    void refreshBaseAttr() override;
    int getFightPoint() override;

    const RoleAttrConf_t* getBaseAttr() const; // the table's row for this level, or null
    RoleAttrConf_t getBuffAttr() const;        // what the passive skills add
    void addHTAttri(const HeroTitleinfo_t& title);

private:
    u32 nerveLevel = 0;
    u32 inForceExp = 0;
};
