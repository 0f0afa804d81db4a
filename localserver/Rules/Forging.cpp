// Wearing and strengthening equipment, and the forge's cool-down.
#include "Network/Messages/Forging.h"
#include "Network/Messages/Cultivation.h"
#include "Network/Wearing.h"
#include "ResourcesManager/GameData.h"
#include "Utility/CostFormulas.h"
#include "localserver/Rules/Common.h"
#include "localserver/Rules/Cultivation.h"

namespace Server {

namespace {

using LIB_FORMULA::strengthenCooldown;

constexpr u32 forgeLocksAt = 30 * 60; // seconds of cool-down; it opens again when all have passed
constexpr u32 coolingPrice = 20;

package_equipment_t* findPiece(List<package_equipment_t>& pieces, u32 key) {
    return findBy(pieces, &package_equipment_t::key, key);
}

void move(List<package_equipment_t>& from, u32 key, List<package_equipment_t>& to, u32 newKey) {
    to.push_back(required(findPiece(from, key), Error::itemsLacking));
    to.back().key = newKey;
    eraseBy(from, &package_equipment_t::key, key);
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
        move(role.equipment, change.displaced_worn_key, role.spare_equipment, change.displaced_bag_key);
    }
    move(role.spare_equipment, bagKey, role.equipment, change.new_key);
    return change;
}

cli_user_change_equipment_out
changeEquipment(World& world, Role& role, const cli_user_change_equipment_in& request) {
    require(request.role_id == role.role_id && request.mode <= Wearing::buyAndOn, Error::badData);

    cli_user_change_equipment_out change;
    if (request.mode == Wearing::off) {
        require(role.usedCells() < role.bag_capacity, Error::bagFull);
        change = {.new_key = role.newKey(), .acted_key = request.key};
        move(role.equipment, request.key, role.spare_equipment, change.new_key);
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

u32 coolingSeconds(const World& world, const Role& role) {
    return role.forge_cools_until - std::min(role.forge_cools_until, world.now());
}

// One level; or, confirmed, as many as the silver and the hero's level allow.
cli_user_strengthen_equipment_out
strengthenEquipment(World& world, Role& role, const cli_user_strengthen_equipment_in& request) {
    package_equipment_t* const worn = findPiece(role.equipment, request.key);
    auto& piece = worn ? *worn : required(findPiece(role.spare_equipment, request.key), Error::itemsLacking);
    require(piece.item_id == request.item_id, Error::badData);
    require(!role.forge_locked, Error::coolingDown);
    role.requireLevel(piece.strengthen_level + 1);

    const item& thing = required(GameData::getItem(piece.item_id), Error::badData);
    const auto cost = [&] { return strengtheningCost(thing, piece.strengthen_level); };
    cli_user_strengthen_equipment_out reply;
    do {
        role.take(ItemId::silver, cost());
        reply.silver_cost += cost();
        ++reply.levels_gained;
        ++piece.strengthen_level;
    } while (request.confirmed && piece.strengthen_level < role.level() && cost() <= role.silver);

    reply.cd_seconds =
        coolingSeconds(world, role) + LIB_FORMULA::get_cooldown_time(strengthenCooldown, reply.levels_gained);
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
    require(request.gold_cost == coolingPrice, Error::wrongPrice);
    role.take(ItemId::gold, coolingPrice);
    role.forge_cools_until = 0;
    role.forge_locked = false;
    return request;
}

const Rules rules = {
    rule(Cmd::changeEquipment, changeEquipment),
    rule(Cmd::wearEquipment, wearEquipment),
    rule(Cmd::strengthenEquipment, strengthenEquipment),
    rule(Cmd::getCooldown, getCooldown),
    rule(Cmd::clearCooldown, clearCooldown),
};

} // namespace

u32 strengtheningCost(const item& thing, u32 fromLevel) {
    return LIB_FORMULA::get_equipment_strengthen_cost(thing.level / 10 + 1, fromLevel);
}

} // namespace Server
