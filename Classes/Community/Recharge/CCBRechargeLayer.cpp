// Where gold is bought. The panel only orders a bill and hands it to the channel's till; the gold comes when
// the server has checked the bill (Network/Commands/PaymentCommands.cpp).
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "Network/Messages/Payment.h"
#include "Network/NetworkManager.h"
#include "Network/OnlineManager.h"
#include "Rules/CommerceRules.h"
#include "Rules/Limits.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/ConfigTXT.h"
#include "Utility/LocalLanguage.h"
#include "engine/sprite.h"
#include "engine/timers.h"
#include "platform/OcProxy.h"
#include "platform/SDKInterface.h"
#include "platform/TDInterface.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// Cells and callbacks hold it by value, so a purchase under way does not depend on the cell that
// started it.
struct Product {
    u32 index = 0;
    u32 price = 0; // in yuan

    u32 gold() const { return price * CommerceRules::goldPerYuan; }
    bool isFirst() const {
        // Each product has a bit of its own, and the first-purchase bonus lasts until that bit is
        // set.
        return !hasBit(UserDataEx::shareInstance()->rechargeFlags, CommerceRules::tripleBitOf(index));
    }
    // What the purse must have room for. The bill and the till are given the plain gold() instead.
    u32 goldWithBonus() const { return CommerceRules::goldWithBonus(index, gold(), isFirst()); }
    std::string goldText() const { return formatLocalString("str_product_gold", gold()); }
};

class RechargeProduct : public LayoutPanel<RechargeProduct, Node> {
public:
    static constexpr auto layoutFile = "Recharge/Product.ccbi";

    Callback<> onTap;

    void show(const Product& product) {
        const u32 bonus = CommerceRules::bonusGoldOf(product.index);
        Heap->setPicture(formatText("Recharge/gold_heap_%d.png", product.index));
        goldPrice->text = product.goldText();
        rmbPrice->text = formatLocalString("str_product_rmb", product.price);
        x3Bonus->visible = product.isFirst();
        // The two marks exclude each other: the ordinary bonus appears only after the
        // first-purchase one is gone, and not at all if it is 0.
        sendGold->visible = !x3Bonus->visible && bonus > 0;
        sendGold->text = formatLocalString("str_product_str_send_gold", bonus);
    }

private:
    CCB_NODES(Sprite, Heap)
    CCB_NODES(Label, goldPrice, rmbPrice, sendGold)
    CCB_NODES(Node, x3Bonus)
    CCB_SELECTORS(onBuyGold)

    void onBuyGold() { onTap(); }
};

// Asks which of the two tills it is to be.
class CCBRechargeModeLayer : public LayoutPanel<CCBRechargeModeLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "Recharge/CCBRechargeModeLayer.ccbi";

    Callback<const std::string& /*payType*/> onPay;

    void purchase(const Product& product) {
        LblGold->text = product.goldText();
        LblPrice->text = formatText("¥%d.00", product.price);
    }

private:
    CCB_NODES(Label, LblGold, LblPrice)
    CCB_SELECTORS(onPay1, onPay2)

    void loadLayer() override { touch(-50, -51); }
    void onPay1() { payWith("388"); }
    void onPay2() { payWith("387"); }

    // Reports the choice first and removes the panel last, so that nothing of it is used after the
    // removal.
    void payWith(const std::string& payType) {
        onPay(payType);
        removeFromParent();
    }
};

class CCBRechargeLayer : public LayoutPanel<CCBRechargeLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "Recharge/CCBRechargeLayer.ccbi";

private:
    CCB_NODES(ListBox, Products)
    CCB_SELECTORS(onVIP)
    CCB_OBSERVE("FIRST_RECHARGE_X3_NOTE", freshTribbleBonusButtons)

    void loadLayer() override {
        touch(-20, -30);
        freshTribbleBonusButtons();
    }

    // Runs at loading and again at each "FIRST_RECHARGE_X3_NOTE". It builds the cells anew, so a
    // first-purchase mark that no longer holds disappears. Products count from 1.
    void freshTribbleBonusButtons() {
        std::vector<Node*> cells;
        for (u32 index = 1; index <= CommerceRules::productCount; ++index) {
            const Product product{index, CommerceRules::priceOf(index, hasRoundPrices)};
            RechargeProduct* const cell = RechargeProduct::create();
            if (!cell) continue;
            cell->name = formatText("btnBuyGold%d", index);
            cell->show(product);
            // Captures a copy, because the local product ends with this turn of the loop while the
            // tap comes later.
            cell->onTap = {this, [product](Self* self) { self->onRecharge(product); }};
            cells.push_back(cell);
        }
        Products->setCells(std::move(cells));
    }

    void onVIP() { showVipPrivileges(ShowSubLayerType::fresh); }

    // The road of a payment

    void onRecharge(const Product& product) {
        // The exchange sets the lock and tells whether it was set before, so a second tap within
        // the second is dropped.
        if (std::exchange(isLocked, true)) return;
        // Scheduled before the checks below, so that the lock is also lifted when one of them
        // returns early.
        schedule(this, &Self::removeUnTouch, after(1));

        if (const NetworkManager& network = *NetworkManager::shareNetworkManager();
            !network.isOnlineConnected()) {
            // Tells two cases apart: the network is there but the game's connection is not, or
            // there is no network at all.
            QzTopLayer::getInstance()->showOKMsgBox(
                getLocalString(network.isNetConnected() ? "recharge_reconnect" : "recharge_no_network"));
            return;
        }

        const UserData& user = *UserData::sharedInstance();
        // Refuses before a bill is ordered, since the player would otherwise pay for gold that
        // exceeds the limit. The bonus counts too, so a product may be refused although its plain
        // gold would fit.
        if (user.getGold() + product.goldWithBonus() > Limits::mostHeld)
            return showLocalTip("recharge_purse_full");
        // Hands over the player's present data before either road to the bill is taken, with the
        // chooser or without.
        OcProxy::Inst()->setUserGameInfo(user.userId,
                                         user.nickname,
                                         user.zoneName,
                                         user.hero->getLV(),
                                         user.getVipLevel(),
                                         user.getGold(),
                                         user.guildName);

        // The chooser appears if either of the two flags is on or a channel has been set already.
        // Because rechargeWithType() leaves its choice in payChannel, the chooser also appears for
        // later purchases.
        const bool hasChoice = Global::_open_weixinpay || Global::_open_alipay ||
                               !SDKInterface::getInstance()->payChannel.empty();
        // With no choice to make, the bill is ordered at once and payChannel stays empty.
        if (!hasChoice) return orderBill(product);
        if (auto* const chooser = addChild(CCBRechargeModeLayer::create())) {
            chooser->purchase(product);
            chooser->onPay = {this, [product](Self* self, const std::string& payType) {
                                  self->rechargeWithType(product, payType);
                              }};
        }
    }

    void removeUnTouch() { isLocked = false; }

    // The choice is stored in the shared SDKInterface rather than passed along with the order.
    void rechargeWithType(const Product& product, const std::string& payType) {
        if (ordering.isWaiting()) return; // that bill is for the till that was chosen then
        SDKInterface::getInstance()->payChannel = payType;
        orderBill(product);
    }

    void orderBill(const Product& product) {
        // Payment goes on only when the answer arrives. The callback keeps its own copy of the
        // product, so the bill is paid for the one that was tapped even if the cells have been
        // rebuilt in the meantime.
        ordering.send([&] { return OnlineManager::sharedManager()->userGetOrderBillNo(product.index); },
                      {this, [product](Self*, const Payload& news) {
                           pay(product, *news.as<cli_user_get_pay_bill_no_out>());
                       }});
    }

    // Needs nothing of the panel but its arguments. The request is reported first, then the till
    // is opened, both with the same bill number so that the two records can be matched.
    static void pay(const Product& product, const cli_user_get_pay_bill_no_out& bill) {
        const std::string number = bill.bill_no.c_str(); // up to its first zero
        // Here the price goes as a number in yuan, which "CNY" states, and the gold without any
        // bonus.
        TDInterface::getInstance()->onChargeRequest(std::to_string(i32(bill.bill_id)),
                                                    number,
                                                    product.price,
                                                    "CNY",
                                                    product.gold(),
                                                    OcProxy::Inst()->getChannelId());
        // The till gets index and price as text; for a price of 30 that is "30", without decimals.
        SDKInterface::getInstance()->pay(std::to_string(product.index),
                                         product.goldText(),
                                         std::to_string(product.price),
                                         bill.bill_id,
                                         number);
    }

    // Read once when the panel is made, so all rebuilds of the cells use the same price list. Any
    // value but 0 counts as true.
    const bool hasRoundPrices = ConfigTXT::getInstance()->readInt("RechargePlatform") != 0;
    bool isLocked = false; // for a second after a tap
    // Ties the order to its answer, and tells rechargeWithType() whether one is still outstanding.
    PendingRequest ordering{Cmd::orderBill, "GET_ORDER_BILL_NOTE"};
};

} // namespace

CCB_PANEL(CCBRechargeLayer)
CCB_PANEL(CCBRechargeModeLayer)
