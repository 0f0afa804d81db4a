// All that is in the air: it flies, strikes the other side, and ends as its row says.
#pragma once

#include "BattleScene/ThrowSprite.h"

class BattleMapUnits;

class Missiles {
public:
    explicit Missiles(BattleMapUnits& world) : world(world) {}

    void addThrowSprite(u16 throwId, const ThrowSprite::Launch& launch); // none once the fight is won
    void updateThrowSpritePos();
    void onThrowAttack();

    std::vector<Ref<ThrowSprite>> all() const { return missiles; } // a copy

private:
    std::optional<Rect> strike(ThrowSprite& missile, bool blast) const; // at its thrower's foes
    void explode(ThrowSprite& missile, Point point);

    BattleMapUnits& world;
    std::vector<Ref<ThrowSprite>> missiles; // one that has left the map is struck off in the next frame
    i32 serial = 0;
};
