// A role's set of attributes, and the table of what each type of role has at each level.
#pragma once

#include "Utility/ConfReader.h"

// How far training can raise an attribute.
struct RoleMaxTrainAttr_t {
    f32 hp = 0, outAttack = 0, outDef = 0, inAttack = 0, inDef = 0, toughness = 0;

    bool operator==(const RoleMaxTrainAttr_t&) const = default;
};

struct RoleAttrConf_t {
    CONF_FIELDS((u64, hp, optional, "life"),
                (u32, outAttack),
                (u32, outDef),
                (u32, inAttack),
                (u32, inDef),
                (u32, crit),
                (u32, toughness),
                (u32, reduceHurt),
                (u32, addHurt, optional, "addhurt"),
                (u32, recoverHP))

    RoleMaxTrainAttr_t maxTrain; // only in this table's rows

    RoleAttrConf_t& operator+=(const RoleAttrConf_t& other); // the ten attributes; maxTrain stays
    bool operator==(const RoleAttrConf_t&) const = default;
};

class RoleAttrConf {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    static u32 getMapKey(u32 level, u32 roleType) { return level + roleType * 10000; }
    const RoleAttrConf_t* getRoleAttrConf(int level, int roleType) const;

private:
    RecordMap<u32, RoleAttrConf_t> rows;
};
