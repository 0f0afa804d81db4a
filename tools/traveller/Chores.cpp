/*
 * Looks at the player's data and names the next thing worth doing, without changing anything or
 * keeping anything between calls. nextPanel asks the single chores in a fixed order and answers
 * with the first unlocked panel that has work. The chores of the smithy hang together:
 * upgradesInReach gives slotToUpgrade, slotToStrengthen and lack the same sorted list, and
 * strengthening steps back while an upgrade has its materials.
 */
#include "tools/traveller/Chores.h"

#include "Community/Control/PriceCheck.h"
#include "Community/MenuTag.h"
#include "Community/Skill/ValuePromote.h"
#include "Community/SubLayerManager.h"
#include "ResourcesManager/EquipUpgradeConfig.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"

using namespace LIB_FORMULA;

namespace {

const UserData& owner() { return *UserData::sharedInstance(); }

// An unknown item, which is null, counts as out of reach, so callers need no check of their own
// before they use the item.
bool isOldEnoughFor(const item* thing) {
    return thing && std::cmp_less_equal(thing->level, owner().hero->getLV());
}

struct Upgrade {
    int slot;
    u32 silver;
    std::vector<item_unit_t> materials;

    // Says nothing about the silver, which slotToUpgrade checks by itself. True when no materials
    // are asked for.
    bool hasMaterials() const { return std::ranges::all_of(materials, canPay); }
};

// Those that his level allows, the cheapest first.
std::vector<Upgrade> upgradesInReach() {
    std::vector<Upgrade> upgrades;
    if (!owner().ex->isFuncEnabled(Function::upgrading)) return upgrades;
    for (const auto& [slot, piece] : owner().hero->equipment) {
        const EquipUpgradeConf_t* const row = GameData::getEquipmentUpgradeConf(piece.item_id);
        // It is the level of the next piece that counts, not that of the worn one. Pieces without
        // a further grade drop out here.
        if (row && isOldEnoughFor(GameData::getItem(row->next_equip)))
            upgrades.push_back({slot, u32(row->money), get_upgrade_materials(*row)});
    }
    std::ranges::stable_sort(upgrades, {}, &Upgrade::silver);
    return upgrades;
}

} // namespace

std::optional<u32> Chores::pieceToWear() {
    const HeroData& hero = *owner().hero;
    for (const auto& [key, piece] : owner().bagEquips) {
        const item* const found = GameData::getItem(piece.item_id);
        if (!isOldEnoughFor(found) || (found->profession != 0 && found->profession != hero.roleId)) continue;
        // An empty slot takes any piece that fits. Otherwise the new one must be of a strictly
        // higher level, so two equal pieces are not swapped back and forth. The first better piece
        // wins, not the best.
        if (!hero.hasEquipItem(found->item_type) ||
            GameData::getItem(hero.equipment.at(found->item_type).item_id)->level < found->level)
            return piece.item_id;
    }
    return {};
}

std::optional<u32> Chores::bundleToOpen() {
    constexpr u32 firstBundle = 10104, lastBundle = 10109;
    for (u32 id = firstBundle; id <= lastBundle; ++id)
        if (owner().getItemCount(id) > 0 && isOldEnoughFor(GameData::getItem(id))) return id;
    return {};
}

std::optional<int> Chores::skillToRaise() {
    const HeroData& hero = *owner().hero;
    const auto levelOf = [&](int number) { return hero.getSKillLv(number); };
    std::optional<int> lowest;
    // Level 0 is left out, and of equal levels the smaller number stays.
    for (int number = 1; number <= 4; ++number)
        if (levelOf(number) > 0 && (!lowest || levelOf(number) < levelOf(*lowest))) lowest = number;
    // Only the lowest skill is tried; if it cannot rise, no other takes its place. Role 2 and
    // skill 3 make the id 2003.
    if (lowest && ValuePromote::canPromoteSkill(hero.roleId * 1000 + *lowest, levelOf(*lowest)))
        return lowest;
    return {};
}

std::optional<int> Chores::slotToUpgrade() {
    for (const Upgrade& upgrade : upgradesInReach())
        if (upgrade.hasMaterials() && canPay({ItemId::silver, upgrade.silver})) return upgrade.slot;
    return {};
}

std::optional<int> Chores::slotToStrengthen() {
    // Silver is left out of this test on purpose of the saving: an upgrade that lacks nothing but
    // silver holds back strengthening, which would spend it.
    if (std::ranges::any_of(upgradesInReach(), &Upgrade::hasMaterials)) return {}; // he saves up for that

    const auto& worn = owner().hero->equipment;
    const auto weakest =
        std::ranges::min_element(worn, {}, [](const auto& inSlot) { return inSlot.second.strengthen_level; });
    if (weakest == worn.end()) return {};

    const auto& [slot, piece] = *weakest;
    const u32 level = piece.strengthen_level;
    // A piece at the hero's own level has to wait: when he is at 10, one at 9 can still be
    // strengthened, one at 10 cannot.
    if (level < owner().hero->getLV() && canPay(get_strengthen_stones(level)) &&
        canPay({ItemId::silver, get_strengthen_silver(piece.item_id, level)}))
        return slot;
    return {};
}

const follower_info_t* Chores::fighter() {
    const std::vector<follower_info_t>& followers = owner().ex->followers;
    const auto found = std::ranges::find(followers, followerFights, &follower_info_t::position);
    return found == followers.end() ? nullptr : &*found;
}

std::optional<u32> Chores::teaToServe() {
    const UserDataEx& ex = *owner().ex;
    if (!fighter()) return {};

    for (u32 kind = 0; kind < ex.expCards.size(); ++kind) {
        const u32 tea = UserDataEx::firstExpCard + kind;
        // A copy, so that the feeding can be tried out without touching the real follower. A tea
        // that would lift him above the hero's level is passed over for the next kind.
        follower_info_t refreshed = *fighter();
        refreshed.exp += get_follower_feed_exp({.item_id = tea});
        if (ex.expCards[kind] > 0 && get_follower_level(refreshed) <= owner().hero->getLV()) return tea;
    }
    return {};
}

kUIMenuTag Chores::nextPanel() {
    const auto isOpen = [](kUIMenuTag panel) { return !SubLayerManager::isLocked(panel); };
    if (isOpen(MenuTag::bag) && (pieceToWear() || bundleToOpen())) return MenuTag::bag;
    if (isOpen(MenuTag::skills) && skillToRaise()) return MenuTag::skills;
    if (isOpen(MenuTag::smithy) && (slotToUpgrade() || slotToStrengthen())) return MenuTag::smithy;
    if (isOpen(MenuTag::followers) && teaToServe()) return MenuTag::followers;
    return MenuTag::none;
}

std::optional<Chores::Lack> Chores::lack() {
    // The cheapest upgrade comes first, and those with all their materials are skipped. If the
    // second material is the first one lacking, the answer is 1 + 1, so 2.
    for (const auto& [slot, silver, materials] : upgradesInReach())
        if (const auto lacking = std::ranges::find_if_not(materials, canPay); lacking != materials.end())
            return Lack{slot, 1 + int(lacking - materials.begin())};
    return {};
}
