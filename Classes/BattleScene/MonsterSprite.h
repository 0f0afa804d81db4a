// The foes of a mission: whatever has a row in monster_config.xml.
#pragma once

#include "BattleScene/AiUnitSprite.h"

struct MonsterUnitConf;

class MonsterSprite : public AiUnitSprite {
public:
    // The record is the row's own, or one made from it.
    static MonsterSprite*
    create(BattleMapUnits& world, const UnitBaseConf& record, const MonsterUnitConf& row);

    const MonsterUnitConf& monsterConf;
    bool reLife = true; // if it is of the kind that comes back

    bool skillAttack(int key) override;
    void update() override;
    void leaveBehind() override;

protected:
    MonsterSprite(BattleMapUnits& world, const UnitBaseConf& record, const MonsterUnitConf& row);

    bool runAIAction(const AiChoice& choice, Company company) override;

private:
    void onDie() override;
};

// Runs through a stage with a prize on his back. Three blows bring him down, however strong.
class ThiefSprite : public MonsterSprite {
public:
    static ThiefSprite* create(BattleMapUnits& world, const MonsterUnitConf& row, item_unit_t prize);

    void update() override { AiUnitSprite::update(); } // no stage holds him
    void leaveBehind() override;

private:
    ThiefSprite(BattleMapUnits& world,
                const UnitBaseConf& record,
                const MonsterUnitConf& row,
                item_unit_t prize);

    bool runAIAction(const AiChoice& choice, Company company) override;
    i64 correctDamage(i64) const override { return 1; }

    const item_unit_t prize;
};
