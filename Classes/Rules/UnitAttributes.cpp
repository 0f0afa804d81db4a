// What a skill in use adds to the attributes of who uses it: the getters of UnitBaseConf.
#include "ResourcesManager/UnitBaseConf.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SkillConf.h"
#include "Utility/Saturating.h"

#include <cmath>

namespace {

using SkillRow = SkillLevelBase_t;

// Splits id * 1000 + level: 1008012 is skill 1008 at level 12. For 0 or an unknown skill it
// returns a shared empty row, so the getters need no null check.
const SkillRow& rowOf(int skill) {
    static const SkillRow none;
    const SkillRow* row = skill != 0 ? GameData::getSkillConf(skill / 1000, skill % 1000) : nullptr;
    return row ? *row : none;
}

// Adds the amount, then applies the percentage of the skill and that of the second, cutting the
// fraction after each. 100 + 51 at 0.5 and 0.25 gives 151, 226, 282. The second skill's own amount
// is not added.
f32 attack(f32 base, u32 SkillRow::*value, f32 SkillRow::*percent, int second, int skill) {
    const SkillRow& row = rowOf(skill);
    const f32 sum = base + static_cast<f32>(row.*value);
    // Skills whose id ends in 100, such as 2100, get the amount alone, and the second skill is
    // ignored.
    const bool takesPercentages = skill / 1000 % 1000 != 100;
    if (!takesPercentages) return std::trunc(sum);
    return std::trunc(std::trunc(sum * (1 + row.*percent)) * (1 + rowOf(second).*percent));
}

} // namespace

f32 UnitBaseConf::getOutAttack(int second, int skill) const {
    return attack(outAttack, &SkillRow::OutAttackValue, &SkillRow::OutAttackPrecent, second, skill);
}

f32 UnitBaseConf::getInAttack(int second, int skill) const {
    return attack(inAttack, &SkillRow::InAttackValue, &SkillRow::InAttackPrecent, second, skill);
}

f32 UnitBaseConf::getOutDef(int skill) const { return outDef * (1 + rowOf(skill).OutDefPrecent); }

f32 UnitBaseConf::getInDef(int skill) const { return inDef * (1 + rowOf(skill).InDefPrecent); }

f32 UnitBaseConf::getReduceHurt(int skill) const {
    const SkillRow& row = rowOf(skill);
    // The amount is added first, so the percentage raises it too; nothing is cut here.
    return (reduceHurt + row.ReducehurtValue) * (1 + row.ReducehurtPrecent);
}

f32 UnitBaseConf::getAddhurt(int skill) const {
    const SkillRow& row = rowOf(skill);
    return (addHurt + row.AddhurtValue) * (1 + row.AddhurtPrecent);
}

f32 UnitBaseConf::getCrit(int skill) const { return crit + rowOf(skill).CritPrecent; }

f32 UnitBaseConf::getCritChance(int skill, const UnitBaseConf& defender) const {
    const f32 own = getCrit(skill);
    // With 600 against toughness 300 at level 10: 600 / (600 + 300 + 1000 + 500) = 0.25. The 500
    // keeps the divisor above zero when the other values are 0.
    return own / (own + defender.toughness + defender.level * 100 + 500);
}

// The weights are those of LIB_FORMULA::cal_role_fight_by_attrs(), on values that need not be whole.
int UnitBaseConf::getFightPoint() const {
    // Cut only once, at the end, so that halves from HP and crit can add up to a whole point.
    return truncated<int>(0.5 * double(i64(maxHP)) + 3 * (outAttack + inAttack) + 2 * (outDef + inDef) +
                          1.5 * crit + toughness + 3 * reduceHurt + 5 * addHurt + 3 * recoverHP);
}
