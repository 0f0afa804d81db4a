/*
 * Turns levels, kinds and counts into prices, rewards and the results of draws. Fixed price lists
 * are constant tables read through one lookup that answers null outside the table, and its callers
 * turn that null into a zero or empty result. Some results build on others: the selling price adds
 * up strengthening costs, a star stone's worth rests on its upgrade cost, and the training terms
 * name the type that the training draw takes. Nothing is remembered between calls; the activity
 * counters belong to the caller, and chance comes in as a function, so a draw can be repeated with
 * chosen numbers.
 */
#include "Rules/CostFormulas.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/HelpConf.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/RoleAttrConf.h"
#include "ResourcesManager/RoleNerveConfig.h"
#include "ResourcesManager/SwordAttrConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/Limits.h"
#include "Utility/Bits.h"
#include "Utility/Saturating.h"

#include <cmath>

namespace LIB_FORMULA {

namespace {

// The row for `number` of a table whose first row is for `first`; null outside it.
template <class Row, std::size_t N> const Row* rowFor(const Row (&rows)[N], u32 number, u32 first = 1) {
    // The lower bound is tested first because the subtraction is unsigned: number 0 with a first
    // row of 1 would wrap to a huge index. The pointer leads into the caller's table and is good
    // only as long as that table.
    return number >= first && number - first < N ? &rows[number - first] : nullptr;
}

struct Plot {
    int silver, heroLevel;
};

// Indexed by the plot itself, from 0, unlike the tables read through rowFor. Plots 0 to 2 cost
// nothing and ask for no level; plot 3 takes 480000 silver and level 32; from 10 on both terms are
// -1.
Plot plotTerms(u32 plot) {
    static constexpr Plot plots[] = {{0, 0},
                                     {0, 0},
                                     {0, 0},
                                     {480000, 32},
                                     {810000, 34},
                                     {1250000, 36},
                                     {1815000, 38},
                                     {2520000, 40},
                                     {3380000, 42},
                                     {5760000, 44}};
    return plot < std::size(plots) ? plots[plot] : Plot{-1, -1};
}

} // namespace

// Prices

u32 get_equipment_strengthen_cost(u32 tier, u32 strengthenLevel) {
    // The power is cut to a whole number before the flat 500 is added. Tier 1 at level 1 gives 500
    // * 1 + 500 = 1000; level 0 leaves just the 500.
    return saturatingSum(truncated<u32>(500 * std::pow(double(strengthenLevel), 1.3 + 0.04 * tier)), 500);
}

u32 cal_compose_gem_req_rune_num(u32 gemLevel) {
    // A gem of level 2 takes 1 rune and one of level 15 takes 14. The level is that of the gem to
    // be made, not of the material.
    return gemLevel >= 2 && gemLevel <= 15 ? gemLevel - 1 : 999999;
}

// Strengthening waits longer with each count: 10 for the first, 30 for the second, 50 for the
// third. Any other kind has a flat 100.
int get_cooldown_time(u32 kind, u32 count) { return kind == strengthenCooldown ? int(20 * count - 10) : 100; }

SwordCost get_sword_train_cost(u32 swordLevel, u32 stars) {
    constexpr u32 swordStone = 21104;
    // Level 0 has to be turned away before the price is worked out, since swordLevel - 1 is
    // unsigned.
    if (swordLevel < 1 || swordLevel > SwordAttrConf::swordCount || stars >= SwordAttrConf::maxLevel)
        return {};
    // Each sword level starts 20 stones above the one before, and each star adds one: level 3 with
    // 4 stars takes 20 * 2 + 4 + 1 = 45.
    return {.silver = 1, .material = {swordStone, 20 * (swordLevel - 1) + stars + 1}};
}

SwordCost get_sword_upgrade_cost(u32 swordLevel) {
    static constexpr item_unit_t fragments[] = {{21101, 15},
                                                {21101, 20},
                                                {21101, 35},
                                                {21102, 55},
                                                {21102, 90},
                                                {21102, 150},
                                                {21103, 200},
                                                {21103, 290},
                                                {21103, 390},
                                                {21103, 500},
                                                {21103, 660}};
    // The row is that of the present level, so level 1 pays 15 of item 21101 for reaching level 2.
    // Level 0 and levels past the eleventh row give an empty cost.
    const item_unit_t* needed = rowFor(fragments, swordLevel);
    return needed ? SwordCost{.material = *needed} : SwordCost{};
}

u32 get_follower_skill_upgrade_fragment_cost_count(u32 skillLevel) {
    static constexpr u32 fragments[] = {10, 20, 40, 80, 120, 160, 240, 360, 720};
    const u32* needed = rowFor(fragments, skillLevel);
    return needed ? *needed : 0;
}

u32 get_bag_cells_cost_gold(u32 capacity, u32 newCapacity) {
    u32 cost = 0;
    // Both ends are held to the range of cells for sale, so a capacity below 60 starts at cell 61.
    // From 60 to 62 costs 1 + 2 = 3 gold; a new capacity that is no larger costs 0.
    for (u32 cell = std::max(capacity, firstBag) + 1; cell <= std::min(newCapacity, largestBag); ++cell)
        cost += cell - firstBag;
    return cost;
}

// Six times its next strengthening; but no more than the piece has cost, or buying, strengthening and selling
// would make silver out of nothing.
u32 get_equipment_sell_price(const item& piece, u32 strengthenLevel) {
    const u32 tier = piece.level / 10 + 1;
    const u64 most =
        std::min<u64>(6 * u64(get_equipment_strengthen_cost(tier, strengthenLevel)), Limits::mostHeld);
    u64 spent = piece.price_buy;
    // Levels count from 1, so a piece at level 1 has cost just its purchase price. The loop ends
    // once the cap is reached, which also keeps the sum from growing without need at high levels.
    for (u32 level = 1; level < strengthenLevel && spent < most; ++level)
        spent += get_equipment_strengthen_cost(tier, level);
    return u32(std::min(most, spent));
}

u32 get_nerve_cost_gold(const RoleNerveConf_t& point, bool sure) {
    return sure && point.rate < 100 ? nerveSureCostGold : 0;
}

TrainingTerms get_train_terms(u32 kind) {
    // Columns are pills, gold, rounds and type. Kinds 3 and 4 are ten rounds of kinds 1 and 2 at
    // ten times the price.
    static constexpr TrainingTerms kinds[] = {{5, 0, 1, 1}, {5, 1, 1, 2}, {50, 0, 10, 1}, {50, 10, 10, 2}};
    const TrainingTerms* terms = rowFor(kinds, kind);
    return terms ? *terms : TrainingTerms{};
}

u32 get_astrology_cost_yxb(u32 astrologer) {
    static constexpr u32 prices[astrologerCount] = {10000, 20000, 40000, 60000, 100000};
    const u32* price = rowFor(prices, astrologer);
    return price ? *price : 0;
}

// The price of a level doubles up to the ninth, and then stays.
u32 get_star_ston_upgrade_cost(const item& stone, u32 level) {
    // Level 0 is priced as level 1. With an effect of 100, level 1 costs 100, level 3 costs 400,
    // and level 9 and above cost 25600.
    return truncated<u32>(std::ldexp(stone.effect, int(std::clamp(level, 1u, 9u)) - 1));
}

// While prices double, the steps already climbed add up to the next price less the first one. With
// base_exp 50 and effect 100, level 3 is worth 50 + 400 - 100 = 350, which is 50 + 100 + 200.
u32 get_star_ston_worth(const item& stone, u32 level) {
    return truncated<u32>(double(stone.base_exp) + get_star_ston_upgrade_cost(stone, level) - stone.effect);
}

item_unit_t get_book_decompose_gain(int quality) {
    constexpr u32 pages = 21103; // + the quality
    return quality >= 2 && quality <= 5 ? item_unit_t{pages + quality, 5} : item_unit_t{};
}

int get_expand_land_cost_yxb(u32 plot) { return plotTerms(plot).silver; }

int get_expand_land_open_level(u32 plot) { return plotTerms(plot).heroLevel; }

u32 cal_buy_hammer_cost_gold(u32 bought) { return 5 * bought + 10; }

// The first purchase costs 20, the next four 30, the five after those 40, and further ones 50.
u32 cal_buy_energy_cost_gold(u32 bought) {
    if (bought == 0) return 20;
    if (bought < 5) return 30;
    return bought < 10 ? 40 : 50;
}

// Rewards

u32 get_arena_rank_prize(int rank) {
    static constexpr u32 topTen[] = {300, 280, 265, 255, 245, 235, 230, 225, 220, 215};
    if (rank < 1) return 0;
    if (rank <= 10) return topTen[rank - 1];
    // The fraction is dropped before subtracting, and the bands are fitted so that a worse rank
    // never earns more: rank 100 gets 200, 101 gets 198, 999 gets 181, 1000 gets 170, and 9999
    // gets 81.
    if (rank <= 100) return 210 - u32(rank * 0.1);
    if (rank <= 999) return 200 - u32(rank * 0.02);
    if (rank <= 9999) return 180 - u32(rank * 0.01);
    return 80;
}

std::vector<item_unit_t> get_escore_gift(u32 heroLevel, u32 quality, u32 taken) {
    struct Cargo {
        f32 silverFactor;
        item_unit_t boxes, keys;
    };
    static constexpr Cargo cargoes[] = {{1.0f, {69001, 5}, {10092, 2}},
                                        {1.2f, {69001, 8}, {10092, 2}},
                                        {1.5f, {69002, 5}, {10094, 2}},
                                        {2.0f, {69003, 3}, {10096, 2}},
                                        {5.0f, {69003, 10}, {10098, 4}}};
    const Cargo* cargo = rowFor(cargoes, quality);
    if (!cargo) return {};

    // The flat 5000 is not multiplied: level 40 at quality 3 gives 8000 * 1.5 + 5000 = 17000.
    // Robbery does not reduce the silver.
    const u32 silver = truncated<u32>(f32(200 * heroLevel) * cargo->silverFactor + 5000);
    std::vector<item_unit_t> gifts{{ItemId::silver, silver}};
    const auto addRest = [&](item_unit_t goods, u32 robbed) {
        // Goods that are all gone are left out, so a place in the list does not tell boxes from
        // keys unless nothing was taken. With `taken` 0x010300, quality 3 keeps 2 of 5 boxes and 1
        // of 2 keys.
        if (robbed < goods.count) gifts.push_back({goods.item_id, goods.count - robbed});
    };
    addRest(cargo->boxes, bitField(taken, 8, 8));
    addRest(cargo->keys, bitField(taken, 16, 8));
    return gifts;
}

u32 getItemCount(const std::vector<auto_battle_t>& fights, u32 itemId) {
    u32 count = 0;
    for (const auto_battle_t& fight : fights) {
        for (const auto* prizes : {&fight.prizes, &fight.extra_items}) {
            for (const item_unit_t& prize : *prizes)
                if (prize.item_id == itemId) count = saturatingSum(count, prize.count);
        }
    }
    return count;
}

// The day's activity

int add_user_active_degree(u32 position, int amount, ActivityCounters& counters) {
    const DegreeItem_t* doing = GameData::pHelpConf->getDegreeItem(position);
    if (position < 1 || position > counters.size() || amount == 0 || !doing) return -1;

    u8& counter = counters[position - 1];
    // A full counter refuses even a negative amount. Past this line points is at least 1, so the
    // upper bound of the clamp below cannot fall under its lower one.
    if (counter >= doing->points) return 0;
    // The sum is made in 64 bits so that no amount overflows it. With 5 points needed, a counter
    // of 4 and an amount of 3 end at 5.
    counter = u8(std::clamp<i64>(i64(counter) + amount, 0, std::min(doing->points, UINT8_MAX)));
    return 1;
}

int user_cal_active_degree(const ActivityCounters& counters) {
    constexpr u32 scoringPositions = 20;
    int score = 0;
    for (u32 position = 1; position <= scoringPositions; ++position) {
        const DegreeItem_t* doing = GameData::pHelpConf->getDegreeItem(position);
        // A doing scores its whole max_points once its counter reaches points, and nothing before
        // that.
        if (doing && counters[position - 1] >= doing->points) score += doing->max_points;
    }
    return score;
}

// Draws

bool is_role_upgrade_force_crit(bool boosted, const Chance& below) {
    // The draw runs from 0 to 99, so the odds are exactly 85 or 25 in 100.
    return below(100) < (boosted ? 85 : 25);
}

f32 get_role_max_train_attr(u32 kind, u32 roleType, u32 level) {
    const RoleAttrConf_t* row = GameData::getRoleAttrConf(int(level), int(roleType));
    if (!row) return 0;
    const RoleMaxTrainAttr_t& most = row->maxTrain;
    // The order has to follow the attribute numbers from attrHp to attrToughness, as must the
    // gains in the training table.
    const f32 limits[] = {most.hp, most.outAttack, most.outDef, most.inAttack, most.inDef, most.toughness};
    const f32* limit = rowFor(limits, kind);
    return limit ? *limit : 0;
}

// Answers the change to add to `current`: positive, negative or 0. The limit sets only the odds
// and does not cap the result. With a limit of 0 no session gains, unless onlyGain is set or the
// type is the sure one, which gives its full gain without a draw.
int get_role_train_attr_value(
    u32 type, u32 kind, u32 current, f32 limit, bool onlyGain, const Chance& below) {
    // Below `low` percent of the limit a session always gains, from `high` on never.
    struct Training {
        f32 low, high;
        u32 lossPerMille;
        int gains[6]; // the most, by kind
    };
    static constexpr Training trainings[] = {{5, 10, 50, {10, 4, 2, 4, 2, 2}},
                                             {10, 25, 20, {16, 6, 4, 6, 4, 2}},
                                             {15, 35, 10, {24, 8, 6, 8, 6, 2}},
                                             {20, 50, 7, {32, 10, 8, 10, 8, 4}},
                                             {0, 0, 0, {32, 10, 8, 10, 8, 4}}};
    constexpr u32 riskyType = 1, sureType = 5;
    constexpr int lossTest = 50;

    const Training* training = rowFor(trainings, type);
    const int* gain = training ? rowFor(training->gains, kind) : nullptr;
    if (!gain) return 0;
    if (type == sureType) return *gain;

    const auto isBelow = [&](f32 percent) { return f32(current) < limit * percent / 100; };
    // Between the two marks 51 of the 100 draws gain. For type 2 and a limit of 1000 that is from
    // 100 up to, but not including, 250.
    if (onlyGain || isBelow(training->low) || (isBelow(training->high) && below(100) + 1 >= lossTest))
        return below(*gain) + 1;

    // At least 1, because below() needs a range to draw from. For type 1 a current value of 400
    // loses from 1 to 50 * 400 / 1000 = 20; the other types stay where they are.
    const int most = std::max(1, int(u64(training->lossPerMille) * current / 1000));
    const int loss = below(most) + 1;
    return type == riskyType ? -loss : 0;
}

} // namespace LIB_FORMULA

u32 attrcal::MissionAttribute::getMissionFirstExp(u16 level) {
    // Widened because the product outgrows 32 bits at high levels, while a tenth of it fits again.
    // Level 10 gives 55 * 70 / 10 = 385.
    return u32(u64(5 * level + 5) * (level + 60) / 10);
}

// Adds 6 for each level and 6 more: level 10 gives 385 + 66 = 451.
u32 attrcal::MissionAttribute::getMissionExp(u16 level) { return getMissionFirstExp(level) + 6 * level + 6; }
