// A mission's battle. The game fights it, and is believed as far as the mission's limits go.
#include "Network/BattleReport.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/GiftItemConf.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/ItemLists.h"
#include "ResourcesManager/MapConf.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/MissionRules.h"
#include "localserver/Rules/Boss.h"
#include "localserver/Rules/Common.h"
#include "localserver/Rules/Fights.h"
#include "localserver/Rules/Temple.h"
#include "localserver/State.h"

namespace Server {

namespace {

constexpr u32 lost = BattleReport::lost, won = BattleReport::won;
constexpr u32 medicine = 10001;
constexpr std::size_t dialPlaces = 6;

RECORD(TreasureVisits, (u32[MissionRules::treasureCount], today))
const RoleState<TreasureVisits> visitsOf("treasure_visits");

bool hasWon(const Role& role, u32 missionId) {
    return findBy(role.missions, &MissionRecord::mission_id, missionId);
}

// The story and the tower are won in their order; a hard or an elite mission opens with the one that it
// repeats.
bool isReached(const Role& role, const MissionConf_t& mission) {
    if (mission.missionType == MissionKind::hard) return hasWon(role, mission.ID - hardMissionOffset);
    if (mission.missionType == MissionKind::elite) return hasWon(role, mission.ID - eliteMissionOffset);
    if (mission.missionType == MissionKind::tower)
        return mission.ID == MissionRules::missionOfFloor(currentFloor(role));
    if (mission.missionType != MissionKind::normal || mission.ID == MissionRules::openingMission) return true;

    const MissionConf_t* const next =
        GameData::getNextMainMission(std::max(bestMission(role, MissionKind::normal), 100u));
    return !next || mission.ID <= next->ID;
}

bool areLeftToday(const Role& role, const MissionConf_t& mission, u32 fights) {
    if (mission.missionType == MissionKind::elite) return fights <= eliteFightsLeft(role);
    if (!MissionRules::isTreasure(mission.ID)) return true;
    return i64(visitsOf(role).today[mission.ID - MissionRules::firstTreasure]) + fights <=
           GameData::getVipFunction(role.vipLevel(), vipTreasureFights);
}

List<item_unit_t> drawn(World& world, const std::vector<itemDrop_t>& drops) {
    List<item_unit_t> items;
    for (const itemDrop_t& drop : drops)
        if (drop.count > 0 && world.percent() < drop.rate) items.push_back({drop.item_id, u32(drop.count)});
    return items;
}

void append(List<item_unit_t>& items, const List<item_unit_t>& more) {
    items.insert(items.end(), more.begin(), more.end());
}

cli_user_battle_start_out battleStart(World& world, Role& role, const cli_user_battle_start_in& request) {
    const MissionConf_t& mission = required(GameData::getBattleMission(request.mission_id), Error::badData);
    requireFights(role, mission, 1);
    requireFreeCell(role);
    if (mission.missionType == MissionKind::guildWar) beginCityAttack(world, role, mission.ID);
    enlistFriend(role, mission, request);

    const cli_user_battle_start_out reply = {.mission_id = mission.ID,
                                             .medicine_count = role.count(medicine),
                                             .drop_limits = drawn(world, mission.dropLimit),
                                             .thief_prizes =
                                                 drawn(world, GameData::pBattleMissionConf->dropLimits)};
    role.fight = {.mission_id = mission.ID,
                  .limits = reply.drop_limits,
                  .friend_id = request.team_mode != 0 ? request.friend_id : 0};
    append(role.fight.limits, reply.thief_prizes);
    return reply;
}

// What he says that he has picked up, as far as the limits go.
List<item_unit_t> haulOf(const cli_user_battle_over_in& report, List<item_unit_t> limits) {
    List<item_unit_t> claims = {
        {ItemId::silver, report.silver}, {ItemId::heroExp, report.exp}, {ItemId::gold, report.gold}};
    append(claims, report.picked_items);
    for (const item_unit_t& loot : report.special_items) // a thief's silver and gold are in the totals too
        if (loot.item_id != ItemId::silver && loot.item_id != ItemId::gold) claims.push_back(loot);

    List<item_unit_t> haul;
    for (item_unit_t& claim : claims) {
        for (item_unit_t& limit : limits) {
            const u32 allowed = limit.item_id == claim.item_id ? std::min(claim.count, limit.count) : 0;
            if (allowed > 0) haul.push_back({claim.item_id, allowed});
            claim.count -= allowed;
            limit.count -= allowed;
        }
    }
    return haul;
}

List<item_unit_t> drawnGift(World& world, const MissionConf_t& mission) {
    const auto draw = [&] { return i32(world.below(INT32_MAX)); };
    List<item_unit_t> items;
    for (const itemDrop_t& prize : GameData::pGiftItemConf->getBattleGift(mission.passGiftID, draw))
        items.push_back({prize.item_id, u32(prize.count)});
    return items;
}

// After a team's fight, and in the temple, the game shows none.
void fillDial(World& world, Role& role, const MissionConf_t& mission) {
    const MissionGift_t* const gift = GameData::pGiftItemConf->getMissionGift(mission.passGiftID);
    if (!gift || mission.missionType == MissionKind::team || mission.missionType == MissionKind::temple)
        return;
    role.fight.dial = drawnGift(world, mission);
    if (role.fight.dial.size() > dialPlaces) role.fight.dial.resize(dialPlaces);
    role.fight.dial_price = gift->cost_gold;
    role.fight.free_turns = 1;
}

// A share of all that a treasure has yielded goes on top of its prize.
void addTreasureBonus(const Role& role, List<item_unit_t>& prizes, const List<item_unit_t>& haul) {
    for (item_unit_t& prize : prizes) {
        u64 yield = prize.count;
        for (const item_unit_t& picked : haul) yield += picked.item_id == prize.item_id ? picked.count : 0;
        prize.count += u32(yield * std::max(MissionRules::treasureBonusPercent(role.vipLevel()), 0) / 100);
    }
}

// For a battle, and for a round of a raid. The reply lists all that he gets but the haul.
cli_user_battle_over_out settleVictory(World& world,
                                       Role& role,
                                       const MissionConf_t& mission,
                                       const cli_user_battle_over_in& report,
                                       const List<item_unit_t>& haul) {
    const bool isFirst = !hasWon(role, mission.ID);
    if (isFirst) role.missions.push_back({mission.ID});
    MissionRecord& record = *findBy(role.missions, &MissionRecord::mission_id, mission.ID);

    cli_user_battle_over_out reply = {
        .mission_kind = u32(mission.missionType),
        .outcome =
            mission.missionType == MissionKind::tower ? BattleOutcome::wonOutright : BattleOutcome::won,
        .stars = MissionRules::starsFor(report.hp_percent, report.medicines_used),
        .best_combo = isFirst ? report.max_combo : record.best_combo,
        .record_holder = role.nickname,
        .items_won = drawn(world, mission.commonPrize),
        .rewards = drawn(world, mission.passPrize)};
    if (isFirst) append(reply.items_won, drawn(world, mission.firstPrize));
    if (const auto prize = MissionRules::fullStarsPrize(mission.ID);
        prize && reply.stars == MissionRules::fullStars && record.stars < MissionRules::fullStars)
        reply.items_won.push_back(*prize);
    if (mission.missionType == MissionKind::treasure) addTreasureBonus(role, reply.rewards, haul);
    if (mission.missionType == MissionKind::team) // whose popup shows only the rewards
        append(reply.rewards, std::exchange(reply.items_won, {}));

    ++record.wins;
    record.stars = std::max(record.stars, reply.stars);
    record.best_combo = std::max(record.best_combo, report.max_combo);
    if (mission.missionType == MissionKind::tower) climbFloor(role, mission.ID);

    role.give(haul);
    role.give(reply.items_won);
    role.give(reply.rewards);
    countForTasks(role, report);
    return reply;
}

// A battle that is lost or left costs only the medicines. Few ever win the temple, so there he keeps his
// haul.
cli_user_battle_over_out battleOver(World& world, Role& role, const cli_user_battle_over_in& report) {
    if (report.mission_id == MissionRules::openingMission) // which is not started here, and has no prizes
        return {.mission_kind = MissionKind::normal, .outcome = report.result == won};
    require(report.mission_id != 0 && report.mission_id == role.fight.mission_id, Error::notInMission);
    const MissionConf_t& mission = required(GameData::getBattleMission(report.mission_id), Error::badData);
    role.fight.mission_id = 0;
    thankFriend(role);
    role.take(medicine, std::min(report.medicines_used, role.count(medicine)));

    const List<item_unit_t> haul = haulOf(report, role.fight.limits);
    cli_user_battle_over_out reply = {.mission_kind = u32(mission.missionType)};
    if (report.result == won) {
        useUpFights(role, mission, 1);
        reply = settleVictory(world, role, mission, report, haul);
        // No reply lists this: the game shows it by its own clock, and gets it with the attributes.
        if (isExperienceDoubled(role, world.now())) {
            doubleExperience(role, haul);
            doubleExperience(role, reply.rewards);
        }
        if (mission.missionType == MissionKind::guildWar) winCity(world, role, mission.ID);
        fillDial(world, role, mission);
        reply.dial_prizes = role.fight.dial;
        reply.dial_price = role.fight.dial_price;
    } else if (mission.missionType == MissionKind::temple) {
        role.give(haul);
        if (report.result == lost) fallInTemple(role);
    }
    pushWinnings(world, role);
    return reply;
}

bool hasFreeTurn(const Role& role) { return role.fight.free_turns > 0 && !role.fight.dial.empty(); }

item_unit_t turnDial(World& world, Role& role) {
    List<item_unit_t>& dial = role.fight.dial;
    --role.fight.free_turns;

    const auto place = dial.begin() + world.below(dial.size());
    const item_unit_t prize = *place;
    dial.erase(place);
    return prize;
}

cli_user_get_battle_prize_out getCardPrize(World& world, Role& role, const cli_user_get_battle_prize_in&) {
    require(hasFreeTurn(role), Error::alreadyTaken);
    const item_unit_t prize = turnDial(world, role);
    role.give(prize.item_id, prize.count);
    pushGoods(world, role, {prize});
    return {.prize = prize, .bag_full = hasRunOver(role)};
}

void noteCut(World&, Role& role) { role.fight.is_cut = hasFreeTurn(role); }

// Each town asks for his friends' messages once it stands. There are none, but he is past the dial: what a
// cut line has kept from him waits among the gifts, and what he has left is gone.
cli_get_friend_msg_cnt_out leaveDial(World& world, Role& role) {
    if (role.fight.is_cut && hasFreeTurn(role)) sendGiftBox(world, role, "freeTurn", {turnDial(world, role)});
    role.fight.free_turns = 0;
    return {};
}

cli_user_get_all_battle_prize_out getAllBattlePrizes(World& world, Role& role) {
    require(!role.fight.dial.empty(), Error::alreadyTaken);
    role.take(ItemId::gold, role.fight.dial_price);
    role.give(role.fight.dial);
    pushGoods(world, role, std::exchange(role.fight.dial, {}));
    return {.gold_cost = role.fight.dial_price, .bag_full = hasRunOver(role)};
}

// The price rises with each fall, and only the battle counts those.
cli_user_revive_in_battle_in reviveInBattle(World&, Role& role, const cli_user_revive_in_battle_in& price) {
    const MissionConf_t* const mission = GameData::getBattleMission(role.fight.mission_id);
    if (mission && mission->missionType == MissionKind::temple) return {.gold_cost = reviveInTemple(role)};
    role.take(ItemId::silver, price.silver_cost);
    role.take(ItemId::gold, price.gold_cost);
    return price;
}

void beginVisits(World&, Role& role) { visitsOf(role) = {}; }

const Rules battleRules = {
    rule(Cmd::battleStart, battleStart),
    rule(Cmd::battleOver, battleOver),
    rule(Cmd::getCardPrize, getCardPrize),
    rule(Cmd::getAllBattlePrizes, getAllBattlePrizes),
    rule(Cmd::reviveInBattle, reviveInBattle),
    rule(Cmd::countFriendMessages, leaveDial),
    at(Occasion::login, noteCut),
    at(Occasion::newDay, beginVisits),
};

} // namespace

void requireFights(const Role& role, const MissionConf_t& mission, u32 count) {
    requireNoRaid(role);
    role.requireLevel(mission.enterLevel);
    require(isReached(role, mission), Error::earlierMissionOpen);
    require(mission.missionType != MissionKind::guildWar || role.guild_id != 0, Error::notInGuild);
    require(role.energy >= count * MissionRules::energyFor(mission.ID), Error::energyLacking);
    require(areLeftToday(role, mission, count), Error::limitReached);
    if (mission.missionType == MissionKind::temple) requireLifeInTemple(role);
    requireRoom(role); // prizes are never lost, so this is what keeps the bag from growing for ever
}

void useUpFights(Role& role, const MissionConf_t& mission, i32 count) {
    const auto change = [](u32& value, i64 by) { value = u32(std::max<i64>(value + by, 0)); };
    change(role.energy, -count * i64(MissionRules::energyFor(mission.ID)));
    if (mission.missionType == MissionKind::elite) change(role.elite_wins_today, count);
    if (MissionRules::isTreasure(mission.ID))
        change(visitsOf(role).today[mission.ID - MissionRules::firstTreasure], count);
}

// A victory in which every foe falls and every drop is picked up.
auto_battle_t
winRound(World& world, Role& role, const MissionConf_t& mission, bool withGift, bool isDoubled) {
    cli_user_battle_over_in report = {.mission_id = mission.ID, .result = won};
    for (const auto& [monsterId, count] : GameData::getMonsterCountInfo(mission.ID))
        report.kills.push_back({u16(monsterId), u16(count)});

    auto_battle_t round = {.mission_id = mission.ID, .prizes = drawn(world, mission.dropLimit)};
    for (item_unit_t& prize : round.prizes)
        if (prize.item_id == ItemId::heroExp) prize.count = MissionRules::experienceOfFoes(mission);
    if (mission.missionType == MissionKind::treasure) // where a fight finds half of the limit, on average
        for (item_unit_t& prize : round.prizes) prize.count = prize.count * 2 / 5;
    if (withGift) append(round.prizes, drawnGift(world, mission));

    const cli_user_battle_over_out victory = settleVictory(world, role, mission, report, round.prizes);
    append(round.prizes, victory.items_won);
    append(round.prizes, victory.rewards);
    if (isDoubled) round.bonus_exp = doubleExperience(role, round.prizes);
    if (round.bonus_exp > 0) round.prizes.push_back({ItemId::heroExp, round.bonus_exp});
    return round;
}

// The game asks for none of these by itself. Tea for followers is counted with them.
void pushWinnings(World& world, const Role& role) {
    pushBag(world, role);
    pushFollowers(world, role);
}

} // namespace Server
