// The two shops whose goods change: the guild's, and the merchants' secret one. Their three commands do not
// say which is meant. So a list that is asked for straight after the guild's details is the guild's, and
// buying and refreshing mean the shelf that was listed last.
#include "Network/Messages/Shop.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/GuildLevelConf.h"
#include "ResourcesManager/ItemConfig.h"
#include "localserver/Rules/Common.h"
#include "localserver/Rules/Guild.h"

namespace Server {

namespace {

RECORD(Shelf, (u32, stocked_until), (List<sell_item_t>, goods))
RECORD(Shelves, (Shelf, of_guild), (Shelf, of_merchants), (u8, at_guild))
const RoleState<Shelves> shelvesOf("shelves");

struct Ware {
    u32 itemId, count, price;
    u32 fromLevel = 0; // the guild's, or the hero's
};

// For contribution.
constexpr Ware guildWares[] = {{21001, 10, 60},
                               {10001, 3, 40},
                               {10003, 1, 100},
                               {21104, 10, 90},
                               {10082, 2, 80},
                               {21105, 5, 80},
                               {10092, 1, 60},
                               {10014, 1, 120, 2},
                               {21101, 5, 180, 2},
                               {21106, 5, 220, 3},
                               {10094, 1, 160, 3},
                               {20001, 3, 240, 4},
                               {21002, 8, 320, 5},
                               {21107, 5, 600, 6},
                               {10096, 1, 340, 7},
                               {10301, 1, 1500, 8}};

// For silver.
constexpr Ware merchantWares[] = {{21001, 10, 8000},
                                  {10001, 3, 1200},
                                  {20201, 5, 4000},
                                  {21104, 10, 9000},
                                  {10082, 2, 4500},
                                  {10092, 1, 4000},
                                  {20701, 1, 4500},
                                  {20716, 1, 4500},
                                  {20202, 5, 8000, 10},
                                  {21101, 3, 7000, 20},
                                  {20203, 5, 12000, 20},
                                  {10094, 1, 11000, 25},
                                  {20204, 5, 16000, 35},
                                  {21002, 5, 18000, 40},
                                  {20001, 3, 14000, 45},
                                  {20205, 5, 20000, 50}};

Shelf& shownShelf(Role& role) {
    Shelves& shelves = shelvesOf(role);
    return shelves.at_guild ? shelves.of_guild : shelves.of_merchants;
}

List<sell_item_t> drawWares(World& world, std::span<const Ware> wares, u32 level, std::size_t count) {
    std::vector<Ware> left;
    std::ranges::copy_if(
        wares, std::back_inserter(left), [&](const Ware& ware) { return ware.fromLevel <= level; });

    List<sell_item_t> goods;
    while (goods.size() < count && !left.empty()) {
        const auto drawn = left.begin() + world.below(left.size());
        goods.push_back({drawn->itemId, drawn->count, drawn->price});
        left.erase(drawn);
    }
    return goods;
}

u32 nextMidnight(u32 now) {
    constexpr u32 quarterHour = 15 * 60; // by which time zones differ
    u32 time = now - now % quarterHour;
    while (dateOf(time) <= dateOf(now)) time += quarterHour;
    return time;
}

void restock(World& world, Role& role) {
    constexpr u32 merchantSeconds = 2 * 3600;
    if (shelvesOf(role).at_guild) {
        const GuildLevelConf_t& level = levelOf(guildOf(world, role));
        shownShelf(role) = {nextMidnight(world.now()),
                            drawWares(world, guildWares, level.level, level.shop_product_num)};
    } else {
        shownShelf(role) = {world.now() + merchantSeconds,
                            drawWares(world, merchantWares, role.level(), secretShopGoods)};
    }
}

cli_user_get_magic_store_out getMagicStore(World& world, Role& role) {
    const auto here = world.online.find(role.user_id);
    shelvesOf(role).at_guild = here != world.online.end() && here->second.commandBefore == Cmd::getGuild;
    if (shelvesOf(role).at_guild) guildOf(world, role);

    if (world.now() >= shownShelf(role).stocked_until) restock(world, role);
    return {.refresh_seconds = shownShelf(role).stocked_until - world.now(), .goods = shownShelf(role).goods};
}

cli_user_flush_magic_store_out flushMagicStore(World& world, Role& role) {
    const u32 price = shelvesOf(role).at_guild ? guildShopRefreshGold : secretShopRefreshGold;
    role.take(ItemId::gold, price);
    restock(world, role);
    return {.gold_cost = price,
            .refresh_seconds = shownShelf(role).stocked_until - world.now(),
            .goods = shownShelf(role).goods};
}

cli_user_buy_magic_item_out
buyMagicItem(World& world, Role& role, const cli_user_buy_magic_item_in& request) {
    List<sell_item_t>& goods = shownShelf(role).goods;
    require(request.position >= 1 && request.position <= goods.size(), Error::badData);
    sell_item_t& good = goods[request.position - 1];
    require(!good.sold, Error::limitReached);
    require(request.price == good.price, Error::wrongPrice);

    if (shelvesOf(role).at_guild) {
        guildOf(world, role);
        takeContribution(role, good.price);
    } else {
        role.take(ItemId::silver, good.price);
    }
    const u32 usedBefore = role.usedCells();
    role.give(good.item_id, good.count);
    requireRoom(role, usedBefore);
    good.sold = true;
    pushBag(world, role);
    return {.item_id = good.item_id, .count = good.count, .cost = good.price};
}

const Rules shelvesRules = {
    rule(Cmd::getMagicStore, getMagicStore),
    rule(Cmd::flushMagicStore, flushMagicStore),
    rule(Cmd::buyMagicItem, buyMagicItem),
};

} // namespace

} // namespace Server
