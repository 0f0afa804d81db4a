/*
 * Decides which action a unit may be put into, and which one follows by itself when an action has
 * run its course. canChangeUnitAction looks for the next action's bit in the set that mayFollow
 * gives for the current one, while autoChangeUnitAction is a mapping of its own that does not
 * consult those sets. No state is kept here; the caller holds the unit's action.
 */
#include "BattleScene/BattleLogic.h"

#include <cstdint>

namespace {

// A set of actions, one bit each.
constexpr std::uint32_t anyOf(auto... actions) { return ((1u << actions) | ...); }

constexpr std::uint32_t mayFollow(kRoleActionType current) {
    using namespace RoleAction;
    // What a blow can do to a unit. An action whose set leaves this out, such as roll or getUp,
    // cannot be broken off by hurt.
    constexpr std::uint32_t struck = anyOf(hurt, flying, frozen);
    switch (current) {
    case stand:
        return struck | anyOf(run, jumpUp, attackBegin, skillBegin, roll);
    case run:
        return struck | anyOf(stand, jumpUp, inAir, attackBegin, skillBegin, roll);
    case jumpUp:
        return struck | anyOf(inAir);
    case inAir:
        return struck | anyOf(land, airAttackBegin);
    case land:
        return struck | anyOf(stand, attackBegin, roll);
    case fall:
        return anyOf(land, hurt);
    case airAttackBegin:
        return struck | anyOf(airAttackHit);
    case airAttackHit:
        return struck | anyOf(airAttackEnd);
    case airAttackEnd:
        return struck | anyOf(land);
    case attackBegin:
        return struck | anyOf(attackHit);
    case attackHit:
        // A skill may cut the blow short here, before its recovery.
        return struck | anyOf(attackEnd, skillBegin);
    case attackEnd:
        return struck | anyOf(stand, fall, attackBegin, skillBegin, roll);
    case skillBegin:
        return struck | anyOf(skillHit);
    case skillHit:
        return struck | anyOf(skillEnd);
    case skillEnd:
        return struck | anyOf(stand, fall, skillBegin, roll);
    case hurt:
        return struck | anyOf(stand, skillBegin);
    case flying:
        return anyOf(lying, frozen);
    case lying:
        return anyOf(getUp, frozen);
    case getUp:
        return anyOf(stand, roll);
    case roll:
        return anyOf(stand);
    default:
        return 0;
    }
}

} // namespace

bool BattleLogic::canChangeUnitAction(kRoleActionType current, kRoleActionType next) {
    // The range is tested first, because a shift by a negative or too large number is undefined.
    // From roll, stand is bit 1 in a set of 2 and passes; hurt is not in it.
    return next >= 0 && next <= RoleAction::roll && (mayFollow(current) & anyOf(next));
}

kRoleActionType BattleLogic::autoChangeUnitAction(kRoleActionType finished) {
    using namespace RoleAction;
    switch (finished) {
    case jumpUp:
        return inAir;
    case inAir:
        return land;
    case airAttackBegin:
        return airAttackHit;
    case airAttackHit:
        return airAttackEnd;
    case airAttackEnd:
        return inAir;
    case attackBegin:
        return attackHit;
    case attackHit:
        return attackEnd;
    case skillBegin:
        return skillHit;
    case skillHit:
        return skillEnd;
    case flying:
        return lying;
    case lying:
        return getUp;
    default:
        // Ends every chain, as in flying, lying, getUp, stand.
        return stand;
    }
}
