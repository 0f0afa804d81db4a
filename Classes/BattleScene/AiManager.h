// How a fighter whom nobody steers makes up its mind: it walks a tree of ai_config.xml, from judge to judge,
// down to a node of policies, and draws one of them.
#pragma once

#include "Utility/byte_array.h"

struct AIJudgeTreeNode_t;
class BattleUnitSprite;

// A node's `judgeType`. N is its `judgeNorm`. A judge that the walk does not know, or that has nobody to look
// at, says no.
namespace AiJudge {
enum : i32 {
    policyNode = 0,

    inReach = 1, // the target's edge is nearer than N, or than the unit's range
    isHurt = 2,  // if so, the policy waits until the unit has recovered
    near = 3,    // than N, or 300
    lowLife = 4, // below N points, or 100
    central = 5, // on the screen: within the share N of its half width, or all of it
    facing = 6,
    onScreen = 14,

    // Of whom the unit follows: a companion's leader, anybody else's target. Not on auto-fight.
    levelWithGuide = 8,
    wayToGuideBlocked = 11,

    // On auto-fight, and for companions.
    hasEnemy = 9,
    wayToEnemyBlocked = 10,
    levelWithEnemy = 13,

    byLeader = 12,  // a companion: within N, or 100
    wounded = 15,   // an enemy hero: below the share N of his life
    fewSkills = 16, // an enemy hero: fewer than N since his last plain attack
    escaped = 17,   // a monster or the thief: beyond the map's end
    early = 18,     // likewise: the fight is less than N seconds old
};
} // namespace AiJudge

// A node's `policyResult`. Each kind of fighter heeds some of them.
namespace AiPolicy {
enum State : i32 {
    none = 0,
    stand = 1,
    approach = 2, // a companion's leader, anybody else's target
    retreat = 3,
    firstSkill = 4,
    attack = 5,
    secondSkill = 6,
    counter = 9,
    engage = 10, // walk to the enemy
    dodge = 11,  // an enemy hero rolls; a companion steps beside its leader
    toCentre = 12,
    doubleRoll = 13,
    onward = 14,
    leave = 15,
};
} // namespace AiPolicy
using kAIState = AiPolicy::State;

struct AiSituation {
    const BattleUnitSprite& self;
    const BattleUnitSprite* target = nullptr;
    const BattleUnitSprite* leader = nullptr;
    int range = 0;
    int skillsSinceAttack = 0;
};

// What a fighter keeps from one frame to the next.
struct AiMemory {
    i32 lastNodeId = -1;
    int hold = 10; // frames for which it keeps to what it does, unless the walk leads elsewhere
};

struct AiChoice {
    kAIState policy = AiPolicy::stand;
    int frames = 0; // 0: carry on as before
    bool deferred = false;
};

namespace AiManager {

// A tree that is missing, or that leads nowhere, makes the fighter stand.
using Walk = AiChoice (*)(const AiSituation&, u16 treeId, AiMemory&);
AiChoice getUnitAIPolicy(const AiSituation& situation, u16 treeId, AiMemory& memory);
AiChoice getHeroAIPolicy(const AiSituation& situation, u16 treeId, AiMemory& memory);
AiChoice getPartnerAIPolicy(const AiSituation& situation, u16 treeId, AiMemory& memory);
AiChoice getEnemyHeroAIPolicy(const AiSituation& situation, u16 treeId, AiMemory& memory);

bool conditionJudge(const AIJudgeTreeNode_t& node, const AiSituation& situation); // those that all share
AiChoice aiPolicyJudge(const AIJudgeTreeNode_t& node);

} // namespace AiManager
