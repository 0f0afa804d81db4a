/*
 * Shows the gold bought so far against what the VIP levels need, and provides a button that opens
 * the recharge panel. refresh() works everything out anew from the user's data, at loading, at a
 * change of the user or after setGoal(). The text may name a distant goal, while the bar covers
 * just the step to the next level.
 */
#include "Community/Recharge/VipProgress.h"

#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "LoginLayer/GameManager.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/CommerceRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;

CCB_KIND(VipProgress)

void VipProgress::setGoal(int vipLevel) {
    if (vipLevel <= UserData::sharedInstance()->getVipLevel()) return;
    goal = vipLevel;
    refresh();
}

void VipProgress::refresh() {
    const UserData& user = *UserData::sharedInstance();
    const auto need = [](int level) -> i64 { return GameData::getVipFunction(level, vipNeedGold); };
    const i64 have = i64(user.getBuyGold()) + user.getBuyGoldSpec();
    const int level = user.getVipLevel(), next = std::min(level + 1, VipConf::maxLevel);
    // A goal that has been overtaken gives way to the next level by itself.
    const int named = std::max(goal, next);

    vip_level->text = std::to_string(level);
    nextLevelLabel->setText(
        level >= VipConf::maxLevel
            ? formatLocalString("max_vip", level)
            : formatLocalString("vip_need_gold", std::max<i64>(need(named) - have, 0), named));

    // Measured from the threshold of the level before: with thresholds 100 and 500 and 200 bought,
    // it shows "100 / 400" and 25 percent. The clamp keeps the bar within its ends.
    const i64 span = need(next) - need(next - 1), done = std::clamp<i64>(have - need(next - 1), 0, span);
    // The comparison also covers a span of 0, which must not be divided by.
    vipGoldBar->percentage = done == span ? 100 : 100.f * done / span;
    goldCompareLabel->text = formatText("%d / %d", done, span);
}

namespace {

class TopUpButton : public QzButton {
public:
    static TopUpButton* create() { return new TopUpButton; }

private:
    TopUpButton() {
        setButtonBgImage("Recharge/top_up.png", "Recharge/top_up_light.png");
        setLbl(LocalLanguage::getLocalString("word_recharge"), Fonts::bold, 20);
        onTouchEnd = {this, [](TopUpButton*) { GameManager::sharedInstance()->showRechargeLayer(); }};
        shine = place(this,
                      EffectResource::spriteWithEffect({.id = 36, .loop = true, .speed = 2}),
                      getContentSize().centre());
        // Sets the shine for the present state, as the observer reports only later changes.
        onPayment();
    }

    void onPayment() {
        const bool hasPaid = hasBit(UserDataEx::shareInstance()->rechargeFlags, CommerceRules::hasPaid);
        if (shine) shine->visible = !hasPaid;
    }

    Node* shine;
    Observer payments{"HAS_DAILY_NOTE", this, &TopUpButton::onPayment};
};

} // namespace

CCB_KIND(TopUpButton)
