// Wearing equipment, and all that the smith does to it.
#include "Network/Messages/Forging.h"
#include "Network/Messages/Cultivation.h"
#include "Network/Wearing.h"
#include "ResourcesManager/EquipUpgradeConfig.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/AttributeFormulas.h"
#include "localserver/Rules/Cultivation.h"
#include "localserver/Rules/Holdings.h"
#include "localserver/State.h"

namespace Server {

namespace {

using namespace LIB_FORMULA;

constexpr u32 forgeLocksAt = 30 * 60; // seconds of cool-down; it opens again when all have passed

// Pieces as they would be, were their last wash kept. The game offers the last that it has heard of, and the
// replies to those after it may be lost.
constexpr std::size_t mostWashed = 10;
const RoleState<List<package_equipment_t>> washedOf("washed_pieces");

package_equipment_t* findPiece(List<package_equipment_t>& pieces, u32 key) {
    return findBy(pieces, &package_equipment_t::key, key);
}

// A wash that waits for his word goes with its piece.
void move(Role& role, List<package_equipment_t>& from, u32 key, List<package_equipment_t>& to, u32 newKey) {
    to.push_back(required(findPiece(from, key), Error::itemsLacking));
    to.back().key = newKey;
    eraseBy(from, &package_equipment_t::key, key);
    if (package_equipment_t* const washed = findPiece(washedOf(role), key)) washed->key = newKey;
}

cli_user_change_equipment_out wear(Role& role, u32 bagKey) {
    const package_equipment_t& piece = required(findPiece(role.spare_equipment, bagKey), Error::itemsLacking);
    const item& thing = required(GameData::getItem(piece.item_id), Error::badData);
    require(thing.profession == 0 || std::cmp_equal(thing.profession, role.role_id), Error::wrongProfession);
    role.requireLevel(thing.level);

    cli_user_change_equipment_out change = {.new_key = role.wornKey(thing.item_type), .acted_key = bagKey};
    if (findPiece(role.equipment, change.new_key)) {
        change.displaced_worn_key = change.new_key;
        change.displaced_bag_key = role.newKey();
        move(role, role.equipment, change.displaced_worn_key, role.spare_equipment, change.displaced_bag_key);
    }
    move(role, role.spare_equipment, bagKey, role.equipment, change.new_key);
    return change;
}

cli_user_change_equipment_out
changeEquipment(World& world, Role& role, const cli_user_change_equipment_in& request) {
    require(request.role_id == role.role_id && request.mode <= Wearing::buyAndOn, Error::badData);

    cli_user_change_equipment_out change;
    if (request.mode == Wearing::off) {
        requireFreeCell(role);
        change = {.new_key = role.newKey(), .acted_key = request.key};
        move(role, role.equipment, request.key, role.spare_equipment, change.new_key);
    } else if (request.mode == Wearing::on) {
        change = wear(role, request.key);
    } else {
        require(itemClassOf(request.item_id) == ItemClass::equipment, Error::badData);
        const u32 usedBefore = role.usedCells();
        buyFromMerchant(role, request.item_id, 1);
        change = wear(role, role.spare_equipment.back().key);
        requireRoom(role, usedBefore);
        change.pieces = {role.equipment.back()};
        if (change.displaced_bag_key != 0) pushBag(world, role);
    }
    change.mode = request.mode;
    change.role_id = role.role_id;
    return change;
}

// The tutorial names only the item.
cli_user_train_equipment_out
wearEquipment(World& world, Role& role, const cli_user_wear_equipment_in& request) {
    if (const auto* worn = findBy(role.equipment, &package_equipment_t::item_id, request.item_id))
        return {*worn};
    const auto* const spare = findBy(role.spare_equipment, &package_equipment_t::item_id, request.item_id);
    wear(role, required(spare, Error::itemsLacking).key);
    pushBag(world, role);
    return {role.equipment.back()};
}

// The forge

package_equipment_t& namedPiece(Role& role, u32 key, u32 itemId) {
    package_equipment_t* const worn = findPiece(role.equipment, key);
    auto& piece = worn ? *worn : required(findPiece(role.spare_equipment, key), Error::itemsLacking);
    require(piece.item_id == itemId, Error::badData);
    return piece;
}

u32 coolingSeconds(const World& world, const Role& role) {
    return role.forge_cools_until - std::min(role.forge_cools_until, world.now());
}

// One level; or, with one key, as many as the game's popup has offered.
cli_user_strengthen_equipment_out
strengthenEquipment(World& world, Role& role, const cli_user_strengthen_equipment_in& request) {
    package_equipment_t& piece = namedPiece(role, request.key, request.item_id);
    require(!role.forge_locked, Error::coolingDown);
    role.requireLevel(piece.strengthen_level + 1);

    const u32 reach =
        request.one_key ? get_one_key_strengthening(piece, role.level(), holdingsOf(role)).levels : 1;
    cli_user_strengthen_equipment_out reply = {.levels_gained = std::max(reach, 1u)};
    for (u32 i = 0; i < reply.levels_gained; ++i, ++piece.strengthen_level) {
        const u32 silver = get_strengthen_silver(piece.item_id, piece.strengthen_level);
        role.take(ItemId::silver, silver);
        pay(role, get_strengthen_stones(piece.strengthen_level));
        reply.silver_cost += silver;
    }

    reply.cd_seconds =
        coolingSeconds(world, role) + get_cooldown_time(strengthenCooldown, reply.levels_gained);
    role.forge_cools_until = world.now() + reply.cd_seconds;
    reply.cd_locked = role.forge_locked = reply.cd_seconds >= forgeLocksAt;
    return reply;
}

cli_user_get_cooldown_out getCooldown(World& world, Role& role, const cli_user_get_cooldown_in& request) {
    if (request.kind == LIB_FORMULA::nerveCooldown) return nerveRest(world, role);
    if (request.kind != strengthenCooldown) return {.kind = request.kind};
    return {.kind = request.kind, .cd_seconds = coolingSeconds(world, role), .cd_locked = role.forge_locked};
}

cli_user_clear_cooldown_in
clearCooldown(World& world, Role& role, const cli_user_clear_cooldown_in& request) {
    if (request.kind == LIB_FORMULA::nerveCooldown) return endNerveRest(world, role, request.gold_cost);
    if (request.kind != strengthenCooldown || coolingSeconds(world, role) == 0) return {.kind = request.kind};
    require(request.gold_cost == forgeCoolingGold, Error::wrongPrice);
    role.take(ItemId::gold, forgeCoolingGold);
    role.forge_cools_until = 0;
    role.forge_locked = false;
    return request;
}

cli_user_upgrade_equipment_out
upgradeEquipment(World&, Role& role, const cli_user_upgrade_equipment_in& request) {
    package_equipment_t& piece = namedPiece(role, request.key, request.item_id);
    const auto& upgrade = required(GameData::getEquipmentUpgradeConf(piece.item_id), Error::topLevel);
    role.requireLevel(required(GameData::getItem(upgrade.next_equip), Error::topLevel).level);

    const std::vector<item_unit_t> materials = get_upgrade_materials(upgrade);
    require(request.gold_cost == getNeedGold(materials, holdingsOf(role)), Error::wrongPrice);
    role.take(ItemId::silver, upgrade.money);
    role.take(ItemId::gold, request.gold_cost);
    for (const auto& [itemId, count] : materials) role.take(itemId, std::min(count, role.count(itemId)));

    piece.item_id = upgrade.next_equip;
    return {request.gold_cost, piece.key, piece.item_id, piece.strengthen_level};
}

cli_user_convert_equipment_out
convertEquipment(World&, Role& role, const cli_user_convert_equipment_in& request) {
    package_equipment_t& piece = namedPiece(role, request.key, request.item_id);
    const std::optional<Refining> refining = get_refining(piece.item_id);
    require(refining.has_value(), Error::topLevel);
    role.take(ItemId::silver, refining->silver);
    for (const item_unit_t& material : refining->materials) pay(role, material);

    piece.item_id = refining->result;
    return {.new_key = piece.key, .new_item_id = piece.item_id, .silver_cost = refining->silver};
}

void drawKindsOfAttribute(World& world, package_equipment_t& piece) {
    std::vector<u32> kinds(std::begin(allAttributes), std::end(allAttributes));
    piece.attach_attrs = {};
    for (int i = 0; i < get_equipment_train_attr_count(piece.item_id); ++i) {
        const auto drawn = kinds.begin() + world.below(kinds.size());
        piece.attach_attrs[i].attr_kind = *drawn;
        kinds.erase(drawn);
    }
}

// Silver draws kinds and values, gold the values alone. Neither counts until the player keeps it.
cli_user_train_equipment_out
washEquipment(World& world, Role& role, const cli_user_train_equipment_in& request) {
    require(request.mode <= WashMode::forGold, Error::badData);
    package_equipment_t& piece = namedPiece(role, request.key, request.item_id);
    List<package_equipment_t>& results = washedOf(role);
    if (request.mode == WashMode::keep) {
        piece.attach_attrs = required(findPiece(results, piece.key), Error::badData).attach_attrs;
        eraseBy(results, &package_equipment_t::key, piece.key);
        return {piece};
    }

    payForReply(role, {get_wash_price(request.mode)});
    package_equipment_t washed = piece;
    if (request.mode == WashMode::forSilver) drawKindsOfAttribute(world, washed);
    require(washed.attach_attrs[0].attr_kind != attrNone, Error::badData);
    for (auto& [kind, value] : washed.attach_attrs)
        if (kind != attrNone) value = 1 + world.below(get_equipment_train_max_attr(piece.item_id, kind));
    eraseBy(results, &package_equipment_t::key, piece.key);
    appendAtMost(results, washed, mostWashed);
    return {washed};
}

// Gems and whetstones

cli_user_inlay_gem_in inlayGem(World&, Role& role, const cli_user_inlay_gem_in& request) {
    package_equipment_t& piece = namedPiece(role, request.key, request.item_id);
    require(request.mode <= InlayMode::takeAllOut && request.slot < piece.gem_slots.size(), Error::badData);
    const u32 usedBefore = role.usedCells();
    const auto takeOut = [&](u32& socket) { role.give(std::exchange(socket, GemSocket::emptied), 1); };

    u32& named = piece.gem_slots[request.slot];
    if (request.mode == InlayMode::inlay) {
        require(GemSocket::isEmpty(named) && is_gem_for(request.gem_id, piece.item_id), Error::badData);
        role.take(request.gem_id, 1);
        named = request.gem_id;
    } else if (request.mode == InlayMode::takeOut) {
        require(GemSocket::holdsGem(named) && named == request.gem_id, Error::badData);
        takeOut(named);
    } else {
        require(std::ranges::any_of(piece.gem_slots, GemSocket::holdsGem), Error::badData);
        for (u32& socket : piece.gem_slots)
            if (GemSocket::holdsGem(socket)) takeOut(socket);
    }
    requireRoom(role, usedBefore);
    return request;
}

// As often as it can be paid, up to `most` times; once at least.
void fuse(Role& role, u32 resultId, u32 most) {
    const item* const lesserGem = GameData::pItemConfig->getPreLvGem(resultId);
    const std::optional<Fusing> fusing = get_fusing(lesserGem ? lesserGem->item_id : resultId - 1);
    require(fusing && fusing->result == resultId, Error::badData);

    const u32 usedBefore = role.usedCells();
    const auto timesPaid = [&](item_unit_t price) { return role.count(price.item_id) / price.count; };
    const u32 times = std::clamp(std::min(timesPaid(fusing->material), timesPaid(fusing->runes)), 1u, most);
    for (const item_unit_t& price : {fusing->material, fusing->runes})
        role.take(price.item_id, price.count * times);
    role.give(resultId, times);
    requireRoom(role, usedBefore);
}

cli_user_compose_gem_out composeGem(World&, Role& role, const cli_user_compose_gem_in& request) {
    fuse(role, request.gem_id, 1);
    return {};
}

cli_user_compose_gem_once_out
composeAllGems(World&, Role& role, const cli_user_compose_gem_once_in& request) {
    fuse(role, request.gem_id, UINT32_MAX);
    return {};
}

cli_user_extract_book_out extractPatterns(World&, Role& role, const cli_user_extract_book_in& request) {
    require(request.mode <= ExtractMode::everything, Error::badData);
    const auto isPattern = [](u32 itemId) { return itemClassOf(itemId) == ItemClass::material; };
    List<item_unit_t> patterns;
    if (request.mode == ExtractMode::chosen) {
        require(isPattern(request.pattern_id) && request.count > 0, Error::badData);
        patterns.push_back({request.pattern_id, request.count});
    } else {
        for (const package_item_t& stack : role.stacks)
            if (isPattern(stack.item_id)) patterns.push_back({stack.item_id, stack.count});
        require(!patterns.empty(), Error::itemsLacking);
    }

    const u32 usedBefore = role.usedCells();
    cli_user_extract_book_out reply = {.item_id = firstWhetstone};
    for (const item_unit_t& stack : patterns) {
        pay(role, stack);
        reply.count += get_pattern_extract(stack.item_id, stack.count).count;
    }
    role.give(reply.item_id, reply.count);
    requireRoom(role, usedBefore);
    return reply;
}

const Rules forgingRules = {
    rule(Cmd::changeEquipment, changeEquipment),
    rule(Cmd::wearEquipment, wearEquipment),
    rule(Cmd::strengthenEquipment, strengthenEquipment),
    rule(Cmd::getCooldown, getCooldown),
    rule(Cmd::clearCooldown, clearCooldown),
    rule(Cmd::upgradeEquipment, upgradeEquipment),
    rule(Cmd::convertEquipment, convertEquipment),
    rule(Cmd::washEquipment, washEquipment),
    rule(Cmd::inlayGem, inlayGem),
    rule(Cmd::composeGem, composeGem),
    rule(Cmd::composeAllGems, composeAllGems),
    rule(Cmd::extractBook, extractPatterns),
};

} // namespace

} // namespace Server
