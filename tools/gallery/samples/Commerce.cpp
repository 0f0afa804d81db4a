// Buying gold, the pages for those who pay, the shops and the chests.

#include "Community/Control/StuffTips.h"
#include "Community/RoutedPanel.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Messages/Bag.h"
#include "Network/Messages/Shop.h"
#include "Rules/CommerceRules.h"
#include "UserData.h"
#include "tools/gallery/SampleStage.h"

using namespace CommerceRules;

namespace {

// The panel is put on the stage first and its tab chosen afterwards. A panel that is not a
// RoutedPanel keeps the tab it opens with.
void showOnTab(SampleStage& stage, const char* panel, int tab) {
    if (auto* const window = dynamic_cast<RoutedPanel*>(stage.show(CCBDefine::createCCBNode(panel))))
        window->onSelectTab(tab);
}

// Writes the flags on every call, so a page that passes none is drawn with 0. They are set before
// the window is made, for it to find them.
void showPayersPage(SampleStage& stage, int tab, u32 flags = 0) {
    UserDataEx::shareInstance()->rechargeFlags = flags;
    showOnTab(stage, "CCBActivityWindow", tab);
}

// The discount is half the price, in whole numbers: 36,000 becomes 18,000. One piece remains
// unless the caller changes it.
shop_item_info_t onSale(u32 id, item_unit_t content, Currency currency, u32 price) {
    return {.goods_id = id,
            .currency = currency,
            .price = price,
            .discount_price = price / 2,
            .remaining = 1,
            .contents = {{content}}};
}

} // namespace

SAMPLE(CCBRechargeLayer) {
    // Counted from bit firstTripleUsed, the bits 0, 2, 3 and 5 are set and 1 and 4 are clear, so
    // used and unused offers appear side by side.
    UserDataEx::shareInstance()->rechargeFlags = 0b101101 << firstTripleUsed;
    stage.show(CCBDefine::createCCBNode("CCBRechargeLayer"));
}

SAMPLE(CCBVipGiftPanel) { showPayersPage(stage, 1); }
SAMPLE(CCBVipPrivilegePanel) { showPayersPage(stage, 2); }
SAMPLE(CCBFirstRechargePanel) { showPayersPage(stage, 4); }
// firstGiftTaken is the number of a bit and not a mask, hence the shift; the same holds for
// paidToday.
SAMPLE(CCBSecondRechargePanel) { showPayersPage(stage, 10, 1 << firstGiftTaken); }
SAMPLE(CCBDailyRechargePanel) { showPayersPage(stage, 6, 1 << paidToday); }
SAMPLE(FreshmanFundPanel) { showPayersPage(stage, 7); }

SAMPLE(LevelFundPanel) {
    // Claims are stored apart from the fund itself, and both become 1 before the page opens.
    UserDataEx::shareInstance()->levelFund = UserDataEx::shareInstance()->levelFundClaimed = 1;
    showPayersPage(stage, 8);
}

SAMPLE(MallLayer) {
    // The goods cover different cases: one at its plain price, one reduced from 40 to 30, one sold
    // out and one pack with two kinds of content. The values go by position, so they must keep to
    // the order of the fields in shop_item_info_t.
    const UList<shop_item_info_t> goods = {
        {1, said("Steamed Bun"), said("Restores 20 energy."), 2, inGold, 20, 0, 0, 0, 5, 0, {{{10003, 1}}}},
        {2,
         said("Tavern Tally"),
         said("Pays for one call in the Tavern."),
         1,
         inGold,
         40,
         30,
         0,
         0,
         0,
         7260,
         {{{10005, 1}}}},
        {3,
         said("Whetstones"),
         said("Strengthen equipment up to level 40."),
         0,
         inSilver,
         12000,
         0,
         0,
         0,
         soldOut,
         0,
         {{{21001, 10}}}},
        {4,
         said("Teacher's Pack"),
         said("Tallies, tea and notes for followers."),
         0,
         inGold,
         240,
         0,
         160,
         2,
         2,
         0,
         {{10005, 3}, {69002, 5}}},
    };
    // The total of 24 is larger than the four goods sent, as for a shop with more than one page.
    stage.answer(Cmd::getShop, {.shop_kind = itemShop, .page = 1, .total = 24, .goods = goods});
    // These counts are independent of the sample player's bag: the reply says 2 buns and 148
    // whetstones, while fillBag gives 3 and 60.
    stage.answer(Cmd::countItems, {{{10003, 2}, {10005, 0}, {21001, 148}}});
    showOnTab(stage, "MallLayer", itemShop);
}

SAMPLE(CCBLimitShop) {
    UList<shop_item_info_t> goods = {onSale(1, {10010, 2}, inGold, 100),
                                     onSale(2, {21001, 30}, inSilver, 36000),
                                     onSale(3, {10006, 1}, inGold, 280),
                                     onSale(4, {10082, 10}, inSilver, 30000)};
    // The second of the goods, sold for silver, loses the single piece that onSale gave it.
    goods[1].remaining = soldOut;
    stage.answer(Cmd::getShop, {limitedShop, 1, 4, true, 20'000, goods});
    UserDataEx::shareInstance()->limitShop = 1;
    showOnTab(stage, "MallLayer", limitedShop);
}

SAMPLE(CCBSecretShop) {
    stage.answer(Cmd::getMagicStore,
                 {5400,
                  {{21001, 10, 8000},
                   {10001, 3, 1200, 1},
                   {20202, 5, 8000},
                   {21104, 10, 9000},
                   {20716, 1, 4500},
                   {10094, 1, 11000}}});
    stage.show(CCBDefine::createCCBNode("CCBSecretShop"));
}

SAMPLE(CCBBoxOpen) {
    // The content is handed over after the popup has joined the stage.
    if (auto* const box = dynamic_cast<BoxOpenPopup*>(stage.show(CCBDefine::createCCBNode("CCBBoxOpen"))))
        box->setContent(0, 10093, 12, 3);
}
