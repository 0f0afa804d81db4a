// The monsters: how they fight, how they look and what they leave behind.
#pragma once

#include "ResourcesManager/ItemLists.h"
#include "ResourcesManager/UnitBaseConf.h"

// One MONSTER element. The first list reads into members that come from UnitBaseConf, many under
// another name in the table, such as unitId from "ID". The second adds what only monsters have.
struct MonsterUnitConf : UnitBaseConf {
    CONF_BASE_FIELDS((u32, unitId, required, "ID"),
                     (u32, resourceId, required, "ResourceID"),
                     (u16, aiId, 1, "aiID"),
                     (Str<31>, name),
                     (u32, unitType, required, "monsterType"),
                     (u64, maxHP, required, "hp"),
                     (WholeFloat, outAttack, 1, "attackout"),
                     (WholeFloat, inAttack, 1, "attackin"),
                     (WholeFloat, outDef, 1, "defout"),
                     (WholeFloat, inDef, 1, "defin"),
                     (WholeFloat, crit),
                     (WholeFloat, toughness, optional, "defcrit"),
                     (WholeFloat, recoverHP),
                     (WholeFloat, reduceHurt),
                     (WholeFloat, addHurt),
                     (u32, level, 1))
    CONF_FIELDS((i32, missionID, 1),
                (i32, maxDropGold, 1),
                (i32, minDropGold, 1),
                (WholeFloat, dropGoldRatio, 1),
                (i32, exp),
                (Parsed<Conf::parseDrops>, drop))
};

class MonsterConf {
public:
    // False means that the table could not be read as a whole, for instance because a required
    // field is missing.
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    // The pointer leads into the table itself, so it must not be kept across unload().
    const MonsterUnitConf* getMonster(u32 id) const;
    const RecordMap<u32, MonsterUnitConf>& getMonsterMap() const { return monsters; }

private:
    // Keyed by unitId. Unlike the map table, it does not ask for OnRepeat::replace.
    RecordMap<u32, MonsterUnitConf> monsters;
};
