// The arena's ladder, on which residents and players stand by the same rules; and the rankings.

#include "localserver/Rules/Arena.h"

#include "Network/Messages/Arena.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/ArenaRules.h"
#include "Rules/CostFormulas.h"
#include "localserver/Rules/Claims.h"
#include "localserver/Rules/Common.h"
#include "localserver/Rules/Fights.h"
#include "localserver/Rules/Notices.h"
#include "localserver/Rules/Temple.h"
#include "localserver/State.h"

namespace Server {

namespace {

using namespace ArenaRules;

// The last two have lost their rank to the challenger: in the duel, or in his with another.
enum DuelSide : u32 { defender, challenger, overtaken, passed };
enum RankTrend : u16 { risen = 1, fallen = 2 };

// A rank is nothing but the place in this list, counted from 1, so an id may stand in it only
// once. Whoever adds one first checks that arenaRankOf() gives 0.
RECORD(Ladder, (List<u32>, user_ids)) // the champion first

RECORD(DuelReport, (u32, time), (user_arena_file_info_t, told))

RECORD(ArenaDay,
       (u32, duels),
       (u32, victories),
       (u8, prizes_claimed), // a bit for each Prize
       (u8, worshipped))     // bit n - 1 for place n

RECORD(Duellist,
       (u32, opponent), // of the duel that is being fought
       (u32, stake),    // his rank at its start; 0 if he stood lower
       (u16, trend),
       (u16, ranks_reached),
       (u16, ranks_rewarded),
       (List<DuelReport>, reports), // the oldest first
       (ArenaDay, today))

const WorldState<Ladder> arenaLadderOf("arena_ladder");
const RoleState<Duellist> duellistOf("arena");

// The ladder

List<u32>& ladderIn(World& world) { return arenaLadderOf(world).user_ids; }

// Before any player comes, and the strongest highest.
void seatResidents(World& world, Role&) {
    // Sorted by fight points, highest first; a multimap, since two residents may be equal. Those
    // already seated are passed over, so running again at each login adds no one twice.
    std::multimap<u32, u32, std::greater<>> newcomers;
    for (const Role& role : world.roles)
        if (role.isResident() && arenaRankOf(world, role) == 0)
            newcomers.emplace(role.fightPoints(), role.user_id);
    for (const auto& [points, userId] : newcomers) ladderIn(world).push_back(userId);
}

// Those from that rank on; beyond the ladder's foot the entries stay empty.
template <std::size_t count> std::array<user_arena_rank_info_t, count> ladderFrom(World& world, u32 rank) {
    const List<u32>& ladder = ladderIn(world);
    std::array<user_arena_rank_info_t, count> entries{};
    for (user_arena_rank_info_t& entry : entries) {
        const Role* const role = rank <= ladder.size() ? world.findRole(ladder[rank - 1]) : nullptr;
        if (!role) break;
        entry = {.rank = rank++,
                 .user_id = role->user_id,
                 .head_icon = role->role_id,
                 .nick = role->nickname,
                 .level = role->level(),
                 .fight_point = role->fightPoints(),
                 .trend = duellistOf(*role).trend};
    }
    return entries;
}

// He and the five above him; near the top, those below fill the list.
std::array<user_arena_rank_info_t, 6> challengeListOf(World& world, const Role& role) {
    // Rank 9 gives places 4 to 9; rank 3, or 0 for no rank, gives 1 to 6. Raising to 6 before
    // subtracting keeps the unsigned number from wrapping.
    return ladderFrom<6>(world, std::max(arenaRankOf(world, role), 6u) - 5);
}

// An unknown kind of prize gives false, and by that getArenaPrize() refuses it before its number
// is used as a bit.
bool hasEarned(World& world, const Role& role, u32 dailyPrize) {
    const ArenaDay& today = duellistOf(role).today;
    if (dailyPrize == forRankHeld) return arenaRankOf(world, role) != 0;
    if (dailyPrize == forFiveDuels) return today.duels >= duelsForPrize;
    return dailyPrize == forVictory && today.victories > 0;
}

cli_user_get_arena_info_out getArena(World& world, Role& role) {
    // A player's first look at the arena puts him on the ladder, at its foot. Without a rank he
    // cannot start a duel.
    if (arenaRankOf(world, role) == 0) ladderIn(world).push_back(role.user_id);

    const Duellist& duellist = duellistOf(role);
    const auto stateOf = [&](Prize prize) {
        // -1: already claimed; 1: earned and waiting; 0: not earned yet.
        return duellist.today.prizes_claimed >> prize & 1 ? i16(-1) : i16(hasEarned(world, role, prize));
    };
    return {.prestige = role.prestige,
            .ranks_reached = duellist.ranks_reached,
            .ranks_rewarded = duellist.ranks_rewarded,
            .rank_prize = stateOf(forRankHeld),
            .duels_prize = stateOf(forFiveDuels),
            .victory_prize = stateOf(forVictory),
            .opponents = challengeListOf(world, role)};
}

cli_user_get_arena_top_100_out
getArenaTop(World& world, Role&, const cli_user_get_arena_top_100_in& request) {
    constexpr u32 pageSize = 20;
    require(request.page >= 1 && request.page <= topPages, Error::badData);
    return {.page = request.page, .players = ladderFrom<pageSize>(world, (request.page - 1) * pageSize + 1)};
}

// Duels. The game fights them, and is believed.

cli_user_start_arena_battle_out
startArenaBattle(World& world, Role& role, const cli_user_start_arena_battle_in& request) {
    require(request.target_id != role.user_id, Error::notYourself);
    const Role& opponent = required(world.findRole(request.target_id), Error::unknownPlayer);
    const auto list = challengeListOf(world, role);
    // The list is worked out afresh: if the ladder has moved since he saw it and the opponent is
    // no longer among the six, the duel is refused before any energy is taken.
    require(arenaRankOf(world, role) != 0 && findBy(list, &user_arena_rank_info_t::user_id, opponent.user_id),
            Error::outdated);

    requireNoRaid(role);
    role.take(ItemId::energy, energyPerDuel);
    const u32 own = arenaRankOf(world, role), his = arenaRankOf(world, opponent);
    duellistOf(role).opponent = opponent.user_id;
    // The rank to be won, fixed now. From 8 against 5 the stake is 5; from 3 against 5 it is 0,
    // and a victory then changes no rank.
    duellistOf(role).stake = his < own ? his : 0;
    ++duellistOf(role).today.duels;
    return fighterOf(opponent);
}

// The rank is named only where the duel has changed it.
void fileDuelReport(World& world, Role& role, DuelSide side, const Role& other, bool won, bool swapped) {
    constexpr std::size_t mostReports = 20;
    const user_arena_file_info_t told = {
        .side = side, .nick = other.nickname, .won = won, .rank = swapped ? arenaRankOf(world, role) : 0};
    appendAtMost(duellistOf(role).reports, {world.now(), told}, mostReports);
    if (swapped) duellistOf(role).trend = won ? risen : fallen;
    if (side != challenger) notify(world, role, Notice::arenaReport);
}

cli_user_over_arena_battle_out
endArenaBattle(World& world, Role& role, const cli_user_over_arena_battle_in& result) {
    Duellist& duellist = duellistOf(role);
    const bool won = result.result == 1;
    // The stored opponent is 0 when no duel is open, so a target of 0 would match it. Clearing it
    // below makes a result count once.
    require(result.target != 0 && result.target == duellist.opponent, Error::notInMission);
    Role& opponent = world.edit(required(world.findRole(result.target), Error::unknownPlayer));
    duellist.opponent = 0;

    // Others may have moved both meanwhile. What he has fought for is the rank that he saw.
    const u32 own = arenaRankOf(world, role), his = arenaRankOf(world, opponent), stake = duellist.stake;
    // Say he stood at 8 and fought for 5. If the opponent still holds 5, the two change places. If
    // another now holds 5, that one drops to 8 and the opponent keeps his rank. If the challenger
    // himself has meanwhile reached 4, nothing moves, as 5 would be no gain.
    const bool rises = won && stake != 0 && stake < own, overtakes = rises && his == stake;
    if (rises) {
        std::swap(ladderIn(world)[own - 1], ladderIn(world)[stake - 1]);
        if (!overtakes) {
            // After the swap, the challenger's old place holds whoever stood at the stake.
            Role& loser = world.edit(*world.findRole(ladderIn(world)[own - 1]));
            fileDuelReport(world, loser, passed, role, false, true);
        }
    }

    if (won) {
        ++duellist.today.victories;
        // The rank is read after the swap. Each limit that it meets gets its bit, so a leap past
        // several sets them all together, and a later fall clears none.
        for (u32 bit = 0; bit < rewardedRanks.size(); ++bit)
            if (arenaRankOf(world, role) <= rewardedRanks[bit]) duellist.ranks_reached |= 1 << bit;
    }
    fileDuelReport(world, role, challenger, opponent, won, rises);
    fileDuelReport(world, opponent, overtakes ? overtaken : defender, role, !won, overtakes);

    // At level 30 a victory brings 640 prestige, 600 experience and 3000 silver, a defeat 160, 150
    // and 750. All three are worked out before give(), so a level gained here does not raise them.
    const List<item_unit_t> gains = {
        {ItemId::prestige, won ? 400 + 8 * role.level() : 100 + 2 * role.level()},
        {ItemId::heroExp, role.level() * (won ? 20 : 5)},
        {ItemId::silver, role.level() * (won ? 100 : 25)}};
    role.give(gains);
    return {.won = won, .gains = gains};
}

cli_user_get_arena_file_out getArenaReports(World& world, Role& role) {
    cli_user_get_arena_file_out reply;
    for (const auto& [time, told] : duellistOf(role).reports | std::views::reverse) {
        reply.reports.push_back(told);
        reply.reports.back().days_ago = midnightsBetween(time, world.now());
    }
    return reply;
}

// Prestige

cli_user_get_arena_rank_prize_out
getArenaPrize(World& world, Role& role, const cli_user_get_arena_rank_prize_in& request) {
    const auto gainsOf = [&](u32 recipeId) {
        return outcomeOf(world, required(GameData::getSwapItem(recipeId), Error::badData));
    };
    Duellist& duellist = duellistOf(role);
    const u32 prize = request.prize_kind, number = request.prize_index;

    List<item_unit_t> gains;
    if (prize == forRankReached) {
        // Has to come before the shift: a number of 0 would make number - 1 wrap.
        require(number >= 1 && number <= rewardedRanks.size(), Error::badData);
        require(duellist.ranks_reached >> (number - 1) & 1, Error::notEarned);
        claimBit(duellist.ranks_rewarded, number - 1);
        gains = gainsOf(recipeOfRankReward(number));
    } else {
        require(hasEarned(world, role, prize), Error::notEarned);
        claimBit(duellist.today.prizes_claimed, prize);
        const u32 forRank = LIB_FORMULA::get_arena_rank_prize(int(arenaRankOf(world, role)));
        if (prize == forVictory) gains = gainsOf(victoryRecipe);
        else gains = {{ItemId::prestige, prize == forRankHeld ? forRank : prestigeForDuels}};
    }

    const u32 usedBefore = role.usedCells();
    role.give(gains);
    // Checked after the giving, against the cells used before it. If it throws, Rules::apply()
    // puts the role back, so the claim and the gains are undone together.
    requireRoom(role, usedBefore);
    pushBag(world, role);
    return {.gains = gains};
}

cli_user_get_worship_info_out getWorshipInfo(World& world, Role& role) {
    return {.worship_flags = duellistOf(role).today.worshipped, .players = ladderFrom<3>(world, 1)};
}

cli_user_worship_top_user_out
worshipTop(World& world, Role& role, const cli_user_worship_top_user_in& request) {
    const u32 place = request.top_index;
    require(place >= 1 && place <= worships.size() && place <= ladderIn(world).size(), Error::badData);
    claimBit(duellistOf(role).today.worshipped, place - 1);

    const Worship& terms = worships[place - 1];
    // When gold or silver is lacking, the Error also undoes the bit claimed above, as the role is
    // put back whole.
    role.take(ItemId::gold, terms.gold);
    role.take(ItemId::silver, terms.silver);
    role.give(ItemId::prestige, terms.prestige);
    return {.silver_cost = terms.silver, .gold_cost = terms.gold, .prestige_gain = terms.prestige};
}

// Empties the day's part alone. An open duel, its stake and the reports outlast midnight, and a
// duel won afterwards counts as a victory of the new day.
void beginArenaDay(World&, Role& role) { duellistOf(role).today = {}; }

void leaveLadder(World& world, Role& role) { std::erase(ladderIn(world), role.user_id); }

// The rankings

cli_user_rank_info_out getRanking(World& world, Role&, const cli_user_rank_info_in& request) {
    constexpr std::size_t mostRanks = 100;
    cli_user_rank_info_out reply = {.rank_kind = request.rank_kind};
    if (request.rank_kind == RankKind::temple) reply.ranks = templeRanking(world);
    // The temple's ranks come ready-made and leave here; an unknown kind leaves with an empty
    // list.
    if (request.rank_kind != RankKind::level && request.rank_kind != RankKind::fightPoints) return reply;

    for (const Role& role : world.roles)
        reply.ranks.push_back({.user_id = role.user_id,
                               .unit_id = u16(role.role_id),
                               .level = u16(role.level()),
                               .nick = role.nickname,
                               .score = role.fightPoints()});

    // Compares pairs: by level, 40 with a score of 900 comes before 39 with 2000; for fight points
    // the first half is 0, so the score decides. Equals keep the order of world.roles.
    std::ranges::stable_sort(reply.ranks, std::greater(), [&](const rank_info_t& entry) {
        return std::pair(request.rank_kind == RankKind::level ? entry.level : 0, entry.score);
    });
    reply.ranks.resize(std::min(reply.ranks.size(), mostRanks));
    for (u32 rank = 0; rank_info_t & entry : reply.ranks) entry.rank = ++rank;
    return reply;
}

const Rules arenaRules = {
    rule(Cmd::getArena, getArena),
    rule(Cmd::getArenaTop, getArenaTop),
    rule(Cmd::startArenaBattle, startArenaBattle),
    rule(Cmd::endArenaBattle, endArenaBattle),
    rule(Cmd::getArenaReports, getArenaReports),
    rule(Cmd::getArenaPrize, getArenaPrize),
    rule(Cmd::getWorshipInfo, getWorshipInfo),
    rule(Cmd::worship, worshipTop),
    rule(Cmd::getRanking, getRanking),
    at(Occasion::login, seatResidents),
    at(Occasion::newDay, beginArenaDay),
    at(Occasion::removal, leaveLadder),
};

} // namespace

// Walks the list from the top on each call, so the answer follows a swap at once. 0 means not on
// the ladder: test for it before using rank - 1 as an index.
u32 arenaRankOf(const World& world, const Role& role) {
    const List<u32>& ladder = arenaLadderOf(world).user_ids;
    const auto place = std::ranges::find(ladder, role.user_id);
    return place == ladder.end() ? 0 : u32(place - ladder.begin()) + 1;
}

} // namespace Server
