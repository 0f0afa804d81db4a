// Opening chests, one or ten at a time: with their keys or, where those run short, with gold.
#include "AudioResource.h"
#include "Community/Control/CCBGetGuideLayer.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/RewardSlots.h"
#include "Community/Control/StuffTips.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/random.h"
#include "engine/timers.h"

using LocalLanguage::getLocalString;

namespace {

class CCBBoxOpen : public LayoutPanel<CCBBoxOpen, GrayLayer>, public BoxOpenPopup {
public:
    static constexpr auto layoutFile = "Box/BoxOpen.ccbi";

    void setContent(u32 /*bagKey*/, u32 chestId, u32 boxesHeld, u32 keysHeld) override {
        const item* const chest = GameData::getItem(chestId);
        if (!chest) return;
        boxId = chestId;
        boxes = boxesHeld;
        keys = keysHeld;
        grade = std::clamp(chest->quarty - 1, 1, 4);

        LblTitle->text = chest->item_name;
        BoxIcon->setPicture(CommonUtility::getItemIcon(boxId));
        Key->setPicture(keyPicture());
        showPossibleGains(chest->effect + 1);
        showCounts();
        dropBox();
    }

private:
    static constexpr u32 many = 10;

    CCB_NODES(Label, LblTitle, LblKeyCount, LblBoxCount, LblPrice1, LblPrice10)
    CCB_NODES(Sprite, Box, Shadow, Glow, Key, BoxIcon, PriceIcon1, PriceIcon10)
    CCB_NODES(RewardSlots, Possible)
    CCB_NODES(ControlButton, BtnOpen, BtnOpen10)
    CCB_SELECTORS(onOpen, onOpen10, onAddGold, onAddKey, onAddBox)

    CCB_OBSERVE("BAGCHANGE_NOTE", countAnew)
    CCB_RENEW(OnlineManager::sharedManager()->userGetPackageToOnline())

    void loadLayer() override { touch(-100, -101); }

    std::string keyPicture() const { return formatText("Box/key%d.png", grade); }

    void showPossibleGains(u32 recipeId) {
        constexpr std::size_t places = 6;
        const SwapItem_t* const recipe = GameData::getSwapItem(recipeId);
        std::vector<item_unit_t> left = recipe ? recipe->itemsOut : std::vector<item_unit_t>(), shown;
        while (shown.size() < places && !left.empty()) {
            const auto drawn = left.begin() + Random::below(left.size());
            shown.push_back(*drawn);
            left.erase(drawn);
        }
        Possible->show(shown);
    }

    void dropBox() {
        closeBox();
        const Point rest = Box->position;
        Box->position.y += 160;
        Box->runAction(Act::sequence({Act::moveTo(0.2, rest),
                                      Act::scaleTo(0.1, 1.1f, 0.9f),
                                      Act::scaleTo(0.1, 0.9f, 1.1f),
                                      Act::scaleTo(0.05, 1.05f, 0.95f),
                                      Act::scaleTo(0.05, 0.95f, 1.05f),
                                      Act::scaleTo(0.025, 1)}));
        Shadow->setScale(0.3f);
        Shadow->runAction(Act::scaleTo(0.2, 0.8f));
    }

    // Prices

    // 0 where keys pay.
    u32 getOpenBoxCost(u32 count) const {
        const GameData::BoxPrice price = GameData::getOpenBoxNeedGold(boxId);
        return keys >= count ? 0 : count == many ? price.ten : price.one;
    }

    void countAnew() {
        boxes = UserData::sharedInstance()->getItemCount(boxId);
        keys = UserData::sharedInstance()->getItemCount(boxId + 1);
        showCounts();
    }

    void showCounts() {
        LblKeyCount->text = std::to_string(keys);
        LblBoxCount->text = std::to_string(boxes);
        showPrice(1, PriceIcon1, LblPrice1, BtnOpen);
        showPrice(many, PriceIcon10, LblPrice10, BtnOpen10);
    }

    void showPrice(u32 count, Sprite* icon, Label* label, ControlButton* button) {
        const bool keysPay = keys >= count;
        icon->setPicture(keysPay ? keyPicture() : "public/gold.png");
        label->text = std::to_string(keysPay ? count : getOpenBoxCost(count));
        button->enabled = boxes >= count;
    }

    // Opening

    void onOpen() { open(1); }
    void onOpen10() { open(many); }

    void open(u32 count) {
        constexpr int reminder = 25;
        const UserData& user = *UserData::sharedInstance();
        if (std::cmp_less(user.bagCapacity - user.bagUsed, count))
            return void(QzTopLayer::getInstance()->showOKMsgBox(getLocalString("str_lack_bag_room")));

        const u32 gold = getOpenBoxCost(count);
        if (gold == 0) return send(count, 0);
        if (!checkPrice({ItemId::gold, gold}, "str_lack_openbox_gold")) return;
        QzTopLayer::getInstance()->showRemindMsgBox(
            reminder,
            LocalLanguage::formatLocalString("str_openbox_cost_gold_if_lack_key", gold),
            {this, [=](Self* self) { self->send(count, gold); }});
    }

    void send(u32 count, u32 gold) {
        opening.send(
            [&] {
                return OnlineManager::sharedManager()->userUseItem(0, boxId, count, {{ItemId::gold, gold}});
            },
            {this,
             [=](Self* self, const Payload& news) {
                 self->onOpened(count, gold, SwapResult::of(news)->gains);
             }},
            {},
            [id = boxId](const Payload& news) {
                const auto* const use = news.as<cli_user_use_item_out>();
                return use && use->used_item_id == id;
            });
    }

    void onOpened(u32 count, u32 gold, const List<package_item_t>& gains) {
        boxes -= std::min(boxes, count);
        if (gold == 0) keys -= std::min(keys, count);
        showCounts();

        AudioResource::shareAudioResource()->playEffect("music/baoxiang.mp3");
        Box->setPicture(formatText("Box/box_open%d.png", grade));
        Box->runAction(Act::sequence({Act::moveBy(0.05, {0, 10}),
                                      Act::moveBy(0.05, {0, -10}),
                                      Act::moveBy(0.025, {0, 5}),
                                      Act::moveBy(0.025, {0, -5})}));
        Glow->visible = true;
        runAction(Act::sequence(
            {Act::delay(0.2), Act::call(this, [gains](Self* self) { self->showGains(gains); })}));
        schedule(this, &Self::closeBox, after(3));
    }

    void showGains(const List<package_item_t>& gains) {
        QzTopLayer* const top = QzTopLayer::getInstance();
        if (gains.size() > 1) top->ShowAwardLayer(CommonUtility::toItemUnitVector(gains), true);
        else top->ShowBoxTip(gains, Box->getWorldBox().centre() + Point{0, 40});
    }

    void closeBox() {
        Box->setPicture(formatText("Box/box_normal%d.png", grade));
        Glow->visible = false;
    }

    // The ways to more

    void onAddGold() { GameManager::sharedInstance()->showRechargeLayer(); }
    void onAddKey() { showGuide(GuideType::keys, boxId + 1); }
    void onAddBox() { showGuide(GuideType::boxes, boxId); }

    static void showGuide(GuideType type, u32 itemId) {
        if (const item* const record = GameData::getItem(itemId))
            CCBGetGuideLayer::showGetGuideLayer(
                type, LocalLanguage::formatLocalString("dialog_no_key", record->item_name));
    }

    u32 boxId = 0, boxes = 0, keys = 0;
    int grade = 1; // of its pictures
    PendingRequest opening{Cmd::useItem, "SWAPCOMPLETE_NOTE"};
};

} // namespace

CCB_PANEL(CCBBoxOpen)
