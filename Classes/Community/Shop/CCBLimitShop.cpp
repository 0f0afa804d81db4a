/*
 * Fills the slots of a limited sale from one server reply: the first limitedOnSale goods become
 * offers with a buy button, the rest previews without one. askForGoods sends the request; onGoods
 * checks and stores the answer, shows it and asks how many of the first two goods the player owns;
 * onCounts shows everything again with those numbers. A tap runs askToBuy, which tests the sale,
 * the stock and the purse before it calls onBuy, so the holder of the panel has to set that
 * callback.
 */
#include "Community/Shop/CCBLimitShop.h"

#include "Community/Control/ItemView.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTips.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CommerceRules.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using namespace CommerceRules;
using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

CCB_PANEL(CCBLimitShop)

namespace {

// The purse check and the price handed to onBuy both come from here, so the two agree.
item_unit_t salePriceOf(const shop_item_info_t& good) {
    return {itemOfCurrency(good.currency), good.discount_price};
}

// A good with its two prices.
class LimitPreview : public LayoutPanel<LimitPreview, Node> {
public:
    static constexpr auto layoutFile = "Shop/LimitPreview.ccbi";

    // Reads the first entry of contents, so the good must have one; onGoods turns away a sale in
    // which any good has none.
    void showGood(const shop_item_info_t& good) {
        Goods->price = QzTips::noPrice;
        Goods->setItem(good.contents.front().item_id, good.contents.front().count);
        NewUnit->setPicture(good.currency == inSilver ? "public/money.png" : "public/gold.png");
        LblOldPrice->text = formatLocalString("limit_old_price", UserData::getShortNum(good.price));
        LblNewPrice->text = UserData::getShortNum(good.discount_price);
    }

private:
    CCB_NODES(ItemView, Goods)
    CCB_NODES(Sprite, NewUnit)
    CCB_NODES(Label, LblOldPrice, LblNewPrice)
};

class LimitOffer : public LayoutPanel<LimitOffer, LimitPreview> {
public:
    static constexpr auto layoutFile = "Shop/LimitOffer.ccbi";

    // Without seconds the sale is closed.
    void showOffer(const shop_item_info_t& good, u32 owned, i64 secondsLeft, Callback<Node*> onTap) {
        const bool isOpen = secondsLeft > 0;
        showGood(good);
        if (isOpen) LblCountDown->start(secondsLeft);
        const item* const record = GameData::getItem(good.contents.front().item_id);
        LblDesc->text = record ? record->description : "";
        LblHave->text = formatLocalString("CCBLimitShop_tip_5", owned);

        // A closed sale outranks a sold good: one that is both gets tip_7, not tip_6.
        const bool isSold = good.remaining == soldOut, canBuy = isOpen && !isSold;
        BtnBuy->setLbl(getLocalString(!isOpen  ? "CCBLimitShop_tip_7"
                                      : isSold ? "CCBLimitShop_tip_6"
                                               : "word_buy"));
        // Attached even when nothing can be bought, as askToBuy tests the sale and the stock
        // itself.
        BtnBuy->onTouchEnd = std::move(onTap);
        CommonUtility::setButtonGrayBg(
            BtnBuy, canBuy, "public/public_btn_red.png", "public/public_btn_gray.png");
        if (canBuy) CommonUtility::createButtonEffect(BtnBuy, BtnBuy->getBounds());
    }

private:
    CCB_NODES(Label, LblDesc, LblHave)
    CCB_NODES(CountdownLabel, LblCountDown)
    CCB_NODES(QzButton, BtnBuy)
};

} // namespace

void CCBLimitShop::askForGoods() { OnlineManager::sharedManager()->userGetShopInfo(limitedShop, 1); }

void CCBLimitShop::onGoods(const cli_user_shop_info_out* sale) {
    // The mall's other tabs are answered under the same news name, so their replies arrive here
    // too.
    if (!sale || sale->shop_kind != limitedShop) return;
    const auto isEmpty = [](const shop_item_info_t& good) { return good.contents.empty(); };
    // One good without contents refuses the whole reply, because showGoods pairs goods with slots
    // by position and reads the first entry of each. The goods shown before then stay.
    if (sale->goods.size() != limitedShown || std::ranges::any_of(sale->goods, isEmpty))
        return showLocalTip("CCBLimitShop_tip_10");

    goods = sale->goods;
    isOpen = sale->sale_is_open != 0;
    LblCountDownDesc->text = getLocalString(isOpen ? "CCBLimitShop_tip_8" : "CCBLimitShop_tip_9");
    // Has to start before showGoods, which takes the seconds for each offer from this label.
    LblCountDown->start(sale->sale_seconds);
    showGoods();
    OnlineManager::sharedManager()->userGetItemListCountToOnline(
        {goods[0].contents.front().item_id, goods[1].contents.front().item_id}, CountFor::limitedShop);
}

void CCBLimitShop::onCounts(const cli_user_get_item_list_count_out* reply) {
    if (!reply) return;
    owned.clear();
    for (const auto& [itemId, count] : reply->items) owned[itemId] = count;
    showGoods();
}

// Also runs before the counts have come; owned[...] then adds the item with 0, and the offer shows
// that until onCounts calls again.
void CCBLimitShop::showGoods() {
    for (u32 slot = 0; slot < goods.size(); ++slot) {
        const shop_item_info_t& good = goods[slot];
        Item[slot]->removeAllChildren();
        if (slot >= limitedOnSale) {
            if (auto* const preview = Item[slot]->addChild(LimitPreview::create())) preview->showGood(good);
        } else if (auto* const offer = Item[slot]->addChild(LimitOffer::create())) {
            // The tap keeps its own copy of the good, since the next reply replaces the list.
            offer->showOffer(good,
                             owned[good.contents.front().item_id],
                             isOpen ? LblCountDown->secondsLeft() : 0,
                             {this, [good](Self* self) { self->askToBuy(good); }});
        }
    }
    setButtonPriorities(this, buttonPriority);
}

void CCBLimitShop::askToBuy(const shop_item_info_t& good) {
    constexpr int reminder = 28;
    if (!isOpen) return showLocalTip("CCBLimitShop_tip_11");
    if (good.remaining == soldOut) return showLocalTip("CCBLimitShop_tip_12");
    if (!checkPrice(salePriceOf(good),
                    good.currency == inSilver ? "CCBLimitShop_tip_1" : "CCBLimitShop_tip_2"))
        return;

    // Silver is spent at once; gold is checked first and then needs the player's consent.
    if (good.currency == inSilver) return onBuy(good.goods_id, {salePriceOf(good)});
    QzTopLayer::getInstance()->showRemindMsgBox(
        reminder,
        formatLocalString("CCBLimitShop_tip_3", good.discount_price),
        {this, [good](Self* self) { self->onBuy(good.goods_id, {salePriceOf(good)}); }});
}
