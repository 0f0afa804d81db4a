// The lists of missions, the rewards for their stars, and energy.
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/MapConf.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/CostFormulas.h"
#include "Rules/MissionRules.h"
#include "Rules/StarRewards.h"
#include "localserver/Rules/Claims.h"
#include "localserver/Rules/Common.h"

namespace Server {

// Answers what a role has won from its mission records, pays the rewards for stars and sells
// energy. listOf narrows the ids of a map to those with a record, and both the mission lists and
// the star count of claimStarReward go through it. A mission without a record counts as not won,
// and the best of a kind is simply the highest id on record, or 0. The masks of claimed stars and
// the count of energy purchases lie in progress.extension.
u32 bestMission(const Role& role, i32 kind) {
    u32 best = 0;
    for (const MissionRecord& record : role.missions)
        if (const auto* mission = GameData::getBattleMission(record.mission_id);
            mission && mission->missionType == kind)
            best = std::max(best, record.mission_id);
    return best;
}

u32 eliteFightsLeft(const Role& role) {
    // Reckoned in signed 64 bits: an allowance of 3 after 5 wins gives -2 and so 0, where unsigned
    // numbers would wrap to a huge count.
    return std::max<i64>(
        i64(GameData::getVipFunction(role.vipLevel(), vipEliteFights)) - role.elite_wins_today, 0);
}

namespace {

// Only those that are won: the game works out by itself which is open next.
cli_user_get_mission_out
listOf(const Role& role, const cli_user_get_mission_in& request, const std::vector<u32>& ids) {
    cli_user_get_mission_out reply = {.chapter_id = request.chapter_id, .map_id = request.map_id};
    for (const u32 id : ids)
        if (const MissionRecord* record = findBy(role.missions, &MissionRecord::mission_id, id))
            reply.missions.push_back({id, record->stars, record->wins});
    return reply;
}

template <MissionType type>
cli_user_get_mission_out getMissions(World&, Role& role, const cli_user_get_mission_in& request) {
    // Chapter 0 asks for the whole map, any other number for that chapter alone.
    if (request.chapter_id == 0)
        return listOf(role, request, GameData::getCmtMissionIDVec(type, request.map_id));
    return listOf(role, request, GameData::pMapConf->getMissions(type, request.map_id, request.chapter_id));
}

cli_user_get_mission_out getBossMissions(World&, Role& role, const cli_user_get_mission_in& request) {
    cli_user_get_mission_out reply = listOf(role, request, GameData::getBossMissionIDVec());
    reply.elite_left = eliteFightsLeft(role);
    return reply;
}

cli_user_get_max_mission_out getMaxMissions(World&, Role& role) {
    return {{bestMission(role, MissionKind::normal),
             bestMission(role, MissionKind::elite),
             bestMission(role, MissionKind::hard)}};
}

cli_user_get_mission_record_out
getMissionRecord(World&, Role& role, const cli_user_get_mission_record_in& request) {
    const MissionRecord* const record = findBy(role.missions, &MissionRecord::mission_id, request.mission_id);
    // Without a win the reply carries only the mission's id. Otherwise the record shown is his
    // own, under his own name.
    if (!record) return {.mission_id = request.mission_id};
    return {request.mission_id, role.user_id, record->best_combo, role.nickname};
}

// The game marks the lower rewards as claimed too, so those that still wait are paid with it.
Claim claimStarReward(World&, Role& role, u32 id) {
    const StarMap map = StarMap::ofClaim(id);
    const int reward = StarMap::rewardOfClaim(id);
    // The id packs map, difficulty and reward into one number. Packing the parts again must give
    // the same id, which refuses numbers that merely happen to unpack into something.
    require(map.claimId(reward) == id && map.mapId >= 1 && map.mapId <= StarMap::mapCount, Error::badData);

    u32 stars = 0;
    const auto& missions =
        GameData::getCmtMissionIDVec(map.hard ? MissionType::hard : MissionType::main, map.mapId);
    for (const user_mission_t& won : listOf(role, {}, missions).missions) stars += won.stars;
    // The first test keeps a map without a single star from paying, even if its threshold came out
    // as 0.
    require(stars > 0 && stars >= tierOf(starThresholds(map.totalStars()), reward), Error::notEarned);

    login_extension_t& kept = role.progress.extension;
    // A reference, so that markClaimed below writes into the role; the hard and the normal maps
    // keep separate words.
    u32& claimed = map.hard ? kept.hard_star_claimed : kept.normal_star_claimed;
    require(!map.isClaimed(claimed, reward), Error::alreadyTaken);

    List<item_unit_t> items;
    // Claiming reward 3 when only 1 was taken pays 2 and 3 together. The marks are set after the
    // loop, which still needs to see the old ones, and a missing recipe throws before anything is
    // marked.
    for (int lower = 1; lower <= reward; ++lower) {
        if (map.isClaimed(claimed, lower)) continue;
        const SwapItem_t& recipe = required(GameData::getSwapItem(map.recipeOf(lower)), Error::serverFault);
        items.insert(items.end(), recipe.itemsOut.begin(), recipe.itemsOut.end());
    }
    map.markClaimed(claimed, reward);
    return grantItems(role, std::move(items));
}

cli_user_buy_enery_out buyEnergy(World&, Role& role, const cli_user_buy_enery_in& request) {
    u32& purchases = role.progress.extension.energy_purchases;
    require(std::cmp_less(purchases, GameData::getVipFunction(role.vipLevel(), vipEnergyPurchases)),
            Error::limitReached);
    // The price depends on the purchases made so far, and the game sends the one it showed. If the
    // two differ, the purchase fails instead of charging another sum.
    require(request.gold_cost == LIB_FORMULA::cal_buy_energy_cost_gold(purchases), Error::wrongPrice);

    role.take(ItemId::gold, request.gold_cost);
    role.give(ItemId::energy, MissionRules::energyPerPurchase);
    // Counted after the sale, so the next price is worked out from the higher number.
    ++purchases;
    return {.gold_cost = request.gold_cost, .energy = role.energy};
}

cli_user_recover_enery_out recoverEnergy(World& world, Role& role) {
    return {.energy = role.energy, .max_energy = role.max_energy, .energy_time = role.energyCountdown(world)};
}

const Rules missionRules = {
    rule(Cmd::getMissions, getMissions<MissionType::main>),
    rule(Cmd::getHardMissions, getMissions<MissionType::hard>),
    rule(Cmd::getBossMissions, getBossMissions),
    rule(Cmd::getMaxMissions, getMaxMissions),
    rule(Cmd::getMissionRecord, getMissionRecord),
    claim(PlatformBonusType::missionStars, claimStarReward),
    rule(Cmd::buyEnergy, buyEnergy),
    rule(Cmd::recoverEnergy, recoverEnergy),
};

} // namespace

} // namespace Server
