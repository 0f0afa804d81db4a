/*
 * Walks a behaviour tree from its first node: a judge node gives yes or no, the branch for that
 * answer leads to another node or another tree, and a policy node ends the walk with a drawn
 * policy. The four public walks differ only in the judges they hand to walkTree, which are asked
 * first; what they leave unanswered goes to conditionJudge. What must last between calls lies in
 * the caller's AiMemory: the walk records the policy node there and reads the hold, which the
 * caller sets and counts down.
 */
#include "BattleScene/AiManager.h"

#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/BattleUnitSprite.h"
#include "ResourcesManager/AIConfig.h"
#include "ResourcesManager/GameData.h"
#include "engine/random.h"

namespace {

// The judges that only some walks know; nothing for any other.
using OwnJudges = std::optional<bool> (*)(const AIJudgeTreeNode_t&, const AiSituation&);

// Zero in the table means "not given", so a node cannot ask for a limit of zero through this.
f32 normOr(const AIJudgeTreeNode_t& node, f32 fallback) {
    return node.judgeNorm != 0 ? node.judgeNorm : fallback;
}

bool isLevelWith(const BattleUnitSprite& self, const BattleUnitSprite* other) {
    if (!other) return false;
    // Against a grounded unit, 50 either way still counts: feet at 120 and 80 are level, at 180
    // and 80 they are not.
    const float above = self.getUnitRect().y - other->getUnitRect().y;
    if (other->isOnGround()) return std::abs(above) <= 50;

    // Relies on the order of the RoleAction values from jumpUp to land. A unit that is off the
    // ground for another reason, outside that range, counts as level at whatever height.
    const bool jumps = other->getAction() >= RoleAction::jumpUp && other->getAction() <= RoleAction::land;
    return !jumps || above < self.getCenterPosition().x; // a height and a place: so the trees were tuned
}

bool isWayBlocked(const BattleUnitSprite& self, const BattleUnitSprite* other) {
    if (!other) return false;
    const bool right = other->position.x > self.position.x;
    // Probes a step of 10 toward the other and looks only at the side in that direction. With
    // equal x the probe goes left.
    return self.getObstacleDirection({right ? 10.f : -10.f, 0}).sides &
           (right ? Blocked::right : Blocked::left);
}

// An empty result means "not my judge" and lets the caller ask elsewhere; false is a real answer,
// also given when there is no guide.
std::optional<bool> judgeGuide(i32 judge, const BattleUnitSprite& self, const BattleUnitSprite* guide) {
    if (judge == AiJudge::levelWithGuide) return isLevelWith(self, guide);
    if (judge == AiJudge::wayToGuideBlocked) return isWayBlocked(self, guide);
    return {};
}

std::optional<bool> judgeAsUnit(const AIJudgeTreeNode_t& node, const AiSituation& now) {
    const BattleMapUnits& world = now.self.getWorld();
    switch (node.judgeType) {
    case AiJudge::escaped:
        return now.self.position.x > world.getMapLength() + 100;
    case AiJudge::early:
        // Counts 60 frames to the second: with a norm of 3 this holds through frame 179 and ends
        // at frame 180.
        return f32(world.getFrameCount() / 60) < node.judgeNorm;
    default:
        return judgeGuide(node.judgeType, now.self, now.target);
    }
}

std::optional<bool> judgeAsHero(const AIJudgeTreeNode_t& node, const AiSituation& now) {
    switch (node.judgeType) {
    case AiJudge::hasEnemy:
        return now.target != nullptr;
    case AiJudge::wayToEnemyBlocked:
        return isWayBlocked(now.self, now.target);
    case AiJudge::levelWithEnemy:
        return isLevelWith(now.self, now.target);
    default:
        return {};
    }
}

std::optional<bool> judgeAsPartner(const AIJudgeTreeNode_t& node, const AiSituation& now) {
    if (node.judgeType == AiJudge::byLeader)
        return now.leader && (now.self.position - now.leader->position).length() <= normOr(node, 100);

    // The guide judges look at the leader here, and the enemy judges below at the target, so one
    // tree can ask about both.
    const auto ofLeader = judgeGuide(node.judgeType, now.self, now.leader);
    return ofLeader ? ofLeader : judgeAsHero(node, now);
}

std::optional<bool> judgeAsEnemyHero(const AIJudgeTreeNode_t& node, const AiSituation& now) {
    switch (node.judgeType) {
    case AiJudge::wounded:
        return now.self.getHpShare() < node.judgeNorm;
    case AiJudge::fewSkills:
        return f32(now.skillsSinceAttack) < node.judgeNorm;
    default:
        return judgeGuide(node.judgeType, now.self, now.target);
    }
}

AiChoice walkTree(OwnJudges ownJudges, const AiSituation& now, u16 treeId, AiMemory& memory) {
    constexpr int mostSteps = 64; // a tree may run in a circle

    const AIJudgeTree* tree = GameData::getAiJudgeTree(treeId);
    std::size_t place = 0;
    bool deferred = false;

    for (int step = 0; step < mostSteps && tree && place < tree->size(); ++step) {
        const AIJudgeTreeNode_t& node = (*tree)[place];
        if (node.judgeType == AiJudge::policyNode) {
            // Coming to the same policy node during a hold draws nothing: the empty choice has 0
            // frames, which means carry on. Another node, or a hold of 0, leads to a fresh draw.
            if (node.nodeID == memory.lastNodeId && memory.hold != 0) return {};
            memory.lastNodeId = node.nodeID;
            AiChoice choice = AiManager::aiPolicyJudge(node);
            choice.deferred = deferred;
            return choice;
        }

        const auto own = ownJudges(node, now);
        const bool verdict = own ? *own : AiManager::conditionJudge(node, now);
        // Once set it stays set for the rest of the walk, across trees too, so a policy reached by
        // way of a "yes, hurt" is marked however many judges follow.
        deferred |= node.judgeType == AiJudge::isHurt && verdict;

        const auto branch = std::ranges::find(node.judges, verdict, &AIJudgeCondition_t::judgeValue);
        if (branch == node.judges.end()) break;
        if (branch->nextTreeID == 0) {
            // Child ids count from 1. An id of 0 wraps round to a huge place, which fails the
            // loop's bounds check and ends the walk as lost.
            place = std::size_t(branch->childId) - 1;
            continue;
        }
        tree = GameData::getAiJudgeTree(u16(branch->nextTreeID));
        place = 0;
        // The change lasts for the rest of the walk: wounded and fewSkills met from here on fall
        // through to conditionJudge, which says no.
        if (ownJudges == judgeAsEnemyHero) ownJudges = judgeAsUnit; // a tree that he borrows is a monster's
    }
    return {.frames = AIProbabilyState_t{}.runFrames}; // lost: he stands a while, and tries again
}

} // namespace

AiChoice AiManager::getUnitAIPolicy(const AiSituation& situation, u16 treeId, AiMemory& memory) {
    return walkTree(judgeAsUnit, situation, treeId, memory);
}

AiChoice AiManager::getHeroAIPolicy(const AiSituation& situation, u16 treeId, AiMemory& memory) {
    return walkTree(judgeAsHero, situation, treeId, memory);
}

AiChoice AiManager::getPartnerAIPolicy(const AiSituation& situation, u16 treeId, AiMemory& memory) {
    return walkTree(judgeAsPartner, situation, treeId, memory);
}

AiChoice AiManager::getEnemyHeroAIPolicy(const AiSituation& situation, u16 treeId, AiMemory& memory) {
    return walkTree(judgeAsEnemyHero, situation, treeId, memory);
}

bool AiManager::conditionJudge(const AIJudgeTreeNode_t& node, const AiSituation& situation) {
    const BattleUnitSprite& self = situation.self;
    // For a companion too this is the target; the leader matters only in judgeAsPartner.
    const BattleUnitSprite* const other = situation.target;
    const float halfScreen = Global::_screen_width / 2;

    switch (node.judgeType) {
    case AiJudge::inReach:
        // Measures from the unit's centre to the target's near edge: centres 200 apart and a
        // target 80 wide give 160, which is in reach for a range of 170 but not for 160.
        return other && std::abs(self.getCenterPosition().x - other->getCenterPosition().x) -
                                other->getUnitSize().width / 2 <
                            normOr(node, f32(situation.range));
    case AiJudge::isHurt:
        return self.getAction() == RoleAction::hurt;
    case AiJudge::near:
        return other && std::abs(self.position.x - other->position.x) < normOr(node, 300);
    case AiJudge::lowLife:
        return double(self.getHp()) < normOr(node, 100);
    case AiJudge::central:
        // On a screen 960 wide, a unit at 600 is 120 off the middle, a share of 0.25: central for
        // a norm of 0.3, not for 0.2.
        return std::abs(self.getScreenPosition().x - halfScreen) / halfScreen < normOr(node, 1);
    case AiJudge::facing:
        // Flipped means looking left. A target at the same x counts as being on the right.
        return other && (other->position.x < self.position.x) == self.isFlipX();
    case AiJudge::onScreen:
        return self.isOnScreen();
    default:
        return false;
    }
}

AiChoice AiManager::aiPolicyJudge(const AIJudgeTreeNode_t& node) {
    if (node.policies.empty()) return {};

    // The ranges are half open: with 0 to 30 and 30 to 100, a draw of 29 takes the first and 30
    // the second. A draw that falls into a gap gives 0 frames, so the unit carries on.
    const f32 draw = f32(Random::below(100));
    for (const AIProbabilyState_t& policy : node.policies)
        if (policy.randStart <= draw && draw < policy.randEnd)
            return {kAIState(policy.policyResult), policy.runFrames};
    return {};
}
