/*
 * Lets the player draw a caravan, draw again for a better one and set out with it. The replies to
 * both kinds of draw end in showCaravan, which stores the quality and the count that decide
 * whether another draw is allowed and what it costs. Setting out takes effect only in onStarted,
 * which puts the caravan on the shared road, tells of it and closes the panel. During the lesson
 * guide locks one of the two buttons, and followHint frees both.
 */
#include "Community/bodyguard/CCBBodyguardInfoLayer.h"

#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/RewardTips.h"
#include "Community/bodyguard/BodyGuardData.h"
#include "Controlls/QualityLabel.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;

CCB_PANEL(CCBBodyguardInfoLayer);

void CCBBodyguardInfoLayer::loadLayer() { touch(-30, -31); }

void CCBBodyguardInfoLayer::onChosen(const cli_user_choose_horse_out* reply) {
    if (reply) showCaravan(reply->quality, reply->refresh_count);
}

void CCBBodyguardInfoLayer::onRerolled(const cli_user_refresh_horse_out* reply) {
    if (reply) showCaravan(reply->quality, reply->refresh_count);
}

void CCBBodyguardInfoLayer::showCaravan(u32 drawn, u32 rerollsDone) {
    using namespace EscortRules;
    quality = drawn;
    rerolls = rerollsDone;
    // With 3 free draws and 1 done it promises 2 more; once 3 are done it names the price.
    lblTip->text = rerolls < freeRerolls
                       ? formatLocalString("txt_new_bodyguard_free_flush", freeRerolls - rerolls)
                       : formatLocalString("txt_new_bodyguard_flush_sliver", goldForReroll(rerolls));
    Load->show(UserData::sharedInstance()->hero->getLV(), quality);

    // Outside 1 to bestQuality the function stops here, so such a quality is not used to pick a
    // button or a picture.
    Glow->visible = quality >= 1 && quality <= bestQuality;
    if (!Glow->visible) return;
    Glow->setPicture(caravanGlow(quality));
    Glow->position = btnHorse[int(quality)]->position;
    // The buttons' tags are qualities, so the drawn one stays bright and the others fade.
    for (ControlButton* horse : btnHorse) horse->opacity = horse->tag == int(quality) ? 255 : 150;
    lblAward->text = caravanName(quality);
    showQuality(lblAward, int(quality));
}

void CCBBodyguardInfoLayer::onHorse(Node* button) {
    BodyguardInfoTips* const tip = BodyguardInfoTips::create();
    tip->setContent(button->tag);
    showTip(tip);
}

// Drawing again. The reply's handler takes the gold.

bool CCBBodyguardInfoLayer::canBeBettered() const {
    if (quality == EscortRules::bestQuality) showLocalTip("txt_new_bodyguard_best_car");
    return quality != EscortRules::bestQuality;
}

void CCBBodyguardInfoLayer::onRefresh() {
    constexpr int reminder = 22;
    followHint(rerollHint);
    if (!canBeBettered()) return;

    const auto reroll = [](CCBBodyguardInfoLayer*) { OnlineManager::sharedManager()->userRefreshHorse(0); };
    const u32 price = EscortRules::goldForReroll(rerolls);
    // A free draw needs no consent and goes out at once. Otherwise the price is the one
    // showCaravan has shown, from the same count.
    if (price == 0) return reroll(this);
    QzTopLayer::getInstance()->showRemindMsgBox(
        reminder, formatLocalString("txt_new_bodyguard_costif_sliver_for_car", price), {this, reroll});
}

void CCBBodyguardInfoLayer::onCall() {
    constexpr int reminder = 21;
    if (!canBeBettered()) return;
    QzTopLayer::getInstance()->showRemindMsgBox(
        reminder,
        formatLocalString("txt_new_bodyguard_call_best", EscortRules::goldForTheBest),
        {this, [](CCBBodyguardInfoLayer*) { OnlineManager::sharedManager()->userRefreshHorse(1); }});
}

// Setting out

void CCBBodyguardInfoLayer::onBegin() {
    followHint(startHint);
    OnlineManager::sharedManager()->userStartEscort();
}

void CCBBodyguardInfoLayer::onStarted() {
    const UserData& user = *UserData::sharedInstance();
    // The road gets the caravan without waiting for the server's next list. This comes before the
    // note below, because onSetOut looks for the caravan on Road.
    BodyGuardData::sharedInstance()->addHorse({.user_id = user.userId,
                                               .nick = user.nickname,
                                               .quality = quality,
                                               .seconds_left = EscortRules::roadSeconds});
    post("LAYER_ESCORT_NOTE", int(quality));
    onClose();
}

void CCBBodyguardInfoLayer::onClose() {
    TutorialManager::getInstance()->trySkipStepAndFinish(escortLesson);
    removeFromParent();
}

// The lesson

Node* CCBBodyguardInfoLayer::guide(int hint) {
    // Only the button of this step can be pressed; followHint frees both again when it is.
    btnRefresh->enabled = hint == rerollHint;
    btnBegin->enabled = hint == startHint;
    return hint == rerollHint ? btnRefresh : btnBegin;
}

void CCBBodyguardInfoLayer::followHint(Hint hint) {
    btnRefresh->enabled = btnBegin->enabled = true;
    TutorialManager::getInstance()->trySkipShowStepAndFinish(escortLesson, hint, true);
}
