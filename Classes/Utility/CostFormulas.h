// The rule book, second half: prices, rewards and draws. Panels show these before they ask; the server
// decides. Everything here follows from its arguments and the tables, so any thread may call it.
#pragma once

#include "Utility/Records.h"
#include "engine/random.h"

#include <functional>

struct item;

namespace LIB_FORMULA {

// Forging. The tier is the item's level / 10 + 1.
u32 get_equipment_strengthen_cost(u32 tier, u32 strengthenLevel); // silver
u32 cal_compose_gem_req_rune_num(u32 gemLevel);                   // 999999 for a level that cannot be made
constexpr u32 strengthenCooldown = 1000;
int get_cooldown_time(u32 kind, u32 count);

// The next star and the next level of a flying sword; all zero where there is none.
struct SwordCost {
    u32 silver = 0;
    item_unit_t material;
};
SwordCost get_sword_train_cost(u32 swordLevel, u32 stars);
SwordCost get_sword_upgrade_cost(u32 swordLevel);

u32 get_follower_skill_upgrade_fragment_cost_count(u32 skillLevel); // 0 at the top

// The bag. Each cell beyond the sixtieth costs one gold more than the one before.
constexpr u32 largestBag = 150;
u32 get_bag_cells_cost_gold(u32 capacity, u32 newCapacity);
u32 get_equipment_sell_price(const item& piece, u32 strengthenLevel); // silver

// The hero's training, by its kind from 1 to 4; all zero for any other.
constexpr u32 trainingPill = 100100, trainingPotential = 100101;
struct TrainingTerms {
    u32 pills = 0, gold = 0;
    u32 rounds = 0, type = 0; // of get_role_train_attr_value()
};
TrainingTerms get_train_terms(u32 kind);

// Meridians. A try that is paid for in gold as well never fails.
constexpr u32 nerveCooldown = 1001, nerveSureCostGold = 5;
constexpr u32 get_nerve_cooldown_cost_gold(u32 secondsLeft) {
    return secondsLeft / 60 + (secondsLeft % 60 != 0);
}

// Star stones. Astrologers count from 1, and so do seats.
constexpr u32 starShards = 100033; // the currency of the exchange
constexpr u32 starBagSize = 16, starSeats = 6, topStarLevel = 24;
constexpr u32 astrologerCount = 5, calledAstrologer = 4, callAstrologerCostGold = 50;
u32 get_astrology_cost_yxb(u32 astrologer); // 0 for none of the five
constexpr u32 get_star_seat_open_level(u32 seat) { return 20 + 5 * seat; }
u32 get_star_ston_worth(const item& stone, u32 level);        // the starlight that it converts into
u32 get_star_ston_upgrade_cost(const item& stone, u32 level); // likewise, for the level after this one

// What a decomposed book leaves; nothing for a quality that cannot be.
item_unit_t get_book_decompose_gain(int quality);

// Opening a plot of the farm; -1 beyond the last.
int get_expand_land_cost_yxb(u32 plot);
int get_expand_land_open_level(u32 plot);

// The next purchase, after so many today.
u32 cal_buy_hammer_cost_gold(u32 bought);
u32 cal_buy_energy_cost_gold(u32 bought);

u32 get_arena_rank_prize(int rank); // prestige; none without a rank

// Silver, then the boxes and the keys of which any are left. Bytes 1 and 2 of `taken` count those that were
// robbed. Empty for a quality outside 1 to 5.
std::vector<item_unit_t> get_escore_gift(u32 heroLevel, u32 quality, u32 taken);

// How many of an item a sweep has brought.
u32 getItemCount(const std::vector<auto_battle_t>& fights, u32 itemId);

// The day's activity: how often each doing was done. Positions count from 1, and the first twenty score.
// Adding answers 1, or 0 for a counter that is full and -1 where there is nothing to count.
using ActivityCounters = std::array<u8, 60>;
int add_user_active_degree(u32 position, int amount, ActivityCounters& counters);
int user_cal_active_degree(const ActivityCounters& counters);

// Draws a number from 0 to limit - 1. The default is for the main thread; any other hands in its own.
using Chance = std::function<i32(i32 limit)>;

bool is_role_upgrade_force_crit(bool boosted, const Chance& below = Random::below);

// Training, for the kinds of attribute from HP to toughness: how far it can go, and what one session of a
// type from 1 to 5 adds or takes.
f32 get_role_max_train_attr(u32 kind, u32 roleType, u32 level);
int get_role_train_attr_value(
    u32 type, u32 kind, u32 current, f32 limit, bool onlyGain, const Chance& below = Random::below);

} // namespace LIB_FORMULA

namespace attrcal::MissionAttribute {

u32 getMissionFirstExp(u16 level);
u32 getMissionExp(u16 level);

} // namespace attrcal::MissionAttribute
