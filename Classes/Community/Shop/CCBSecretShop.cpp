// What a merchant keeps under his counter: six goods for silver, each to be had once. They change by
// themselves, or for gold.
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTips.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Shop.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Utility/LocalLanguage.h"

namespace {

// One good on the shelf. It knows neither its slot nor the server: the buy button just calls
// onSell, which showGoods binds to the slot.
class CCBGoodsItem : public LayoutPanel<CCBGoodsItem, Node> {
public:
    static constexpr auto layoutFile = "Shop/GoodsItem.ccbi";

    Callback<> onSell;

    void setItem(const sell_item_t& good) {
        BtnItem->onTap = {this, [good](Self*, Node* icon) {
                              QzTips::showItemTip(good.item_id, good.price, good.count, icon, true);
                          }};
        BtnItem->setItem(good.item_id, good.count);
        LblMoney->text = std::to_string(good.price);
        // The button and the sold sign exclude each other, so a sold good can't be tapped for
        // purchase.
        BtnBuy->visible = !good.sold;
        Sold->visible = good.sold;
    }

private:
    CCB_NODES(ItemView, BtnItem)
    CCB_NODES(Label, LblMoney)
    CCB_NODES(Node, BtnBuy, Sold)
    CCB_SELECTORS(onBuy)

    void onBuy() { onSell(); }
};

// Offers come by two ways, onOffer for the regular request and onFlushed for a refresh paid in
// gold, and both end in showOffer. That stores the goods, rebuilds the shelf and restarts the
// countdown, whose end asks for the next offer.
class CCBSecretShop : public LayoutPanel<CCBSecretShop, GrayLayer> {
public:
    static constexpr auto layoutFile = "Shop/SecretShop.ccbi";

private:
    CCB_NODES(ListBox, Shelf)
    CCB_NODES(CountdownLabel, LblRefreshTime)
    CCB_SELECTORS(onRefresh)
    CCB_OBSERVE("GET_MAGIC_STORE_NOTE", onOffer)
    CCB_RENEW(askForOffer())

    void loadLayer() override { touch(-20, -50); }

    // Straight after a guild's details, the same request would mean the guild's shop.
    void askForOffer() {
        // Goes out first so that the player's own attributes, and not a guild's details, are what
        // the shop request follows.
        OnlineManager::sharedManager()->getUserAttrToOnline();
        OnlineManager::sharedManager()->userGetMagicStoreToOnline();
    }

    void onOffer(const cli_user_get_magic_store_out* offer) {
        if (offer) showOffer(offer->refresh_seconds, offer->goods);
    }

    void showOffer(u32 seconds, std::vector<sell_item_t> offered) {
        goods = std::move(offered);
        // Cuts off surplus goods; a shorter offer keeps its size and is not padded.
        goods.resize(std::min<std::size_t>(goods.size(), secretShopGoods));
        showGoods();
        // Only a running time gets the callback. With 0 seconds no new request is tied to the
        // label, so a reply of 0 can't set off another one straight away.
        if (seconds > 0) LblRefreshTime->start(seconds, {this, &Self::askForOffer});
        else LblRefreshTime->start(0);
    }

    void showGoods() {
        std::vector<Node*> cells;
        for (std::size_t slot = 0; slot < goods.size(); ++slot) {
            // A good without an item record gets no cell but keeps its slot. If goods[1] is
            // skipped, goods[2] stands second on the shelf and still sells as slot 2.
            CCBGoodsItem* const cell =
                GameData::getItem(goods[slot].item_id) ? CCBGoodsItem::create() : nullptr;
            if (!cell) continue;
            cell->setItem(goods[slot]);
            cell->onSell = {this, [slot](Self* self) { self->onSell(slot); }};
            cells.push_back(cell);
        }
        Shelf->setCells(std::move(cells));
    }

    void onSell(std::size_t slot) {
        const u32 price = goods[slot].price;
        if (!checkPrice({ItemId::silver, price}, "CCBSecretShop_tip_2")) return;
        const auto onBought = [slot](Self* self) {
            showLocalTip("CCBSecretShop_tip_1");
            // The answer comes later, when the list may have been replaced by a shorter one, so
            // the slot is tested again.
            if (slot < self->goods.size()) self->goods[slot].sold = true;
            self->showGoods();
        };
        // The server counts slots from 1: the first good, slot 0 here, is sent as 1. The price
        // sent is the one that was checked.
        buying.send([=] { return OnlineManager::sharedManager()->userBuyMagicItemToOnline(slot + 1, price); },
                    {this, onBought});
    }

    // The purse is tested before the question, so a player without enough gold gets the tip and is
    // not asked.
    void onRefresh() {
        constexpr int reminder = 9;
        if (!canPay({ItemId::gold, secretShopRefreshGold})) return showLocalTip("CCBSecretShop_tip_3");
        QzTopLayer::getInstance()->showRemindMsgBox(
            reminder,
            LocalLanguage::formatLocalString("CCBSecretShop_tip_4", secretShopRefreshGold),
            {this, &Self::flush});
    }

    void flush() {
        flushing.send([] { return OnlineManager::sharedManager()->userFlushMagicStoreToOnline(); },
                      {this, &Self::onFlushed});
    }

    // The answer to a refresh already holds the new goods and time, so no further request is
    // needed.
    void onFlushed(const Payload& news) {
        const auto& offer = *news.as<cli_user_flush_magic_store_out>();
        showOffer(offer.refresh_seconds, offer.goods);
    }

    // The index is the slot that the server knows, so the list must not be sorted or thinned out.
    std::vector<sell_item_t> goods;
    PendingRequest buying{Cmd::buyMagicItem, "BUY_MAGIC_ITEM_NOTE"};
    PendingRequest flushing{Cmd::flushMagicStore, "FLUSH_MAGIC_STORE"};
};

} // namespace

CCB_PANEL(CCBSecretShop)
