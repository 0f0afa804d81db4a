// What a battle is given before it starts. Its mission's row decides the rest.
#pragma once

#include "ResourcesManager/UnitBaseConf.h"
#include "Rules/MissionRules.h"
#include "Rules/PastimeRules.h"
#include "Utility/Records.h"

// The battles that need a handling of their own.
namespace BattleType {
enum Type : int {
    ordinary = 0, // also treasures, team rooms, the guild war and the opening
    hard = 1,
    elite = 2,
    tower = 3,
    arena = 4,
    worldBoss = 7,
    temple = 8,
    withFriend = 9, // an invited friend fights beside the hero
    friendChallenge = 10,
    interception = 11, // of a caravan
    guildBoss = 13,
};
} // namespace BattleType
using kBattleType = BattleType::Type;

constexpr bool isBossBattle(kBattleType type) {
    return type == BattleType::worldBoss || type == BattleType::guildBoss;
}

// The missions that the code knows by their ids.
namespace MissionId {
enum : u32 {
    duel = 0,                                    // the ground of every fight against another player
    towerBase = MissionRules::missionOfFloor(0), // plus the floor
    opening = MissionRules::openingMission,
    temple = 90011,
    worldBoss = 99901,
    guildBoss = 100001,
};
}

// Of the four battle slots; each is id * 1000 + level, or 0.
using SkillCodes = std::array<u32, 4>;

// Another player's hero, as an opponent or as a friend. Whoever puts him on the field sets his unit type and
// his behaviour tree.
struct Fighter {
    u32 userId = 0;
    UnitBaseConf unit;
    SkillCodes skills{};
    std::vector<follower_info_t> followers;
    u32 fightPoints = 0;
};

// How a mission's battle differs from an ordinary one.
struct BattleOptions {
    static constexpr int fullLife = Temple::fullLife;

    kBattleType type = BattleType::ordinary;
    bool newRecordInTower = false; // the floor lies above the player's best

    // Where the run through the temple stands.
    int wave = 0; // the waves passed
    int reviveCount = 0;
    int lifePrecent = fullLife;

    std::optional<Fighter> companion; // the invited friend
};
