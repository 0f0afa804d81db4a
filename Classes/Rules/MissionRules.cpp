/*
 * Answers questions about a mission from its id: what it counts for, what it yields, what raids
 * and sweeps cost, and who may enter. Most answers branch on the id ranges in the header, which do
 * not overlap, so the order of those tests is free. The rest look up rows in GameData, which must
 * be loaded first. No function changes any state.
 */
#include "Rules/MissionRules.h"

#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/GiftItemConf.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/ItemLists.h"
#include "ResourcesManager/MapConf.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/ActiveDegree.h"
#include "engine/log.h"

#include <algorithm>
#include <utility>

namespace MissionRules {

int activityOf(u32 missionId) {
    // The three treasure missions yield 1 to 3: 90003 gives 2.
    if (isTreasure(missionId)) return int(missionId - firstTreasure) + 1;
    if (isHard(missionId)) return ActiveDegree::hardMission;
    if (isElite(missionId)) return ActiveDegree::eliteMission;
    if (isTowerFloor(missionId)) return ActiveDegree::tower;
    return isNormal(missionId) ? ActiveDegree::mission : 0;
}

// The mission's heroExp drops add up to a ceiling; without such a drop the result is 0, whatever
// the foes carry. With a ceiling of 500, ten foes of 60 bring 500, not 600.
u32 experienceOfFoes(const MissionConf_t& mission) {
    u32 limit = 0, sum = 0;
    for (const itemDrop_t& drop : mission.dropLimit)
        limit += drop.item_id == ItemId::heroExp ? drop.count : 0;
    // Foes without a row bring nothing, and a negative exp counts as 0, as it would wrap to a huge
    // number in u32.
    for (const auto& [monsterId, count] : GameData::getMonsterCountInfo(mission.ID))
        if (const MonsterUnitConf* const monster = GameData::getMonsterConf(monsterId))
            sum += count * u32(std::max(monster->exp, 0));
    return std::min(limit, sum);
}

std::optional<item_unit_t> fullStarsPrize(u32 missionId) {
    constexpr u32 greenTea = 69001, amberTea = 69002, swordStone = 21104, swordShard = 21101;
    constexpr u32 secondTown = 200; // before it, amber tea would lift a follower above his hero
    if (isNormal(missionId)) return item_unit_t{missionId < secondTown ? greenTea : amberTea, 2};
    if (isHard(missionId)) return item_unit_t{swordStone, 2};
    if (isElite(missionId)) return item_unit_t{swordShard, 2};
    return {};
}

int treasureBonusPercent(int vipLevel) {
    // Only what the level adds over VIP 0, which itself gets 0.
    return GameData::getVipFunction(vipLevel, vipTreasureBonus) -
           GameData::getVipFunction(0, vipTreasureBonus);
}

u32 goldPerRound(u32 missionId) {
    if (isTreasure(missionId)) return 9;
    return isElite(missionId) ? 20 : isHard(missionId) ? 10 : 5;
}

u32 mostRoundsNow(u32 missionId, u32 energy, u32 fightsLeftToday) {
    const u32 each = energyFor(missionId);
    // Missions that cost no energy skip the division by zero and are bound by the other two
    // limits. With 23 energy at 5 each, 4 rounds are possible.
    return std::min({mostRounds, fightsLeftToday, each == 0 ? mostRounds : energy / each});
}

u32 towerSweepPrice(u32 currentFloor, u32 bestFloor) {
    u32 price = 0;
    // Both ends count: from 3 to 5 the gifts of floors 3, 4 and 5 are paid. A current floor above
    // the best costs 0, and a floor without a gift is logged and adds nothing.
    for (u32 floor = currentFloor; floor <= std::min(bestFloor, towerFloors); ++floor) {
        const MissionConf_t* const mission = GameData::getBattleMission(missionOfFloor(floor));
        if (const auto* gift =
                mission ? GameData::pGiftItemConf->getMissionGift(mission->passGiftID) : nullptr)
            price += gift->cost_gold;
        else logLine("Floor %u of the tower has no gift", floor);
    }
    return price;
}

} // namespace MissionRules

// Elite progress comes before main progress; all four are plain u32, so the compiler won't notice
// a swap.
bool CommonUtility::canPlayerEnterTeam(u32 eliteProgress, u32 mainProgress, u32 hardProgress, u32 missionId) {
    SOFT_ASSERT(GameData::getBattleMission(missionId), "invalid mission_id");
    const auto hasReached = [&](u32 progress, const MissionConf_t* next) {
        // The next mission comes from the table, as ids need not follow each other without gaps;
        // it is null when there is none.
        return missionId <= progress || (next && next->ID == missionId);
    };
    if (MissionRules::isNormal(missionId))
        return hasReached(mainProgress, GameData::getNextMainMission(mainProgress));
    if (MissionRules::isElite(missionId))
        return hasReached(eliteProgress, GameData::getNextEliteMission(eliteProgress));
    if (MissionRules::isHard(missionId))
        return hasReached(hardProgress, GameData::getNextHardMission(hardProgress));
    return false;
}

int CommonUtility::getChapterIdByMissionId(int mapId, int missionId) {
    // Must come before the offset is taken off, since the mission's row is found by its full id.
    if (const MissionConf_t* mission = GameData::getBattleMission(missionId); mission && mapId < 0) {
        mapId = mission->communityID;
    }
    // Chapters are searched by the id without its offset. Hard goes first, as hard ids exceed the
    // elite offset too.
    if (std::cmp_greater(missionId, hardMissionOffset)) missionId -= hardMissionOffset;
    else if (std::cmp_greater(missionId, eliteMissionOffset)) missionId -= eliteMissionOffset;

    if (const MapConf_t* map = GameData::pMapConf->getMaps().find(mapId)) {
        for (const auto& [id, chapter] : map->chapters) {
            if (chapter.missions.find(missionId)) return id;
        }
    }
    return -1;
}
