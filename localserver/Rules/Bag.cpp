// The bag: counting, using, exchanging, buying and selling.
#include "Network/Messages/Forging.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/ItemLists.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/CostFormulas.h"
#include "Rules/Limits.h"
#include "localserver/Rules/Common.h"

namespace Server {

namespace {

// This bounds the count of a use, swap or purchase, the length of a counting request and the debug
// panel's gifts of ordinary items.
constexpr u32 mostAtOnce = 9999;
constexpr std::size_t mostOutsideTheBag = 2000; // their lists must fit into a frame

cli_user_get_package_out bagOf(const Role& role) {
    cli_user_get_package_out bag = {.used_cells = role.usedCells(),
                                    .capacity = role.bag_capacity,
                                    .equipment = role.spare_equipment,
                                    .books = role.spare_books};
    // Stacks that take no cell are left out of the reply. The rest are split in two: consumables
    // go to items, everything else to stuff.
    for (const package_item_t& stack : role.stacks)
        if (takesCell(stack.item_id))
            (itemClassOf(stack.item_id) == ItemClass::consumable ? bag.items : bag.stuff).push_back(stack);
    return bag;
}

void requireAmount(u32 count) { require(count >= 1 && count <= mostAtOnce, Error::badData); }

// Answers the gains, one entry an item.
List<package_item_t> exchange(World& world, Role& role, const SwapItem_t& recipe, u32 times) {
    // Both marks are set before the price is taken, because the checks at the end compare the
    // finished exchange with what he held at the start.
    const u32 usedBefore = role.usedCells();
    const std::size_t mostStones = std::max<std::size_t>(LIB_FORMULA::starBagSize, role.spare_stars.size());
    // The product is widened first: a price of 500,000 taken 9,999 times is 4,999,500,000, which
    // no longer fits into 32 bits.
    for (const item_unit_t& price : recipe.itemsIn) role.take(price.item_id, u64(price.count) * times);

    List<package_item_t> gains;
    // A random recipe is drawn anew for each time, so ten chests can hold different things. Equal
    // items are merged: three times 2 of an item become one entry of 6.
    for (u32 i = 0; i < times; ++i) {
        for (const item_unit_t& gain : outcomeOf(world, recipe)) {
            if (auto* entry = findBy(gains, &package_item_t::item_id, gain.item_id))
                entry->count += gain.count;
            else gains.push_back({0, gain.item_id, gain.count});
        }
    }
    // The key can be looked up only after the giving, which may be what creates the stack. A gain
    // that ends up in no stack keeps key 0.
    for (package_item_t& gain : gains) {
        role.give(gain.item_id, gain.count);
        if (const auto* stack = findBy(role.stacks, &package_item_t::item_id, gain.item_id))
            gain.key = stack->key;
    }
    // Room is checked last, so cells that the price has freed count in his favour.
    requireRoom(role, usedBefore);
    require(role.spare_stars.size() <= mostStones, Error::starBagFull);
    return gains;
}

cli_user_get_package_out getPackage(World&, Role& role) { return bagOf(role); }

cli_user_get_item_list_count_out
countItems(World&, Role& role, const cli_user_get_item_list_count_in& request) {
    require(request.item_ids.size() <= mostAtOnce, Error::badData);
    cli_user_get_item_list_count_out reply;
    // The answers keep the order of the request, and an id that is asked for twice is answered
    // twice.
    for (const u32 itemId : request.item_ids) reply.items.push_back({itemId, role.count(itemId)});
    return reply;
}

// With too few keys a chest takes none. Gold opens one or ten.
void letGoldStandInForKeys(Role& role, u32 chestId, u32 count, SwapItem_t& recipe) {
    const GameData::BoxPrice price = GameData::getOpenBoxNeedGold(chestId);
    const u32 keyId = chestId + 1;
    // On a return here the recipe still lists its keys, and exchange takes them. Otherwise gold
    // pays for the whole lot: with 9 keys, opening 10 chests costs the price of ten and leaves all
    // 9 keys.
    if (price.one == 0 || role.count(keyId) >= count || (count != 1 && count != 10)) return;
    role.take(ItemId::gold, count == 1 ? price.one : price.ten);
    std::erase_if(recipe.itemsIn, [=](const item_unit_t& taken) { return taken.item_id == keyId; });
}

cli_user_use_item_out useItem(World& world, Role& role, const cli_user_use_item_in& request) {
    requireAmount(request.count);
    const item& thing = required(GameData::getItem(request.item_id), Error::badData);
    require(thing.used, Error::badData);
    role.requireLevel(thing.level);

    // This must be a copy, unlike in swapItems, since the key may be struck from it. Striking it
    // from the table itself would drop the key for everybody.
    SwapItem_t recipe = required(GameData::getSwapItem(thing.effect), Error::badData);
    letGoldStandInForKeys(role, thing.item_id, request.count, recipe);
    // Some recipes name the used item among their own prices. Exchange takes it then, and taking
    // it here as well would charge him twice.
    if (!findBy(recipe.itemsIn, &item_unit_t::item_id, thing.item_id))
        role.take(thing.item_id, request.count);
    return {.used_item_id = thing.item_id, .gains = exchange(world, role, recipe, request.count)};
}

cli_user_swap_out swapItems(World& world, Role& role, const cli_user_swap_in& request) {
    requireAmount(request.count);
    const SwapItem_t& recipe = required(GameData::getSwapItem(request.swap_id), Error::badData);
    // Only recipes with this flag can be asked for by their number. Using an item reaches its
    // recipe without this check.
    require(recipe.cliReq, Error::notOpen);
    role.requireLevel(recipe.level);
    return {.recipe_id = recipe.ID, .gains = exchange(world, role, recipe, request.count)};
}

cli_user_buy_item_out buyItem(World&, Role& role, const cli_user_buy_item_in& request) {
    requireAmount(request.count);
    const u32 usedBefore = role.usedCells();
    const u32 cost = buyFromMerchant(role, request.item_id, request.count);
    requireRoom(role, usedBefore);
    return {.silver_cost = cost};
}

cli_user_expand_package_out expandPackage(World&, Role& role, const cli_user_expand_package_in& request) {
    require(request.capacity > role.bag_capacity, Error::badData);
    require(request.capacity <= LIB_FORMULA::largestBag, Error::largestBag);
    // The cost runs from the old capacity to the new one, so it has to be worked out before the
    // capacity is overwritten.
    const u32 cost = LIB_FORMULA::get_bag_cells_cost_gold(role.bag_capacity, request.capacity);
    role.bag_capacity = request.capacity;
    role.take(ItemId::gold, cost);
    return {.gold_cost = cost};
}

// It is not sold with gems in it.
u32 sellEquipment(Role& role, const item& thing, u32 key) {
    const auto& piece =
        required(findBy(role.spare_equipment, &package_equipment_t::key, key), Error::itemsLacking);
    // The price comes from the item that the request names, so the piece under the key must be
    // that very item.
    require(piece.item_id == thing.item_id && std::ranges::none_of(piece.gem_slots, GemSocket::holdsGem),
            Error::badData);
    // The worth is read before the erasing, after which the reference to the piece is no longer
    // valid.
    const u32 worth = LIB_FORMULA::get_equipment_sell_price(thing, piece.strengthen_level);
    eraseBy(role.spare_equipment, &package_equipment_t::key, key);
    return worth;
}

cli_user_sell_item_out sellItem(World&, Role& role, const cli_user_sell_item_in& request) {
    const item& thing = required(GameData::getItem(request.item_id), Error::badData);
    require(thing.price_sell > 0, Error::badData);
    cli_user_sell_item_out sale = {request.key, request.item_id, request.count};
    if (thing.itemClass() == ItemClass::equipment) {
        // A key stands for a single piece, so whatever count was asked for, one is sold.
        sale.count = 1;
        sale.silver_gain = sellEquipment(role, thing, request.key);
    } else {
        const auto& stack =
            required(findBy(role.stacks, &package_item_t::key, request.key), Error::itemsLacking);
        require(stack.item_id == thing.item_id && request.count > 0, Error::badData);
        role.take(thing.item_id, request.count);
        // The count has no upper bound of its own here, so the product is made in 64 bits and
        // capped before it goes into the reply.
        sale.silver_gain = std::min<u64>(u64(thing.price_sell) * request.count, Limits::mostHeld);
    }
    role.give(ItemId::silver, sale.silver_gain);
    return sale;
}

// The debug panel's wish. On a practice server, anybody may.
void cheatItem(World&, Role& role, const cli_user_cheat_item_in& request) {
    // The count may be negative, and cmp_less_equal compares it by its true value. A plain
    // comparison with an unsigned number would turn -1 into 4,294,967,295 and refuse it.
    require(request.item_id <= ItemId::starExp || std::cmp_less_equal(request.count, mostAtOnce),
            Error::badData);
    const u32 usedBefore = role.usedCells();
    // A negative count takes away, but no more than he has: -5 with 3 in the bag takes 3.
    if (request.count >= 0) role.give(request.item_id, request.count);
    else role.take(request.item_id, std::min<u64>(-i64(request.count), role.count(request.item_id)));
    requireRoom(role, usedBefore);
}

// The tables no longer have everything that an old file has.
void dropUnknown(World&, Role& role) {
    std::erase_if(role.stacks, [](const package_item_t& stack) { return !GameData::getItem(stack.item_id); });
}

const Rules bagRules = {
    at(Occasion::login, dropUnknown),
    rule(Cmd::getPackage, getPackage),
    rule(Cmd::countItems, countItems),
    rule(Cmd::useItem, useItem),
    rule(Cmd::swap, swapItems),
    rule(Cmd::buyItem, buyItem),
    rule(Cmd::expandPackage, expandPackage),
    rule(Cmd::sellItem, sellItem),
    rule(Cmd::cheatItem, cheatItem),
};

} // namespace

void requireFreeCell(const Role& role) {
    require(!isBagFull(role.usedCells(), role.bag_capacity), Error::bagFull);
}

// A bag that is exactly full has not run over: 50 of 50 cells is false, 51 is true. Battle prizes
// are handed out without a check for room, and their replies report this instead.
bool hasRunOver(const Role& role) { return role.usedCells() > role.bag_capacity; }

void requireRoom(const Role& role, u32 usedBefore) {
    // A bag that is already too full may stay so but not grow. With a capacity of 50 and 53 cells
    // used before, 53 passes and 54 is refused.
    require(role.usedCells() <= std::max(role.bag_capacity, usedBefore), Error::bagFull);
    // Here what he had before makes no difference: 1,500 followers and 501 spare stars are refused
    // even if neither number has changed.
    require(role.followers.size() + role.spare_stars.size() <= mostOutsideTheBag, Error::limitReached);
}

List<item_unit_t> outcomeOf(World& world, const SwapItem_t& recipe) {
    if (recipe.swapType != SwapItem_t::randomOutputs) return recipe.itemsOut;
    const f32 draw = world.percent();
    // One draw serves all lots, whose ranges include their start but not their end. With lots from
    // 0 to 30 and from 30 to 100, a draw of 30 picks the second. A draw that falls into no range
    // yields nothing.
    for (const RandItemUint_t& lot : recipe.randItemsOut)
        if (draw >= lot.randStart && draw < lot.randEnd) return {{lot.item_id, lot.count}};
    return {};
}

// Neither the count nor the room in the bag is checked here, so a caller has to see to both, as
// buyItem does.
u32 buyFromMerchant(Role& role, u32 itemId, u32 count) {
    const item& thing = required(GameData::getItem(itemId), Error::badData);
    const auto sellsIt = [&](const CommunitymapConf_t* town) {
        const auto* const goods = GameData::getShopItem(town->ID);
        return goods && findBy(*goods, &item_unit_t::item_id, itemId);
    };
    // The request names no town, so it is enough that one of the towns found for his level sells
    // the item. Towns without a shop are passed over.
    require(std::ranges::any_of(GameData::getCmdMapConfByLevel(role.level()), sellsIt), Error::notOpen);

    const u64 cost = u64(thing.price_buy) * count;
    role.take(ItemId::silver, cost);
    role.give(itemId, count);
    return cost;
}

void pushBag(World& world, const Role& role) { world.push(role.user_id, Cmd::getPackage, bagOf(role)); }

// Call this after the goods have been given, since it sends the role as it stands. Followers are
// not part of the bag's message, so a card among the gifts needs the second push.
void pushGoods(World& world, const Role& role, const List<item_unit_t>& gifts) {
    pushBag(world, role);
    const auto classOf = [](const item_unit_t& gift) { return itemClassOf(gift.item_id); };
    if (findBy(gifts, classOf, ItemClass::card)) pushFollowers(world, role);
}

} // namespace Server
