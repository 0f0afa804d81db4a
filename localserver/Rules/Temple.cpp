// The temple of endless waves: one run a day, which goes on from fight to fight, and a ranking by the week.
#include "localserver/Rules/Temple.h"

#include "Network/Messages/Raid.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/PastimeRules.h"
#include "Utility/Bits.h"
#include "Utility/CommonUtility.h"
#include "engine/clock.h"
#include "localserver/Rules/Common.h"
#include "localserver/State.h"

namespace Server {
namespace {

using Temple::fullLife;

// The wave is the last one won today, and life is a share of fullLife that is 0 after a fall. Wave
// n owns bit n - 1 of claimed, so the 16 bytes have room for 128 waves.
RECORD(TempleRun, (u32, wave), (u32, life), (u32, revives), (u8[16], claimed))
RECORD(TempleWeek, (u32, monday), (u32, waves), (u8, prize_claimed))
RECORD(TempleRecord, (TempleRun, today), (TempleWeek, week))

const RoleState<TempleRecord> templeOf("temple", {{.life = fullLife}});

RECORD(TempleCalendar, (u32, monday)) // of the week whose ranking runs
const WorldState<TempleCalendar> calendarOf("temple_calendar");

// A resident never fights: his level stands for his week.
u32 weekScoreOf(const World& world, const Role& role) {
    constexpr u32 opensAt = 30;
    // A resident's score is the square of his level over 25: level 30 gives 900 / 25 = 36 and
    // level 50 gives 100. Below 30 he has no score and so no place.
    if (role.isResident()) return role.level() < opensAt ? 0 : role.level() * role.level() / 25;
    // A player's week is renewed only at his own next new day, so waves kept under another Monday
    // belong to an older ranking and count as 0.
    return templeOf(role).week.monday == calendarOf(world).monday ? templeOf(role).week.waves : 0;
}

// 0 means no place, either for want of a score or because templeRanking cut him off.
u32 weekRankOf(const World& world, const Role& role) {
    const List<rank_info_t> ranking = templeRanking(world);
    const rank_info_t* const own = findBy(ranking, &rank_info_t::user_id, role.user_id);
    return own ? own->rank : 0;
}

cli_user_get_temple_activity_info_out getTemple(World& world, Role& role) {
    const auto& [run, week] = templeOf(role);
    return {.state_date = role.progress.last_login_date,
            .temple_state = run.wave == Temple::waves ? Temple::passed : Temple::open,
            .wave = run.wave,
            .hp_ratio = run.life,
            .revives_used = run.revives,
            .week_score = week.waves,
            .wave_prizes_claimed = run.claimed,
            .week_rank = u16(weekRankOf(world, role)),
            .week_prize_claimed = week.prize_claimed};
}

// The wave moves one step at a time: after wave 5, a report of 5 changes nothing, 6 is counted and
// 7 is refused.
cli_user_one_wave_end_out endWave(World&, Role& role, const cli_user_one_wave_end_in& request) {
    const MissionConf_t* const mission = GameData::getBattleMission(role.fight.mission_id);
    require(mission && mission->missionType == MissionKind::temple, Error::notInMission);

    auto& [run, week] = templeOf(role);
    if (request.wave == run.wave && run.wave > 0) return {}; // told again after a lost reply
    // beginTempleDay has set the run back to 0 while the game was still fighting, say, wave 6.
    // Wave 1 is left to the check below, as it is a proper start.
    if (request.wave > 1 && run.wave == 0)
        return {.temple_state = Temple::begunAfresh}; // midnight has passed
    require(request.wave == run.wave + 1 && request.wave <= Temple::waves, Error::badData);
    run.wave = request.wave;
    // 0 is kept for a fallen hero, so a won wave leaves at least 1.
    run.life = std::clamp(request.hp_ratio, 1u, fullLife);
    ++week.waves;
    return {};
}

cli_user_get_temple_activity_prize_out
getPrize(World& world, Role& role, const cli_user_get_temple_activity_prize_in& request) {
    const auto [kind, tier] = request;
    auto& [run, week] = templeOf(role);
    // The tier is a wave or a rank. One bound serves both, since templeRanking has at most
    // Temple::waves places. It also keeps tier - 1 from wrapping and shuts out 0, which weekRankOf
    // gives to the unranked.
    require(tier >= 1 && tier <= Temple::waves, Error::badData);
    if (kind == Temple::wavePrize) {
        require(tier <= run.wave, Error::notEarned);
        require(!hasBit(run.claimed, tier - 1), Error::alreadyTaken);
        setBit(run.claimed, tier - 1);
    } else {
        require(kind == Temple::weekPrize && tier == weekRankOf(world, role), Error::notEarned);
        require(!std::exchange(week.prize_claimed, true), Error::alreadyTaken);
    }
    const List<item_unit_t> items =
        required(GameData::getSwapItem(Temple::prizeRecipe(kind, tier)), Error::badData).itemsOut;
    const u32 usedBefore = role.usedCells();
    role.give(items);
    requireRoom(role, usedBefore);
    pushGoods(world, role, items);
    return {items};
}

cli_user_revive_in_activity_in
reviveAtTheGate(World&, Role& role, const cli_user_revive_in_activity_in& request) {
    // reviveInTemple does not itself ask whether he has fallen, so the check has to stand here.
    require(templeOf(role).today.life == 0, Error::badData);
    return {.activity_id = request.activity_id, .gold_cost = reviveInTemple(role)};
}

// Whoever has not claimed his prize by then finds it among his gifts.
void endTempleWeek(World& world, Role&) {
    // Thirteen half days after Monday's midnight are six days and a half: Sunday at noon.
    constexpr i64 untilSundayNoon = 13 * Clock::secondsADay / 2;
    const u32 monday = calendarOf(world).monday;
    if (monday >= mondayOf(world)) return;

    for (const rank_info_t& entry : templeRanking(world)) {
        const Role& role = *world.findRole(entry.user_id);
        const SwapItem_t* const prize =
            GameData::getSwapItem(Temple::prizeRecipe(Temple::weekPrize, entry.rank));
        if (prize && !role.isResident() && !templeOf(role).week.prize_claimed)
            sendGiftBox(world,
                        world.edit(role),
                        "temple",
                        prize->itemsOut,
                        u32(CommonUtility::GetTimeStamp(monday) + untilSundayNoon));
    }
    // This comes last: weekScoreOf compares each player's week with this date, so once it moves,
    // the old waves count as 0 and the ranking above would lose its players.
    calendarOf(world).monday = mondayOf(world);
}

// Likewise the prizes of the waves that he had reached.
void beginTempleDay(World& world, Role& role) {
    auto& [run, week] = templeOf(role);
    // Equal items of several waves are added up: two waves with 3 of an item each make one entry
    // of 6.
    std::map<u32, u32> counts; // by item
    for (u32 wave = 1; wave <= run.wave; ++wave) {
        const SwapItem_t* const prize = GameData::getSwapItem(Temple::prizeRecipe(Temple::wavePrize, wave));
        if (!prize || hasBit(run.claimed, wave - 1)) continue;
        for (const auto& [itemId, count] : prize->itemsOut) counts[itemId] += count;
    }
    List<item_unit_t> prizes;
    for (const auto& [itemId, count] : counts) prizes.push_back({itemId, count});
    if (!prizes.empty()) sendGiftBox(world, role, "templeWaves", std::move(prizes), noonOfLastVisit(role));

    // The claimed bits go with the run, so the gift above has to be made first.
    run = {.life = fullLife};
    if (week.monday != calendarOf(world).monday) week = {.monday = calendarOf(world).monday};
}

const Rules templeRules = {
    rule(Cmd::getTemple, getTemple),
    rule(Cmd::endTempleWave, endWave),
    rule(Cmd::getTemplePrize, getPrize),
    rule(Cmd::reviveInTemple, reviveAtTheGate),
    at(Occasion::request, endTempleWeek),
    at(Occasion::newDay, beginTempleDay),
};

} // namespace

u32 mondayOf(const World& world) {
    constexpr i64 day = Clock::secondsADay;
    // The term (tm_wday + 6) % 7 counts the days since Monday: Monday 1 gives 0, Wednesday 3 gives
    // 2, Sunday 0 gives 6. It reckons from noon, so that an hour gained or lost when the clocks
    // change cannot push the result into a neighbouring day.
    return dateOf(
        u32(Clock::midnight(world.now()) + day / 2 - (Clock::local(world.now()).tm_wday + 6) % 7 * day));
}

void requireLifeInTemple(const Role& role) {
    const TempleRun& run = templeOf(role).today;
    require(run.life > 0 && run.wave < Temple::waves, Error::limitReached);
}

void fallInTemple(Role& role) { templeOf(role).today.life = 0; }

u32 reviveInTemple(Role& role) {
    TempleRun& run = templeOf(role).today;
    require(run.revives < Temple::mostRevives, Error::limitReached);
    // The price goes by the revivals bought before this one: the first of the day asks
    // reviveGold(0), the second reviveGold(1).
    const u32 price = Temple::reviveGold(run.revives++);
    role.take(ItemId::gold, price);
    run.life = fullLife;
    return price;
}

List<rank_info_t> templeRanking(const World& world) {
    List<rank_info_t> ranking;
    for (const Role& role : world.roles)
        if (const u32 score = weekScoreOf(world, role))
            ranking.push_back(
                {0, role.user_id, u16(role.role_id), u16(role.level()), role.nickname, 0, score});
    // The sort is stable, so equal scores keep the order of world.roles: scores 40, 55, 40 take
    // ranks 2, 1 and 3.
    std::ranges::stable_sort(ranking, std::greater(), &rank_info_t::score);
    ranking.resize(std::min<std::size_t>(ranking.size(), Temple::waves));
    for (u32 rank = 0; rank_info_t & entry : ranking) entry.rank = ++rank;
    return ranking;
}

} // namespace Server
