// What fights, raids and the tower cost and allow. Panels show these before they ask, and the server decides
// by the same. All follows from the arguments and the tables, so any thread may call it.
#pragma once

#include "Utility/Records.h"

#include <optional>

struct MissionConf_t;

namespace MissionRules {

inline constexpr u32 energyPerFight = 5;
inline constexpr u32 energyPerPeriod = 5, energyPeriod = 20 * 60; // so much grows back in so many seconds
inline constexpr u32 energyPerPurchase = 40;
inline constexpr u32 fullStars = 3;

// Kinds, by their ids
constexpr bool isNormal(u32 missionId) { return missionId > 100 && missionId <= 9999; }
constexpr bool isElite(u32 missionId) { return missionId > 10100 && missionId <= 19999; }
constexpr bool isTowerFloor(u32 missionId) { return missionId > 20000 && missionId <= 29999; }
constexpr bool isHard(u32 missionId) { return missionId > 30100 && missionId <= 39999; }

inline constexpr u32 openingMission = 90001; // a new hero's first fight
inline constexpr u32 firstTreasure = 90002, treasureCount = 3;
constexpr bool isTreasure(u32 missionId) { return missionId - firstTreasure < treasureCount; }

constexpr u32 energyFor(u32 missionId) {
    return isNormal(missionId) || isElite(missionId) || isHard(missionId) ? energyPerFight : 0;
}

inline constexpr u32 mostMedicines = 3; // in a fight

// The stars that a hero holds: the fight shows them, and a victory earns them.
constexpr u32 starsFor(u32 lifePercent, u32 medicinesUsed) {
    return medicinesUsed > 0 || lifePercent <= 40 ? 1 : lifePercent <= 70 ? 2 : fullStars;
}

int activityOf(u32 missionId);                      // the ActiveDegree for which a victory counts; 0 for none
u32 experienceOfFoes(const MissionConf_t& mission); // of all, as far as the mission lets them bring it
std::optional<item_unit_t> fullStarsPrize(u32 missionId); // of the first victory with three stars
int treasureBonusPercent(int vipLevel);

// Raids. Unpaid, one runs a round a minute; paid, it is fought at once.
inline constexpr u32 secondsPerRound = 60, mostRounds = 50;
u32 goldPerRound(u32 missionId);
u32 mostRoundsNow(u32 missionId, u32 energy, u32 fightsLeftToday = mostRounds);

// The tower
inline constexpr u32 towerFloors = 150, towerResetsPerDay = 1;
constexpr u32 missionOfFloor(u32 floor) { return 20000 + floor; }
u32 towerSweepPrice(u32 currentFloor, u32 bestFloor); // gold, for the gifts of these and all between

// Team missions
inline constexpr u32 redHeartsPrice = 300; // gold

} // namespace MissionRules

namespace CommonUtility {

// Whether somebody who has come so far has passed the mission, or has it next.
bool canPlayerEnterTeam(u32 eliteProgress, u32 mainProgress, u32 hardProgress, u32 missionId);

// -1 for none; a negative map id means the mission's own.
int getChapterIdByMissionId(int mapId, int missionId);

} // namespace CommonUtility
