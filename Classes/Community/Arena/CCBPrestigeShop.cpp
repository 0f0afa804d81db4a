// Fourteen goods for prestige. Those that the player cannot afford, or may not have yet, are grey, and say
// so.

#include "Community/Control/ItemInfoControl.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/QzTips.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QualityLabel.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "Network/SwapResult.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

#include <ranges>

namespace {

class CCBPrestigeShopItem : public LayoutPanel<CCBPrestigeShopItem, Node> {
public:
    static constexpr auto layoutFile = "CCBSportsResource/CCBPrestigeShopItem.ccbi";

    static Node* of(u32 recipeId) {
        const SwapItem_t* const recipe = GameData::getSwapItem(recipeId);
        if (!recipe || recipe->itemsIn.empty() || recipe->itemsOut.empty()) return nullptr;
        CCBPrestigeShopItem* const good = create();
        if (good) good->setContent(*recipe);
        return good;
    }

private:
    CCB_NODES(ItemView, Icon)
    CCB_NODES(Label, LblName, LblPrice, LblLevel)
    CCB_NODES(QzButton, BtnGet)
    CCB_SELECTORS(onGet)
    CCB_OBSERVE("PRESTIGE_SHOPITEM_REFRESH", showButton)

    void setContent(const SwapItem_t& recipe) {
        recipeId = recipe.ID;
        price = recipe.itemsIn[0].count;
        Icon->price = QzTips::noPrice;
        Icon->setItem(recipe.itemsOut[0].item_id, recipe.itemsOut[0].count);
        showItemName(LblName, recipe.itemsOut[0].item_id);
        LblPrice->text = std::to_string(price);
        level = recipe.level;
        LblLevel->text = LocalLanguage::formatLocalString("str_arena_shop_level", level);
        showButton();
    }

    bool isAffordable() const { return UserData::sharedInstance()->getPrestige() >= price; }
    bool isOpen() const { return i64(UserData::sharedInstance()->hero->getLV()) >= level; }

    void showButton() {
        LblLevel->visible = !isOpen();
        BtnGet->grey = !isOpen() || !isAffordable();
    }

    void onGet() {
        if (!isOpen()) QzTopLayer::getInstance()->ShowTip(LblLevel->text);
        else if (isAffordable()) buying.send(recipeId, 1, {this, &CCBPrestigeShopItem::onBought});
        else showLocalTip("prestige_not_enough");
    }

    void onBought(const SwapResult& result) {
        QzTopLayer::getInstance()->ShowRewards(result.gains);
        post("PRESTIGE_SHOPITEM_REFRESH");
    }

    u32 recipeId = 0, price = 0;
    i64 level = 0; // from which he may buy it
    PendingSwap buying;
};

class CCBPrestigeShop : public LayoutPanel<CCBPrestigeShop, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBSportsResource/CCBPrestigeShop.ccbi";

private:
    CCB_NODES(ListBox, Goods)
    CCB_NODES(ItemInfoControl, node_item_info)

    void loadLayer() override {
        constexpr u32 firstRecipe = 26001, goods = 14;
        touch(-30, -35);
        node_item_info->loadView({ItemId::gold, ItemId::silver, ItemId::prestige}, getPrority(), false);
        Goods->fill(std::views::iota(firstRecipe, firstRecipe + goods), CCBPrestigeShopItem::of);
    }
};

} // namespace

CCB_PANEL(CCBPrestigeShop);
