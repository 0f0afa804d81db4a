// The things that a mission puts on its map: crates to break, spikes to avoid, and whatever else is only in
// the way. They deal with the player's side only, but one that blocks stands in everybody's way.
#pragma once

#include "BattleScene/BattleUnitSprite.h"

struct TrapUnit;
class UnitContainer;

class TrapSprite : public BattleUnitSprite {
public:
    static TrapSprite* create(BattleMapUnits& world, const TrapUnit& record);

    const TrapUnit& trapUnit;

    bool blocks() const;
    bool strikes() const {
        return conf.unitType == UnitType::strikingTrap || conf.unitType == UnitType::boobyTrap;
    }
    bool canBeBroken() const {
        return conf.unitType == UnitType::breakable || conf.unitType == UnitType::boobyTrap;
    }

    void leaveBehind() override;

private:
    TrapSprite(BattleMapUnits& world, const TrapUnit& record);

    void scheduleAttack() { attackBegin(); }

    void attackValidEnd() override;
    i64 correctDamage(i64) const override { return canBeBroken() ? 1 : 0; }
    void onBeHit(bool faceRight) override;
};

class TrapContainer {
public:
    using Traps = std::vector<Ref<TrapSprite>>;

    void reset(BattleMapUnits& world, const std::vector<TrapUnit>& records);
    void clearAllTrap();
    void remove(const BattleUnitSprite& trap);
    Traps getTrapSpriteVec() const { return traps; } // a copy

    void update(const UnitContainer& ownUnits) const; // a frame: they strike first, and are struck

    std::optional<Blocked> isInterSect(const Rect& rect, Point move) const;
    void moveClear(BattleUnitSprite& unit, bool toTheRight) const; // if it stands in one that blocks

private:
    const TrapSprite* getOverlappingSpr(float x, float width) const;

    Traps traps;
};
