/*
 * Moves what has been thrown, lets it strike and ends it. `updateThrowSpritePos` flies the
 * missiles and stops those that stray or meet an obstacle, while `onThrowAttack` tries those still
 * flying against their thrower's foes. Both loop over a copy of the list, so a missile may end, or
 * a new one be added, in the middle of a pass.
 */
#include "BattleScene/Missiles.h"

#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/MapCoord.h"
#include "BattleScene/UnitContainer.h"

void Missiles::addThrowSprite(u16 throwId, const ThrowSprite::Launch& launch) {
    if (world.getState() == BattleMapUnits::State::won) return; // their sheet is gone
    if (ThrowSprite* const missile = ThrowSprite::create(throwId, launch))
        missiles.emplace_back(world.addChild(missile, BattleMapUnits::missileZ, ++serial));
}

// Of those that neither a range nor a time ends.
static bool hasStrayed(const ThrowSprite& missile) {
    constexpr float margin = 350;
    if (missile.row.attackType == MissileEnd::range || missile.row.attackType == MissileEnd::timeUp)
        return false;
    const float x = MapCoord::layerToScreen(missile.position).x;
    return x < -margin || x > Global::_screen_width + margin;
}

void Missiles::updateThrowSpritePos() {
    std::erase_if(missiles, [](const ThrowSprite* missile) { return !missile->getParent(); });

    for (ThrowSprite* missile : all()) {
        if (missile->isFlying()) missile->updatePos();
        // `updatePos` may itself have ended the flight, so the question is asked again.
        if (!missile->isFlying()) continue;

        if (hasStrayed(*missile)) {
            missile->removeFromParent();
        } else if (missile->row.throwType != ThrowAttackConfig_t::follow) {
            // Missiles that follow a target pass through obstacles. The others burst at the centre
            // of what they met, whatever their `attackType`.
            if (const auto met = world.terrain().isThrowSpriteCollideObstacle(missile->getAttackRect()))
                explode(*missile, met->centre());
        }
    }
}

void Missiles::onThrowAttack() {
    for (ThrowSprite* missile : all()) {
        if (!missile->isFlying()) continue;

        const std::optional<Rect> hit = strike(*missile, false);
        if (!hit) continue;

        const bool explodes = missile->row.attackType == MissileEnd::explodes;
        // Counted once per missile, however many it struck, and the blast is counted before it
        // happens, so it adds its hit even if it reaches nobody.
        if (missile->launch.thrower.unitType == UnitType::hero) // the blast counts as one more hit
            for (int hits = explodes ? 2 : 1; hits > 0; --hits) world.getHero()->SetComboInfo();

        if (explodes) explode(*missile, hit->centre());
        else if (missile->row.attackType == MissileEnd::firstHit) missile->removeFromParent();
    }
}

std::optional<Rect> Missiles::strike(ThrowSprite& missile, bool blast) const {
    return UnitType::isOwnSide(missile.launch.thrower.unitType)
               ? world.monsters().underThrowAttack(missile, blast)
               : world.ownUnits().underThrowAttack(missile, blast);
}

void Missiles::explode(ThrowSprite& missile, Point point) {
    missile.explode(point);
    // The burst is shown for each kind, but only the exploding kind strikes a second time, and
    // only while the fight is on.
    if (world.isFighting() && missile.row.attackType == MissileEnd::explodes) strike(missile, true);
}
