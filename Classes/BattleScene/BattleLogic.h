// What a unit can be doing, and which of these may follow which.
#pragma once

namespace RoleAction {
enum Type : int {
    none,
    stand,
    run,
    jumpUp,
    inAir,
    land,
    fall,

    // A blow has three phases: the wind-up, the moment in which it hits, and the recovery.
    airAttackBegin,
    airAttackHit,
    airAttackEnd,
    attackBegin,
    attackHit,
    attackEnd,
    skillBegin,
    skillHit,
    skillEnd,

    hurt,
    flying,
    lying,
    getUp,
    frozen, // nothing may follow it
    roll = 22,
};
} // namespace RoleAction
using kRoleActionType = RoleAction::Type;

namespace BattleLogic {

bool canChangeUnitAction(kRoleActionType current, kRoleActionType next);
kRoleActionType autoChangeUnitAction(kRoleActionType finished);

} // namespace BattleLogic
