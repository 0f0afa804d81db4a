// Pieces of the fight. Nothing in the game uses them; the gallery's sample "BattleSpares" shows them.
#pragma once

#include "Utility/byte_array.h"
#include "engine/node.h"

class BattleMapUnits;
class BattleUnitSprite;
class Label;

namespace BattleSpares {

// A cloud of petals that wanders over the running scene in thirteen random steps.
void RandomMAttack(Callback<Node*> done = {});

void playOtherAttackedEffect(const BattleUnitSprite& victim);    // the number 1 flies off
void knockOutSilver(const BattleUnitSprite& victim, u32 silver); // shown over it, and added to the loot

// A hidden label in the screen's corner: of each type of monster, how many have come and how many live.
Label* setMonsterCountTips(BattleMapUnits& world);

} // namespace BattleSpares

// Saves a unit from being held for ever by quick blows: the fifth in a row knocks it out of their reach. It
// is a child of the unit.
class HitProtection : public Node {
public:
    static HitProtection* addTo(BattleUnitSprite& unit);

    bool beHitProtect = true;

    void onBeHit(); // after each hit

private:
    explicit HitProtection(BattleUnitSprite& unit) : unit(unit) {}

    void forget() { hits = 0; }

    BattleUnitSprite& unit;
    int hits = 0;
};
