#include "BattleScene/CalculateDamage.h"

#include "Controlls/CRUtils.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "Rules/AttributeFormulas.h"
#include "Utility/Saturating.h"
#include "engine/random.h"

namespace CalculateDamage {
namespace {

bool isHeroLike(u32 type) {
    return type == UnitType::hero || type == UnitType::enemyHero || type == UnitType::friendHero;
}
bool isMonsterLike(u32 type) {
    return type == UnitType::monster || type == UnitType::reliving || type == UnitType::boss;
}

// Even a blow that the defence stops whole stings a little, and the more the higher the defender's level.
i64 partOfHurt(f32 attack, f32 defence, f32 factor, const UnitBaseConf& defender) {
    return truncated<i64>(std::max(attack - defence, 0.0f) * factor) +
           CRUtils::getRandomNum(1, int(defender.getLV()));
}

Hurt withCritRoll(i64 amount, const Blow& blow) {
    const bool crit = Random::between(0, 1) <= blow.attacker.getCritChance(0, blow.defender);
    if (crit) amount = truncated<i64>(double(amount) * blow.attacker.getCritTimes());
    return {std::max<i64>(amount, 1), crit};
}

// A follower's skill has no row: it is a plain blow, raised by the skill's level.
Hurt followerSkillHurt(const Blow& blow, SkillCode skill) {
    Hurt hurt = getNormalAttackHurt(blow);
    const f32 percent = LIB_FORMULA::get_follower_skill_blow(skill.level());
    hurt.amount = truncated<i64>(double(hurt.amount) * percent / 100);
    return hurt;
}

} // namespace

i64 getOutAttackHurt(const Blow& blow) {
    return partOfHurt(
        blow.attacker.getOutAttack(0, 0), blow.defender.getOutDef(0), blow.outFactor, blow.defender);
}

i64 getInAttackHurt(const Blow& blow) {
    return partOfHurt(
        blow.attacker.getInAttack(0, 0), blow.defender.getInDef(0), blow.inFactor, blow.defender);
}

Hurt getNormalAttackHurt(const Blow& blow) {
    const u32 type = blow.attacker.unitType;
    if (!isHeroLike(type) && !isMonsterLike(type) && !UnitType::isFollower(type)) return {1};

    const i64 outer = getOutAttackHurt(blow); // apart, so that the two draws have an order
    return withCritRoll(outer + getInAttackHurt(blow), blow);
}

Hurt getSkillAttackHurt(const Blow& blow, SkillCode skill) {
    const auto& [attacker, defender, outFactor, inFactor] = blow;
    if (UnitType::isFollower(attacker.unitType)) return followerSkillHurt(blow, skill);

    static const SkillLevelBase_t addsNothing;
    const SkillLevelBase_t* const found = skill.row();
    const SkillLevelBase_t& row = found ? *found : addsNothing;

    // The combo skill's percentages are all of its force; those of the others come on top of a plain blow.
    const f32 plain = skill.isCombo() ? 0 : 1;
    const f32 inAttack = attacker.getInAttack(0, skill.number()) * (plain + row.InAttackPrecent);
    const f32 outAttack = attacker.getOutAttack(0, skill.number()) * (plain + row.OutAttackPrecent);
    const f32 extra =
        attacker.getAddhurt(0) * (1 + row.AddhurtPrecent) + f32(row.AddhurtValue) - defender.getReduceHurt(0);

    i64 amount = partOfHurt(inAttack, defender.getInDef(0), inFactor, defender);
    amount += partOfHurt(outAttack, defender.getOutDef(0), outFactor, defender);
    amount += truncated<i64>(std::max(extra, 0.0f));
    return withCritRoll(amount, blow);
}

Hurt getThrowAttackHurt(const Blow& blow, SkillCode skill) {
    const u32 type = blow.attacker.unitType;
    if (isHeroLike(type) || UnitType::isFollower(type)) return getSkillAttackHurt(blow, skill);
    return isMonsterLike(type) ? getNormalAttackHurt(blow) : Hurt{};
}

i64 getFixedHurt(const UnitBaseConf& defender) {
    const u64 hits = UnitType::hitsToBreak(defender.unitType);
    return hits ? i64((defender.maxHP + hits - 1) / hits) : 0;
}

} // namespace CalculateDamage
