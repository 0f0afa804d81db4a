// What is seen and heard of a blow. None of it draws from the game's chance, so that a seed gives the same
// fight whatever the art.
#pragma once

#include "BattleScene/CalculateDamage.h"
#include "engine/node.h"

struct AttackInfo_t;
class BattleUnitSprite;
class Sprite;

namespace HitEffects {

void playSound(const std::string& file); // of the folder "music"; nothing for an empty name

// The streak of the weapon, for the striker to wear. It removes itself; null for a blow without one.
Sprite* createTrail(const AttackInfo_t& blow, float scale, float delay);

void underAttackHarmAction(const BattleUnitSprite& victim, Hurt hurt); // the number that flies off
void playUnderAttackEffect(const BattleUnitSprite& victim, const AttackInfo_t& blow); // sparks and a flash
bool looksCritical(); // now and then, for a number that no roll has decided

// For the victim's body.
Action* createShudder();
Action* createDeathBlink();

// The rectangle and the parent's place are both on the world's layer.
void addDebugRect(Node& parent, Rect rect, Point parentPlace, Color color);

} // namespace HitEffects

// Shows one hit as several, in quick succession. It is a child of the victim, and goes with it.
class AttackedEffectEngine : public Node {
public:
    static void startWork(BattleUnitSprite& victim, const AttackInfo_t& blow, int ticks, i64 hurt);

private:
    AttackedEffectEngine(const BattleUnitSprite& victim, const AttackInfo_t& blow, int ticks, i64 hurt);

    void scheduleUpdate();

    const BattleUnitSprite& victim;
    const AttackInfo_t& blow;
    const i64 share;
    int ticksLeft;
};
