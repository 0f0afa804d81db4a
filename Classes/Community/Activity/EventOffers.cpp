// Three small pages of the event board: double experience, the festival's trades, and the prize for a
// payment.

#include "Community/Activity/EventPage.h"
#include "Community/Control/ClaimRow.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTips.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "Rules/EventRules.h"
#include "TimerManager.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::getLocalString;

namespace {

class CCBDoubleExp : public LayoutPanel<CCBDoubleExp, Node>, public EventPage {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBDoubleExp.ccbi";

    void setContent(const Heading& heading, const Lines& lines) override {
        visible = lines.size() >= 2;
        if (!visible) return;
        showEventHeader(this, heading);
        setContentDetail(1, lines[0], "str_activity_saturday_double_exp");
        setContentDetail(2, lines[1], "str_activity_sunday_double_exp");
    }

private:
    CCB_NUMBERED(ClaimButton, BtnGo, 1, 2)
    CCB_NUMBERED(CountdownLabel, LblLeft, 1, 2)
    CCB_SELECTORS(onGo)

    // A claimed line's id is the time that it still runs.
    void setContentDetail(int group, const bulletin_node_t& line, const char* tipKey) {
        const bool claimed = line.status == EventRules::claimed;
        const int left = claimed ? i32(line.id) : 0;
        BtnGo[group]->setState(claimStateOf(claimed, line.status == EventRules::claimable),
                               getLocalString(tipKey));
        BtnGo[group]->visible = left <= 0;
        LblLeft[group]->visible = left > 0;
        if (left <= 0) return;
        LblLeft[group]->start(left, {this, [group](CCBDoubleExp* self) { self->setTimeOver(group); }});
        TimerManager::getInstance()->setDoubleExpTimer(left);
    }

    void setTimeOver(int group) {
        LblLeft[group]->visible = false;
        BtnGo[group]->visible = true;
    }

    void onGo(Node* button) {
        const auto tell = [](CCBDoubleExp*, const PendingClaim::Reply& reply) {
            post("BULLETIN_INFO_REFRESH", int(reply.bonus_id));
        };
        claiming.send(PlatformBonusType::weekend, button->tag, {this, tell});
    }

    PendingClaim claiming;
};

// A trade: its line's id is the type of its claim, its first two items are its price, and the third its gift.
class CCBGiftExchangeItem : public LayoutPanel<CCBGiftExchangeItem, Node> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBGiftExchangeItem.ccbi";

    enum Flag { section, made, limit };

    Callback<> traded;

    void setContent(const bulletin_node_t& line) {
        for (int index = 0; index < std::min<int>(line.items.size(), 3); ++index) {
            BtnItem[index]->price = QzTips::noPrice;
            BtnItem[index]->setItem(line.items[index].item_id, line.items[index].count);
        }

        const int most = line.flags[limit], left = std::max(most - line.flags[made], 0);
        isUsedUp = most > 0 && left == 0;
        LblLeft->text = most > 0 ? formatText("( %d / %u )", left, most) : "";
        LblLeft->color = isUsedUp ? Colors::lightRed : Colors::green;
        CommonUtility::setButtonEnableState(
            BtnGet, !isUsedUp, "public/public_btn_gray.png", 20, {this, &CCBGiftExchangeItem::onGet});
    }

private:
    CCB_NUMBERED(ItemView, BtnItem, 0, 2)
    CCB_NODES(Label, LblLeft)
    CCB_NODES(ControlButton, BtnGet)
    CCB_SELECTORS(onGet)

    void onGet() {
        if (isUsedUp) QzTopLayer::getInstance()->ShowTip(getLocalString("event_trade_used_up"));
        else traded();
    }

    bool isUsedUp = false;
};

class CCBGiftExchangeLayer : public LayoutPanel<CCBGiftExchangeLayer, Node>, public EventPage {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBGiftExchangeLayer.ccbi";

    void setContent(const Heading&, const Lines& received) override {
        lines = received;
        LblTime->start(secondsUntilEndOf(UserDataEx::shareInstance()->lastLoginDate),
                       {this, &CCBGiftExchangeLayer::onTimeOver});
        showTrades();
    }

private:
    using enum CCBGiftExchangeItem::Flag;

    CCB_NODES(CountdownLabel, LblTime)
    CCB_NODES(ListBox, Trades)
    CCB_SELECTORS(onAdd)
    CCB_RENEW(OnlineManager::sharedManager()->userGetPackageToOnline()) // they are paid from it

    void showTrades() {
        std::vector<Node*> cells;
        for (u8 number = 0; number < 3; ++number) {
            const std::size_t before = cells.size();
            for (std::size_t index = 0; index < lines.size(); ++index) {
                if (lines[index].flags[section] != number) continue;
                if (cells.size() == before) cells.push_back(createSectionHead(number, lines[index].progress));
                CCBGiftExchangeItem* const row = CCBGiftExchangeItem::create();
                if (!row) continue;
                row->setContent(lines[index]);
                row->traded = {this, [index](CCBGiftExchangeLayer* self) { self->trade(index); }};
                cells.push_back(row);
            }
        }
        Trades->setCells(cells);
    }

    Node* createSectionHead(int number, u32 endDate) {
        Node* const head = Node::create();
        head->setContentSize({672, 36});
        place(head, Sprite::create("public/label_bottom.png"), {336, 18});
        addLabel(
            head, getLocalString(formatText("gift_exchange_type%d", number)), 22, {336, 18}, Colors::gold);
        if (const i64 left = secondsUntilEndOf(endDate); left > 0) {
            CountdownLabel* const time = place(head, CountdownLabel::create(), {660, 18}, Anchor::right);
            time->fontSize = 18;
            time->start(left, {this, &CCBGiftExchangeLayer::onTimeOver});
        }
        return head;
    }

    Price priceOf(std::size_t index) const {
        const auto& items = lines[index].items;
        return {items.begin(), items.begin() + std::min<std::size_t>(items.size(), 2)};
    }

    void trade(std::size_t index) {
        if (!checkPrices(priceOf(index))) return;
        claiming.send(lines[index].id, 0, {this, &CCBGiftExchangeLayer::getBonusSucc}, {}, priceOf(index));
    }

    void getBonusSucc(const PendingClaim::Reply& reply) {
        for (bulletin_node_t& line : lines)
            if (line.id == reply.bonus_type && line.flags[made] < UINT8_MAX) ++line.flags[made];
        QzTopLayer::getInstance()->ShowRewards(reply.items);
        showTrades();
    }

    void onTimeOver() {
        Global::_bulletin_tab_index = -1;
        reloadBoard();
    }

    void onAdd() { GameManager::sharedInstance()->showRechargeLayer(); }

    Lines lines;
    PendingClaim claiming;
};

class CCBTroubleHeroRecharge : public LayoutPanel<CCBTroubleHeroRecharge, Node>, public EventPage {
public:
    static constexpr auto layoutFile = "BonusNew/TroublHeroRecharge.ccbi";

    void setContent(const Heading& heading, const Lines& lines) override {
        if (!lines.empty()) prize = lines.front().items;
        Rewards->show(prize);
        LblAbout->setText(descriptionOf(heading), 104);
        showTimeLeft(timerlables, heading);
    }

private:
    CCB_NODES(RewardSlots, Rewards)
    CCB_NODES(ColorLabelTTF, LblAbout)
    CCB_NODES(CountdownLabel, timerlables)
    CCB_NODES(ClaimButton, BtnGet)
    CCB_SELECTORS(onPurchase, onGet)
    CCB_OBSERVE("GET_CHAOS_PRIZE_INFO", RefView)
    CCB_RENEW(OnlineManager::sharedManager()->getEventCountToOnline(DailyEvent::chaosPrize, false))

    void loadLayer() override { RefView(); }

    void RefView() {
        const u8 state = UserDataEx::shareInstance()->chaosPrize;
        BtnGet->setState(claimStateOf(state == EventRules::claimed, state == EventRules::claimable),
                         getLocalString("txt_new_re_no_fit_tip"));
    }

    void onPurchase() { GameManager::sharedInstance()->showRechargeLayer(); }
    void onGet() {
        claiming.send(PlatformBonusType::chaosPrize, 1, {this, &CCBTroubleHeroRecharge::onGet_cbk});
    }

    void onGet_cbk() {
        QzTopLayer::getInstance()->ShowAwardLayer(prize, true);
        RefView();
        post("BULLETIN_INFO_REFRESH", 1);
    }

    std::vector<item_unit_t> prize;
    PendingClaim claiming;
};

} // namespace

CCB_PANEL(CCBDoubleExp)
CCB_PANEL(CCBGiftExchangeLayer)
CCB_PANEL(CCBTroubleHeroRecharge)
