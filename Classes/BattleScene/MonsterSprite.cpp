/*
 * Gives the foes of a mission their actions, their bounds and what they leave behind.
 * `runAIAction` turns the policy chosen by the decision tree into a blow, a skill or a walk. A
 * death pays experience through `onDie`, while `leaveBehind` either drops loot or queues the
 * monster for a return with `MonsterWaves`. The thief builds on the same class but uses no skills,
 * knows no stage bounds and drops his prize.
 */
#include "BattleScene/MonsterSprite.h"

#include "BattleScene/BattleCamera.h"
#include "BattleScene/BattleLoot.h"
#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/MonsterWaves.h"
#include "ResourcesManager/MonsterConf.h"
#include "Utility/Saturating.h"

MonsterSprite*
MonsterSprite::create(BattleMapUnits& world, const UnitBaseConf& record, const MonsterUnitConf& row) {
    return canBeShown(record, "MonsterSprite") ? new MonsterSprite(world, record, row) : nullptr;
}

// The row is kept by reference and must outlive the monster.
MonsterSprite::MonsterSprite(BattleMapUnits& world, const UnitBaseConf& record, const MonsterUnitConf& row)
    : AiUnitSprite(world, record, AiManager::getUnitAIPolicy), monsterConf(row) {
    opening = Opening::randomBlow;
    mostHitsInTheAir = 12;
}

// Once inside the stage it can neither walk nor be knocked out of it, to where the hero could not follow.
void MonsterSprite::update() {
    constexpr u16 roamingTree = 78;
    const float before = position.x;
    // Asked before the move and again after it. A monster still walking in from beside the screen
    // was not inside before, so it is left alone; one that was inside gets its old x back, while a
    // change in y stands.
    const bool isHeld = conf.aiId != roamingTree && world.camera().isWithinStage(getUnitRect());
    AiUnitSprite::update();
    if (isHeld && !world.camera().isWithinStage(getUnitRect())) position.x = before;
}

bool MonsterSprite::skillAttack(int key) {
    const SkillInfo_t* const skill = findSkill(u32(key));
    if (!skill || !canStartSkill()) return false;
    startSkill(*skill, {});
    return true;
}

bool MonsterSprite::runAIAction(const AiChoice& choice, Company company) {
    switch (choice.policy) {
    case AiPolicy::attack:
        return strike(company.target);
    case AiPolicy::firstSkill:
        return company.target && skillAttack(1);
    case AiPolicy::secondSkill:
        return company.target && skillAttack(2);
    case AiPolicy::onward:
        return walkFor(choice.frames, true);
    case AiPolicy::leave:
        return leaveTheField();
    default:
        return moveAbout(choice, company.target);
    }
}

void MonsterSprite::onDie() {
    world.loot().addSelfExp(monsterConf.unitId, monsterConf.exp);
    post("KILLMONSTER_NOTE");
}

void MonsterSprite::leaveBehind() {
    // Kinds not named here leave nothing. The reliving kind drops no loot; while `reLife` is set
    // it joins the queue that `createFollowMonster` empties.
    switch (conf.unitType) {
    case UnitType::monster:
    case UnitType::boss:
    case UnitType::twentyHits:
    case UnitType::threeHits:
        return world.loot().addDropItem(monsterConf.drop, position);
    case UnitType::reliving:
        if (reLife) world.waves().queueForReturn(monsterConf);
    }
}

// The thief

ThiefSprite* ThiefSprite::create(BattleMapUnits& world, const MonsterUnitConf& row, item_unit_t prize) {
    constexpr u16 runawayTree = 28;
    // A copy, so that the table's row stays as it is. `correctDamage` makes each blow cost one, so
    // `maxHP` is simply the number of blows he stands.
    UnitBaseConf record = row;
    record.unitType = UnitType::thief;
    record.aiId = runawayTree;
    record.maxHP = 3;
    return canBeShown(record, "ThiefSprite") ? new ThiefSprite(world, record, row, prize) : nullptr;
}

ThiefSprite::ThiefSprite(BattleMapUnits& world,
                         const UnitBaseConf& record,
                         const MonsterUnitConf& row,
                         item_unit_t prize)
    : MonsterSprite(world, record, row), prize(prize) {
    setScale(1.05f);
    flinches = false;
    aiRange = 0;
}

bool ThiefSprite::runAIAction(const AiChoice& choice, Company company) {
    // Tested as a range, so it depends on the order of values in `AiPolicy`: whatever lies from
    // `firstSkill` to `secondSkill` is refused.
    const bool fights = choice.policy >= AiPolicy::firstSkill && choice.policy <= AiPolicy::secondSkill;
    return !fights && MonsterSprite::runAIAction(choice, company);
}

void ThiefSprite::leaveBehind() {
    world.loot().addDropItem(
        {{prize.item_id, truncated<i32>(prize.count), 100}}, position, BattleLoot::forced);
}
