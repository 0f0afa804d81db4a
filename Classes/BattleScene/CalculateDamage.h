// What a hit takes from a life: the attacker's outer and inner attack against the two defences, each scaled
// by the blow's own factor, a little chance on top, and now and then a critical hit.
#pragma once

#include "BattleScene/UnitKinds.h"

struct UnitBaseConf;

struct Hurt {
    i64 amount = 0;
    bool crit = false;

    bool operator==(const Hurt&) const = default;
};

namespace CalculateDamage {

struct Blow {
    const UnitBaseConf& attacker;
    const UnitBaseConf& defender;
    f32 outFactor = 1, inFactor = 1;
};

i64 getOutAttackHurt(const Blow& blow);
i64 getInAttackHurt(const Blow& blow);

Hurt getNormalAttackHurt(const Blow& blow); // 1 from what is no fighter: a trap, a minion, the thief
Hurt getSkillAttackHurt(const Blow& blow, SkillCode skill);
Hurt getThrowAttackHurt(const Blow& blow, SkillCode skill); // 0 from what is no fighter

// What any hit takes from a thing that breaks after a number of them; 0 for all other units.
i64 getFixedHurt(const UnitBaseConf& defender);

} // namespace CalculateDamage
