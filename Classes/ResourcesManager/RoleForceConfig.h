// The levels of inner force. Nothing in the game reads this table today.
#pragma once

#include "Utility/ConfReader.h"

struct RoleForceConf_t {
    CONF_FIELDS((i32, id, required),
                (i32, forceExp),
                (i32, life),
                (i32, outAttack),
                (i32, outDef),
                (i32, inAttack),
                (i32, inDef),
                (i32, crit),
                (i32, toughness),
                (i32, reduceHurt),
                (i32, addHurt),
                (i32, recoverHP))
};

class RoleForceConfig {
public:
    static constexpr u32 maxLevels = 99;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    u32 getRoleForceLevel(i32 exp) const;
    const RoleForceConf_t* getRoleForceSum(u32 level) const;  // of that level and all below it
    const RoleForceConf_t* getRoleForceConf(u32 level) const; // of that level alone

private:
    RecordMap<u32, RoleForceConf_t> levels;
    std::vector<RoleForceConf_t> sums{RoleForceConf_t{}}; // from level 0
};
