// Star stones: drawing them, converting them into starlight, and wearing and raising them.
#include "Network/Messages/StarStone.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/CostFormulas.h"
#include "Utility/Bits.h"
#include "localserver/Rules/Common.h"
#include "localserver/State.h"

namespace Server {

namespace {

using namespace LIB_FORMULA;

// Draws star stones for silver, turns them into starlight, and spends starlight on raising the
// ones that are worn. Draws add stones to role.spare_stars, conversion removes them, and equipStar
// moves them between that bag and the seats in role.star_stones. The saved astrologer number links
// one draw to the next: it sets the price and the recipe, and both a draw and callAstrologer
// change it. Handlers find stones by star_key and take what an action costs before they hand
// anything out.
constexpr u32 starDust = 110098, starShard = 110099;
constexpr u32 astrologerRecipes = 21200; // + his number: what he draws
// Indexed by astrologer number less one. The closing 0 sends the last astrologer back to the
// first, so the number never runs past the table.
constexpr u32 handsOnPercent[astrologerCount] = {
    50, 40, 30, 25, 0}; // to the next; else it is the first again

RECORD(Observatory, (u32, astrologer))
const RoleState<Observatory> observatoryOf("observatory", {.astrologer = 1});

// Clamped because the number indexes handsOnPercent and is added to astrologerRecipes; a saved 0
// would reach before the table.
u32 astrologerOf(const Role& role) { return std::clamp(observatoryOf(role).astrologer, 1u, astrologerCount); }
bool hasFreeSquare(const Role& role) { return role.spare_stars.size() < starBagSize; }
// Serves worn stones as well, since worn_star_t builds on star_ston_info_t.
const item& recordOf(const star_ston_info_t& stone) {
    return required(GameData::getItem(stone.item_id), Error::badData);
}

// Out of the star bag.
star_ston_info_t takeStone(Role& role, u32 key) {
    // Copied before the erase, which removes the entry that was found.
    const star_ston_info_t stone =
        required(findBy(role.spare_stars, &star_ston_info_t::star_key, key), Error::itemsLacking);
    eraseBy(role.spare_stars, &star_ston_info_t::star_key, key);
    return stone;
}

cli_user_get_star_list_out getStars(World&, Role& role) {
    return {.astrologer = astrologerOf(role), .shards = role.count(starShards), .stones = role.spare_stars};
}

// Drawing

cli_user_astrology_out astrology(World& world, Role& role, const cli_user_astrology_in& request) {
    require(request.draw_mode == DrawMode::once || request.draw_mode == DrawMode::asOftenAsItGoes,
            Error::badData);
    // The game must name the astrologer the server holds, so a stale screen is refused before any
    // silver is taken.
    require(request.astrologer == astrologerOf(role), Error::badData);
    require(hasFreeSquare(role), Error::starBagFull);

    // Reads the astrologer anew at each call. Inside a draw it is the price being paid; in the
    // loop condition, after the number has changed, it is the price of the next draw.
    const auto price = [&] { return get_astrology_cost_yxb(astrologerOf(role)); };
    cli_user_astrology_out reply;
    // The first draw is made whatever the mode. The silver limit and the test for enough silver
    // only decide whether another one follows.
    do {
        const u32 astrologer = astrologerOf(role);
        role.take(ItemId::silver, price());
        reply.silver_cost += price();

        const auto drawn = outcomeOf(
            world, required(GameData::getSwapItem(astrologerRecipes + astrologer), Error::serverFault));
        // Only drawn[0] is kept, so the recipe must yield exactly one thing, and that a star
        // stone.
        require(drawn.size() == 1 && itemClassOf(drawn[0].item_id) == ItemClass::starStone,
                Error::serverFault);
        // A new stone starts outside any seat (slot 0) at level 1.
        reply.stones.push_back(
            role.spare_stars.emplace_back(star_ston_info_t{role.newKey(), drawn[0].item_id, 0, 1}));
        reply.astrologers.push_back(astrologer);
        // With astrologer 2 the entry is 40: a roll of 39 leads to astrologer 3, a roll of 40 back
        // to 1.
        observatoryOf(role).astrologer =
            world.below(100) < handsOnPercent[astrologer - 1] ? astrologer + 1 : 1;
    } while (request.draw_mode == DrawMode::asOftenAsItGoes && hasFreeSquare(role) &&
             role.silver >= price() && reply.silver_cost + price() <= mostSilverForAllDraws);

    reply.astrologer = astrologerOf(role);
    return reply;
}

cli_user_call_astrologer_out callAstrologer(World&, Role& role) {
    // Refused when he is already there or a higher one is, so gold can't buy a step back or no
    // step.
    require(astrologerOf(role) < calledAstrologer, Error::badData);
    role.take(ItemId::gold, callAstrologerCostGold);
    observatoryOf(role).astrologer = calledAstrologer;
    return {.astrologer = calledAstrologer, .gold_cost = callAstrologerCostGold};
}

// Converting

// Answers the starlight gained.
u32 convertStone(Role& role, u32 key) {
    const star_ston_info_t stone = takeStone(role, key);
    // A shard stone counts towards starShards and still brings starlight like the others.
    if (stone.item_id == starShard) role.give(starShards, 1);
    const u32 worth = get_star_ston_worth(recordOf(stone), stone.level);
    role.give(ItemId::starExp, worth);
    return worth;
}

cli_user_transform_star_out transformStar(World&, Role& role, const cli_user_transform_star_in& request) {
    return {.exp_gain = convertStone(role, request.star_key)};
}

cli_user_auto_transform_star_out
autoTransformStars(World&, Role& role, const cli_user_auto_transform_star_in& request) {
    // A copy, because convertStone erases from role.spare_stars during the loop.
    const List<star_ston_info_t> stones = role.spare_stars;
    cli_user_auto_transform_star_out reply;
    for (const star_ston_info_t& stone : stones) {
        const bool goesAlways = stone.item_id == starDust || stone.item_id == starShard;
        // Bit 0 of the mask stands for quarty 2, so quarty 4 is looked up in bit 2. Dust and
        // shards skip the mask.
        if (goesAlways || hasBit(request.quality_mask, recordOf(stone).quarty - 2))
            reply.exp_gain += convertStone(role, stone.star_key);
    }
    // An unchanged size means that nothing matched; an empty bag ends here too.
    require(role.spare_stars.size() < stones.size(), Error::nothingToConvert);
    return reply;
}

// Wearing

void emptySeat(Role& role, worn_star_t& seat) {
    // An item_id of 0 marks an empty seat, which puts nothing into the bag. The caller sees to it
    // that there is a free square.
    if (seat.item_id != 0) role.spare_stars.push_back({seat.star_key, seat.item_id, 0, seat.level});
    seat = {};
}

cli_user_equip_star_out equipStar(World&, Role& role, const cli_user_equip_star_in& request) {
    // Seats count from 1. A slot below wornKey(0) wraps to a huge unsigned number and fails the
    // upper bound.
    const u32 number = request.slot - role.wornKey(0);
    require(number >= 1 && number <= starSeats, Error::wrongSeat);
    worn_star_t& seat = role.star_stones[number - 1];

    if (request.operation == StarOperation::takeOff) {
        require(seat.item_id != 0 && seat.star_key == request.star_key, Error::wrongSeat);
        require(hasFreeSquare(role), Error::starBagFull);
        emptySeat(role, seat);
    } else {
        require(request.operation == StarOperation::wear, Error::badData);
        role.requireLevel(get_star_seat_open_level(number));
        // Taking the new stone out first frees a square, so the old one fits even when the bag was
        // full.
        const star_ston_info_t stone = takeStone(role, request.star_key);
        require(stone.item_id != starDust && stone.item_id != starShard, Error::wrongSeat);

        // Emptied before the comparison, so a stone may replace one of its own item_type in the
        // same seat; only the other seats can clash.
        emptySeat(role, seat);
        for (const worn_star_t& other : role.star_stones)
            require(other.item_id == 0 || recordOf(other).item_type != recordOf(stone).item_type,
                    Error::sameKindOfStar);
        seat = {{stone.star_key, stone.item_id, request.slot, stone.level}};
    }
    return {.operation = request.operation, .star_key = request.star_key, .slot = request.slot};
}

cli_user_upgrade_star_out upgradeStar(World&, Role& role, const cli_user_upgrade_star_in& request) {
    worn_star_t& stone = required(findBy(role.star_stones, &star_ston_info_t::star_key, request.star_key),
                                  Error::itemsLacking);
    // A cleared seat has star_key 0, so a request for key 0 could find one.
    require(stone.item_id != 0, Error::itemsLacking);
    require(stone.level < topStarLevel, Error::topLevel);

    // Priced at the present level, before the increment: going from 3 to 4 costs what level 3
    // asks.
    const u32 cost = get_star_ston_upgrade_cost(recordOf(stone), stone.level);
    role.take(ItemId::starExp, cost);
    ++stone.level;
    return {.exp_cost = cost, .star_key = stone.star_key};
}

const Rules starStoneRules = {
    rule(Cmd::getStars, getStars),
    rule(Cmd::astrology, astrology),
    rule(Cmd::callAstrologer, callAstrologer),
    rule(Cmd::transformStar, transformStar),
    rule(Cmd::autoTransformStars, autoTransformStars),
    rule(Cmd::equipStar, equipStar),
    rule(Cmd::upgradeStar, upgradeStar),
};

} // namespace

} // namespace Server
