// The two sides of a fight, each in the order in which its units came.
#pragma once

#include "BattleScene/AiUnitSprite.h"

class UnitContainer {
public:
    using Units = std::vector<Ref<AiUnitSprite>>;

    Units all() const { return units; } // a copy: whatever the loop does, units may come and go

    void addUnit(AiUnitSprite& unit) { units.emplace_back(&unit); }
    bool removeUnit(const BattleUnitSprite& unit);

    void underAttack(BattleUnitSprite& attacker) const;

    // The missile strikes the first whom it meets, and the answer is where; or, as a blast, all of them.
    std::optional<Rect> underThrowAttack(ThrowSprite& missile, bool blast = false) const;

    const BattleUnitSprite* getNearestUnit(const BattleUnitSprite& from) const; // of the living

protected:
    Units units;
};

// The foes' side also keeps the counts that a result reports.
class MonsterContainer : private UnitContainer {
public:
    using UnitContainer::all;
    using UnitContainer::underAttack;
    using UnitContainer::underThrowAttack;

    void addMonster(AiUnitSprite& monster);
    bool removeMonster(const BattleUnitSprite& monster);
    void clearAllMonster(); // from the scene too

    bool underComboSkill(const BattleUnitSprite& hero) const; // false when nobody is there to feel it
    void setMonsterDeath() const;
    void setMonsterBehitFly() const;
    void setFollowMonsterRelife(bool comeBack) const; // of those on the map

    AiUnitSprite* getLivingOfType(u32 type) const; // the first, or null
    int getBornMonsterSum(u32 type) const;
    int getMonsterCountByType(u32 type) const; // the living
    int getKillMonsterSum(u32 type) const { return getBornMonsterSum(type) - getMonsterCountByType(type); }
    i64 getBossHurHp() const; // the share of the bosses' lost life that counts as the player's damage

private:
    std::map<u32, int> born; // by type
    i64 removedBossHurt = 0;
};
