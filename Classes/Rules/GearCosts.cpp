// The part of CostFormulas.h that is about the smithy and the followers.
#include "ResourcesManager/EquipUpgradeConfig.h"
#include "ResourcesManager/FollowerConfig.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/PartnerSynthesisConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/CostFormulas.h"
#include "Utility/Saturating.h"

namespace LIB_FORMULA {

// Capping what is held at what is needed keeps the difference from wrapping and lets the 64-bit
// number fit: 5 needed and 7 held leaves 0 missing.
static u32 missingOf(item_unit_t needed, u64 held) {
    return needed.count - u32(std::min<u64>(needed.count, held));
}

// The smithy

item_unit_t get_strengthen_stones(u32 strengthenLevel) {
    if (strengthenLevel >= 100) return {};
    // Three steps share a whetstone and take 1, 2 and 3 of it. Level 35 is step 2, so 3 of 21001;
    // level 45 is step 3, so 1 of 21002; level 99 is step 8, so 3 of 21003, the last.
    const u32 step = std::max(strengthenLevel / 10, 1u) - 1; // the first twenty levels are one step
    return {firstWhetstone + step / 3, 1 + step % 3};
}

u32 get_strengthen_silver(u32 itemId, u32 strengthenLevel) {
    const item* const thing = GameData::getItem(itemId);
    return thing ? get_equipment_strengthen_cost(u32(thing->level) / 10 + 1, strengthenLevel) : 0;
}

// Tries one level at a time on a copy of the price and keeps the copy only if every item in it is
// held in full, so the answer is always affordable as a whole. A piece at 18 under a hero of 21
// takes levels 18, 19 and 20, which need 1 + 1 + 2 = 4 of whetstone 21001 beside the silver.
Strengthening
get_one_key_strengthening(const package_equipment_t& piece, u32 heroLevel, const Holdings& held) {
    constexpr u32 most = 10;
    Strengthening whole;
    for (u32 level = piece.strengthen_level; whole.levels < most && level < heroLevel; ++level) {
        std::map<u32, u64> price = whole.price;
        const item_unit_t stones = get_strengthen_stones(level);
        price[ItemId::silver] += get_strengthen_silver(piece.item_id, level);
        // Added to the running total, since neighbouring levels often use the same whetstone. From
        // level 100 on this adds an entry that asks for 0, which any holdings meet.
        price[stones.item_id] += stones.count;
        if (std::ranges::any_of(price, [&](const auto& part) { return part.second > held(part.first); }))
            break;
        whole = {whole.levels + 1, std::move(price)};
    }
    return whole;
}

std::vector<item_unit_t> get_upgrade_materials(const EquipUpgradeConf_t& upgrade) {
    constexpr std::size_t most = 3;
    std::vector<item_unit_t> materials{{u32(upgrade.book_id), 1}};
    // An item id of 0 marks an unused place. The limit of three counts the pattern too.
    for (const item_unit_t& material : upgrade.need)
        if (material.item_id != 0 && materials.size() < most) materials.push_back(material);
    return materials;
}

// Each missing unit costs the item's piece_gold: at 3 gold, with 5 needed and 2 held, that is 9. A
// missing item without a gold price, or without a record, adds nothing, so 0 does not prove that
// all is held.
u32 getNeedGold(const std::vector<item_unit_t>& materials, const Holdings& held) {
    u32 gold = 0;
    for (const item_unit_t& material : materials) {
        if (const item* const record = GameData::getItem(material.item_id))
            gold = saturatingSum(gold, u32(record->piece_gold) * missingOf(material, held(material.item_id)));
    }
    return gold;
}

item_unit_t get_wash_price(u32 washMode) {
    static constexpr item_unit_t byMode[] = {
        {}, {ItemId::silver, 20000}, {ItemId::gold, 10}}; // keeping is free
    // An unknown mode answers the same empty price as mode 0, so a caller cannot tell the two
    // apart by it.
    return washMode < std::size(byMode) ? byMode[washMode] : item_unit_t{};
}

// Two thousands of ids make a series: 40 and 41 give 0, 42 and 43 give 1, 44 and 45 give 2. Ids of
// 46000 and more give 3.
u32 getEquipmentSeries(u32 itemId) { return (std::clamp(itemId / 1000, 40u, 46u) - 40) / 2; }

std::optional<Refining> get_refining(u32 itemId) {
    struct Terms {
        u32 silver, count;
    };
    static constexpr Terms termsBySeries[] = {{1'000'000, 50}, {5'000'000, 200}, {10'000'000, 999}};
    static constexpr u32 soulBySlot[] = {20002, 20004, 20005, 20006, 20007, 20008, 20009, 20003};
    constexpr u32 seriesStep = 2000, lastRefinable = 45125, essence = 20001;

    // The upper bound also keeps the series at 2 or less, which the three rows of terms rely on.
    // Item 42003 would become 44003 for 5,000,000 silver and 200 of each material.
    const item* const result = itemId <= lastRefinable ? GameData::getItem(itemId + seriesStep) : nullptr;
    // The type picks the soul from the table below and counts from 1, so it has to be checked
    // before it is used as an index.
    if (!result || result->item_type < 1 || result->item_type > std::ssize(soulBySlot)) return {};
    const auto [silver, count] = termsBySeries[getEquipmentSeries(itemId)];
    return Refining{
        result->item_id, silver, {{{essence, count}, {soulBySlot[result->item_type - 1], count}}}};
}

std::optional<Fusing> get_fusing(u32 materialId) {
    // The last whetstone is left out here because there is no grade after it; it goes on to the
    // gem lookup like any other item.
    if (materialId >= firstWhetstone && materialId < lastWhetstone)
        return Fusing{materialId + 1, {materialId, 4}, {fusingRune, 2}};
    const item* const next = GameData::pItemConfig->getNextLvGem(materialId);
    if (!next) return {};
    // The runes follow the level of the gem that is made: two gems that fuse into one of level 5
    // take 4 runes.
    return Fusing{
        next->item_id, {materialId, 2}, {fusingRune, cal_compose_gem_req_rune_num(u32(next->level))}};
}

// A gem's Position lists the equipment types it fits. An unknown id on either side, or a piece
// that is not equipment, answers false.
bool is_gem_for(u32 gemId, u32 equipmentId) {
    const item *const gem = GameData::getItem(gemId), *const piece = GameData::getItem(equipmentId);
    return gem && piece && piece->itemClass() == ItemClass::equipment &&
           std::ranges::count(gem->Position, piece->item_type) > 0;
}

item_unit_t get_pattern_extract(u32 patternId, u32 count) {
    // The last two digits of a pattern's id are its yield: three of a pattern ending in 12 give
    // 36. The blank one has a yield of its own, 200.
    return {firstWhetstone, (patternId == blankPattern ? 200 : patternId % 100) * count};
}

// Followers

bool is_follower_top_quality(u32 cardId) {
    // The next quality of a card has the next id, so a missing card or one of another partner ends
    // the line. Two pairs of level and quality end it even where such a card exists.
    const item *const card = GameData::getItem(cardId), *const next = GameData::getItem(cardId + 1);
    if (!card || !next || next->partnerID != card->partnerID) return true;
    return (card->level == 1 && card->quarty == 5) || (card->level == 2 && card->quarty == 6);
}

u32 get_follower_feed_exp(const follower_info_t& food) {
    const item* const card = GameData::getItem(food.item_id);
    return saturatingSum(food.exp, card ? u32(card->startExp) : 0u);
}

// Keeps two sums: what he really eats, and what all the foods would bring. The first decides how
// many are eaten, the second whether the meal is allowed at all.
std::optional<Feeding>
get_feeding(const follower_info_t& follower, const std::vector<follower_info_t>& foods, u32 heroLevel) {
    const item* const card = GameData::getItem(follower.item_id);
    if (!card) return {};
    const u32 top = GameData::getFollowerMaxLv(card->quarty);
    const auto levelWith = [card](u32 exp) { return GameData::getFollowerLevelByExp(exp, card->quarty); };

    Feeding feeding = {.exp = follower.exp};
    u32 expWithAll = follower.exp;
    for (const follower_info_t& food : foods) {
        const u32 gain = get_follower_feed_exp(food), level = levelWith(feeding.exp);
        expWithAll = saturatingSum(expWithAll, gain);
        // Goes on instead of leaving the loop, because the later foods still count towards the
        // full sum. His experience no longer changes after the first refusal, so the eaten foods
        // stay an unbroken run from the front. The first food is allowed even at the hero's level.
        if (level >= top || (feeding.eaten > 0 && level >= heroLevel)) continue;
        feeding.exp = saturatingSum(feeding.exp, gain);
        ++feeding.eaten;
    }
    if (levelWith(expWithAll) > heroLevel) return {};
    feeding.exp = std::min(feeding.exp, GameData::pFollowerConfig->getFollowerMaxExp(card->quarty));
    return feeding;
}

u32 get_united_exp(u32 cardId, u32 own, u32 others, u32 heroLevel) {
    const item* const card = GameData::getItem(cardId);
    const u32 most = card ? GameData::pFollowerConfig->getExpAtEndOf(heroLevel, card->quarty) : 0;
    // The cap never takes away what he already has. With a cap of 1000, 900 and 300 make 1000,
    // while 1200 of his own stay 1200. For an unknown card the cap is 0 and his own is returned.
    return std::max(own, std::min(saturatingSum(own, others), most));
}

const DrawTerms& get_draw_terms(u32 kind) {
    // Ten draws cost as much as nine single ones: 360 is 9 * 40, and 1620 is 9 * 180. Any kind
    // other than 1 gets the second set.
    static constexpr DrawTerms tavern = {5, 10005, 40, 360}, heroes = {1, 10006, 180, 1620};
    return kind == 1 ? tavern : heroes;
}

item_unit_t get_draw_price(u32 kind, bool ten, bool freeDrawIsDue, const Holdings& held) {
    const DrawTerms& terms = get_draw_terms(kind);
    // Tested first, so ten draws use up neither the free one nor a tally.
    if (ten) return {ItemId::gold, terms.tenGold};
    if (freeDrawIsDue) return {ItemId::gold, 0};
    if (held(terms.tally) > 0) return {terms.tally, 1};
    return {ItemId::gold, terms.singleGold};
}

// Nobody is made of wild fragments alone, and a follower of renown of half at most.
std::optional<u32> get_wild_fragments_needed(u32 cardId, const Holdings& held) {
    const item* const card = GameData::getItem(cardId);
    if (!card || card->chipCount <= 0) return {};
    const u32 needed = u32(card->chipCount), wild = missingOf({0, needed}, held(u32(card->chip_id)));
    // With 30 needed and 18 held, 12 are wild: allowed under either limit, 29 at level 1 or 15
    // otherwise.
    const u32 mostWild = card->level == 1 ? needed - 1 : needed / 2;
    if (wild > mostWild || wild > held(wildFragment)) return {};
    return wild;
}

// Goes through the parts in order and covers each from the wild fragments or from a given
// follower; what is still missing is priced in gold. An impossible bill is still added up to the
// end, so `possible` has to be checked before its sums are used. The followers come as a copy
// because they are struck off as they are used.
SynthesisBill get_synthesis_bill(const PartnerSynthesisConf_t& row,
                                 std::vector<follower_info_t> given,
                                 u32 wildHeld,
                                 u32 heroLevel) {
    constexpr int lastPlainQuality = 3; // a finer follower takes over the skill of his first part
    const item* const card = GameData::getItem(u32(row.ID));
    SynthesisBill bill{.possible = card != nullptr, .result = {.item_id = u32(row.ID), .skill_level = 1}};

    for (const item_unit_t& part : row.parts) {
        u32 missing = part.count;
        const auto follower = std::ranges::find(given, part.item_id, &follower_info_t::item_id);
        if (part.item_id == wildFragment) {
            // Cannot wrap, since no part takes more than what the earlier ones left.
            missing = missingOf(part, wildHeld - bill.wildFragments);
            bill.wildFragments += part.count - missing;
        } else if (missing > 0 && follower != given.end()) {
            missing = 0;
            bill.result.exp = get_united_exp(bill.result.item_id, bill.result.exp, follower->exp, heroLevel);
            if (&part == &row.parts.front() && card && card->quarty > lastPlainQuality)
                bill.result.skill_level = std::max<u8>(follower->skill_level, 1);
            // Struck off so that he cannot fill a second part, and only after his experience and
            // skill were read, since erasing ends the iterator.
            given.erase(follower);
        }
        const u32 gold = GameData::getPartnerSynthesisPartNeedGold(part.item_id, missing);
        bill.gold += gold;
        // A price of 0 for something missing means that gold cannot buy it.
        if (missing > 0 && gold == 0) bill.possible = false;
    }
    if (!given.empty()) bill.possible = false;
    return bill;
}

u32 get_atlas_award(const PartnerConf_t& partner, int slot) {
    constexpr u32 wholeSet = 10;
    // At level 0 the four cards claim 2 to 5, and at level 1 they claim 3 to 6.
    return slot == atlasSetSlot ? wholeSet : u32(slot + partner.level + 2);
}

std::optional<int> get_atlas_slot(const PartnerConf_t& partner, u32 award) {
    // Searches with the forward rule rather than reversing the sum, so the two cannot drift apart.
    // An award that matches no slot gives nothing.
    for (int slot = 0; slot <= atlasSetSlot; ++slot)
        if (get_atlas_award(partner, slot) == award) return slot;
    return {};
}

u32 get_atlas_recipe(const PartnerConf_t& partner, int slot) {
    const bool isRenowned = partner.level != 0;
    if (slot == atlasSetSlot) return isRenowned ? 20020 : 20019;
    // Slots 0 to 3 give 20011 to 20014, or 20015 to 20018 for the renowned; the whole set has ids
    // of its own after these.
    return u32((isRenowned ? 20015 : 20011) + slot);
}

} // namespace LIB_FORMULA
