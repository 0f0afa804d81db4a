// All that a battle needs to run a mission: its ground, its waves of monsters, its price and its prizes.
#pragma once

#include "ResourcesManager/ItemLists.h"
#include "ResourcesManager/SceneLayers.h"
#include "ResourcesManager/UnitBaseConf.h"

// A mission's missionType.
namespace MissionKind {
// An unscoped enum, so its values compare directly with the plain i32 of missionType. They are
// matched against the numbers in the mission data, so giving a kind another number would turn
// existing missions into something else.
enum : i32 {
    normal = 1,
    elite = 2,
    tower = 4,
    hard = 6,
    treasure = 7,
    temple = 8,
    team = 9,
    guildWar = 12,
    worldBoss = 99,
    guildBoss = 100,
};
}

struct Obstacle_t {
    CONF_FIELDS((i32, resID), (Point, pos), (f32, width), (f32, height))
};

struct TrapUnit : UnitBaseConf {
    // These members belong to UnitBaseConf, while the second list holds the trap's own. A quoted
    // word is the attribute's name where it differs from the member's: maxHP is written as hp.
    CONF_BASE_FIELDS((u32, resourceId, optional, "ID"),
                     (u32, unitType, optional, "trapType"),
                     (u64, maxHP, 4, "hp"),
                     (WholeFloat, outAttack, 1, "attackout"),
                     (WholeFloat, inAttack, 1, "attackin"),
                     (WholeFloat, outDef, 1, "defout"),
                     (WholeFloat, inDef, 1, "defin"))
    CONF_FIELDS((Point, pos),
                (Size, size),
                (f32, attackInterval),
                (i32, judgeCollide),
                (i32, exp),
                (Parsed<Conf::parseDrops>, drops, optional, "drop"))
};

// Where and how one monster appears.
struct MonsterUnit {
    CONF_FIELDS((u32, ID, 1),
                (i32, isRight, 1),
                (WholeFloat, basePosY, 1),
                (i32, bornType),
                (Point, pos),
                (WholeFloat, clipScreenX))
};

// The waves stand outside the field list, so reading the fields does not fill them; the loader has
// to do that as a step of its own. The outer vector holds the waves, the inner one the monsters of
// a wave.
struct MissionStage_t {
    CONF_FIELDS((f32, clipScreenX, required), (f32, clipScreenLen, required), (f32, refreshTime, 1))

    std::vector<std::vector<MonsterUnit>> waves;
};

struct MissionConf_t : SceneLayers {
    // Has to be declared ahead of the field list, which names it as a template argument.
    static std::vector<ItemUnit_t> parseNeedItems(const char* text);

    CONF_FIELDS((u32, ID, required),
                (Str<255>, name, required),
                (Str<255>, desc),
                (i32, missionType, required), // a MissionKind
                (i32, fancy),                 // 0: an ordinary one
                (i32, communityID, 1),        // its town
                (i32, enterLevel, 1),
                (f32, passTime, required), // seconds
                (f32, horizonHeight),
                (i32, winType),
                (i32, killCnt),
                (i32, bossID),
                (i32, scenesResourceID),
                (i32, line),
                (Point, rolePos),
                (Point, missionPos),
                (Point, linePos),
                (Parsed<parseNeedItems>, needItem),
                (u16[2], missionSore),
                (i32, passGiftID, 1))

    std::vector<itemDrop_t> passPrize, passChangePrize;
    std::vector<itemDrop_t> firstPrize, firstChangePrize;
    std::vector<itemDrop_t> commonPrize;
    // This mission's own, while BattleMissionConf::dropLimits belongs to the whole table.
    std::vector<itemDrop_t> dropLimit;
    std::vector<MissionStage_t> stages;
    std::vector<Obstacle_t> obstacles;
    std::vector<TrapUnit> traps;
};

// One line of getMonsterCountInfo's answer: monsters 7, 9, 7 give {7, 2} and then {9, 1}.
struct MonsterCountInfo_t {
    u32 monsterId = 0;
    u32 count = 0;

    bool operator==(const MonsterCountInfo_t&) const = default;
};

class BattleMissionConf {
public:
    using Missions = RecordMap<u32, MissionConf_t, OnRepeat::fail>;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const MissionConf_t* getBattleMission(u32 id) const;
    // Hands out the table itself, not a copy, so a later load or unload shows through the
    // reference.
    const Missions& getMissionMap() const { return missions; }
    // The division is between whole numbers: missions 1201 and 1207 both belong to group 12.
    const std::vector<u32>& getGroup(u32 group) const; // the ids with this id / 100, as in the file

    // How often each monster appears, in the order of their first appearance.
    std::vector<MonsterCountInfo_t> getMonsterCountInfo(u32 missionId) const;

    std::array<i32, 4> thiefLimits{};
    std::vector<itemDrop_t> dropLimits; // of thieves

private:
    bool addMission(ConfReader element);

    Missions missions;
    // Keyed by id / 100. The vectors keep the order of the file, which a lookup by id alone could
    // not give back.
    std::map<u32, std::vector<u32>> groups;
};
