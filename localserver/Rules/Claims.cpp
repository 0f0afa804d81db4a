/*
 * Answers reward claims and count requests by looking up the function that a feature has entered
 * for them. The features build their lines with claim(), anyOtherClaim() and counter(), and a line
 * enters the shared tables only when the function inside its Rule is run, which must come before
 * the first request for it. claimBonus() finds the line by type and id, runs it, checks the bag
 * and completes the reply. The functions entered there can use grantRecipe() and grantItems() to
 * take a price, give the goods and build that reply.
 */
#include "localserver/Rules/Claims.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "engine/log.h"
#include "localserver/Rules/Common.h"

namespace Server {

namespace {

struct ClaimLine {
    u32 type, firstId, lastId;
    Claim (*answer)(World&, Role&, u32 id);
};

struct ClaimTables {
    std::vector<ClaimLine> claims;
    Claim (*anyOther)(World&, Role&, u32 type, u32 id) = nullptr;
    std::map<u32, Counter (*)(World&, Role&)> counters;
};

// Made on first use, so it does not matter which file's tables are initialised first, and never
// destroyed, so it stays valid until the process ends.
ClaimTables& claimTables() {
    static auto& tables = *new ClaimTables;
    return tables;
}

// Both ends belong to a range, and two ranges overlap when each begins no later than the other
// ends. A single id is asked for as id to id, and a whole type as 0 to UINT32_MAX.
const ClaimLine* findClaim(u32 type, u32 firstId, u32 lastId) {
    const auto overlaps = [=](const ClaimLine& line) {
        return line.type == type && line.firstId <= lastId && firstId <= line.lastId;
    };
    return findBy(claimTables().claims, overlaps, true);
}

Claim claimBonus(World& world, Role& role, const cli_user_get_platform_bonus_in& request) {
    const auto [type, id] = request;
    const ClaimLine* const line = findClaim(type, id, id);
    const bool isOtherType = !findClaim(type, 0, UINT32_MAX);
    require(line || (isOtherType && claimTables().anyOther), Error::notOpen);

    // Kept from before the claim, because one that only takes things lists no items and shows only
    // as a change in the stacks.
    const List<package_item_t> stacksBefore = role.stacks;
    const u32 usedBefore = role.usedCells();
    Claim reply = line ? line->answer(world, role, id) : claimTables().anyOther(world, role, type, id);
    requireRoom(role, usedBefore);
    reply.bonus_type = type;
    reply.bonus_id = id;
    if (!reply.items.empty() || role.stacks != stacksBefore) pushGoods(world, role, reply.items);
    return reply;
}

Counter getCounter(World& world, Role& role, const cli_user_get_daily_event_in& request) {
    const auto line = claimTables().counters.find(request.event_id);
    Counter reply = line == claimTables().counters.end() ? Counter() : line->second(world, role);
    reply.event_id = request.event_id;
    return reply;
}

const Rules claimsRules = {
    rule(Cmd::claimBonus, claimBonus),
    rule(Cmd::getDailyEvent, getCounter),
    rule(Cmd::getEventCount, getCounter),
};

} // namespace

Rule claim(u32 type, Claim (*answer)(World&, Role&, u32)) { return claim(type, 0, UINT32_MAX, answer); }

Rule claim(u32 type, u32 firstId, u32 lastId, Claim (*answer)(World&, Role&, u32)) {
    // The values are captured by copy, since the function runs after claim() has returned.
    return {[=] {
        SOFT_ASSERT(!findClaim(type, firstId, lastId), "a claim has two lines");
        claimTables().claims.push_back({type, firstId, lastId, answer});
    }};
}

Rule anyOtherClaim(Claim (*answer)(World&, Role&, u32, u32)) {
    return {[=] {
        SOFT_ASSERT(!claimTables().anyOther, "the other claims have two lines");
        claimTables().anyOther = answer;
    }};
}

Rule counter(u32 id, Counter (*answer)(World&, Role&)) {
    return {[=] {
        // An id that is already there keeps its first function, as emplace() replaces nothing.
        const bool isFirst = claimTables().counters.emplace(id, answer).second;
        SOFT_ASSERT(isFirst, "a counter has two lines");
    }};
}

Claim grantRecipe(World& world, Role& role, u32 recipeId) {
    const SwapItem_t& recipe = required(GameData::getSwapItem(recipeId), Error::badData);
    for (const item_unit_t& price : recipe.itemsIn) role.take(price.item_id, price.count);
    // The outcome may be drawn by chance, so it is asked for once, and the same list is both given
    // and reported.
    Claim reply = grantItems(role, outcomeOf(world, recipe));
    reply.recipe_id = recipeId;
    return reply;
}

Claim grantItems(Role& role, List<item_unit_t> items) {
    role.give(items);
    return {.items = std::move(items)};
}

u32 tierOf(std::span<const u32> tiers, u32 number) {
    // This also stops 0, for which the index below would wrap around.
    require(number >= 1 && number <= tiers.size(), Error::badData);
    return tiers[number - 1];
}

} // namespace Server
