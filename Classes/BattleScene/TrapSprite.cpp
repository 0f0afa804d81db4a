/*
 * Runs the traps of a mission, from their records to what they drop. TrapContainer::reset builds
 * them, and update then lets each one act and trade blows with the player's units. A blow on a
 * breakable trap counts as one hit, whatever its strength, and onBeHit turns it into a crack or,
 * for a booby trap, an attack. Terrain asks isInterSect whether a trap stops a move.
 */
#include "BattleScene/TrapSprite.h"

#include "BattleScene/BattleLoot.h"
#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/UnitContainer.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "engine/timers.h"

TrapSprite* TrapSprite::create(BattleMapUnits& world, const TrapUnit& record) {
    return canBeShown(record, "TrapSprite") ? new TrapSprite(world, record) : nullptr;
}

TrapSprite::TrapSprite(BattleMapUnits& world, const TrapUnit& record)
    : BattleUnitSprite(world, record), trapUnit(record) {
    if (!strikes() && !canBeBroken()) logLine("TrapSprite's type is unknown.");
    position = record.pos;
    // A record without a size keeps the one that the base class set.
    if (record.size != Size{}) size = record.size;
    if (shadow) std::exchange(shadow, nullptr)->removeFromParent();
    // A booby trap gets no timer, since its attack starts in onBeHit.
    if (record.unitType == UnitType::strikingTrap)
        schedule(this, &TrapSprite::scheduleAttack, every(record.attackInterval));
}

bool TrapSprite::blocks() const { return trapUnit.judgeCollide == 1 && isAlive(); }

// It cracks where it stands, whatever the blow; a booby trap that has one hit left goes off.
void TrapSprite::onBeHit(bool) {
    // A trap in any other state, such as its own attack, does not react.
    if (action != RoleAction::stand && action != RoleAction::hurt) return;
    if (conf.unitType == UnitType::boobyTrap && getHp() <= 1) {
        action = RoleAction::stand;
        return attackBegin();
    }
    knock = atRest;
    reaction = 0;
    changeAction(RoleAction::hurt);
}

void TrapSprite::attackValidEnd() {
    // A booby trap is spent by its one strike: its life goes to 0 here, and other kinds end theirs
    // as usual.
    if (conf.unitType != UnitType::boobyTrap) return BattleUnitSprite::attackValidEnd();
    setHp(0);
    changeUnderAttackStatue(true);
}

void TrapSprite::leaveBehind() { world.loot().addDropItem(trapUnit.drops, position); }

// All of a mission's

void TrapContainer::reset(BattleMapUnits& world, const std::vector<TrapUnit>& records) {
    clearAllTrap();
    for (const TrapUnit& record : records)
        if (TrapSprite* const trap = world.addChild(TrapSprite::create(world, record), BattleMapUnits::trapZ))
            traps.emplace_back(trap);
}

void TrapContainer::clearAllTrap() {
    // The list is emptied before the first trap goes, and the loop runs over the old one, so a
    // call to remove meanwhile cannot upset it.
    for (TrapSprite* trap : std::exchange(traps, {})) trap->removeFromParent();
}

void TrapContainer::remove(const BattleUnitSprite& trap) {
    std::erase_if(traps, [&](const BattleUnitSprite* listed) { return listed == &trap; });
}

void TrapContainer::update(const UnitContainer& ownUnits) const {
    // Both loops run over copies that hold references, so a unit or trap that goes away during a
    // blow does not break them.
    const UnitContainer::Units visitors = ownUnits.all();
    for (TrapSprite* trap : getTrapSpriteVec()) {
        trap->update();
        for (AiUnitSprite* unit : visitors) {
            if (trap->strikes()) trap->attack(*unit);
            if (trap->canBeBroken()) unit->attack(*trap);
        }
    }
}

std::optional<Blocked> TrapContainer::isInterSect(const Rect& rect, Point move) const {
    const Rect moved{rect.x + move.x, rect.y + move.y, rect.width, rect.height};
    for (const TrapSprite* trap : traps) {
        if (!trap->blocks()) continue;
        const Rect solid = trap->getUnitRect();
        // A trap may ask about its own move, and it is known by its rectangle before the move.
        // Without this it would stop itself.
        const bool isItself = solid == rect;
        if (!isItself && !solid.isEmpty() && solid.intersects(moved)) return Blocked::by(solid, move);
    }
    return {};
}

const TrapSprite* TrapContainer::getOverlappingSpr(float x, float width) const {
    for (const TrapSprite* trap : traps) {
        // Height plays no part: widths of 100 and 40 overlap when the centres are less than 70
        // apart.
        const float trapWidth = trap->getUnitSize().width;
        if (trap->blocks() && trapWidth > 0 && std::abs(x - trap->position.x) < (width + trapWidth) / 2)
            return trap;
    }
    return nullptr;
}

void TrapContainer::moveClear(BattleUnitSprite& unit, bool toTheRight) const {
    const float width = unit.getUnitSize().width;
    const TrapSprite* const trap = getOverlappingSpr(unit.position.x, width);
    if (!trap) return;

    // For a trap 100 wide and a unit 40 wide this is 170 between centres, where 70 would just
    // touch, so 100 points stay free.
    const float clearance = trap->getUnitSize().width + width / 2 + 50;
    unit.position.x = trap->position.x + (toTheRight ? clearance : -clearance);
}
