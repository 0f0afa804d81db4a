// The first town's merchant with his fixed list, beside the bag into which the goods go. Nothing in the game
// opens it.
#include "Community/Control/ItemView.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTips.h"
#include "Community/Role/CCBBagLayer.h"
#include "Controlls/QualityLabel.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/ItemLists.h"
#include "UserData.h"

namespace {

// One ware of the list. The icon opens the item's tip, while the buy button calls onTap, which
// setShop binds to the purchase.
class NpcShopRow : public LayoutPanel<NpcShopRow, Node> {
public:
    static constexpr auto layoutFile = "Shop/NpcShopRow.ccbi";

    Callback<> onTap;

    // The cost is for the whole pile, already multiplied by the count, and the label and the tip
    // show the same figure.
    void show(item_unit_t good, u32 cost) {
        Goods->onTap = {this, [=](Self*, Node* icon) {
                            QzTips::showItemTip(good.item_id, cost, good.count, icon, true);
                        }};
        Goods->setItem(good.item_id, good.count);
        showItemName(LblName, good.item_id);
        LblPrice->text = std::to_string(cost);
    }

private:
    CCB_NODES(ItemView, Goods)
    CCB_NODES(Label, LblName, LblPrice)
    CCB_SELECTORS(onBuy)

    void onBuy() { onTap(); }
};

// Opening builds the bag, fills the list and asks the server for the bag's contents. A purchase
// goes from a row to buy, then to the server, and its news ends in onBought, which asks for the
// contents again.
class CCBNpcShop : public LayoutPanel<CCBNpcShop, GrayLayer> {
public:
    static constexpr auto layoutFile = "Shop/NpcShop.ccbi";

private:
    CCB_NODES(ListBox, Wares)
    CCB_NODES(Node, BagPlace)
    CCB_OBSERVE("BUY_NPC_ITEM_NOTE", onBought)

    void loadLayer() override {
        if ((bag = BagPlace->addChild(CCBBagLayer::create()))) {
            bag->inShop = true;
            bag->setHeroData(UserData::sharedInstance()->hero);
            bag->setBagSelectByType(CCBBagLayer::equipmentPage);
        }
        touch(-20, -29);
        setShop(1);
        OnlineManager::sharedManager()->userGetPackageToOnline();
    }

    void setShop(u32 shopId) {
        const std::vector<ItemUnit_t>* const goods = GameData::getShopItem(shopId);
        if (!goods) return;
        // A ware without an item record gets no row, because its price is read from that record.
        Wares->fill(*goods, [&](item_unit_t good) -> Node* {
            const item* const record = GameData::getItem(good.item_id);
            NpcShopRow* const row = record ? NpcShopRow::create() : nullptr;
            if (!row) return nullptr;
            // Multiplied in 64 bits and then capped: 3,000,000 silver times 1,000 is
            // 3,000,000,000, which becomes 2,147,483,647 instead of wrapping round.
            const u32 cost = std::min<u64>(u64(record->price_buy) * good.count, INT32_MAX);
            row->show(good, cost);
            row->onTap = {this, [=](Self* self) { self->buy(good, cost); }};
            return row;
        });
    }

    // Tests the purse before the bag, so a player who lacks both is told of the silver only.
    // Nothing is sent if either test fails.
    void buy(item_unit_t good, u32 cost) {
        const UserData& user = *UserData::sharedInstance();
        if (!checkPrice({ItemId::silver, cost}, "mall_lack_silver")) return;
        if (user.isBagFull()) return showLocalTip("CCBNpcShop_tip_5");

        const ItemClass kind = itemClassOf(good.item_id);
        // Turns the bag to the page where the ware belongs. Kinds between consumable and equipment
        // go to the stuff page; kinds outside that range leave the page as it is.
        if (bag && kind >= ItemClass::consumable && kind <= ItemClass::equipment) {
            bag->setBagSelectByType(kind == ItemClass::equipment    ? CCBBagLayer::equipmentPage
                                    : kind == ItemClass::consumable ? CCBBagLayer::itemPage
                                                                    : CCBBagLayer::stuffPage);
        }
        OnlineManager::sharedManager()->userBuyItemToOnline(good.item_id, good.count);
    }

    void onBought() {
        showLocalTip("CCBSecretShop_tip_1");
        OnlineManager::sharedManager()->userGetPackageToOnline();
    }

    // A child of BagPlace, and null if it could not be created, hence the test in buy.
    CCBBagLayer* bag = nullptr;
};

} // namespace

CCB_PANEL(CCBNpcShop)
