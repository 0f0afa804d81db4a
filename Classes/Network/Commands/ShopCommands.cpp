// The jars, the magic store, the mall and the gift boxes.
#include "Network/Messages/Shop.h"
#include "Network/Replies.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CommerceRules.h"
#include "UserDataEx.h"
#include "Utility/Saturating.h"

#include <ranges>

// Requests

int OnlineManager::getPotListToOnline() { return sendDataToOnline(Cmd::getJars); }

int OnlineManager::potUpgradeToOnline(u32 jarOption) {
    return sendDataToOnline(Cmd::upgradeJars, {.jar_option = jarOption});
}

int OnlineManager::potClickToOnline(u32 jarCode) {
    return sendDataToOnline(Cmd::breakJar, {.jar_code = jarCode});
}

int OnlineManager::userBuyHammer(u32 count) {
    // The count goes along a second time for userBuyHammerCbk, which adds that many hammers and
    // takes only the cost from the reply.
    return sendDataToOnline(Cmd::buyHammer, {.count = count}, count);
}

int OnlineManager::userGetMagicStoreToOnline() { return sendDataToOnline(Cmd::getMagicStore); }

int OnlineManager::userBuyMagicItemToOnline(u32 position, u32 price, bool atGuild) {
    // The server is not told atGuild. It is kept for the reply, where it decides whether guild
    // contribution or silver pays.
    return sendDataToOnline(Cmd::buyMagicItem, {.position = position, .price = price}, atGuild);
}

int OnlineManager::userFlushMagicStoreToOnline() { return sendDataToOnline(Cmd::flushMagicStore); }

int OnlineManager::userGetShopInfo(u32 shopKind, u32 page) {
    return sendDataToOnline(Cmd::getShop, {.shop_kind = shopKind, .page = page});
}

int OnlineManager::userBuyGoodsInShop(u32 goodsId, u32 count, const Price& price) {
    // Only the goods and their number are sent; the price waits for the reply, to say which items
    // are charged.
    return sendDataToOnline(Cmd::buyInShop, {.goods_id = goodsId, .count = count}, price);
}

int OnlineManager::userGetGiftBoxInfo(u32 boxKind) {
    return sendDataToOnline(Cmd::getGiftBoxes, {.box_kind = boxKind});
}

// The server knows one kind of box. The bonus kind only says whether the box is among those that the red dot
// counts.
int OnlineManager::userRecieveGiftBox(u32 bonusKind, u32 boxId) {
    // Kind 2 is the one that the red dot leaves out, so its reply must not lower the count of
    // boxes.
    const bool sealed = bonusKind != 2;
    return sendDataToOnline(Cmd::receiveGiftBox, {.box_kind = 1, .box_id = boxId}, sealed);
}

// Replies

static void potClickToOnlineCbk(const cli_user_break_jar_out& reply) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    // One hammer for each jar. The saturating sum keeps a count of 0 at 0, where a plain
    // subtraction would wrap round to a huge number.
    ex.hammerCount = saturatingSum(ex.hammerCount, -1);
    post("GET_POT_BONUS_NOTE", reply);
}

static void userBuyHammerCbk(const cli_user_buy_hammer_out& reply, u32 count) {
    UserDataEx::shareInstance()->hammerCount += count;
    applyCost(ItemId::gold, reply.gold_cost);
    post("BUY_HAMMER_SUCC_NOTE", reply);
}

static void userGetShopInfoCbk(const cli_user_shop_info_out& reply) {
    using namespace CommerceRules;
    if (reply.shop_kind == limitedShop) {
        // Only the first limitedOnSale goods decide, and a shorter list is taken whole. For an
        // empty one all_of is true, so the shop then counts as sold out and limitShop becomes
        // false even while the sale is open.
        const auto onSale = reply.goods | std::views::take(limitedOnSale);
        const bool allSold =
            std::ranges::all_of(onSale, [](auto& good) { return good.remaining == soldOut; });
        UserDataEx::shareInstance()->limitShop = reply.sale_is_open && !allSold;
        post("HAS_DAILY_NOTE");
    }
    post("GET_MALL_GOODS_INFO", reply);
}

static void userBuyMagicItemCbk(const cli_user_buy_magic_item_out& reply, bool atGuild) {
    u32& contribution = UserDataEx::shareInstance()->contribution;
    // Takes off no more than there is: with 30 held and a cost of 50 it ends at 0 and does not
    // wrap.
    if (atGuild) contribution -= std::min(contribution, reply.cost);
    else applyCost(ItemId::silver, reply.cost);
    post("BUY_MAGIC_ITEM_NOTE", reply);
}

static void userFlushMagicStoreCbk(const cli_user_flush_magic_store_out& reply) {
    applyCost(ItemId::gold, reply.gold_cost);
    post("FLUSH_MAGIC_STORE", reply);
}

// The request knows in what he pays, and the reply how much.
static void userBuyGoodsInShopCbk(const cli_user_shop_buy_out& reply, const Price& expected) {
    // Each item of the price is charged with the amount from the reply; the counts within expected
    // are not used.
    for (const item_unit_t& part : expected) applyCost(part.item_id, reply.price);
    // Contents are given per piece bought: 100 of an item in each of 5 pieces make 500. The
    // product is formed as a double, because 3000000 times 1000 would no longer fit into 32 bits.
    for (const item_unit_t& content : reply.contents)
        applyReward(content.item_id, truncated<i32>(double(content.count) * reply.count));
    post("BUY_ITEM_FROM_SHOP_SUCCESS", reply);
}

static void userGetGiftBoxInfoCbk(const cli_user_gift_box_info_out& reply) {
    // The list is the full truth, so its size replaces the count that single receipts have lowered
    // in the meantime.
    UserDataEx::shareInstance()->giftBoxes = u32(reply.boxes.size());
    post("HAS_DAILY_NOTE");
    post("GET_GIFT_BOX_NOTE", reply);
}

static void userRecieveGiftBoxCbk(const cli_user_gift_box_get_out& reply, bool sealed) {
    // Only a box that was counted lowers the count and refreshes the daily mark. The rewards below
    // are given for either kind, and before the event, so that listeners find them already
    // applied.
    if (sealed) {
        UserDataEx& ex = *UserDataEx::shareInstance();
        ex.giftBoxes = saturatingSum(ex.giftBoxes, -1);
        post("HAS_DAILY_NOTE");
    }
    for (const auto& [id, count] : reply.rewards) applyReward(id, count, RewardScope::battleRoles);
    post("RECIEVE_GIFT_BOX_NOTE", reply);
}

// The jar list, the jar upgrade and the magic store's list change no stored data here and go
// straight to their listeners; the others pass through a callback above first.
static const Replies shopReplies = {
    posted(Cmd::getJars, "GET_POT_LIST_NOTE", checked),
    posted(Cmd::upgradeJars, "UPGRADE_POT_NOTE", checked),
    handled(Cmd::breakJar, potClickToOnlineCbk, checked),
    handled(Cmd::buyHammer, userBuyHammerCbk, checked),
    posted(Cmd::getMagicStore, "GET_MAGIC_STORE_NOTE", checked),
    handled(Cmd::buyMagicItem, userBuyMagicItemCbk, checked),
    handled(Cmd::flushMagicStore, userFlushMagicStoreCbk, checked),
    handled(Cmd::getShop, userGetShopInfoCbk),
    handled(Cmd::buyInShop, userBuyGoodsInShopCbk),
    handled(Cmd::getGiftBoxes, userGetGiftBoxInfoCbk, checked),
    handled(Cmd::receiveGiftBox, userRecieveGiftBoxCbk),
};
