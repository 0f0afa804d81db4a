/*
 * Holds the units of each side and passes blows, missiles and whole-screen effects on to them.
 * MonsterContainer adds bookkeeping: it counts foes as they come, and the number slain is that
 * count less those alive. So a dead foe may leave the list without changing the result, while a
 * living one that is taken away must be subtracted from the count.
 */
#include "BattleScene/UnitContainer.h"

#include "BattleScene/MonsterSprite.h"
#include "BattleScene/ThrowSprite.h"

#include <cmath>

bool UnitContainer::removeUnit(const BattleUnitSprite& unit) {
    return std::erase_if(units, [&](const BattleUnitSprite* listed) { return listed == &unit; }) > 0;
}

void UnitContainer::underAttack(BattleUnitSprite& attacker) const {
    for (AiUnitSprite* unit : all()) attacker.attack(*unit);
}

std::optional<Rect> UnitContainer::underThrowAttack(ThrowSprite& missile, bool blast) const {
    const Rect reach = missile.getAttackRect();
    for (AiUnitSprite* unit : all()) {
        const Rect body = unit->getUnitRect();
        // The overlap is tested first, so underOjbectAttack is asked about units within reach
        // alone. One that refuses the hit lets the missile go on to the next.
        if (!body.intersects(reach) || !unit->underOjbectAttack(missile)) continue;

        if (missile.row.judgeCollide == 1) unit->dragAlong(missile.getDragSpeed());
        if (!blast) return body.intersection(reach);
    }
    // A blast ends here too, even when it struck somebody, so an empty answer to one does not mean
    // a miss.
    return {};
}

const BattleUnitSprite* UnitContainer::getNearestUnit(const BattleUnitSprite& from) const {
    const BattleUnitSprite* nearest = nullptr;
    float shortest = INFINITY;
    for (const BattleUnitSprite* unit : units) {
        const float distance = (unit->position - from.position).length();
        // At equal distance the unit that came first stays the choice. With nobody alive the
        // answer is null.
        if (!unit->isAlive() || distance >= shortest) continue;
        nearest = unit;
        shortest = distance;
    }
    return nearest;
}

// The foes

// Those who share the fate of the fight. The thief, things and an opponent's follower do not.
static bool isCombatant(u32 type) {
    return (type >= UnitType::minion && type <= UnitType::boss) || type == UnitType::enemyHero;
}

void MonsterContainer::addMonster(AiUnitSprite& monster) {
    addUnit(monster);
    ++born[monster.getUnitType()];
}

bool MonsterContainer::removeMonster(const BattleUnitSprite& monster) {
    if (!removeUnit(monster)) return false;
    // What a boss has lost is kept when it leaves, or the total damage would fall. The check above
    // keeps a second removal from adding it twice.
    if (monster.getUnitType() == UnitType::boss) removedBossHurt += monster.getHurtHp();
    return true;
}

void MonsterContainer::clearAllMonster() {
    for (AiUnitSprite* monster : all()) {
        // With 5 born and 2 alive, 3 are slain. Clearing lowers the count to 3 with none alive, so
        // it still says 3.
        if (monster->isAlive()) --born[monster->getUnitType()]; // or it would count as slain
        removeMonster(*monster);
        monster->removeFromParent();
    }
}

bool MonsterContainer::underComboSkill(const BattleUnitSprite& hero) const {
    const float delay = hero.getResource().id == 1 ? 1 : 0; // his great picture takes that much longer
    bool anyAlive = false;
    for (AiUnitSprite* monster : units) {
        if (!monster->isAlive()) continue;
        // Any living foe counts for the answer, even an enemy hero, whom the skill does not strike
        // here.
        anyAlive = true;
        const u32 type = monster->getUnitType();
        if ((type >= UnitType::minion && type <= UnitType::boss) || type == UnitType::thief)
            monster->startCbSkillHurt(hero, delay);
    }
    return anyAlive;
}

void MonsterContainer::setMonsterDeath() const {
    for (AiUnitSprite* monster : units)
        if (monster->isAlive() && isCombatant(monster->getUnitType())) monster->putToDeath();
}

void MonsterContainer::setMonsterBehitFly() const {
    for (AiUnitSprite* monster : units)
        if (isCombatant(monster->getUnitType())) monster->knockBack();
}

void MonsterContainer::setFollowMonsterRelife(bool comeBack) const {
    // Other units on this side have no `reLife` to set, so the cast passes them over.
    for (AiUnitSprite* unit : units)
        if (auto* const monster = dynamic_cast<MonsterSprite*>(unit)) monster->reLife = comeBack;
}

AiUnitSprite* MonsterContainer::getLivingOfType(u32 type) const {
    for (AiUnitSprite* monster : units)
        if (monster->getUnitType() == type && monster->isAlive()) return monster;
    return nullptr;
}

int MonsterContainer::getBornMonsterSum(u32 type) const {
    const auto found = born.find(type);
    return found == born.end() ? 0 : found->second;
}

int MonsterContainer::getMonsterCountByType(u32 type) const {
    return int(std::ranges::count_if(
        units, [type](const AiUnitSprite* unit) { return unit->getUnitType() == type && unit->isAlive(); }));
}

i64 MonsterContainer::getBossHurHp() const {
    i64 hurt = removedBossHurt;
    for (const AiUnitSprite* monster : units)
        if (monster->getUnitType() == UnitType::boss) hurt += monster->getHurtHp();
    // Multiplying first keeps the fraction: a loss of 5 gives 30 / 10 = 3, where dividing first
    // would give 0.
    return hurt * 6 / 10;
}
