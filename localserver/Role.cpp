/*
 * Works out a role's level, attributes and fight points from its saved fields, moves belongings in
 * and out of it, and brings it up to the present time. Giving and taking turn to the table of
 * purses first, then to stacks or to lists of single pieces. Experience goes through gainExp(),
 * which hands level rewards back to give(), so the two can call each other. Energy and daily
 * counters are settled in catchUp() and not when they are read, so it has to run before a rule
 * relies on them.
 */
#include "localserver/Role.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/HeroTitleConfig.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/RoleAttrConf.h"
#include "ResourcesManager/RoleNerveConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "Rules/HeroFormulas.h"
#include "Rules/Limits.h"
#include "Rules/MissionRules.h"
#include "UserDataEx.h"
#include "Utility/Bits.h"
#include "engine/clock.h"
#include "localserver/Rules.h"
#include "localserver/Rules/Cultivation.h"

#include <utility>

namespace Server {

namespace {

constexpr u32 firstBagKey = 10000; // above those of worn things
constexpr u32 levelRewards = 9000; // + the level: its recipe

using LIB_FORMULA::firstPassiveSlot;

// One of the player's own values but experience, and the error when it does not suffice.
struct Purse {
    u32 itemId;
    u32 cli_user_login_out::*value;
    Error lacking;
};

constexpr Purse purses[] = {
    {ItemId::silver, &Role::silver, Error::silverLacking},
    {ItemId::gold, &Role::gold, Error::goldLacking},
    {ItemId::power, &Role::power, Error::powerLacking},
    {ItemId::nerve, &Role::nerve_value, Error::nerveLacking},
    {ItemId::energy, &Role::energy, Error::energyLacking},
    {ItemId::prestige, &Role::prestige, Error::prestigeLacking},
    {ItemId::forceExp, &Role::inforce_exp, Error::itemsLacking},
    {ItemId::starExp, &Role::star_stone_exp, Error::itemsLacking},
};

const Purse* purseFor(u32 itemId) {
    const std::span all = purses;
    return findBy(all, &Purse::itemId, itemId);
}

void raise(u32& value, u32 amount) { value = Limits::changed(value, amount); }

u32 countIn(const auto& things, u32 itemId) {
    return std::ranges::count(things, itemId, [](const auto& thing) { return thing.item_id; });
}

// Erases at most `amount` matching things and lowers the caller's `amount` by as many, so that the
// next list gives up only the rest. With 2 wanted and 3 matching, two go and the third stays; the
// test for > 0 keeps the unsigned number from wrapping.
void removeFrom(auto& things, u32 itemId, u64& amount) {
    std::erase_if(things,
                  [&](const auto& thing) { return thing.item_id == itemId && amount > 0 && amount--; });
}

} // namespace

bool takesCell(u32 itemId) {
    const ItemClass kind = itemClassOf(itemId);
    return kind == ItemClass::consumable || kind == ItemClass::gem || kind == ItemClass::material;
}

u32 dateOf(u32 time) {
    const std::tm day = Clock::local(time);
    // tm_year counts from 1900 and tm_mon from 0: 100, 2 and 5 give 20000305. Later days give
    // greater numbers, so dates can be compared with <.
    return (day.tm_year + 1900) * 10000 + (day.tm_mon + 1) * 100 + day.tm_mday;
}

Role::Role() {
    map_id = 1;
    energy = max_energy = 120;
    bag_capacity = LIB_FORMULA::firstBag;
}

u32 Role::level() const { return GameData::getLV(exp); }

void Role::requireLevel(i64 least) const { require(level() >= least, Error::levelTooLow); }

u32 Role::vipLevel() const { return GameData::pVipConf->getVipLvByCostGold(buy_gold + buy_gold_spec); }

UnitBaseConf Role::unit() const {
    using namespace LIB_FORMULA;
    const RoleAttrConf_t* const base = GameData::getRoleAttrConf(level(), role_id);
    AttrArray ofGuild{};
    get_guild_skill_attrs(
        guild_id != 0 && std::ranges::max(guild_skill_bits) != 0, guild_skill_bits, ofGuild);
    const AttrArray sources[] = {base ? toAttrArray(*base) : AttrArray{},
                                 GameData::getRoleNerve(nerve_level)->totals,
                                 toAttrArray(passiveSkillAttrs(role_id, passive_levels)),
                                 lentByHelpers(followers),
                                 ofGuild};

    // Each book's share is cut to a whole number, so they count in the game's order: by slot.
    List<package_book_t> booksBySlot = books;
    std::ranges::sort(booksBySlot, {}, &package_book_t::key);

    ByAttribute<i64> attrs = {0,
                              trained_hp,
                              trained_out_attack,
                              trained_out_defence,
                              trained_in_attack,
                              trained_in_defence,
                              trained_toughness};
    for (const u32 kind : allAttributes) {
        i64& sum = attrs[kind];
        for (const AttrArray& source : sources) sum += source[kind];
        for (const package_equipment_t& piece : equipment) sum += get_equipment_attr(piece, kind);
        for (const worn_star_t& stone : star_stones) sum += get_star_ston_attr(stone, kind);
        if (sword_level > 0) sum += get_fly_sword_attr(sword_level, sword_value, sword_strengthen, kind);
        // A book is handed the sum so far and returns the new one, hence = and not +=. Moving
        // another addition behind the books could change the result.
        for (const package_book_t& book : booksBySlot) sum = calc_uniquekungfu_attr(book, kind, sum);
    }

    UnitBaseConf whole = {.unitId = role_id, .name = nickname.str(), .level = level()};
    setAttributes(whole, attrs);
    if (const auto* title = GameData::getHTFromIndex(progress.extension.active_title))
        addTitle(whole, *title);
    return whole;
}

u32 Role::fightPoints() const { return LIB_FORMULA::heroFightPoint(unit(), skill_slot_0, skills); }

// Belongings

u32 Role::count(u32 itemId) const {
    if (itemId == LIB_FORMULA::trainingPotential) return potentialOf(*this);
    if (const Purse* purse = purseFor(itemId)) return this->*purse->value;
    if (const auto* stack = findBy(stacks, &package_item_t::item_id, itemId)) return stack->count;
    return countIn(spare_equipment, itemId) + countIn(spare_books, itemId) + countIn(spare_stars, itemId);
}

void Role::give(u32 itemId, u32 amount) {
    if (itemId == ItemId::heroExp) return gainExp(amount);
    if (const Purse* purse = purseFor(itemId)) return raise(this->*purse->value, amount);
    const item* const record = GameData::getItem(itemId);
    // Without the test for 0, a gift of none would still leave an empty stack or enter a book as
    // collected.
    if (!record || amount == 0) return;

    const ItemClass kind = record->itemClass();
    // Such things do not stack: three of one sword become three entries, each with its own key.
    const auto singly = [&](auto& things, auto make) {
        for (u32 i = 0; i < amount; ++i) things.push_back(make(newKey()));
    };
    if (kind == ItemClass::equipment) {
        singly(spare_equipment, [&](u32 key) { return package_equipment_t{key, itemId, 1}; });
    } else if (kind == ItemClass::book) {
        singly(spare_books, [&](u32 key) { return package_book_t{key, itemId}; });
        collectBook(*this, itemId);
    } else if (kind == ItemClass::starStone) {
        singly(spare_stars, [&](u32 key) { return star_ston_info_t{key, itemId, 0, 1}; });
    } else if (kind == ItemClass::card && itemId < UserDataEx::firstExpCard) {
        for (u32 i = 0; i < amount; ++i) addFollower(itemId);
    } else if (auto* stack = findBy(stacks, &package_item_t::item_id, itemId)) {
        raise(stack->count, amount);
    } else {
        stacks.push_back({newKey(), itemId, std::min(amount, Limits::mostHeld)});
    }
}

void Role::give(const List<item_unit_t>& items) {
    for (const item_unit_t& gift : items) give(gift.item_id, gift.count);
}

void Role::take(u32 itemId, u64 amount) {
    const Purse* const purse = purseFor(itemId);
    // Nothing is changed before this check. `amount` has 64 bits, so a large price is compared
    // whole; once it has passed, it fits the 32-bit count, and the subtractions below cannot go
    // under 0.
    require(count(itemId) >= amount, purse ? purse->lacking : Error::itemsLacking);
    if (purse) {
        this->*purse->value -= amount;
        if (itemId == ItemId::gold) raise(cost_gold, amount);
    } else if (auto* stack = findBy(stacks, &package_item_t::item_id, itemId)) {
        stack->count -= amount;
        eraseBy(stacks, &package_item_t::count, 0u);
    } else {
        removeFrom(spare_equipment, itemId, amount);
        removeFrom(spare_books, itemId, amount);
        removeFrom(spare_stars, itemId, amount);
    }
}

// The game's window only shows these rewards: it asks for none of them.
void Role::gainExp(u32 amount) {
    const u32 before = level();
    exp += Limits::countedGain(exp, amount);
    // `last` is fixed before the first reward is given. Going from level 4 to 6 looks up recipes
    // 9005 and 9006; if a reward itself holds experience, the nested call pays for the levels
    // beyond 6, and none is paid twice.
    for (u32 reached = before + 1, last = level(); reached <= last; ++reached)
        if (const SwapItem_t* reward = GameData::getSwapItem(levelRewards + reached)) give(reward->itemsOut);
}

follower_info_t& Role::addFollower(u32 cardId) {
    collect(cardId);
    return followers.emplace_back(
        follower_info_t{.follower_id = newKey(), .item_id = cardId, .skill_level = 1});
}

void Role::collect(u32 cardId) {
    using LIB_FORMULA::atlasSetSlot, LIB_FORMULA::get_atlas_bit;
    const item* const card = GameData::getItem(cardId);
    const PartnerConf_t* const partner = card ? GameData::getPartnerConf(card->partnerID) : nullptr;
    if (!partner) return;

    bool hasAll = true;
    for (int slot = 0; slot < atlasSetSlot; ++slot) {
        const i64 bit = get_atlas_bit(partner->ID, slot);
        // The new card's bit is set before it is tested, so the card that completes a set is seen
        // to do so in this same call.
        if (std::cmp_equal(partner->item_id[slot], cardId)) setBit(atlas_collected, bit);
        hasAll = hasAll && hasBit(atlas_collected, bit);
    }
    if (hasAll) setBit(atlas_collected, get_atlas_bit(partner->ID, atlasSetSlot));
}

// last_key is saved and rises with each call, so a key does not come back after its thing is gone.
// A new role's first key is 10000, from max(0 + 1, 10000), and the next is 10001.
u32 Role::newKey() { return last_key = std::max(last_key + 1, firstBagKey); }

u32 Role::usedCells() const {
    return std::ranges::count_if(stacks, takesCell, &package_item_t::item_id) + spare_equipment.size() +
           spare_books.size();
}

// Skills

u32 Role::skillLevel(u32 skillId) const {
    // Id 1203 has slot 3, so its value is in skills[2]. An active skill is stored as id * 1000 +
    // level: 1203005 means level 5. Passive ones store the bare level.
    const u32 slot = skillId % 100;
    if (slot == 0) return skill_slot_0 % 1000;
    if (slot <= skills.size()) return skills[slot - 1] % 1000;
    // For a slot below firstPassiveSlot the unsigned difference wraps to a huge number, fails the
    // comparison and gives 0.
    return slot - firstPassiveSlot < passive_levels.size() ? passive_levels[slot - firstPassiveSlot] : 0;
}

// For an active skill newLevel has to stay below 1000, or it would spill into the id. A slot that
// none of the lists has is ignored without an error.
void Role::setSkillLevel(u32 skillId, u32 newLevel) {
    const u32 slot = skillId % 100;
    if (slot == 0) skill_slot_0 = skillId * 1000 + newLevel;
    else if (slot <= skills.size()) skills[slot - 1] = skillId * 1000 + newLevel;
    else if (slot - firstPassiveSlot < passive_levels.size())
        passive_levels[slot - firstPassiveSlot] = newLevel;
}

// Time

void Role::catchUp(World& world) {
    // What has ended is settled first, while the counters are still those of the old day. The
    // login date is moved last, as the work for newDay may still read the old one.
    Rules::mark(Occasion::request, world, *this);
    const u32 now = world.now();
    growEnergy(now);
    if (now >= forge_cools_until) forge_locked = false;

    if (progress.last_login_date < dateOf(now)) { // on the way west a day comes again
        progress.extension.energy_purchases = 0;
        elite_wins_today = 0;
        Rules::mark(Occasion::newDay, world, *this);
        progress.last_login_date = dateOf(now);
    }
}

// The periods go on while he is full, as the game's countdown does.
void Role::growEnergy(u32 now) {
    using namespace MissionRules;
    const u32 periods = (now - energy_since) / energyPeriod;
    // Energy above the maximum, as gifts can make it, is left alone; the test also keeps the
    // difference from wrapping. At 119 of 120 he gains 1 at most.
    if (energy < max_energy) energy += std::min(periods * energyPerPeriod, max_energy - energy);
    // Moves on by whole periods: after two and a half, two are counted and the half goes on
    // running.
    energy_since += periods * energyPeriod;
}

u32 Role::energyCountdown(const World& world) const {
    // Counts on growEnergy() having run for the same moment: the result then lies between 1 and a
    // whole period, while a longer delay would make it wrap.
    return energy_since + MissionRules::energyPeriod - world.now();
}

} // namespace Server
