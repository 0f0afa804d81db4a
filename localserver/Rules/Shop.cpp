// The mall, with the limited shop as its third shelf. Its goods stand in assets/config/mall.xml, which only
// the server reads.
#include "Network/Messages/Shop.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CommerceRules.h"
#include "Utility/CommonUtility.h"
#include "engine/clock.h"
#include "localserver/Rules/Common.h"
#include "localserver/State.h"

namespace Server {

namespace {

using namespace CommerceRules;

struct MallContent {
    CONF_FIELDS((u32, ID, required), (u32, count, 1))
};

struct MallGood {
    CONF_FIELDS((u32, ID, required),
                (u32, shop, required),
                (Str<23>, name),
                (Str<39>, desc),
                (u32, mark),
                (u32, currency, required),
                (u32, price, required),
                (u32, discount),
                (u32, vipPrice),
                (u32, vipLevel),
                (u32, perDay),         // 0: as many as one likes
                (bool, untilMidnight), // it shows how long the day lasts
                (Elements<MallContent>, contents, optional, "ITEM"))
};

const std::vector<MallGood>& mallGoods() {
    static const std::vector<MallGood> goods = [] {
        std::vector<MallGood> read;
        loadTable("config_dat/mall.dat", false, {"the mall's goods cannot be read"}, [&](ConfReader root) {
            return std::ranges::all_of(root.children("GOODS"),
                                       [&](ConfReader row) { return row.read(read.emplace_back()); });
        });
        return read;
    }();
    return goods;
}

// Files are looked up on the thread that starts the server.
void loadMall(World&) { mallGoods(); }

RECORD(Purchase, (u32, goods_id), (u32, count))
RECORD(MallDay, (List<Purchase>, purchases))
const RoleState<MallDay> mallDayOf("mall");

u32 secondsToMidnight(const World& world) {
    return CommonUtility::GetTimeStamp(dateOf(world.now()) + 1) -
           world.now(); // the 32nd is the next month's 1st
}

// The limited shop goes through its goods two a day, and shows tomorrow's behind them.
std::vector<const MallGood*> shelfOf(const World& world, u32 shop) {
    std::vector<const MallGood*> shelf;
    for (const MallGood& good : mallGoods())
        if (good.shop == shop) shelf.push_back(&good);
    if (shop != limitedShop || shelf.size() < limitedShown) return shelf;

    const u32 dayNumber = (CommonUtility::GetTimeStamp(dateOf(world.now())) + 43200) / Clock::secondsADay;
    std::ranges::rotate(shelf, shelf.begin() + dayNumber * limitedOnSale % shelf.size());
    shelf.resize(limitedShown);
    return shelf;
}

shop_item_info_t entryFor(const World& world, const Role& role, const MallGood& good) {
    const Purchase* const today = findBy(mallDayOf(role).purchases, &Purchase::goods_id, good.ID);
    const u32 bought = today ? today->count : 0;
    shop_item_info_t entry = {.goods_id = good.ID,
                              .name = good.name,
                              .description = good.desc,
                              .mark = good.mark,
                              .currency = good.currency,
                              .price = good.price,
                              .discount_price = good.discount,
                              .vip_price = good.vipPrice,
                              .vip_level = good.vipLevel,
                              .remaining = good.perDay == 0       ? 0
                                           : bought < good.perDay ? i32(good.perDay - bought)
                                                                  : soldOut,
                              .remaining_seconds = good.untilMidnight ? secondsToMidnight(world) : 0};
    for (const MallContent& content : good.contents) entry.contents.push_back({content.ID, content.count});
    return entry;
}

cli_user_shop_info_out getShop(World& world, Role& role, const cli_user_shop_info_in& request) {
    const std::vector<const MallGood*> shelf = shelfOf(world, request.shop_kind);
    cli_user_shop_info_out reply = {request.shop_kind, std::max(request.page, 1u), u32(shelf.size())};
    for (std::size_t i = 0; i < shelf.size(); ++i)
        if (i / goodsPerPage + 1 == reply.page) reply.goods.push_back(entryFor(world, role, *shelf[i]));
    if (request.shop_kind == limitedShop) {
        reply.sale_is_open = true;
        reply.sale_seconds = secondsToMidnight(world);
    }
    return reply;
}

std::vector<const MallGood*> limitedGoodsOnSale(const World& world) {
    std::vector<const MallGood*> shelf = shelfOf(world, limitedShop);
    shelf.resize(std::min<std::size_t>(shelf.size(), limitedOnSale));
    return shelf;
}

// False when they wait in a gift box. The player's own values never do: the game has credited them.
bool deliver(World& world, Role& role, const shop_item_info_t& good, u32 count) {
    List<item_unit_t> things;
    for (const auto& [itemId, each] : good.contents) {
        if (itemId <= ItemId::starExp) role.give(itemId, each * count);
        else things.push_back({itemId, each * count});
    }

    Role laden = role;
    laden.give(things);
    if (laden.usedCells() > std::max(role.bag_capacity, role.usedCells())) {
        require(role.progress.sealed_extra < mostGiftBoxes, Error::bagFull);
        sendGiftBox(world, role, "mall", things);
        return false;
    }
    role = std::move(laden);
    pushGoods(world, role, things);
    return true;
}

cli_user_shop_buy_out buyInShop(World& world, Role& role, const cli_user_shop_buy_in& request) {
    const MallGood& row = required(findBy(mallGoods(), &MallGood::ID, request.goods_id), Error::badData);
    const shop_item_info_t good = entryFor(world, role, row);
    require(request.count >= 1 && request.count <= mostPerPurchase, Error::badData);
    require(good.remaining == 0 || std::cmp_less_equal(request.count, good.remaining), Error::limitReached);
    require(row.shop != giftShop || role.vipLevel() >= good.vip_level, Error::notOpen);
    require(row.shop != limitedShop || contains(limitedGoodsOnSale(world), &row), Error::notOpen);

    const u64 price = u64(unitPriceOf(good, role.vipLevel())) * request.count;
    role.take(itemOfCurrency(good.currency), price);

    List<Purchase>& purchases = mallDayOf(role).purchases;
    if (Purchase* const earlier = findBy(purchases, &Purchase::goods_id, row.ID))
        earlier->count += request.count;
    else purchases.push_back({row.ID, request.count});

    const bool hasFitted = deliver(world, role, good, request.count);
    return {row.ID, request.count, row.shop, u32(price), !hasFitted, good.contents};
}

void tellOfLimitedShop(World& world, Role& role, cli_user_login_ex_out& login) {
    login.limited_shop = std::ranges::any_of(limitedGoodsOnSale(world), [&](const MallGood* good) {
        return entryFor(world, role, *good).remaining != soldOut;
    });
}

void beginMallDay(World&, Role& role) { mallDayOf(role) = {}; }

const Rules shopRules = {
    rule(Cmd::getShop, getShop),
    rule(Cmd::buyInShop, buyInShop),
    atStart(loadMall),
    inLogin(tellOfLimitedShop),
    at(Occasion::newDay, beginMallDay),
};

} // namespace

} // namespace Server
