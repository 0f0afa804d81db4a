// The attributes of anything that fights. The getters fold in the skill that is being used, named by its
// code: id * 1000 + level. The code 0, or one that the skill table lacks, adds nothing.
#pragma once

#include "Utility/byte_array.h"

#include <string>

struct UnitBaseConf {
    u32 unitId = 0;
    u32 unitType = 0;
    std::string name;
    u32 level = 0;
    u64 maxHP = 0;
    f32 outAttack = 0, outDef = 0;
    f32 inAttack = 0, inDef = 0;
    f32 crit = 0, toughness = 0;
    f32 recoverHP = 0, reduceHurt = 0, addHurt = 0;
    u32 resourceId = 0; // its look
    u16 aiId = 0;       // its behaviour tree

    u32 getLV() const { return level; }
    u64 getMaxHP() const { return maxHP; }
    f32 getRecoverHP() const { return recoverHP; }
    f32 getToughness(int /*skill*/ = 0) const { return toughness; }
    f32 getCritTimes() const { return 1.5f; }

    // Whole numbers. The percentage of a second skill counts on top.
    f32 getOutAttack(int second, int skill) const;
    f32 getInAttack(int second, int skill) const;

    f32 getOutDef(int skill) const;
    f32 getInDef(int skill) const;
    f32 getReduceHurt(int skill) const;
    f32 getAddhurt(int skill) const;
    f32 getCrit(int skill) const;
    f32 getCritChance(int skill, const UnitBaseConf& defender) const; // 0 to 1

    int getFightPoint() const;
};
