// What each flying sword adds at each of its levels, with all swords and levels before it. Made by rule.
#pragma once

#include "ResourcesManager/RoleAttrConf.h"

class SwordAttrConf {
public:
    static constexpr int swordCount = 12, maxLevel = 10;

    bool loadFromFile(const std::string& = {}, bool = false); // reads no file
    void unload();

    static u32 getMapKey(u32 sword, u32 level) { return sword * 100 + level; }
    const RoleAttrConf_t* getSwordAttr(int sword, int level) const; // swords from 1, levels from 0

private:
    RecordMap<u32, RoleAttrConf_t> rows;
};
