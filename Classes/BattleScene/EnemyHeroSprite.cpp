/*
 * Plays the opponent in a duel. update() lets him strike out of a jump, while runAIOnce() steers
 * him toward his target during blows and asks the tree for a plan when he is free to follow one.
 * Two things carry over between plans: the count of skills since his last plain blow, which the
 * tree is given, and the last policy, which tells resetStandby() that a second roll is due.
 */
#include "BattleScene/EnemyHeroSprite.h"

#include "engine/random.h"

EnemyHeroSprite*
EnemyHeroSprite::create(BattleMapUnits& world, UnitBaseConf record, const SkillCodes& skills) {
    constexpr u16 duelTree = 27;
    record.unitType = UnitType::enemyHero;
    record.aiId = duelTree;
    return canBeShown(record, "EnemyHeroSprite") ? new EnemyHeroSprite(world, record, skills) : nullptr;
}

EnemyHeroSprite::EnemyHeroSprite(BattleMapUnits& world, const UnitBaseConf& record, const SkillCodes& skills)
    : AiUnitSprite(world, record, AiManager::getEnemyHeroAIPolicy), skills(skills) {
    opening = Opening::allBlows;
    mostHitsInTheAir = 11;
}

// Past the top of a jump he strikes downwards, and keeps going as he does.
void EnemyHeroSprite::update() {
    AiUnitSprite::update();
    if (action == RoleAction::inAir && motion.speed.y <= 0) attackBegin();
}

void EnemyHeroSprite::statueAttackValid() {
    if (action != RoleAction::airAttackHit) return;
    if (isFlipX()) goBack();
    else goForward();
}

// Unlike the others he keeps after his target in the middle of a chain, and plans nothing while he is hurt.
void EnemyHeroSprite::runAIOnce(Company company) {
    if (!aiEnabled || !isAlive()) return;

    // This range and the one below lean on the order of the RoleAction values: an action put
    // between their ends joins them.
    const bool strikes = action >= RoleAction::attackBegin && action <= RoleAction::skillEnd;
    if (company.target && (strikes || action == RoleAction::fall)) {
        if (position.x < company.target->position.x) goForward();
        else goBack();
    }
    if ((action >= RoleAction::jumpUp && action <= RoleAction::hurt) || action == RoleAction::getUp ||
        action == RoleAction::roll) {
        memory.hold = 0;
        return;
    }

    const AiChoice choice = think(company, skillsSinceAttack);
    // A choice of no frames only counts the hold down. One that cannot be followed clears it, so
    // that he does not wait out a plan he never began.
    if (choice.frames == 0) countDownHold();
    else if (!carryOut(choice, company)) memory.hold = 0;
}

bool EnemyHeroSprite::runAIAction(const AiChoice& choice, Company company) {
    switch (choice.policy) {
    case AiPolicy::firstSkill:
    case AiPolicy::secondSkill:
        if (!aiSkillAttack(skills, company.target)) return false;
        ++skillsSinceAttack;
        return true;
    case AiPolicy::attack:
    case AiPolicy::counter:
        if (!strike(company.target)) return false;
        skillsSinceAttack = 0;
        return true;
    case AiPolicy::dodge:
    case AiPolicy::doubleRoll:
        if (!company.target || !canChangeTo(RoleAction::roll)) return false;
        // He faces his target first, so the roll goes toward it.
        turnTo(*company.target);
        return roll();
    default:
        return moveAbout(choice, company.target);
    }
}

void EnemyHeroSprite::resetStandby() {
    AiUnitSprite::resetStandby();
    if (lastPolicy != AiPolicy::doubleRoll) return;

    // Changed before the second roll, so that the end of that roll stops at the check above;
    // otherwise he would roll on without end.
    lastPolicy = AiPolicy::dodge;
    memory.hold = 0;
    turn(Random::below(2) == 0);
    roll();
}
