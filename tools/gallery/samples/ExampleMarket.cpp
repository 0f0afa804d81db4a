// An example to copy: a shop. It has a grid of offers, a price check before each purchase, and currencies
// that blink when they change. Its layouts are in assets/layouts/Examples.

#include "Community/Control/ItemView.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SwapItemConfig.h"

namespace {

constexpr u32 recipes[] = {21001, 26001, 26002, 26003, 26004, 26005, 26006, 26012};
constexpr follower_info_t merchant{.item_id = 60069, .exp = 4000};

// One item for one price.
class ExampleOffer : public LayoutPanel<ExampleOffer, Node> {
public:
    static constexpr auto layoutFile = "Examples/Offer.ccbi";

    static ExampleOffer* of(u32 recipeId) {
        const SwapItem_t* const recipe = GameData::getSwapItem(recipeId);
        if (!recipe || recipe->itemsIn.empty() || recipe->itemsOut.empty()) return nullptr;
        ExampleOffer* const offer = create();
        if (offer) offer->show(*recipe);
        return offer;
    }

private:
    CCB_NODES(ItemView, Goods)
    CCB_NODES(Sprite, PriceIcon)
    CCB_NODES(Label, LblPrice)
    CCB_SELECTORS(onBuy)

    void show(const SwapItem_t& recipe) {
        tag = recipe.ID;
        price = recipe.itemsIn.front();
        Goods->setItem(recipe.itemsOut.front().item_id, recipe.itemsOut.front().count);
        PriceIcon->setPicture(CommonUtility::getItemIcon(price.item_id));
        LblPrice->text = std::to_string(price.count);
    }

    void onBuy() {
        if (checkPrice(price)) buying.send(tag, 1, {this, &ExampleOffer::onBought});
    }

    // The reply's handler has taken the price and entered the goods.
    void onBought(const SwapResult& result) { QzTopLayer::getInstance()->ShowRewards(result.gains); }

    item_unit_t price;
    PendingSwap buying;
};

class ExampleMarket : public LayoutPanel<ExampleMarket, GrayLayer> {
public:
    static constexpr auto layoutFile = "Examples/Market.ccbi";

private:
    CCB_NODES(ItemView, Merchant)
    CCB_NODES(ListBox, Offers)

    void loadLayer() override {
        touch(-30, -40);
        Merchant->setFollower(merchant);
        Offers->fill(recipes, ExampleOffer::of);
    }
};

} // namespace

CCB_PANEL(ExampleMarket)
