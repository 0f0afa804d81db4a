/*
 * Shows a fixed set of swap recipes and carries out the one the player picks. loadLayer hands the
 * recipe ids to the list, createOffer turns each into a small panel filled from the game data, and
 * the panel's button comes back through its callback to onExchange. There the price is checked
 * before a request goes out, and the rewards appear when the result arrives.
 */
#include "Community/Star/CCBStarStoneExchange.h"

#include "Community/Control/ItemView.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTips.h"
#include "Community/Star/StarBagItem.h"
#include "Community/Star/StarStoneTips.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

class CCBStarStoneExchangeItem : public LayoutPanel<CCBStarStoneExchangeItem, Node> {
public:
    static constexpr auto layoutFile = "Star/StarStoneExchangeItem.ccbi";

    Callback<> wanted;

    void setItem(const SwapItem_t& recipe, const item& stone) {
        Item->price = QzTips::noPrice;
        Item->setItem(stone.item_id);
        LblName->text = stone.item_name;
        LblLv->text = formatLocalString("starcalc_17", stone.level);

        // Dust gets two fixed texts in place of attribute lines. Both branches give an array of
        // two, so the labels are filled the same way.
        const auto lines = isStarDust(stone)
                               ? std::array{getLocalString("starcalc_18"), getLocalString("starcalc_19")}
                               : starAttributeLines(stone, stone.level);
        LblAttr0->text = lines[0];
        LblAttr1->text = lines[1];

        ItemIn->setPicture(formatText("item_%d.png", recipe.itemsIn.front().item_id));
        LblPrice->text = UserData::getShortNum(recipe.itemsIn.front().count);
        // A hero at exactly the recipe's level may swap: for level 30, one of 30 sees the button,
        // one of 29 the locked text with 30 in it.
        BtnExchange->visible = i64(UserData::sharedInstance()->hero->getLV()) >= recipe.level;
        if (!BtnExchange->visible) LblLocked->text = formatLocalString("starcalc_20", recipe.level);
    }

private:
    CCB_NODES(ItemView, Item)
    CCB_NODES(Sprite, ItemIn)
    CCB_NODES(Label, LblName, LblLv, LblAttr0, LblAttr1, LblPrice, LblLocked)
    CCB_NODES(Node, BtnExchange)
    CCB_SELECTORS(onExchange)

    void onExchange() { wanted(); }
};

} // namespace

CCB_PANEL(CCBStarStoneExchange)

void CCBStarStoneExchange::loadLayer() {
    constexpr u32 recipes[] = {21001, 21104, 21105, 21106, 21107, 21002, 21003};
    touch(-40, -48);
    Offers->fill(recipes, [this](u32 recipeId) { return createOffer(recipeId); });
}

Node* CCBStarStoneExchange::createOffer(u32 recipeId) {
    const SwapItem_t* const recipe = GameData::getSwapItem(recipeId);
    // setItem reads the first entry of itemsIn and this method the first of itemsOut, so empty
    // lists must be turned away before either.
    if (!recipe || recipe->itemsIn.empty() || recipe->itemsOut.empty()) return nullptr;
    const item* const stone = GameData::getItem(recipe->itemsOut.front().item_id);
    CCBStarStoneExchangeItem* const offer = stone ? CCBStarStoneExchangeItem::create() : nullptr;
    if (!offer) return nullptr;

    offer->tag = recipeId;
    offer->setItem(*recipe, *stone);
    // Id and price are captured by value, so the click does not depend on the recipe record.
    offer->wanted = {this, [recipeId, price = recipe->itemsIn.front()](CCBStarStoneExchange* self) {
                         self->onExchange(recipeId, price);
                     }};
    return offer;
}

void CCBStarStoneExchange::onExchange(u32 recipeId, item_unit_t price) {
    if (!checkPrice(price, price.item_id == ItemId::silver ? "starcalc_15" : "starcalc_16")) return;
    exchanging.send(recipeId, 1, {this, [](CCBStarStoneExchange*, const SwapResult& result) {
                                      QzTopLayer::getInstance()->ShowRewards(result.gains);
                                  }});
}
