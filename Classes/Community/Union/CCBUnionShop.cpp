// The guild's shop: goods for contribution, each to be had once. New ones come by themselves, or sooner for
// gold.
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTips.h"
#include "Community/MenuTag.h"
#include "Community/Union/GuildWindow.h"
#include "Controlls/QzGroup.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Shop.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

namespace {

// Sells the guild's goods for contribution and renews them for gold. The answers to a listing and
// to a refresh both end in takeGoods, which stores the list, restarts the countdown and has
// showGoods rebuild the cells. The tag of a cell's button is the index into goods, and this alone
// links the chosen button to its good, so the cells must be rebuilt whenever goods changes. A
// purchase sends that place, and onBought marks the good there as sold.
class UnionShopCell : public LayoutPanel<UnionShopCell, Node> {
public:
    static constexpr auto layoutFile = "Union/UnionShopCell.ccbi";

    // Answers the button by which it is chosen.
    QzSelectButton* show(const sell_item_t& good) {
        Good->price = QzTips::noPrice;
        Good->setItem(good.item_id, good.count);
        // The item must be known, for the result is used unchecked; showGoods makes no cell for a
        // good whose item is not in the tables.
        LblName->text = GameData::getItem(good.item_id)->item_name;
        LblPrice->text = std::to_string(good.price);
        SoldOut->visible = good.sold;
        // What is cut off on the left is taken from the width too, so the area still ends at the
        // cell's right edge: a cell 500 wide answers from 100 to 500.
        Button->setTouchRect(
            {100, 0, getContentSize().width - 100, getContentSize().height}); // the icon has its tip
        return Button;
    }

private:
    CCB_NODES(QzSelectButton, Button)
    CCB_NODES(ItemView, Good)
    CCB_NODES(Label, LblName, LblPrice)
    CCB_NODES(Node, SoldOut)
};

class CCBUnionShop : public LayoutPanel<CCBUnionShop, GuildWindow> {
public:
    static constexpr auto layoutFile = "Union/CCBUnionShop.ccbi";

private:
    CCB_NODES(ListBox, Goods)
    CCB_NODES(Label, lblDonation, lblLevel)
    CCB_NODES(CountdownLabel, lblTime)
    CCB_NODES(ControlButton, btnRefresh, btnBuy)
    CCB_SELECTORS(onBuy, onRefresh, onDonate)
    CCB_OBSERVE("GET_UNION_DETAIL_OK", showStanding)
    CCB_RENEW(showStanding(); fetchGoods())

    void loadLayer() override {
        GuildWindow::loadLayer();
        // The same constant is checked against the player's gold in onRefresh, so title and price
        // cannot drift apart.
        btnRefresh->setTitle(LocalLanguage::formatLocalString("str_x_gold_refresh", guildShopRefreshGold));
    }
    void showStanding();

    void fetchGoods();
    void onRefresh();
    // Both are locked together while a list is on its way, because a purchase names a place, and
    // in the new list another good may stand there.
    void setButtonsEnabled(bool enabled) { btnRefresh->enabled = btnBuy->enabled = enabled; }
    void giveButtonsBack() { setButtonsEnabled(true); }
    void takeGoods(const List<sell_item_t>& stocked, u32 secondsLeft);
    void showGoods(int chosen);

    void onBuy();
    void onBought(int place);
    void onDonate() { GuildViews::open(MenuTag::guildDonations); }

    UserDataEx& ex = *UserDataEx::shareInstance();
    OnlineManager& online = *OnlineManager::sharedManager();
    List<sell_item_t> goods;
    Ref<QzGroup> choice = QzGroup::create(); // its buttons' tags are their places among the goods
    PendingRequest listing{Cmd::getMagicStore, "GET_MAGIC_STORE_NOTE"};
    PendingRequest refreshing{Cmd::flushMagicStore, "FLUSH_MAGIC_STORE"};
    PendingRequest buying{Cmd::buyMagicItem, "BUY_MAGIC_ITEM_NOTE"};
};

void CCBUnionShop::showStanding() {
    lblLevel->text = std::to_string(ex.getUnionLevel());
    lblDonation->text = std::to_string(ex.contribution);
}

// The goods

// The merchants' secret shop has the same command. It is the guild's that is meant right after its details.
void CCBUnionShop::fetchGoods() {
    const auto onListed = [](Self* self, const Payload& news) {
        const auto& shelf = *news.as<cli_user_get_magic_store_out>();
        self->takeGoods(shelf.goods, shelf.refresh_seconds);
    };
    // The order of the two calls matters, as the server tells the shops apart by it. Only the
    // second call's result is handed to send.
    const auto ask = [this] {
        online.userGetUnionDetailInfoWithUnionId();
        return online.userGetMagicStoreToOnline();
    };
    // Locked only if the request was really sent; otherwise no answer would come to unlock the
    // buttons. An answer unlocks them in takeGoods.
    if (listing.send(ask, {this, onListed}, {this, &Self::giveButtonsBack})) setButtonsEnabled(false);
}

void CCBUnionShop::onRefresh() {
    // Once the countdown has run out new goods are due anyway, so they are fetched without the
    // gold check or the paid command.
    if (lblTime->secondsLeft() <= 0) return fetchGoods();
    if (!checkPrice({ItemId::gold, guildShopRefreshGold}, "str_union_shop_refresh_lack_gold")) return;

    const auto onRefreshed = [](Self* self, const Payload& news) {
        const auto& shelf = *news.as<cli_user_flush_magic_store_out>();
        self->takeGoods(shelf.goods, shelf.refresh_seconds);
    };
    if (refreshing.send([&] { return online.userFlushMagicStoreToOnline(); },
                        {this, onRefreshed},
                        {this, &Self::giveButtonsBack}))
        setButtonsEnabled(false);
}

void CCBUnionShop::takeGoods(const List<sell_item_t>& stocked, u32 secondsLeft) {
    // Must be compared before goods is overwritten. Only the item ids and their order count: 7, 8,
    // 9 with 8 now sold is the same list and keeps the choice, while 7, 9, 8 is a new one.
    const bool isNew = !std::ranges::equal(goods, stocked, {}, &sell_item_t::item_id, &sell_item_t::item_id);
    const Node* const chosen = isNew ? nullptr : choice->getSelectBtn();
    goods = stocked;
    // With no time left no callback is given. Otherwise an answer of zero seconds could set off
    // the next fetch at once, and so on without end.
    lblTime->start(secondsLeft, secondsLeft > 0 ? Callback<>(this, &Self::fetchGoods) : Callback<>());
    // The tag is read before showGoods runs, which matters because showGoods replaces the group
    // that the chosen button belongs to. With nothing chosen, the first place is taken.
    showGoods(chosen ? chosen->tag : 0);
    if (isNew) Goods->scrollToRow(0); // where the first of them is chosen
    giveButtonsBack();
}

void CCBUnionShop::showGoods(int chosen) {
    // A new group each time, since the buttons of the old one belong to the cells being replaced.
    choice = QzGroup::create();
    std::vector<Node*> cells;
    for (int place = 0; place < std::ssize(goods); ++place) {
        // A good without a known item gets no cell, but the places go on counting: if the second
        // of three is left out, the tags are 0 and 2, and a purchase still names the right good.
        UnionShopCell* const cell =
            GameData::getItem(goods[place].item_id) ? UnionShopCell::create() : nullptr;
        if (!cell) continue;
        QzSelectButton* const button = cell->show(goods[place]);
        button->tag = place;
        choice->addBtn(button);
        if (place == chosen) choice->setSelectButton(button);
        cells.push_back(cell);
    }
    Goods->setCells(std::move(cells));
}

// Buying

void CCBUnionShop::onBuy() {
    if (!choice->getSelectBtn()) return;
    const int place = choice->getSelectBtn()->tag;
    const sell_item_t& good = goods[place];
    // The reasons are tested in this order, so a sold good is reported as sold even when the
    // contribution would not suffice.
    if (good.sold) return showLocalTip("str_union_shop_is_bought");
    if (ex.contribution < good.price) return showLocalTip("str_union_shop_lack_donation");

    // The server counts places from one, so index 0 is sent as 1. The handler copies the place,
    // because it runs after this method has returned.
    buying.send([&] { return online.userBuyMagicItemToOnline(place + 1, good.price, true); },
                {this, [place](Self* self) { self->onBought(place); }});
}

void CCBUnionShop::onBought(int place) {
    showStanding();
    // Ends the blinking of a purchase just before, so that two do not run on the same label.
    lblDonation->stopAllActions();
    lblDonation->runAction(Act::blink(1, 2));

    if (place >= std::ssize(goods)) return; // new goods have come meanwhile
    goods[place].sold = true;
    QzTopLayer::getInstance()->ShowSingleTip(goods[place].item_id, goods[place].count);
    // Built again with the same place, so the good just bought stays chosen and now shows as sold.
    showGoods(place);
}

} // namespace

CCB_PANEL(CCBUnionShop)
