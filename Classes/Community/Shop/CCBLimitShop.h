// The mall's third tab: two goods that are sold cheaply, once each, and a look at the next two.
#pragma once

#include "Community/Control/CountdownLabel.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Messages/Bag.h"
#include "Network/Messages/Shop.h"
#include "Reward.h"

class CCBLimitShop : public LayoutPanel<CCBLimitShop, Node> {
public:
    static constexpr auto layoutFile = "Shop/LimitShop.ccbi";

    Callback<u32 /*goodsId*/, const Price&> onBuy; // once the player can pay, and has said yes

    void setContent(int priority) { buttonPriority = priority; }
    void askForGoods();

private:
    CCB_NUMBERED(Node, Item, 0, 3)
    CCB_NODES(Label, LblCountDownDesc)
    CCB_NODES(CountdownLabel, LblCountDown)
    CCB_OBSERVE("GET_MALL_GOODS_INFO", onGoods)
    CCB_OBSERVE("GET_LIMIT_COUNT_NOTE", onCounts)
    CCB_RENEW(askForGoods())

    void onGoods(const cli_user_shop_info_out* sale);
    void onCounts(const cli_user_get_item_list_count_out* reply);
    void showGoods();
    void askToBuy(const shop_item_info_t& good);

    std::vector<shop_item_info_t> goods; // none, or all four
    std::map<u32, u32> owned;            // by item id
    bool isOpen = false;
    int buttonPriority = 0;
};
