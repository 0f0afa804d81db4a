// The rule book, second half: prices, rewards and draws. Panels show these before they ask; the server
// decides. Everything here follows from its arguments and the tables, so any thread may call it.
#pragma once

#include "Utility/Records.h"
#include "engine/random.h"

#include <algorithm>
#include <functional>
#include <map>
#include <optional>

struct EquipUpgradeConf_t;
struct PartnerConf_t;
struct PartnerSynthesisConf_t;
struct RoleNerveConf_t;

struct item;

namespace LIB_FORMULA {

// Forging. The tier is the item's level / 10 + 1.
u32 get_equipment_strengthen_cost(u32 tier, u32 strengthenLevel); // silver
u32 cal_compose_gem_req_rune_num(u32 gemLevel);                   // 999999 for a level that cannot be made
constexpr u32 strengthenCooldown = 1000;
int get_cooldown_time(u32 kind, u32 count);
constexpr u32 forgeCoolingGold = 20;

// How many a player has of an item, or of one of his own values.
using Holdings = std::function<u64(u32 itemId)>;

// One level up from this one: the whetstones, of which none are needed from level 100 on, and the silver.
constexpr u32 firstWhetstone = 21001, lastWhetstone = 21003;
item_unit_t get_strengthen_stones(u32 strengthenLevel);
u32 get_strengthen_silver(u32 itemId, u32 strengthenLevel);

// What one key does: ten levels at most, and none above the hero's own.
struct Strengthening {
    u32 levels = 0;
    std::map<u32, u64> price; // by item
};
Strengthening
get_one_key_strengthening(const package_equipment_t& piece, u32 heroLevel, const Holdings& held);

// The pattern, then up to two materials. Gold buys what is missing of them.
std::vector<item_unit_t> get_upgrade_materials(const EquipUpgradeConf_t& upgrade);
u32 getNeedGold(const std::vector<item_unit_t>& materials, const Holdings& held);

item_unit_t get_wash_price(u32 washMode);

// Into the same piece of the next series; nothing where there is none.
struct Refining {
    u32 result = 0, silver = 0;
    std::array<item_unit_t, 2> materials;
};
u32 getEquipmentSeries(u32 itemId);
std::optional<Refining> get_refining(u32 itemId);

// Gems, or whetstones, into one of the next grade; nothing for the last grade and for any other item.
constexpr u32 fusingRune = 10082;
struct Fusing {
    u32 result = 0;
    item_unit_t material, runes;
};
std::optional<Fusing> get_fusing(u32 materialId);
bool is_gem_for(u32 gemId, u32 equipmentId);

constexpr u32 blankPattern = 30626;                        // no upgrade takes it: it is for extracting
item_unit_t get_pattern_extract(u32 patternId, u32 count); // the whetstones that so many patterns give

// The next star and the next level of a flying sword; all zero where there is none.
struct SwordCost {
    u32 silver = 0;
    item_unit_t material;
};
SwordCost get_sword_train_cost(u32 swordLevel, u32 stars);
SwordCost get_sword_upgrade_cost(u32 swordLevel);
constexpr u32 getSowrdMaxLevel(u32 swordLevel) { return std::min(2 * swordLevel, 10u); } // its stars
constexpr u32 firstTemperedSword = 5; // the level from which a sword can be strengthened

// Followers
constexpr u32 mostFollowers = 100, mostFed = 6, topFollowerSkill = 10;
constexpr u32 skillNotes = 101000;
u32 get_follower_skill_upgrade_fragment_cost_count(u32 skillLevel); // 0 at the top
bool is_follower_top_quality(u32 cardId);                           // it cannot be promoted
u32 get_follower_feed_exp(const follower_info_t& food);             // a follower, or tea by its item id

// What he takes in of these foods, one after the other: no more than lifts him to the hero's level, or to his
// own top. Nothing when all of them together would lift him above the hero.
struct Feeding {
    std::size_t eaten = 0; // the first so many
    u32 exp = 0;           // his own, afterwards
};
std::optional<Feeding>
get_feeding(const follower_info_t& follower, const std::vector<follower_info_t>& foods, u32 heroLevel);

// His experience on this card with that of others who become one with him: it lifts nobody above the hero.
u32 get_united_exp(u32 cardId, u32 own, u32 others, u32 heroLevel);

// The two kinds of draw, 1 and 2. A single one is free, else it takes a tally, else gold.
struct DrawTerms {
    u32 freeADay, tally, singleGold, tenGold;
};
constexpr u32 drawKinds = 2, freeDrawWait = 10 * 60;
const DrawTerms& get_draw_terms(u32 kind);
item_unit_t
get_draw_price(u32 kind, bool ten, bool freeDrawIsDue, const Holdings& held); // free: a count of 0
constexpr u32 get_draw_cells(bool ten) { return ten ? 4 : 1; }                // that must be free in the bag

// How many wild fragments complete those held of this card; nothing when they cannot.
std::optional<u32> get_wild_fragments_needed(u32 cardId, const Holdings& held);

// What a synthesis takes beside the followers that are given for it, and whom it makes.
struct SynthesisBill {
    u32 wildFragments = 0, gold = 0;
    bool possible = true; // not with a follower too many, nor without a part that gold does not buy
    follower_info_t result;
};
SynthesisBill get_synthesis_bill(const PartnerSynthesisConf_t& row,
                                 std::vector<follower_info_t> given,
                                 u32 wildHeld,
                                 u32 heroLevel);

// The atlas has a slot for each of a partner's four cards, and one for the whole set.
constexpr int atlasSetSlot = 4;
constexpr i64 get_atlas_bit(int partnerId, int slot) {
    return (i64(partnerId) - 1001) * (atlasSetSlot + 1) + slot;
}
u32 get_atlas_award(const PartnerConf_t& partner, int slot); // as a claim names it
std::optional<int> get_atlas_slot(const PartnerConf_t& partner, u32 award);
u32 get_atlas_recipe(const PartnerConf_t& partner, int slot);

// The bag. Each cell beyond the first ones costs one gold more than the one before.
constexpr u32 firstBag = 60, largestBag = 150;
u32 get_bag_cells_cost_gold(u32 capacity, u32 newCapacity);
u32 get_equipment_sell_price(const item& piece, u32 strengthenLevel); // silver

constexpr u32 heroNameCard = 10300, guildNameCard = 10301; // each pays for another name

// The hero's training, by its kind from 1 to 4; all zero for any other.
constexpr u32 trainingPill = 100100, trainingPotential = 100101;
struct TrainingTerms {
    u32 pills = 0, gold = 0;
    u32 rounds = 0, type = 0; // of get_role_train_attr_value()
};
TrainingTerms get_train_terms(u32 kind);

// Meridians. A try that is paid for in gold as well never fails; one that cannot fail takes none.
constexpr u32 nerveCooldown = 1001, nerveSureCostGold = 5, nervePointsAPage = 8;
u32 get_nerve_cost_gold(const RoleNerveConf_t& point, bool sure);
constexpr u32 get_nerve_cooldown_cost_gold(u32 secondsLeft) {
    return secondsLeft / 60 + (secondsLeft % 60 != 0);
}

// Star stones. Astrologers count from 1, and so do seats.
constexpr u32 starShards = 100033; // the currency of the exchange
constexpr u32 starBagSize = 16, starSeats = 6, topStarLevel = 24;
constexpr u32 astrologerCount = 5, calledAstrologer = 4, callAstrologerCostGold = 50;
constexpr u32 mostSilverForAllDraws = 100'000; // at one tap
u32 get_astrology_cost_yxb(u32 astrologer);    // 0 for none of the five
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
