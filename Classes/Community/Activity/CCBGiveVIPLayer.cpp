// The first VIP level, as a gift for coming seven times; one who has it already gets more gold, and at once.

#include "Community/Control/ClaimRow.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTips.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/WelfareRules.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/progress.h"

namespace {

// A burst, out of which the badge, its banner and a line below it come in turn.
class CCBGiveVIPResult : public LayoutPanel<CCBGiveVIPResult, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBGiveVIPResult.ccbi";

    std::vector<item_unit_t> rewards;

private:
    CCB_NODES(Sprite, SprLight, SprIcon, SprTitleBG)
    CCB_NODES(Label, SprTitleBot)
    CCB_SELECTORS(onBtnOK)

    void loadLayer() override {
        touch(-60, -61);
        Sprite* const burst = EffectResource::createAnimateSprite(
            "action/explode.plist", "explode%04d.png", 1, 12, {this, &CCBGiveVIPResult::showIcon}, 1, 0.125f);
        if (!burst) return showIcon();
        place(this, burst, SprIcon->position)->setScale(3);
    }

    static void appear(Node* node, float scale, std::vector<Action*> steps) {
        node->visible = true;
        node->setScale(scale);
        node->runAction(Act::sequence(steps));
    }

    void showIcon() {
        SprLight->visible = true;
        SprLight->runAction(Act::forever(Act::rotateBy(1.5, 360)));
        appear(SprIcon,
               0.3f,
               {Act::scaleTo(0.3, 1.5f),
                Act::scaleTo(0.1, 1.2f),
                Act::call(this, &CCBGiveVIPResult::showBanner)});
    }

    void showBanner() {
        const Point home = std::exchange(SprTitleBG->position, SprIcon->position);
        appear(SprTitleBG,
               0.1f,
               {Act::together({Act::scaleTo(0.3, 1), Act::moveTo(0.3, home)}),
                Act::call(this, &CCBGiveVIPResult::showLine)});
    }

    void showLine() {
        SprTitleBot->opacity = 0;
        appear(SprTitleBot, 0.1f, {Act::together({Act::scaleTo(0.3, 1), Act::fadeTo(0.3, 255)})});
    }

    void onBtnOK() {
        QzTopLayer::getInstance()->ShowRewards(rewards);
        removeFromParent();
    }
};

class CCBGiveVIPLayer : public LayoutPanel<CCBGiveVIPLayer, Node> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBGiveVIPLayer.ccbi";

private:
    CCB_NODES(ClaimButton, BtnGet)
    CCB_NODES(Node, BtnVIP, BtnGold)
    CCB_NODES(Progress, Bar)
    CCB_NODES(Label, LblAbout, LblGold)
    CCB_NODES(ColorLabelTTF, LblStatus)
    CCB_NUMBERED(Label, Day, 1, 7)
    CCB_SELECTORS(onGet)
    CCB_SELECTOR_AS("onBtnVIP", onClickVIPIcon)
    CCB_SELECTOR_AS("onBtnGold", onClickGoldIcon)
    CCB_RENEW(showOffer())

    void showOffer() {
        vipLevel = UserData::sharedInstance()->getVipLevel();
        LblGold->text =
            LocalLanguage::formatLocalString("free_vip_gold", WelfareRules::freeVipGold(vipLevel));
        if (vipLevel > 0 && std::exchange(BtnVIP->visible, false)) {
            LblAbout->text = LocalLanguage::getLocalString("free_vip_text_for_vip");
            BtnGold->position.x = (BtnGold->position.x + BtnVIP->position.x) / 2;
        }
        showProgress();
    }

    void showProgress() {
        using namespace WelfareRules;
        using namespace LocalLanguage;
        const u32 word = UserDataEx::shareInstance()->giveVip;
        const bool claimed = hasBit(word, freeVipClaimedBit);
        const u32 days = vipLevel > 0 || claimed ? freeVipDays : std::min(bitField(word, 0, 8), freeVipDays);

        Bar->percentage = 100.0f * days / freeVipDays;
        for (u32 day = 1; day <= days; ++day) Day[day]->color = Colors::title;
        LblStatus->setText(claimed ? getLocalString("rechargepackage_gotaward")
                           : days == freeVipDays
                               ? getLocalString("free_vip_ready")
                               : formatLocalString("free_vip_days_left", freeVipDays - days));
        BtnGet->setState(claimStateOf(claimed, days == freeVipDays), getLocalString("str_cannot_get_reward"));
    }

    void onClickVIPIcon() { showVipPrivileges(ShowSubLayerType::push); }

    void onClickGoldIcon() {
        QzTips::showItemTip(ItemId::gold, 0, WelfareRules::freeVipGold(vipLevel), BtnGold, false);
    }

    void onGet() { claiming.send(PlatformBonusType::giveVip, 1, {this, &CCBGiveVIPLayer::getBonusSucc}); }

    void getBonusSucc(const PendingClaim::Reply& reply) {
        QzTopLayer& overlay = *QzTopLayer::getInstance();
        if (vipLevel > 0) overlay.ShowRewards(reply.items);
        else if (auto* const celebration = overlay.showPopup<CCBGiveVIPResult>())
            celebration->rewards = reply.items;

        showProgress();
    }

    u32 vipLevel = 0; // before the gift
    PendingClaim claiming;
};

} // namespace

CCB_PANEL(CCBGiveVIPResult)
CCB_PANEL(CCBGiveVIPLayer)
