#include "BattleScene/Results/CCBPanelFailureNew.h"

#include "Community/Control/EnergyOffer.h"
#include "Community/MenuTag.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Battle.h"
#include "Network/OnlineManager.h"
#include "Tutorial/MenuFunctions.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

CCB_PANEL(CCBPanelFailureNew);

static bool hasBoughtGold() { return UserData::sharedInstance()->getBuyGold() > 0; }

void spreadOpenWays(std::initializer_list<Node*> ways, float x, float distance) {
    x -= distance * (std::ranges::count(ways, true, &Node::visible) - 1.f) / 2;
    for (Node* way : ways)
        if (way->visible) way->position.x = std::exchange(x, x + distance);
}

CCBPanelFailureNew::CCBPanelFailureNew() : reviving(Cmd::reviveInBattle, "REVIVE_IN_BATTLE_NOTE") {}

void CCBPanelFailureNew::loadLayer() {
    touch(-10, -11);
    skillup->visible = !isIgnorMenu(MenuTag::skills);
    discipleup->visible = !isIgnorMenu(MenuTag::followers);
    LblFirstAdvice->visible = !skillup->visible && !discipleup->visible; // money must not be the only one
    recharge_package->visible =
        !LblFirstAdvice->visible && !hasBoughtGold() && !isIgnorMenu(MenuTag::activityPreview);
    supreme_welfare->visible = !LblFirstAdvice->visible && hasBoughtGold();
    spreadOpenWays({skillup, discipleup, recharge_package, supreme_welfare}, discipleup->position.x, 210);
    setNeedRevive(false);
}

void CCBPanelFailureNew::setNeedRevive(bool offered) {
    BtnRenew->visible = BtnReturn->visible = offered;
    lbltext->visible = lblneedGold->visible = sprGold->visible = offered;
    BtnReturn2->visible = !offered;
    lblneedGold->text = std::to_string(revivePrice());
}

void CCBPanelFailureNew::setTimeIsUp() {
    LblAdvice->text = LocalLanguage::getLocalString("str_defeat_late_advice");
    if (!LblFirstAdvice->visible) return;
    LblFirstAdvice->visible = false; // it tells how not to be hurt
    LblAdvice->position = LblFirstAdvice->position;
}

void CCBPanelFailureNew::countDown(int seconds) {
    LblCountDown->text = std::to_string(seconds);
    if (seconds <= 0) return onReturn();
    const auto goOn = [seconds](CCBPanelFailureNew* panel) { panel->countDown(seconds - 1); };
    runAction(Act::sequence({Act::delay(1), Act::call(this, goOn)}));
}

void CCBPanelFailureNew::shakeSelf() { runAction(Act::shake(0.1, {5, 5})); }

u32 CCBPanelFailureNew::revivePrice() const {
    constexpr u32 lastCheapLevel = 22;
    if (UserData::sharedInstance()->hero->getLV() <= lastCheapLevel) return 1;
    return 20 * ((battle ? battle->getReviveCount() : 0) + 1);
}

void CCBPanelFailureNew::onRenew() {
    if (UserData::sharedInstance()->getGold() < revivePrice())
        return showLocalTip("str_gold_not_enough_relive");
    reviving.send([&] { return OnlineManager::sharedManager()->userReviveInBattle(0, revivePrice()); },
                  {this, &CCBPanelFailureNew::reviveInBattle});
}

void CCBPanelFailureNew::reviveInBattle() {
    if (battle) battle->revive();
    removeFromParent();
}

void CCBPanelFailureNew::onClickRechageAndWelfare() {
    leaveFor(hasBoughtGold() ? MenuTag::activityWindowTab1 : MenuTag::activityPreview);
}

void CCBPanelFailureNew::leaveFor(kUIMenuTag panel) {
    onChoice(panel);
    if (battle) battle->giveUp();
}

void CCBPanelFailureNew::onShowDialog(const int* purchases) {
    if (purchases) offerEnergy({this, &CCBPanelFailureNew::onReturn});
}
