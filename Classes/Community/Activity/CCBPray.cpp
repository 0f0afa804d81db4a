// The prayer dial: eight prizes in a ring, of which the server draws one, or ten.

#include "Community/Activity/EventPage.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/CurrencyLabel.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/MenuTag.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/QualityColors.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/EventRules.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

#include <ranges>

using EventRules::Prayer;
using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

class CCBPrayDesc : public LayoutPanel<CCBPrayDesc, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBPrayDesc.ccbi";

private:
    CCB_NODES(Label, lblDesc)

    void loadLayer() override {
        touch(-50, -51);
        using namespace EventRules;
        lblDesc->text = formatLocalString("str_pray_desc", onePrayer.gold, tenPrayers.slips, tenPrayers.gold);
    }
};

class CCBPray : public LayoutPanel<CCBPray, Node>, public EventPage {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBPray.ccbi";

    // The first line's id is the recipe whose lots are the prizes.
    void setContent(const Heading& heading, const Lines& lines) override {
        showTimeLeft(LblTime, heading);
        const SwapItem_t* const recipe = lines.empty() ? nullptr : GameData::getSwapItem(lines.front().id);
        if (!recipe || std::ssize(recipe->randItemsOut) < slotCount) return;
        for (int slot = 0; slot < slotCount; ++slot)
            Slot[slot + 1]->setItem(recipe->randItemsOut[slot].item_id, recipe->randItemsOut[slot].count);
    }

private:
    static constexpr int slotCount = 8;

    CCB_NUMBERED(ItemView, Slot, 1, slotCount) // in the order of the ring
    CCB_NODES(Sprite, Highlight)
    CCB_NODES(ControlButton, btnPray, btnPray10)
    CCB_NODES(Label, lblLeftCnt, LblPrice, LblPrice10)
    CCB_NODES(CountdownLabel, LblTime)
    CCB_NODES(ListBox, Log)
    CCB_SELECTORS(onPray, onPray10, onDesc, onAddGold)
    CCB_RENEW(showPrayersLeft())
    CCB_RENEW(OnlineManager::sharedManager()->userGetPackageToOnline()) // the last may lack his newest slips

    void loadLayer() override {
        using namespace EventRules;
        LblPrice->text = formatLocalString("pray_price", onePrayer.slips, onePrayer.gold);
        LblPrice10->text = formatLocalString("pray_price", tenPrayers.slips, tenPrayers.gold);
        Log->setCells({}); // which says that there are none
    }

    void onExit() override {
        secret.reset(); // what he buys in another window shows there
        LayoutPanel::onExit();
    }

    u32 prayersLeft() const {
        return std::max<i64>(
            i64(GameData::getVipFunction(user.getVipLevel(), vipPrayers)) - user.ex->prayCount, 0);
    }

    void showPrayersLeft() {
        lblLeftCnt->text = std::to_string(prayersLeft());
        Log->visible = user.ex->prayCount == 0 || !Log->isEmpty(); // it knows only of those in this visit
    }

    bool hasSlips(Prayer prayer) const { return user.getItemCount(EventRules::prayerSlip) >= prayer.slips; }

    bool mayPray(Prayer prayer) {
        if (prayersLeft() < prayer.draws)
            return offerMoreByVip("str_pray_upvip_tip", "str_pray_lack_cnt"), false;
        if (user.bagCapacity - user.bagUsed < i32(prayer.draws))
            return overlay.showOKMsgBox(getLocalString("str_lack_bag_room")), false;
        return hasSlips(prayer) || checkPrice({ItemId::gold, prayer.gold}, "str_lack_pray_gold");
    }

    void onPray() {
        if (mayPray(EventRules::onePrayer)) pray(EventRules::onePrayer);
    }

    void onPray10() {
        constexpr int reminder = 24;
        if (!mayPray(EventRules::tenPrayers)) return;
        if (hasSlips(EventRules::tenPrayers)) return pray(EventRules::tenPrayers);
        overlay.showRemindMsgBox(reminder,
                                 formatLocalString("str_pray_lack_token_x10", EventRules::tenPrayers.gold),
                                 {this, [](CCBPray* self) { self->pray(EventRules::tenPrayers); }});
    }

    void pray(Prayer prayer) {
        const auto answered = [](CCBPray* self, const PendingClaim::Reply& reply) {
            self->onGetPlatformBonus(reply.items);
        };
        if (claiming.send(PlatformBonusType::goldPackage,
                          prayer.claimId,
                          {this, answered},
                          {this, &CCBPray::comeToRest},
                          {{ItemId::gold, hasSlips(prayer) ? 0 : prayer.gold}})) {
            btnPray->enabled = btnPray10->enabled = false;
            secret.emplace();
        }
    }

    void onGetPlatformBonus(const std::vector<item_unit_t>& prizes) {
        won.insert(won.end(), prizes.begin(), prizes.end());
        showPrayersLeft();
        lblLeftCnt->stopAllActions();
        lblLeftCnt->visible = true;
        lblLeftCnt->color = Colors::lightRed;
        lblLeftCnt->runAction(Act::sequence({Act::blink(1, 3), Act::tintTo(0, Colors::yellow)}));

        for (int slot = 0; slot < slotCount && prizes.size() == 1; ++slot)
            if (Slot[slot + 1]->getItemId() == prizes.front().item_id) return spinTo(slot);
        if (!prizes.empty()) overlay.ShowAwardLayer(prizes, false);
        comeToRest();
    }

    // Four rounds: it gathers speed in the first, and loses it in the last.
    void spinTo(int slot) {
        const int from = position, target = position / slotCount * slotCount + slot + 4 * slotCount;
        std::vector<Action*> steps;
        double pause = 0.4;
        for (position = from; position <= target; ++position) {
            if (position >= target - slotCount) pause *= 1.5;
            steps.push_back(Act::delay(pause));
            steps.push_back(Act::place(Slot[position % slotCount + 1]->position));
            if (position < from + slotCount) pause /= 1.5;
        }
        steps.push_back(Act::call(this, &CCBPray::onDialStopped));

        Highlight->stopAllActions();
        Highlight->visible = true;
        Highlight->opacity = 255;
        Highlight->setScale(1);
        Highlight->runAction(Act::sequence(steps));
    }

    void onDialStopped() {
        Highlight->runAction(
            Act::forever(Act::sequence({Act::together({Act::scaleTo(1, 1.05f), Act::fadeOut(1)}),
                                        Act::scaleTo(0, 1),
                                        Act::fadeTo(0, 255)})));
        overlay.ShowSingleTip(won.back().item_id, won.back().count);
        comeToRest();
    }

    void comeToRest() {
        secret.reset();
        btnPray->enabled = btnPray10->enabled = true;
        Log->fill(won | std::views::reverse, [](item_unit_t prize) -> Node* {
            const item* const gift = GameData::getItem(prize.item_id);
            if (!gift) return nullptr;
            const char* const key = prize.count < 2 ? "str_pray_got_1" : "str_pray_got_x";
            return ColorLabelTTF::createParagraph(formatLocalString(key, gift->item_name, prize.count),
                                                  18,
                                                  Colors::white,
                                                  {itemQualityColor(gift->quarty)},
                                                  200);
        });
        showPrayersLeft();
    }

    void onDesc() { overlay.showPopup<CCBPrayDesc>(); }
    void onAddGold() {
        GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::recharge, ShowSubLayerType::push);
    }

    UserData& user = *UserData::sharedInstance();
    QzTopLayer& overlay = *QzTopLayer::getInstance();
    int position = 0; // in steps; the slot is that modulo 8
    std::vector<item_unit_t> won;
    PendingClaim claiming;
    std::optional<CurrencyLabel::Secret> secret; // until the dial stands
};

} // namespace

CCB_PANEL(CCBPrayDesc)
CCB_PANEL(CCBPray)
