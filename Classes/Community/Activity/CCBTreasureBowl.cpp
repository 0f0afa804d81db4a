// The treasure bowl: gold goes in, and more comes out. Each line of the event is a shake, and its threshold
// what the player must hold for it. The reply names only what he has won, and its handler credits that.

#include "Community/Activity/EventPage.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/CurrencyLabel.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/MenuTag.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzRollNumEx.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/EventRules.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

#include <ranges>

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

class CCBTreasureBowl : public LayoutPanel<CCBTreasureBowl, Node>,
                        public EventPage,
                        public QzRollNumDelegate {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBTreasureBowl.ccbi";

    void setContent(const Heading& heading, const Lines& lines) override {
        tiers = lines;
        LblRule->setText(descriptionOf(heading), 112);
        showTimeLeft(LblTime, heading);
        OnlineManager::sharedManager()->userGetActivityMsgLog(EventKind::treasureBowl);
        updateGoldAndLeftCnt();
    }

private:
    static constexpr int logRows = 5;

    CCB_NODES(Node, CounterPlace, Effects, Log)
    CCB_NODES(ControlButton, BtnShake)
    CCB_NODES(Label, LblGold, LblLeftCnt)
    CCB_NODES(CountdownLabel, LblTime)
    CCB_NODES(ColorLabelTTF, LblRule)
    CCB_SELECTORS(onShake, onAddGold)
    CCB_OBSERVE("GET_ACTIVITY_MSG_LOG", onGetActivityMsgLog)
    CCB_RENEW(updateGoldAndLeftCnt())

    void loadLayer() override {
        counter = CounterPlace->addChild(
            QzRollNumEx::create("CCBAcitveResource/bowl_num.png", 72, 6, 0.4f, 0.2f, 20));
        if (counter) counter->delegate = this;
    }

    void onExit() override {
        secret.reset(); // what he buys in another window shows there
        LayoutPanel::onExit();
    }

    int shakesLeft() const { return shakesMade < 0 ? 0 : std::max(int(tiers.size()) - shakesMade, 0); }
    u32 getNeedGold() const {
        return tiers.empty() ? 0 : (shakesLeft() > 0 ? tiers[shakesMade] : tiers.back()).threshold;
    }

    Color getColorByValue(u32 gold) const {
        if (tiers.empty()) return Colors::white;
        const auto tier = std::ranges::find_if(tiers, [gold](auto& line) { return line.threshold >= gold; });
        const auto [red, green, blue] = (tier == tiers.end() ? tiers.front() : *tier).flags;
        return {red, green, blue};
    }

    void updateGoldAndLeftCnt() {
        secret.reset();
        LblGold->text = UserData::getShortNum(user.getGold());
        LblLeftCnt->text = std::to_string(shakesLeft());
        BtnShake->enabled = true;
        const bool isOpen = shakesLeft() > 0;
        BtnShake->setTitle(isOpen ? formatLocalString("str_in_gold_ex", getNeedGold())
                                  : getLocalString("str_treasure_bowl"));
        CommonUtility::setNodeGrayState(BtnShake->getBackground(), !isOpen);
    }

    void onShake() {
        if (shakesLeft() == 0) return showLocalTip("str_lack_bowl_cnt");
        if (!checkPrice({ItemId::gold, getNeedGold()}, "str_lack_bowl_gold")) return;
        goldBefore = user.getGold();
        stake = getNeedGold();
        if (claiming.send(PlatformBonusType::treasureBowl,
                          shakesMade + 1,
                          {this, &CCBTreasureBowl::onGetPlatformBonus},
                          {this, &CCBTreasureBowl::updateGoldAndLeftCnt})) {
            BtnShake->enabled = false;
            secret.emplace();
        }
    }

    void onGetPlatformBonus(const PendingClaim::Reply& reply) {
        const auto gold = std::ranges::find(reply.items, ItemId::gold, &item_unit_t::item_id);
        shake = {.name = user.nickname, .gold_in = stake};
        shake.gold_out = shake.gold_in + (gold == reply.items.end() ? 0 : gold->count);
        isListed = false;
        doGoldBlink(goldBefore - shake.gold_in, Colors::red);

        // The counter does not turn to the number that it shows.
        if (counter && std::exchange(shownNumber, shake.gold_out) != shake.gold_out)
            counter->setNumber(shake.gold_out);
        else onRollFinished(counter);
    }

    void onRollFinished(QzRollNumEx*) override {
        constexpr Point coins[] = {
            {136, -75}, {-125, 60}, {-100, -47}, {73, 42}, {0, -143}, {164, 103}, {-222, -42}};
        for (double wait = 0; const Point where : coins) {
            Effects->runAction(Act::sequence(
                {Act::delay(wait += 0.3), Act::call(this, [where](CCBTreasureBowl* self) {
                     place<Sprite>(
                         self->Effects, EffectResource::spriteWithEffect({.id = 44, .speed = 2}), where);
                 })}));
        }

        const auto add = [this](Node* node, Point where, float scale, const std::vector<Action*>& steps) {
            if (!place<Node>(Effects, node, where)) return;
            node->setScale(scale);
            node->runAction(Act::sequence(steps));
        };
        add(Sprite::create("public/light.png"), {}, 0.2f, {Act::scaleTo(0.8, 2.2f), Act::rotateBy(2, 359)});
        add(Sprite::create("public/gold.png"),
            {},
            0,
            {Act::delay(0.5), Act::scaleTo(0.3, 4), Act::scaleTo(0.1, 3)});
        const Point purse = LblGold->toSpaceOf(Effects, {});
        add(addOutlinedLabel(
                Effects, formatLocalString("str_add_x_gold", shake.gold_out), 32, {}, Colors::yellow),
            {0, -60},
            0,
            {Act::delay(0.5),
             Act::scaleTo(0.3, 2),
             Act::scaleTo(0.1, 1.5f),
             Act::delay(1.2),
             Act::together({Act::moveTo(0.4, purse), Act::scaleTo(0.4, 0)}),
             Act::call(this, [](CCBTreasureBowl* self) {
                 self->doGoldBlink(self->user.getGold(), Colors::green);
             })});
        Effects->runAction(
            Act::sequence({Act::delay(2.8), Act::call(this, &CCBTreasureBowl::postGotTreasure)}));
    }

    void doGoldBlink(u32 gold, Color color) {
        LblGold->stopAllActions();
        LblGold->visible = true;
        LblGold->text = UserData::getShortNum(gold);
        LblGold->color = color;
        LblGold->runAction(Act::sequence({Act::blink(1, 3), Act::tintTo(0, Colors::white)}));
    }

    void postGotTreasure() {
        Effects->removeAllChildren();
        if (!std::exchange(isListed, true)) log.insert(log.begin(), shake);
        updateActivityMsgLog();
        updateGoldAndLeftCnt();
    }

    void onGetActivityMsgLog(const cli_user_get_activity_msglog_out* reply) {
        if (!reply) return;
        log = reply->entries;
        isListed = true;
        updateActivityMsgLog();
    }

    void updateActivityMsgLog() {
        Log->removeAllChildren();
        for (float y = 0; const activity_msglog_t& entry : log | std::views::take(logRows)) {
            const auto addSum = [&](const char* key, u32 gold, Color color, float x) {
                place<Node>(
                    Log,
                    ColorLabelTTF::createParagraph(formatLocalString(key, gold), 17, Colors::white, {color}),
                    {x, y},
                    Anchor::left);
            };
            shrinkInto(addLabel(Log, fitToShow(entry.name), 17, {0, y}, Colors::gold, Anchor::left),
                       {130, 30});
            addSum("str_in_gold", entry.gold_in, Colors::yellow, 138);
            addSum("str_out_gold", entry.gold_out, getColorByValue(entry.gold_in), 228);
            y -= 26;
        }
    }

    void onAddGold() {
        GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::recharge, ShowSubLayerType::push);
    }

    UserData& user = *UserData::sharedInstance();
    const i32& shakesMade = user.ex->treasureBowl;
    Lines tiers;
    std::vector<activity_msglog_t> log; // the newest first
    activity_msglog_t shake;            // the player's last
    bool isListed = true;               // it is in the log: he may have come back to a new one
    u32 goldBefore = 0, stake = 0, shownNumber = 0;
    QzRollNumEx* counter = nullptr;
    PendingClaim claiming;
    std::optional<CurrencyLabel::Secret> secret; // until the counter has told it
};

} // namespace

CCB_PANEL(CCBTreasureBowl)
