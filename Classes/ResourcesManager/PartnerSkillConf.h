// The skills of partners, which have no levels of their own.
#pragma once

#include "ResourcesManager/SkillConf.h"

struct PartnerSkillConf_t : SkillBaseConf_t {
    CONF_FIELDS((u32, quarty, 2))
};

class PartnerSkillConf {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const PartnerSkillConf_t* getPartnerSkill(u32 id) const;

private:
    RecordMap<u32, PartnerSkillConf_t> skills;
};
