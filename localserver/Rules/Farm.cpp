// The farm. Its warehouse is the seeds in the bag.
#include "Network/Messages/Villa.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "Rules/FarmRules.h"
#include "localserver/Rules/Common.h"
#include "localserver/State.h"

namespace Server {
namespace {

// Grows seeds from the bag on numbered plots. A plot stores the moment at which it is ripe, and
// the waiting time is worked out from the clock whenever it is needed, so nothing has to run in
// between. plant fills an empty plot, speedPlant brings its moment forward, and harvest empties it
// and gives the yield; expandLand adds the next plot. An empty plot is one whose plant_id is 0.
RECORD(Plot, (u32, plant_id), (u32, ripe_at))
RECORD(Fields, (List<Plot>, plots)) // those that are open

const RoleState<Fields> fieldsOf("farm", {List<Plot>(Farm::firstPlots)});

// The game counts its plots from 1, the list from 0. The reference points into the list, so don't
// keep it while a plot is added.
Plot& plotOf(Role& role, u32 landId) {
    List<Plot>& plots = fieldsOf(role).plots;
    require(landId >= 1 && landId <= plots.size(), Error::badData);
    return plots[landId - 1];
}

Plot& plotWith(Role& role, u32 landId, u32 plantId) {
    Plot& plot = plotOf(role, landId);
    // The plant named must be the one that stands there. An empty plot also holds 0, so without
    // the first test a request naming 0 would match it.
    require(plantId != 0 && plot.plant_id == plantId, Error::badData);
    return plot;
}

u32 secondsToGrow(const World& world, const Plot& plot) {
    // Taking the later of the two first keeps the unsigned difference from wrapping: ripe at 150
    // and now 130 gives 20, ripe at 100 gives 0.
    return std::max(plot.ripe_at, world.now()) - world.now();
}

cli_user_get_villa_info_out getVilla(World& world, Role& role, const cli_user_get_villa_info_in&) {
    cli_user_get_villa_info_out villa;
    for (const Plot& plot : fieldsOf(role).plots)
        villa.lands.push_back({++villa.land_count, plot.plant_id, secondsToGrow(world, plot)});
    for (const package_item_t& stack : role.stacks)
        if (Farm::isSeed(stack.item_id)) villa.items.push_back({stack.item_id, stack.count});
    return villa;
}

cli_user_plant_out plant(World& world, Role& role, const cli_user_plant_in& request) {
    Plot& plot = plotOf(role, request.land_id);
    require(plot.plant_id == 0 && Farm::isSeed(request.seed_id), Error::badData);
    const item& seed = required(GameData::getItem(request.seed_id), Error::badData);
    role.take(request.seed_id, 1);

    plot = {request.seed_id, world.now() + (role.vipLevel() >= Farm::vipWithoutWait ? 0 : seed.last_val)};
    pushBag(world, role);
    return {request.land_id, plot.plant_id, secondsToGrow(world, plot)};
}

cli_user_speed_plant_out speedPlant(World& world, Role& role, const cli_user_speed_plant_in& request) {
    Plot& plot = plotWith(role, request.land_id, request.plant_id);
    require(request.gold_cost == Farm::ripeningGold(plot.plant_id), Error::wrongPrice);
    // The price named must be right in any case, but a plant that has ripened meanwhile costs
    // nothing, and the reply says so.
    const u32 price = secondsToGrow(world, plot) > 0 ? request.gold_cost : 0;
    role.take(ItemId::gold, price);
    plot.ripe_at = 0;
    return {request.land_id, price};
}

cli_user_havest_plant_out harvest(World& world, Role& role, const cli_user_havest_plant_in& request) {
    constexpr u32 grace = 2; // the game counts the seconds by itself
    Plot& plot = plotWith(role, request.land_id, request.plant_id);
    require(secondsToGrow(world, plot) <= grace, Error::coolingDown);
    const item& seed = required(GameData::getItem(plot.plant_id), Error::badData);

    // The seed is looked up before this, since the plot forgets its plant here. Emptied, it
    // refuses a second harvest through plotWith.
    plot = {};
    role.give(Farm::harvestOf(seed.item_type), seed.effect);
    return {request.land_id, Farm::harvestOf(seed.item_type), u32(seed.effect)};
}

cli_user_expand_land_out expandLand(World&, Role& role, const cli_user_expand_land_in& request) {
    List<Plot>& plots = fieldsOf(role).plots;
    // Plots open strictly in turn: with 6 open only number 7 is accepted, so a repeated request
    // cannot buy another.
    require(request.land_id == plots.size() + 1 && request.land_id <= Farm::plotCount, Error::badData);
    role.requireLevel(LIB_FORMULA::get_expand_land_open_level(request.land_id));
    const u32 price = LIB_FORMULA::get_expand_land_cost_yxb(request.land_id);
    role.take(ItemId::silver, price);
    plots.emplace_back();
    return {request.land_id, price};
}

const Rules farmRules = {
    rule(Cmd::getVilla, getVilla),
    rule(Cmd::plant, plant),
    rule(Cmd::speedPlant, speedPlant),
    rule(Cmd::harvest, harvest),
    rule(Cmd::expandLand, expandLand),
};

} // namespace
} // namespace Server
