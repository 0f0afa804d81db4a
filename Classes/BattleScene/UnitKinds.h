// The two numbers that every rule of a fight asks about: what kind of unit it is, and which skill it uses.
#pragma once

#include "Utility/byte_array.h"

struct SkillLevelBase_t;

// The `unitType` of a unit's record, and a mission's `winType`.
namespace UnitType {
enum : u32 {
    hero = 0,
    minion = 1,   // harmless, and no wave waits for it
    monster = 2,  // the waves wait for these
    reliving = 3, // comes back until its wave is over
    boss = 4,
    breakable = 5,
    strikingTrap = 6,
    partner = 7, // the player's follower
    enemyHero = 8,
    thief = 9,
    boobyTrap = 10,   // goes off when it is nearly broken
    hundredHits = 11, // this and the other two fall after so many hits, however strong
    friendHero = 12,
    twentyHits = 13,
    threeHits = 14,
    enemyPartner = 15,
};

constexpr bool isOwnSide(u32 type) { return type == hero || type == partner || type == friendHero; }
constexpr bool isFollower(u32 type) { return type == partner || type == enemyPartner; }

// 0 for a unit whose life counts.
constexpr int hitsToBreak(u32 type) {
    return type == hundredHits ? 100 : type == twentyHits ? 20 : type == threeHits ? 3 : 0;
}
} // namespace UnitType

// A skill at a level, as it is stored and sent: id * 1000 + level. 0 is no skill.
class SkillCode {
public:
    constexpr SkillCode(u32 code = 0) : code(code) {}
    constexpr SkillCode(u32 id, u32 level) : code(id * 1000 + level) {}

    constexpr explicit operator bool() const { return code != 0; }
    constexpr int number() const { return int(code); }
    constexpr u32 id() const { return code / 1000; }
    constexpr u32 level() const { return code % 1000; }
    constexpr bool isCombo() const { return id() % 1000 == 100; } // the one that strikes the whole screen

    const SkillLevelBase_t* row() const; // null for none, and for one that the table lacks

private:
    u32 code;
};
