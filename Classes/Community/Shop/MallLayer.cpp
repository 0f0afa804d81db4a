// The mall: items and gift packs for gold or silver, four to a page, and the limited shop as a third tab. The
// server has the goods; a drag beyond the last page fetches the next.
#include "Community/Control/ItemView.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTips.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/RewardTips.h"
#include "Community/Control/TabColumn.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/Shop/CCBLimitShop.h"
#include "Community/SubLayerManager.h"
#include "Controlls/GoodsCountMessageBox.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzListScrollView.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "Rules/CommerceRules.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "Utility/Saturating.h"

using namespace CommerceRules;
using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// Shows one good and lets the player choose a count. It checks the purse but sends nothing: the
// purchase leaves through onBuy, and noteBought brings the result back.
class MallItemCell : public LayoutPanel<MallItemCell, Node> {
public:
    static constexpr auto layoutFile = "Shop/MallItemCell.ccbi";

    Callback<u32 /*count*/, const Price&> onBuy; // once the player has chosen a count that he can pay

    // Also runs on a cell already in use, when updateGoods brings new data. So it first undoes an
    // earlier withdraw, and every optional part is set to shown or hidden. The later tests win: in
    // the gift shop a VIP level that is too low replaces the words for a sold-out good.
    void loadData(const shop_item_info_t& entry, u32 type) {
        good = entry;
        shopType = type;
        BtnBuy->visible = true;
        LblInstead->text.clear();
        LblName->text = good.name;
        LblDesc->text = good.description;
        Mark->visible = good.mark == 1 || good.mark == 2;
        if (Mark->visible) Mark->setPicture(good.mark == 1 ? "Shop/new.png" : "Shop/hot.png");

        // getItemId reads good and shopType, so both have to be set by now. A single item gets its
        // icon and the owned count, anything else the gift button.
        Goods->visible = LblOwned->visible = getItemId().has_value();
        BtnGift->visible = !Goods->visible;
        Goods->price = QzTips::noPrice;
        if (Goods->visible) Goods->setItem(good.contents.front().item_id, good.contents.front().count);
        else BtnGift->setButtonBgImage(good.vip_price != 0 ? "public/vip_gift.png" : "public/gift.png");

        LblTime->visible = good.remaining_seconds > 0;
        if (LblTime->visible)
            LblTime->start(good.remaining_seconds,
                           {this, [](Self* self) { self->withdraw("MallItemCell_tip_19"); }});

        showPrices();
        showLimit("MallItemCell_tip_15");
        if (shopType == giftShop && vipLevel() < good.vip_level)
            withdraw("MallItemCell_tip_16", good.vip_level);
    }

    u32 getGoodID() const { return good.goods_id; }

    // Of a good that is one item.
    std::optional<u32> getItemId() const {
        // A good of the item shop with several contents counts as a pack here, and no owned count
        // is asked for it.
        if (shopType != itemShop || good.contents.size() != 1) return {};
        return good.contents.front().item_id;
    }

    void setOwnCount(u32 count) {
        owned = count;
        LblOwned->text = formatLocalString("CCBLimitShop_tip_5", owned);
    }

    void noteBought(u32 count, bool hasArrived) {
        // The count bought is in goods, the owned number in pieces: 3 purchases of a pile of 5 add
        // 15. When the bag was full the pieces are not in it, and the number stays.
        if (hasArrived) setOwnCount(owned + count * good.contents.front().count);
        // Only a positive remaining is a limit. Of 5 left, buying 2 leaves 3, while buying 5 gives
        // soldOut and not 0, because 0 would read as unlimited. std::cmp_greater compares the
        // signed rest with the unsigned count by value.
        if (good.remaining > 0)
            good.remaining = std::cmp_greater(good.remaining, count) ? good.remaining - i32(count) : soldOut;
        showLimit("MallItemCell_tip_20");
    }

private:
    CCB_NODES(Label, LblName, LblDesc, LblOwned, LblLimit, LblPrice, LblOffer, LblOfferPrice, LblInstead)
    CCB_NODES(Sprite, Mark, PriceIcon, OfferIcon)
    CCB_NODES(Node, PriceRow, OfferRow, BtnBuy)
    CCB_NODES(ItemView, Goods)
    CCB_NODES(QzButton, BtnGift)
    CCB_NODES(CountdownLabel, LblTime)
    CCB_SELECTORS(onGift, onBuyClick)

    static u32 vipLevel() { return UserData::sharedInstance()->getVipLevel(); }

    // A discount goes before a VIP price: with both set, the offer row shows the discount and its
    // label.
    void showPrices() {
        const char* const coin = good.currency == inSilver ? "public/money.png" : "public/gold.png";
        PriceIcon->setPicture(coin);
        OfferIcon->setPicture(coin);
        LblPrice->text = UserData::getShortNum(good.price);

        const bool isDiscounted = good.discount_price != 0;
        // The old visibility is kept so that the price row moves only on a change: +15 when the
        // offer appears, -15 when it goes, 0 when the cell is loaded again with the same state.
        // Without it each reload would shift the row further.
        const bool hadOffer = std::exchange(OfferRow->visible, isDiscounted || good.vip_price != 0);
        PriceRow->position.y += 15 * float(OfferRow->visible - hadOffer); // a price alone stands lower
        LblOffer->text = isDiscounted ? getLocalString("MallItemCell_tip_17")
                                      : formatLocalString("MallItemCell_tip_18", good.vip_level);
        LblOfferPrice->text = UserData::getShortNum(isDiscounted ? good.discount_price : good.vip_price);
    }

    // Above 0 the rest is shown, at 0 there is no limit and no text, and below 0 the good is
    // withdrawn. The caller chooses the words, which differ between a good that arrived sold out
    // and one that has just been bought up.
    void showLimit(const char* keyWhenSoldOut) {
        LblLimit->text = good.remaining > 0 ? formatLocalString("mall_limit", good.remaining) : "";
        if (good.remaining < 0) withdraw(keyWhenSoldOut);
    }

    // Words take the button's place.
    void withdraw(const char* key, auto... values) {
        // Only loadData makes the button visible again.
        BtnBuy->visible = false;
        LblInstead->text = formatLocalString(key, values...);
    }

    void onGift(Node* icon) {
        CommonTips* const tip = CommonTips::create();
        tip->setContent(formatLocalString("MallItemCell_tip_14", good.name.str()),
                        CommonTips::linesOf(good.contents),
                        icon);
        showTip(tip);
    }

    // Offers counts up to what remains of a limited good, or up to mostPerPurchase for one without
    // limit. The unit price already takes the player's VIP level into account.
    void onBuyClick() {
        GoodsCountMessageBox::create(
            getLocalString(shopType == itemShop ? "MallItemCell_tip_5" : "MallItemCell_tip_6"),
            good.name.str(),
            {itemOfCurrency(good.currency), unitPriceOf(good, vipLevel())},
            good.remaining > 0 ? good.remaining : mostPerPurchase,
            {this, &Self::onConfirmBuy})
            ->showMessageBox();
    }

    // The chosen count arrives as the tag of the node, and anything below 1 is taken as 1. The
    // cost is worked out afresh and checked before onBuy gets it.
    void onConfirmBuy(Node* counted) {
        const u32 count = std::max(counted->tag, 1);
        // Multiplied in 64 bits and capped: 1,000 goods at 5,000,000 would cost 5,000,000,000,
        // which becomes 4,294,967,295 and doesn't wrap to a small price.
        const u32 cost = std::min<u64>(u64(count) * unitPriceOf(good, vipLevel()), UINT32_MAX);
        const char* const lacking = good.currency == inSilver ? "mall_lack_silver" : "MallItemCell_tip_8";
        const item_unit_t price{itemOfCurrency(good.currency), cost};
        if (checkPrice(price, lacking)) onBuy(count, {price});
    }

    // The cell's own copy, in which noteBought lowers remaining, so it doesn't depend on the reply
    // it came from.
    shop_item_info_t good;
    u32 shopType = itemShop;
    u32 owned = 0;
};

// Turning to a tab empties the shelf. The limited tab then hands over to CCBLimitShop; for the
// others a request goes out, and onGoods builds the pages from the first reply and appends later
// ones. Cells and the limited shop both buy through buy, and onBought shows the gains and updates
// what is on the shelf.
class MallLayer : public LayoutPanel<MallLayer, GrayLayer>, public RoutedPanel, public QzScrollDelegate {
public:
    static constexpr auto layoutFile = "Shop/Mall.ccbi";

    // Every tag other than mallGifts leads to the item tab.
    void onRouted(kUIMenuTag tag, int) override {
        onSelectTab(tag == MenuTag::mallGifts ? giftShop : itemShop);
    }
    void onSelectTab(int shop) override { Tabs->select(shop); }

private:
    static constexpr int buttonPriority = -30;

    CCB_NODES(TabColumn, Tabs)
    CCB_NODES(Node, Shelf, DotsPlace)
    CCB_OBSERVE("GET_MALL_GOODS_INFO", onGoods)
    CCB_OBSERVE("GET_ITEM_COUNT_FROM_SHOP", onCounts)
    CCB_OBSERVE("LIMIT_SHOP_STATE_UPDATE", offerLimitedTab)
    CCB_OBSERVE("HAS_DAILY_NOTE", markLimitedTab)
    CCB_RENEW(offerLimitedTab())
    CCB_RENEW(askForGoods())

    void loadLayer() override {
        touch(-20, buttonPriority);
        Tabs->onSelect = {this, &Self::selectTabWithIndex};
        Tabs->addTab(itemShop, "str_item");
        Tabs->addTab(giftShop, "str_gift");
    }

    // Tabs

    void offerLimitedTab() {
        // Runs on each piece of news and on each renewal, so it looks for the tab before adding
        // it.
        if (UserDataEx::shareInstance()->limitShop && !Tabs->getTab(limitedShop))
            Tabs->addTab(limitedShop, "str_limit_sell");
        markLimitedTab();
    }

    void markLimitedTab() {
        const UserDataEx& ex = *UserDataEx::shareInstance();
        Tabs->setBadge(limitedShop, ex.isSaleNews() || ex.hasLimitShopTip());
    }

    // For a tab that is turned to, page 0 asks for the first one.
    void selectTabWithIndex(int shop) {
        shownShop = shop;
        pagesLoaded = 0;
        // The cells, the pages and the limited shop are children of the nodes emptied below. Their
        // pointers have to go with them, or a late reply would reach removed nodes.
        cells.clear();
        pages = nullptr;
        limited = nullptr;
        Shelf->removeAllChildren();
        DotsPlace->removeAllChildren();

        if (shownShop != limitedShop) {
            // While the panel is not yet on stage, as when it is routed to a tab on opening,
            // nothing is sent here; askForGoods is there to fetch the goods.
            if (isOnStage()) OnlineManager::sharedManager()->userGetShopInfo(shownShop, 0);
            return;
        }
        // This tab asks for its own goods and borrows only the purchase, with a fixed count of 1.
        if (!(limited = Shelf->addChild(CCBLimitShop::create()))) return;
        limited->onBuy = {this,
                          [](Self* self, u32 goodsId, const Price& price) { self->buy(goodsId, 1, price); }};
        limited->setContent(buttonPriority);
    }

    void askForGoods() {
        if (shownShop == 0 || shownShop == limitedShop) return;
        // With 3 pages loaded it asks for 1, 2 and 3 again, and the replies refresh the cells in
        // place. With none loaded it still asks for page 1.
        for (u32 page = 1; page <= std::max(pagesLoaded, 1u); ++page)
            OnlineManager::sharedManager()->userGetShopInfo(shownShop, page);
        askForCounts();
    }

    // Packs have no item id, so the gift tab ends with an empty list and sends no request.
    void askForCounts() {
        List<u32> itemIds;
        for (const MallItemCell* const cell : cells)
            if (cell->getItemId()) itemIds.push_back(*cell->getItemId());
        if (!itemIds.empty())
            OnlineManager::sharedManager()->userGetItemListCountToOnline(itemIds, CountFor::shop);
    }

    // Pages

    // The first reply of a tab counts whatever page it names; a later one only if that is a new one. What is
    // left of the goods may be new on each.
    void onGoods(const cli_user_shop_info_out* reply) {
        // Replies for a tab the player has left are dropped, and those for the limited shop are
        // left to CCBLimitShop. An empty page changes nothing, so pagesLoaded doesn't move past
        // the last page that had goods.
        if (!reply || reply->shop_kind != shownShop || shownShop == limitedShop || reply->goods.empty())
            return;
        // With 2 pages loaded, a reply for page 2 refreshes and one for page 3 is appended. A
        // first reply that names page 0 is recorded as page 1.
        if (pagesLoaded > 0 && reply->page <= pagesLoaded) return updateGoods(reply->goods);
        pagesLoaded = std::max(reply->page, 1u);

        // Has to be taken before the cells are added. At four to a page, 8 cells give index 2, a
        // fresh page, while 6 give index 1, the half-filled page where the new goods begin.
        const int firstNewPage = cells.size() / goodsPerPage;
        const Size size = Shelf->getContentSize();
        if (!pages) {
            pages = Shelf->addChild(
                QzListScrollView::create(0, 1, size.width, buttonPriority - 1, size, Node::create()));
            pages->scrollDelegate = this;
            // The dots are made once, from the total the server names and not from the goods
            // loaded so far. The total is capped at 80, which makes 20 dots at four to a page.
            dots = DotsPlace->addChild(QzListScrollViewPage::create(pagesFor(std::min(reply->total, 80u))));
        }

        std::vector<shop_item_info_t> goods = reply->goods;
        // Orders only the goods of this reply; pages already on the shelf keep their places.
        std::ranges::stable_sort(goods, {}, &shop_item_info_t::goods_id);
        for (const shop_item_info_t& good : goods) addCell(good);
        askForCounts();

        const int pageCount = std::max(pagesFor(cells.size()), 1);
        pages->getContainer()->setContentSize({pageCount * size.width, size.height});
        pages->setPageNum(pageCount);
        // If no cell was added, 8 old cells give firstNewPage 2 but only 2 pages, so the index is
        // held to 1.
        pages->setListIndex(std::min(firstNewPage, pageCount - 1), true);
        scrollViewIndex(pages->getIndex());
    }

    // Touches only goods that already have a cell. New ones in the reply are not added, and cells
    // it doesn't name stay as they are.
    void updateGoods(const List<shop_item_info_t>& goods) {
        for (const shop_item_info_t& good : goods)
            for (MallItemCell* const cell : cells)
                if (cell->getGoodID() == good.goods_id) cell->loadData(good, shownShop);
    }

    // Rounds up: 8 goods fill 2 pages, 9 need 3, and 0 gives 0, which is why onGoods insists on at
    // least one.
    static int pagesFor(std::size_t goods) { return (goods + goodsPerPage - 1) / goodsPerPage; }

    // A good without contents is left out, because noteBought reads the first entry.
    void addCell(const shop_item_info_t& good) {
        MallItemCell* const cell = good.contents.empty() ? nullptr : MallItemCell::create();
        if (!cell) return;
        const Size size = Shelf->getContentSize();
        // Cells stand in one long row, each centred in its quarter of a page. On a page 800 wide
        // the first is at 100 and the fifth at 900, on the second page. The number of cells before
        // it gives the place, so the new cell joins the list only afterwards.
        place(pages->getContainer(),
              cell,
              {(cells.size() + 0.5f) * size.width / goodsPerPage, size.height / 2});
        setButtonPriorities(cell, buttonPriority);
        cell->loadData(good, shownShop);
        cell->onBuy = {this, [id = good.goods_id](Self* self, u32 count, const Price& price) {
                           self->buy(id, count, price);
                       }};
        cells.push_back(cell);
    }

    void scrollViewIndex(int page) override { dots->setCurPageIndex(page); }

    // It is told at both ends.
    void scrollToEnd() override {
        // Only the last page asks for more. The page arrives through onGoods like any other, and
        // if it is empty the shelf stays as it is.
        if (pages->getIndex() == pages->getPageCount() - 1)
            OnlineManager::sharedManager()->userGetShopInfo(shownShop, pagesLoaded + 1);
    }

    void onCounts(const cli_user_get_item_list_count_out* reply) {
        if (!reply) return;
        // Several goods may hold the same item, so every cell with that id gets the count. Packs
        // have no id and match none.
        for (const auto& [itemId, count] : reply->items)
            for (MallItemCell* cell : cells)
                if (cell->getItemId() == itemId) cell->setOwnCount(count);
    }

    // Buying

    void buy(u32 goodsId, u32 count, const Price& price) {
        // The lambda refers to the parameters of this call, so it is valid only while send runs it
        // before returning.
        buying.send([&] { return OnlineManager::sharedManager()->userBuyGoodsInShop(goodsId, count, price); },
                    {this, &Self::onBought});
    }

    void onBought(const Payload& news) {
        const auto& sale = *news.as<cli_user_shop_buy_out>();
        std::vector<item_unit_t> gains = sale.contents;
        // The reply lists the contents of one good: 5 pieces bought 3 times are shown as 15.
        for (item_unit_t& gain : gains) gain.count = truncated<u32>(double(gain.count) * sale.count);

        if (sale.bag_full) {
            QzMessageBox::create(QzMessageBox::okAndCancel,
                                 getLocalString("str_bag_full"),
                                 getLocalString("str_mall_bag_full_confirm"),
                                 {this, &Self::goToGiftBoxes})
                ->showMessageBox();
        } else if (shownShop == giftShop) {
            QzTopLayer::getInstance()->ShowAwardLayer(gains, true);
        } else {
            QzTopLayer::getInstance()->ShowRewards(gains);
        }

        // The limited tab fetches its goods anew, while ordinary cells work out the rest
        // themselves. On the limited tab the list of cells is empty, so the loop does nothing
        // there.
        if (limited) limited->askForGoods();
        for (MallItemCell* cell : cells)
            if (cell->getGoodID() == sale.goods_id) cell->noteBought(sale.count, !sale.bag_full);
    }

    void goToGiftBoxes() {
        turnTo(SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::welfare, ShowSubLayerType::push),
               Page::rewardCentre);
    }

    u32 shownShop = 0; // none yet
    // The highest page taken in, from which the next request is counted. 0 means that the tab
    // still waits for its first reply.
    u32 pagesLoaded = 0;
    // In the order of their places, across all pages. The nodes belong to the scroll view's
    // container.
    std::vector<MallItemCell*> cells;
    QzListScrollView* pages = nullptr; // from the tab's first reply on, with its dots
    // Not reset when the tab changes, so use it only while pages is set.
    QzListScrollViewPage* dots = nullptr;
    CCBLimitShop* limited = nullptr; // on its tab
    PendingRequest buying{Cmd::buyInShop, "BUY_ITEM_FROM_SHOP_SUCCESS"};
};

} // namespace

CCB_PANEL(MallLayer)
