/*
 * Draws star stones for silver and shows which astrologer is on duty. A tap on a draw button leads
 * to drawStones, which checks bag and price and sends the request; the answer reaches astrology,
 * which plays the stones into the bag one by one. setIndex is the one place that changes
 * astrologer, and it keeps heads, glow, price and call button in step with it. The buttons are
 * disabled while the stones fly, so no second draw can start from them.
 */
#include "Community/Star/CCBStarCalc.h"

#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Star/StarStoneTips.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Controlls/RemindMessageBox.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

using LIB_FORMULA::astrologerCount;
using LIB_FORMULA::callAstrologerCostGold;
using LIB_FORMULA::calledAstrologer;
using LIB_FORMULA::get_astrology_cost_yxb;

void CCBStarCalc::loadLayer() {
    Eight->runAction(Act::forever(Act::rotateBy(4, 360)));
    for (int index = 0; index < Head.size(); ++index) {
        Effect[index]->runAction(Act::forever(Act::rotateBy(4, 360)));
        // Astrologers count from 1, the arrays of sprites from 0.
        const std::string price =
            LocalLanguage::formatLocalString("starcalc_9", get_astrology_cost_yxb(index + 1));
        addLabel(Num[index], price, 20, Num[index]->getContentSize().centre() + Point{14, 0}, Colors::yellow);
    }
    BtnOneCalc->setTitle(LocalLanguage::formatLocalString(
        "star_draw_all", UserData::getShortNum(LIB_FORMULA::mostSilverForAllDraws)));
    // Shows the default astrologer until getStarList brings the real one.
    setIndex(astrologer);
}

void CCBStarCalc::setIndex(u32 number) {
    // The clamp keeps one head on duty and the price lookup in range: 0 becomes 1.
    astrologer = std::clamp(number, 1u, astrologerCount);
    for (int index = 0; index < Head.size(); ++index) {
        const bool onDuty = index + 1u == astrologer;
        Effect[index]->visible = Num[index]->visible = onDuty;
        Head[index]->grey = !onDuty;
    }
    BtnCall->visible = astrologer < calledAstrologer;
}

void CCBStarCalc::getStarList(const cli_user_get_star_list_out* list) {
    if (list) setIndex(list->astrologer);
}

// Drawing

void CCBStarCalc::onOneCalc() {
    TutorialManager::getInstance()->trySkipShowStepAndFinish(lesson, 1, true);
    drawStones(DrawMode::asOftenAsItGoes);
}

void CCBStarCalc::drawStones(u32 mode) {
    if (!bag || bag->isBagFull()) return showLocalTip("starcalc_1");
    // Even for a draw of many, only the price of a single draw by the present astrologer is
    // checked here.
    if (!checkPrice({ItemId::silver, get_astrology_cost_yxb(astrologer)}, "starcalc_2")) return;
    // Kept for astrology, which takes its pace from it.
    drawMode = mode;
    OnlineManager::sharedManager()->userAstrology(mode, astrologer);
}

// The stones leave one after the other, and with each the duty moves on. The buttons come back with the last,
// whether the bag has room for it or not.
void CCBStarCalc::astrology(const cli_user_astrology_out* result) {
    if (!result || !bag) return;
    const double step = drawMode == DrawMode::once ? 0.5 : 0.2;
    const std::size_t drawn = std::min<std::size_t>(result->astrologers.size(), LIB_FORMULA::starBagSize);

    std::vector<Action*> turns;
    for (std::size_t turn = 0; turn < drawn; ++turn) {
        // The astrologer who drew this stone; clamped because it indexes Head.
        const u32 from = std::clamp(result->astrologers[turn], 1u, astrologerCount);
        // Stones start one step apart: in a long draw, at 0, 0.2 and 0.4 seconds. The first turn
        // adds no action, so each later astrologer lights up one step before his stone leaves, and
        // the final call comes at 0.4, with the third stone.
        bag->receive(result->stones[turn], Head[from - 1], turn * step, step);
        if (turn == 0) continue;
        turns.push_back(Act::call(this, [from](CCBStarCalc* self) { self->setIndex(from); }));
        turns.push_back(Act::delay(step));
    }
    // Added outside the loop, so the buttons come back even if no stone was drawn. The number is
    // copied because the call runs after this method has returned.
    turns.push_back(Act::call(this, [last = result->astrologer](CCBStarCalc* self) {
        self->setIndex(last);
        self->setButtonsEnabled(true);
    }));
    setButtonsEnabled(false);
    runAction(Act::sequence(turns));
}

void CCBStarCalc::setButtonsEnabled(bool enabled) {
    BtnEquip->enabled = BtnOneConvert->enabled = BtnOneCalc->enabled = BtnCalc->enabled = BtnCall->enabled =
        enabled;
}

// Calling a better astrologer

void CCBStarCalc::onCall() {
    constexpr int callReminder = 20;
    // Gold is checked before the question is asked; the request itself is handed to the message
    // box as its action.
    if (!checkPrice({ItemId::gold, callAstrologerCostGold}, "starcalc_5")) return;
    RemindMessageBox::create(callReminder,
                             LocalLanguage::formatLocalString("starcalc_6", callAstrologerCostGold),
                             {OnlineManager::sharedManager(), &OnlineManager::userCallAstrologer})
        ->showMessageBox();
}

// Also hides BtnCall, since the new number is no longer below calledAstrologer.
void CCBStarCalc::callAstrologer() { setIndex(calledAstrologer); }

// Converting

void CCBStarCalc::onItemClick(StarBagItem* square) {
    StarStoneConvertTips* const tip = StarStoneConvertTips::create();
    // This page has no seats to offer, so the tip gets an empty StarSeat.
    tip->setStone(square->getStone(), {}, square);
    showTip(tip);
}

void CCBStarCalc::onOneConvert() {
    if (bag) bag->askToConvertAll();
}
