// A unit that can act by itself: once a frame it asks its tree, and turns the policy into a deed.
#pragma once

#include "BattleScene/AiManager.h"
#include "BattleScene/BattleConfig.h"
#include "BattleScene/BattleUnitSprite.h"

class AiUnitSprite : public BattleUnitSprite {
public:
    // Whom it fights and whom it follows; either may be missing.
    struct Company {
        const BattleUnitSprite* target = nullptr;
        const BattleUnitSprite* leader = nullptr;
    };

    virtual void runAIOnce(Company company);
    void setAlertRange(int range) { aiRange = range; } // what its tree takes for "in reach", unless it says
    bool hasLeftTheField() const { return leftTheField; }

protected:
    AiUnitSprite(BattleMapUnits& world, const UnitBaseConf& conf, AiManager::Walk walk);

    AiChoice think(Company company, int skillsSinceAttack = 0);
    void countDownHold() { memory.hold = std::max(memory.hold - 1, 0); }
    bool carryOut(const AiChoice& choice, Company company);
    virtual bool runAIAction(const AiChoice& choice, Company company) = 0; // true when it took effect

    // The deeds, each true when it has begun. Without somebody to go by, none begins.
    bool standFor(int frames);
    bool walkFor(int frames, bool right);
    bool walkToward(const BattleUnitSprite* other, int frames);
    bool walkAwayFrom(const BattleUnitSprite* other, int frames);
    bool strike(const BattleUnitSprite* target);
    bool aiSkillAttack(const SkillCodes& skills, const BattleUnitSprite* target); // any, free of cost
    bool leaveTheField();
    bool moveAbout(const AiChoice& choice, const BattleUnitSprite* guide); // stand, approach or retreat
    void turnTo(const BattleUnitSprite& other) { turn(position.x <= other.position.x); }

    const AiManager::Walk walkTree;
    int aiRange;
    AiMemory memory;
    kAIState lastPolicy = AiPolicy::none;

private:
    std::optional<AiChoice> pending; // chosen while it was hurt
    bool leftTheField = false;
};
