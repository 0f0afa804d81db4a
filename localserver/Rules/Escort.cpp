// The caravan road. A trip is the time of its departure: it goes on while its owner or the server is away.

#include "Network/Messages/Escort.h"
#include "Network/Messages/Arena.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "Rules/EscortRules.h"
#include "localserver/Rules/Common.h"
#include "localserver/Rules/Notices.h"
#include "localserver/State.h"

namespace Server {

namespace {

namespace Escort = EscortRules;

// Runs the caravans, the robberies on them and the reward at the end. chooseHorse and refreshHorse
// settle a quality, startEscort turns it into a Trip, and from then on arrival is worked out from
// `departed` and the clock. noteArrival marks a finished trip, whose reward waits until
// claimEscortGift empties the trip and so makes room for the next. A robbery takes two requests:
// startInterception books the attempt on both sides and remembers it as an Ambush, and
// endInterception uses that up and books the loss. The caravans of residents are computed in
// travellingCaravanOf and stored only when somebody attacks them.
RECORD(Trip,
       (u32, quality), // 0: there is none
       (u32, departed),
       (u32, taken),
       (u8, arrived)) // and its reward waits

RECORD(Ambush, (u32, owner), (Trip, trip)) // as it was when the fight began

RECORD(EscortReport, (u32, time), (user_escort_file_info_t, told))

RECORD(EscortDay, (u32, escorts), (u32, interceptions), (u32, rerolls))

RECORD(Escorter,
       (u32, quality_drawn), // for his next caravan; 0: not yet
       (Trip, trip),
       (Ambush, ambush),
       (List<u32>, robbers),
       (List<EscortReport>, reports), // the oldest first
       (EscortDay, today),
       (u8, has_rerolled)) // ever

const RoleState<Escorter> escorterOf("escort");

// Residents get no reports, so endInterception can file one for both sides without asking who they
// are. The time is kept beside the report because getEscortReports counts the days from it anew
// for each reply.
void fileEscortReport(Role& role, u32 time, const user_escort_file_info_t& told) {
    constexpr std::size_t mostReports = 20;
    if (!role.isResident()) appendAtMost(escorterOf(role).reports, {time, told}, mostReports);
}

// The road

// The game counts the seconds by itself and asks only once, so a caravan is there a little early.
bool hasReachedTheEnd(const World& world, const Trip& trip) {
    return world.now() + 2 >= trip.departed + Escort::roadSeconds;
}

// Call it only with a trip from travellingCaravanOf. The subtraction is unsigned, so for a trip
// that is already over it would wrap round to a huge number instead of going below 0.
u32 secondsLeftOf(const World& world, const Trip& trip) {
    return trip.departed + Escort::roadSeconds - world.now();
}

// None unless it is on the road. Every third resident always is, each at a pace of his own.
std::optional<Trip> travellingCaravanOf(const World& world, const Role& role) {
    const Trip& trip = escorterOf(role).trip;
    if (!role.isResident() && (!trip.quality || hasReachedTheEnd(world, trip))) return {};
    if (!role.isResident()) return trip;
    if (role.user_id % 3 != 0) return {};

    // Neighbours in strength are kept apart on the road.
    const u32 headStart = role.user_id / 3 * 5 % 12 * (Escort::roadSeconds / 12);
    // Takes off the part of the road already covered, so the departure stays the same for a whole
    // trip and then jumps to the next. The head start comes in twelfths of the road: the ids 3, 6
    // and 9 get 5, 10 and 3 of them.
    const u32 departed = world.now() - (world.now() + headStart) % Escort::roadSeconds;
    // The stored trip counts only while it is this very one, and then it brings along what has
    // been taken from it. After the next departure it no longer matches, and a fresh trip with
    // nothing taken replaces it.
    if (trip.departed == departed) return trip;
    // The quality follows from departure and id alone, so each request sees the same caravan
    // without anything being saved. The remainder plus 1 keeps it from 1 to bestQuality, as 0
    // would mean that there is no trip.
    return Trip{.quality = 1 + (departed / Escort::roadSeconds * 3 + role.user_id) % Escort::bestQuality,
                .departed = departed};
}

// `arrived` is set once and stays until the reward is claimed, so report and notice go out a
// single time. The report bears the time at which the road ended, not the present one, since this
// may run long after the arrival.
void noteArrival(World& world, Role& role) {
    Trip& trip = escorterOf(role).trip;
    if (!trip.quality || trip.arrived || !hasReachedTheEnd(world, trip)) return;
    trip.arrived = true;
    fileEscortReport(role,
                     trip.departed + Escort::roadSeconds,
                     {.kind = EscortEvent::arrived, .quality = trip.quality, .taken = trip.taken});
    notify(world, role, Notice::escortArrived);
}

// The reward is worked out at each call from the owner's present level and from what robbers took,
// and is stored nowhere. An empty list means that nothing waits; claimEscortGift relies on that.
List<item_unit_t> waitingRewardOf(const Role& role) {
    const Trip& trip = escorterOf(role).trip;
    return trip.arrived ? LIB_FORMULA::get_escore_gift(role.level(), trip.quality, trip.taken)
                        : List<item_unit_t>();
}

cli_user_get_escort_info_out
getEscortRoad(World& world, Role& role, const cli_user_get_escort_info_in& request) {
    const Escorter& asker = escorterOf(role);
    cli_user_get_escort_info_out reply = {.escorts_done = asker.today.escorts,
                                          .intercepts_done = asker.today.interceptions,
                                          .own_quality = asker.trip.quality,
                                          .own_taken = asker.trip.taken,
                                          .completed_rewards = waitingRewardOf(role),
                                          .more = request.more};
    for (const Role& owner : world.roles) {
        const std::optional<Trip> trip = travellingCaravanOf(world, owner);
        if (!trip) continue;
        // One's own caravan goes into own_seconds and not into the list. The comparison is by
        // address, so `role` has to be the very element of world.roles and not a copy. With no
        // caravan on the road own_seconds keeps its default.
        if (&owner == &role) reply.own_seconds = secondsLeftOf(world, *trip);
        else
            reply.caravans.push_back({.user_id = owner.user_id,
                                      .nick = owner.nickname,
                                      .quality = trip->quality,
                                      .is_enemy = contains(asker.robbers, owner.user_id),
                                      .seconds_left = secondsLeftOf(world, *trip)});
    }
    return reply;
}

cli_user_escort_combat_info_out getEscortReports(World& world, Role& role) {
    cli_user_escort_combat_info_out reply;
    for (const auto& [time, told] : escorterOf(role).reports) {
        // The stored report stays as it is and the copy gets its age, because days_ago changes
        // with every midnight.
        reply.reports.push_back(told);
        reply.reports.back().days_ago = midnightsBetween(time, world.now());
    }
    return reply;
}

// His own caravan

// The finer, the rarer.
u32 drawQuality(World& world) {
    // upper_bound finds the first limit above the roll, and its index plus 1 is the quality. A
    // roll of 70 passes 35 and 65 and stops at 85, index 2, so quality 3; a roll of exactly 35
    // already gives 2, and from 96 on it is 5.
    constexpr f32 belowPercent[] = {35, 65, 85, 96};
    return 1 + u32(std::ranges::upper_bound(belowPercent, world.percent()) - belowPercent);
}

cli_user_choose_horse_out chooseHorse(World& world, Role& role) {
    Escorter& escorter = escorterOf(role);
    // The draw is kept until the caravan departs, so asking again shows the same quality and
    // cannot serve as a free reroll.
    if (!escorter.quality_drawn) escorter.quality_drawn = drawQuality(world);
    return {.quality = escorter.quality_drawn, .refresh_count = escorter.today.rerolls};
}

cli_user_refresh_horse_out refreshHorse(World& world, Role& role, const cli_user_refresh_horse_in& request) {
    Escorter& escorter = escorterOf(role);
    require(escorter.quality_drawn != Escort::bestQuality, Error::topLevel);

    const bool callsTheBest = request.mode == 1;
    // Only a reroll raises the count, and it is priced by the count before it; calling the best
    // leaves the price of later rerolls alone.
    const u32 price = callsTheBest ? Escort::goldForTheBest : Escort::goldForReroll(escorter.today.rerolls++);
    role.take(ItemId::gold, price);
    // A lesson asks for his first, which is one for the better.
    const u32 least = std::exchange(escorter.has_rerolled, 1) ? 1 : escorter.quality_drawn + 1;
    // The very first time the result is at least one step up: from quality 2 a draw of 1 still
    // gives 3. Later a reroll may also lower it, from 3 to 1 for example. The step cannot pass the
    // best, since that was refused above. Calling the best uses up the lesson's favour as well.
    escorter.quality_drawn = callsTheBest ? Escort::bestQuality : std::max(least, drawQuality(world));
    return {.quality = escorter.quality_drawn, .refresh_count = escorter.today.rerolls, .gold_cost = price};
}

void startEscort(World& world, Role& role) {
    Escorter& escorter = escorterOf(role);
    // This has to be asked before the next line: an arrived trip still has its quality, so its
    // owner would otherwise hear of a limit instead of the waiting reward.
    require(!escorter.trip.arrived, Error::escortRewardWaits);
    require(!escorter.trip.quality && escorter.today.escorts < Escort::escortsADay, Error::limitReached);
    require(escorter.quality_drawn != 0, Error::badData);

    ++escorter.today.escorts;
    // Taking the drawn quality out leaves 0, so that the next caravan needs a new chooseHorse. The
    // fields not named here start at 0: nothing taken, not arrived.
    escorter.trip = {.quality = std::exchange(escorter.quality_drawn, 0), .departed = world.now()};
}

cli_user_escort_exists_gift_out getEscortGifts(World&, Role& role) {
    const Escorter& escorter = escorterOf(role);
    return {.reward_waits = escorter.trip.arrived,
            .gains = waitingRewardOf(role),
            .escorts_done = escorter.today.escorts,
            .intercepts_done = escorter.today.interceptions};
}

cli_user_escort_gift_out claimEscortGift(World& world, Role& role) {
    const List<item_unit_t> gains = waitingRewardOf(role);
    require(!gains.empty(), Error::alreadyTaken);
    // The gains were worked out above because they depend on the trip that is emptied here. A
    // second claim then finds nothing waiting and is refused.
    escorterOf(role).trip = {};
    role.give(gains);
    pushGoods(world, role, gains);
    return {.bag_full = hasRunOver(role), .gains = gains};
}

// Those of others

cli_user_get_escort_user_info_out
getEscortOwner(World& world, Role&, const cli_user_get_escort_user_info_in& request) {
    const Role& owner = required(world.findRole(request.user_id), Error::unknownPlayer);
    const std::optional<Trip> trip = travellingCaravanOf(world, owner);
    require(trip.has_value(), Error::caravanArrived);
    return {.user_id = owner.user_id,
            .level = owner.level(),
            .nick = owner.nickname,
            .fight_point = owner.fightPoints(),
            .quality = trip->quality,
            .taken = trip->taken};
}

cli_user_start_arena_battle_out
startInterception(World& world, Role& role, const cli_user_start_keap_horse_in& request) {
    require(request.target_id != role.user_id, Error::notYourself);
    Role& owner = world.edit(required(world.findRole(request.target_id), Error::unknownPlayer));
    std::optional<Trip> trip = travellingCaravanOf(world, owner);
    require(trip.has_value(), Error::caravanArrived);
    Escorter& robber = escorterOf(role);
    requireFreeCell(role);
    require(robber.today.interceptions < Escort::interceptionsADay, Error::tooManyInterceptions);
    require(Escort::countOf(Escort::interceptions, trip->taken) < Escort::interceptionsOfACaravan,
            Error::caravanSpared);

    // The attempt counts from its start, for the robber's day and for the caravan's limit alike,
    // so a fight that is broken off is not given back.
    ++robber.today.interceptions;
    // `taken` holds several counts in one number, one for each Loss. Change it by oneMore and read
    // it by countOf, never as a plain count.
    trip->taken += Escort::oneMore(Escort::interceptions);
    // For a resident this stores the computed trip. Without it the next travellingCaravanOf would
    // build a new one and forget the attempt.
    escorterOf(owner).trip = *trip;
    robber.ambush = {owner.user_id, *trip};
    return fighterOf(owner);
}

// Every caravan has two boxes and two keys at the least, so whichever is drawn is still there.
cli_user_over_keap_horse_out
endInterception(World& world, Role& role, const cli_user_over_arena_battle_in& result) {
    // An ambush is good for one result. A repeated one finds the owner 0, and the test for a
    // target other than 0 below keeps a request naming 0 from matching that.
    const Ambush ambush = std::exchange(escorterOf(role).ambush, {});
    require(result.target != 0 && result.target == ambush.owner, Error::notInMission);
    Role& owner = world.edit(required(world.findRole(ambush.owner), Error::unknownPlayer));

    // Once it has arrived, its load is its owner's.
    const std::optional<Trip> trip = travellingCaravanOf(world, owner);
    // The owner may have got home and sent another caravan during the fight. The departure tells
    // the two apart, so the new one does not pay for the old.
    const bool isOnTheRoad = trip && trip->departed == ambush.trip.departed;
    require(isOnTheRoad || result.result != 1, Error::caravanArrived);

    const u32 quality = ambush.trip.quality;
    const u32 outcome = result.result == 1 ? Escort::boxes + world.below(2) : 0;
    // Both sides get their report after a lost fight too, with outcome 0 and the name of the
    // other. Only a victory needs the caravan to be still on the road.
    fileEscortReport(role, world.now(), {EscortEvent::hasIntercepted, quality, owner.nickname, outcome});
    fileEscortReport(owner, world.now(), {EscortEvent::wasIntercepted, quality, role.nickname, outcome});
    if (!outcome) return {};

    Escorter& victim = escorterOf(owner);
    // The stored trip is the right one even for a resident, because startInterception has put it
    // there and the departure was compared above.
    victim.trip.taken += Escort::oneMore(Escort::Loss(outcome));
    if (!contains(victim.robbers, role.user_id)) victim.robbers.push_back(role.user_id);
    notify(world, owner, Notice::escortRobbed);

    const item_unit_t loot = {Escort::loadOf(owner.level(), quality).goods(outcome).item_id, 1};
    role.give(loot.item_id, loot.count);
    pushGoods(world, role, {loot});
    return {.amount = loot.count, .item_id = loot.item_id};
}

// Only the day's counts start again, and with them the price of rerolls. A trip, a drawn quality,
// the reports and the known robbers outlast midnight.
void beginEscortDay(World&, Role& role) { escorterOf(role).today = {}; }

// noteArrival is the one place that sets `arrived`. Without its entry here no reward could be
// claimed, and a finished trip would bar the next one for good.
const Rules escortRules = {
    rule(Cmd::getEscortRoad, getEscortRoad),
    rule(Cmd::getEscortReports, getEscortReports),
    rule(Cmd::chooseHorse, chooseHorse),
    rule(Cmd::refreshHorse, refreshHorse),
    rule(Cmd::startEscort, startEscort),
    rule(Cmd::getEscortGifts, getEscortGifts),
    rule(Cmd::claimEscortGift, claimEscortGift),
    rule(Cmd::getEscortOwner, getEscortOwner),
    rule(Cmd::startInterception, startInterception),
    rule(Cmd::endInterception, endInterception),
    at(Occasion::request, noteArrival),
    at(Occasion::newDay, beginEscortDay),
};

} // namespace

} // namespace Server
