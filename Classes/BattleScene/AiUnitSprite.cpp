/*
 * Runs a unit's behaviour frame by frame: a choice left over from being hurt is settled first,
 * then the tree is asked, and carryOut hands the result to the subclass's runAIAction. That builds
 * on the deeds here, which refuse when the current action does not allow them. Standing and
 * walking set memory.hold, which tells the next walks how long to keep to the same policy node.
 */
#include "BattleScene/AiUnitSprite.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "engine/random.h"

AiUnitSprite::AiUnitSprite(BattleMapUnits& world, const UnitBaseConf& conf, AiManager::Walk walk)
    : BattleUnitSprite(world, conf), walkTree(walk), aiRange(int(getAttackDistance() * 1.2f)) {}

void AiUnitSprite::runAIOnce(Company company) {
    if (!aiEnabled || !isAlive()) return;
    const bool isHurt = action == RoleAction::hurt;

    if (pending) {
        if (isHurt) return;
        // A blow or skill equal to the last policy is dropped instead of repeated: after attack
        // (5) a waiting attack is forgotten, while a waiting retreat (3) is carried out. A choice
        // that could not begin stays for the next frame.
        const bool strikesAgain = pending->policy == lastPolicy && lastPolicy >= AiPolicy::firstSkill &&
                                  lastPolicy <= AiPolicy::secondSkill;
        if (strikesAgain || carryOut(*pending, company)) pending.reset();
    }
    // Looked at after the pending choice, which may just have started such an action. The range
    // relies on the order of the RoleAction values.
    if ((action >= RoleAction::jumpUp && action <= RoleAction::skillEnd) || action == RoleAction::getUp)
        return;
    // Ends the hold, so that the walk draws anew even if it reaches the same policy node.
    if (isHurt) memory.hold = 0;

    const AiChoice choice = think(company);
    if (choice.frames == 0) countDownHold();
    else if (choice.deferred) pending = choice;
    else if (!isHurt) carryOut(choice, company);
}

AiChoice AiUnitSprite::think(Company company, int skillsSinceAttack) {
    return walkTree({*this, company.target, company.leader, aiRange, skillsSinceAttack}, conf.aiId, memory);
}

bool AiUnitSprite::carryOut(const AiChoice& choice, Company company) {
    if (!runAIAction(choice, company)) return false;
    lastPolicy = choice.policy;
    return true;
}

bool AiUnitSprite::moveAbout(const AiChoice& choice, const BattleUnitSprite* guide) {
    switch (choice.policy) {
    case AiPolicy::stand:
        return standFor(choice.frames);
    case AiPolicy::approach:
        return walkToward(guide, choice.frames);
    case AiPolicy::retreat:
        return walkAwayFrom(guide, choice.frames);
    default:
        return false;
    }
}

bool AiUnitSprite::standFor(int frames) {
    if (action != RoleAction::stand) {
        if (!canChangeTo(RoleAction::stand)) return false;
        changeAction(RoleAction::stand);
    }
    memory.hold = frames;
    return true;
}

bool AiUnitSprite::walkFor(int frames, bool right) {
    // A running unit may turn round without asking canChangeTo.
    if (action != RoleAction::run && !canChangeTo(RoleAction::run)) return false;
    if (right) goForward();
    else goBack();
    memory.hold = frames;
    return true;
}

bool AiUnitSprite::walkToward(const BattleUnitSprite* other, int frames) {
    return other && walkFor(frames, position.x < other->position.x);
}

bool AiUnitSprite::walkAwayFrom(const BattleUnitSprite* other, int frames) {
    // The exact opposite of walkToward: at equal x that one goes left and this one right.
    return other && walkFor(frames, position.x >= other->position.x);
}

bool AiUnitSprite::strike(const BattleUnitSprite* target) {
    if (!target || !canChangeTo(RoleAction::attackBegin)) return false;
    attackBegin();
    return true;
}

// The draw is among the slots up to the last that is filled: a gap costs him the chance.
bool AiUnitSprite::aiSkillAttack(const SkillCodes& skills, const BattleUnitSprite* target) {
    // Slots filled as 1, 0, 1, 0 leave three to draw from, and one draw in three hits the gap.
    int slots = int(skills.size());
    while (slots > 0 && !skills[slots - 1]) --slots;
    if (!target || slots == 0) return false;

    constexpr u32 lastActiveSlot = 7;
    const SkillCode code = skills[Random::below(slots)];
    const SkillInfo_t* const skill = findSkill(code.id());
    // The last two digits of the id decide: 1003 gives 3 and may start, 1008 gives 8 and is
    // refused.
    if (!canStartSkill() || !skill || !GameData::getSkillConf(code.id()) || code.id() % 100 > lastActiveSlot)
        return false;

    turnTo(*target);
    startSkill(*skill, code);
    return true;
}

bool AiUnitSprite::leaveTheField() {
    // If he cannot stand yet nothing has changed, and the policy can be tried again. Afterwards
    // the cleared aiEnabled keeps runAIOnce from walking him back.
    if (!standFor(0)) return false;
    position.x = -300;
    aiEnabled = false;
    return leftTheField = true;
}
