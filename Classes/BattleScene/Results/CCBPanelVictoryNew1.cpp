#include "BattleScene/Results/CCBPanelVictoryNew1.h"

#include "AudioResource.h"
#include "Controlls/CRUtils.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "TimerManager.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/settings.h"
#include "engine/timers.h"

using LocalLanguage::getLocalString;

CCB_PANEL(CCBPanelVictoryNew1);

static constexpr double starInterval = 0.3;

static std::string minutesAndSeconds(int seconds) {
    return formatText("%02d:%02d", seconds / 60, seconds % 60);
}

void CCBPanelVictoryNew1::loadLayer() {
    touch(-10, -11);
    Rays->runAction(Act::forever(Act::rotateBy(20, 360)));

    const HeroData& hero = *UserData::sharedInstance()->hero;
    Hero->setFrame(CRUtils::getJpgImage(formatText("bust/bust_%d.jpg", hero.roleId)));
    if (hero.getLV() < 7) hand = addChild(ControlTipsEx::create(), 1000);
}

void CCBPanelVictoryNew1::setResult(const VictoryResult& victory) {
    result = victory;

    for (const auto& [itemId, count] : result.drops) {
        if (count == 0 || bonusCount == Bonus.size()) continue;
        Node* const icon = CommonUtility::createItemSprite(itemId, int(count), getPrority() - 1);
        if (place(Bonus[bonusCount], icon, Bonus[bonusCount]->getContentSize().centre())) ++bonusCount;
    }

    LblTopCombo->text = std::to_string(result.bestCombo);
    LblTotalTime->text = "/" + minutesAndSeconds(result.timeLimit);
    LblCombo->text = LblExp->text = LblYxb->text = "0";
    LblSpendTime->text = minutesAndSeconds(0);
    landStars();
    schedule(this, &CCBPanelVictoryNew1::update, everyFrame().firstAfter(result.stars * starInterval));

    dial = PrizeDial::create({Item.begin(), Item.end()}, result.dialPrizes, getPrority() - 1);
    LblGold->text = std::to_string(result.price);
    turned = allTaken = result.dialPrizes.empty();
    showOffers();
    pointAt(allTaken ? BtnClose : BtnDial);
}

void CCBPanelVictoryNew1::landStars() {
    const auto land = [](CCBPanelVictoryNew1* panel) {
        panel->Board->runAction(Act::shake(0.1, {5, 5}));
        AudioResource::shareAudioResource()->playEffect("music/star.mp3");
    };
    for (int i = 0; i < Star.size(); ++i) {
        Star[i]->opacity = 0;
        Star[i]->setScale(15);
        if (i >= result.stars) continue;
        Star[i]->runAction(Act::sequence(
            {Act::delay(i * starInterval),
             Act::together({Act::fadeIn(starInterval), Act::easeSineIn(Act::scaleTo(starInterval, 1))}),
             Act::call(this, land)}));
    }

    Word->text = getLocalString(formatText("str_victory_word%d", std::clamp(result.stars, 1, Star.size())));
    Word->opacity = 0;
    Word->runAction(Act::sequence({Act::delay((result.stars + 1) * starInterval), Act::fadeIn(0.3)}));
}

// One counter after the other flickers for half a second, and then shows its number.
void CCBPanelVictoryNew1::update() {
    constexpr int framesEach = 30;
    const int counter = rolledFrames / framesEach;
    const bool settles = ++rolledFrames % framesEach == 0;

    const auto rolled = [&](u32 number) {
        std::string digits = std::to_string(number);
        if (settles) return digits;
        for (char& digit : digits) digit = char('0' + dice.below(10));
        digits.front() = char('1' + dice.below(9));
        return digits;
    };

    switch (counter) {
    case 0:
        LblCombo->text = rolled(result.maxCombo);
        break;
    case 1:
        LblSpendTime->text = minutesAndSeconds(settles ? result.duration : dice.below(3600));
        break;
    case 2:
        LblExp->text = rolled(result.exp);
        if (result.exp > 0 && TimerManager::getInstance()->getDoubleExpTimer() > 0)
            LblExp->text += "(+" + LblExp->text + ")";
        break;
    case 3:
        LblYxb->text = rolled(result.silver);
        break;
    default:
        unschedule(this, &CCBPanelVictoryNew1::update);
    }
}

// The free turn

void CCBPanelVictoryNew1::onDial() {
    if (!delegate) return;
    busy = true;
    showOffers();
    pointAt(nullptr);
    delegate->onPanelVictoryDial(0, 1);
}

void CCBPanelVictoryNew1::setPrize(item_unit_t prize, bool isBagFull) {
    bagFull = isBagFull;
    turned = true;
    const auto evenly = [](int, int) { return 0.1; };
    busy = dial && dial->turnTo(prize, 0, evenly, {this, &CCBPanelVictoryNew1::onDialStopped});
    showOffers();
}

void CCBPanelVictoryNew1::onDialStopped(const PrizeDial::Prize& prize) {
    busy = false;
    showOffers();
    if (bagFull) showLocalTip("str_bag_full");
    flyToBonus(prize.icon);

    // That he can buy the rest, the hand shows only once.
    const std::string key = UserData::sharedInstance()->settingsKey("buyAllShown");
    pointAt(Settings::getBool(key) ? BtnClose : BtnOk);
    if (hand) Settings::setBool(key, true);
}

// All for gold

void CCBPanelVictoryNew1::onOk() {
    if (allTaken || !dial) return onClose();

    pointAt(BtnClose);
    if (UserData::sharedInstance()->getGold() < result.price) return showLocalTip("str_gold_not_enough");

    busy = true;
    showOffers();
    OnlineManager::sharedManager()->userGetAllBattlePrize(dial->prizesLeft());
}

void CCBPanelVictoryNew1::getAllBattlePrize(const cli_user_get_all_battle_prize_out* reply) {
    if (!reply || !dial) return;
    for (const PrizeDial::Prize& prize : dial->takeAll()) flyToBonus(prize.icon);
    if (reply->bag_full == 1) showLocalTip("str_bag_full");

    turned = allTaken = true;
    busy = false;
    showOffers();
}

void CCBPanelVictoryNew1::onRefused(const Refusal* refusal) {
    if (!refusal || (refusal->command != Cmd::getCardPrize && refusal->command != Cmd::getAllBattlePrizes))
        return;
    busy = false;
    showOffers();
}

void CCBPanelVictoryNew1::onClose() {
    if (delegate && !turned && !busy) {
        const Unasked freeTurn; // he gets it all the same
        delegate->onPanelVictoryDial(0, 1);
    }
    if (delegate) delegate->onPanelVictoryClose();
    removeFromParent();
}

// Looks

void CCBPanelVictoryNew1::showOffers() {
    BtnDial->enabled = !busy && !turned;
    BtnOk->enabled = !busy;
    MainDeed->visible = !turned;
    Dismiss->visible = turned && !busy;
    if (turned) {
        LblDesc->text = getLocalString("btn_has_got_txt");
        LblDesc->color = Colors::grey;
    }
    if (allTaken) {
        BtnOk->setTitle(getLocalString("txt_close2"));
        LblGold->visible = LblGoldDesc->visible = false;
    }
}

void CCBPanelVictoryNew1::setUnion_WarVisibel(bool shown) {
    BtnOk->visible = LblGold->visible = LblGoldDesc->visible = shown;
}

void CCBPanelVictoryNew1::selectItem(int place) {
    if (const PrizeDial::Prize* const prize = dial ? dial->prizeAt(place % Item.size()) : nullptr)
        prize->announce();
}

void CCBPanelVictoryNew1::pointAt(Node* button) {
    if (!hand) return;
    if (!button) return hand->setVisible(false);
    hand->bindTarget(
        button, getLocalString("str_click_here"), {button == BtnClose ? tipLeft | tipBelow : tipRight});
}

void CCBPanelVictoryNew1::flyToBonus(Node* icon) {
    if (!icon) return;
    if (bonusCount == Bonus.size()) return icon->removeFromParent();
    const Node* const spot = Bonus[bonusCount++];
    const Point goal = spot->toSpaceOf(icon->getParent(), spot->getContentSize().centre());
    icon->runAction(Act::moveTo(0.5, goal));
}
