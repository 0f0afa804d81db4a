/*
 * Runs two prize games, neither of which decides what is won: a pick or a turn goes to the
 * delegate with its price and number, and setCardPrize() or setPrize() then shows what it brought.
 * The card panel goes from setData() through onStart() to allowPicks(), and one countdown takes
 * the next step when the player does not. The wheel panel derives prices and buttons from
 * turnsMade and leaves the ring itself to PrizeDial.
 */
#include "BattleScene/Results/PrizeGames.h"

#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "Network/CMDProcessor.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/random.h"
#include "engine/timers.h"

#include <cmath>

using LocalLanguage::getLocalString;

CCB_PANEL(CCBPanelCardSelectNew);
CCB_PANEL(CCBPanelDialSelect);

namespace {

// In the player's first mission the hand shows the way out.
void pointAtWayOut(Node* button) {
    constexpr int firstMission = 101;
    if (GameManager::sharedInstance()->getSceneValue() == firstMission)
        ControlTipsEx::create()->bindSiblingTarget(button, getLocalString("str_back_community"), {tipLeft});
}

void showCardFace(Sprite* card, const char* face, item_unit_t prize) {
    card->setPicture(face);
    const Point middle = card->getContentSize().centre();
    place(card, Sprite::create(CommonUtility::getItemIcon(prize.item_id)), middle + Point{0, 24});

    const item* const known = GameData::getItem(prize.item_id);
    const std::string text = formatText("%s X%d", known ? known->item_name.c_str() : "", prize.count);
    addLabel(card, text, 18, middle - Point{0, 48}, Colors::black)->box = {124, 0};
}

// The card narrows to nothing, changes, and widens again: one second in all.
Action* flipCard(Sprite* card, std::function<void(Sprite*)> change) {
    // The old children go while the card has no width, so nobody sees them vanish.
    const auto turn = [change](Sprite* turned) {
        turned->removeAllChildren();
        change(turned);
    };
    return Act::sequence({Act::scaleTo(0.5, 0, 1.2f), Act::call(card, turn), Act::scaleTo(0.5, 1)});
}

constexpr std::array<u32, 3> wheelTurnPrices = {0, 5, 10};

// It gathers speed for six steps, and loses it over the last seven.
double wheelPause(int step, int steps) {
    // The exponent falls from 0 to -6 and climbs again at the end. With 60 steps the pause is 0.2
    // s at step 0, about 0.018 s from step 6 to step 52, then half as long again each time, up to
    // 0.3 s at step 59.
    constexpr double first = 0.2, factor = 1.5;
    return first * std::pow(factor, std::max(0, step - (steps - 8)) - std::min(step, 6));
}

} // namespace

// The cards

void CCBPanelCardSelectNew::setData(const std::vector<item_unit_t>& prizes) {
    // Prizes beyond the fifth get no card. With fewer than five, the other places stay null, just
    // like those of cards already turned up.
    for (std::size_t i = 0; i < std::min(prizes.size(), cards.size()); ++i) {
        cards[i] = place(Bg, Sprite::create(), Slot[int(i)]->position);
        showCardFace(cards[i], "BattleResultNew/card_face.png", prizes[i]);
    }
    countDownTo({this, &CCBPanelCardSelectNew::onStart});
}

void CCBPanelCardSelectNew::onStart() {
    // The start button may be pressed before the twenty seconds are up; a tick left running would
    // then shuffle a second time.
    unschedule(this, &CCBPanelCardSelectNew::tick);
    BtnStart->visible = false;

    // From here on a card's index is its new place, though it lies on the old one until the last
    // move below.
    for (int i = int(cards.size()) - 1; i > 0; --i) std::swap(cards[i], cards[Random::below(i + 1)]);
    for (int i = 0; i < Slot.size(); ++i) {
        if (!cards[i]) continue;
        cards[i]->runAction(Act::sequence(
            {flipCard(cards[i], [](Sprite* card) { card->setPicture("BattleResultNew/card_back.png"); }),
             Act::moveTo(0.5, Slot[2]->position),
             Act::delay(2),
             Act::moveTo(0.5, Slot[i]->position)}));
    }
    // Four seconds is the length of the sequence above: 1 for the flip, 0.5 to the middle, 2 of
    // rest and 0.5 out again. The two must change together, or picks open while cards still move.
    schedule(this, &CCBPanelCardSelectNew::allowPicks, after(4));
}

void CCBPanelCardSelectNew::allowPicks() {
    mayPick = true;
    countDownTo({this, &CCBPanelCardSelectNew::pickFirst});
}

int CCBPanelCardSelectNew::cardsLeft() const {
    return int(cards.size() - std::ranges::count(cards, nullptr));
}

u32 CCBPanelCardSelectNew::nextPrice() const {
    // Indexed by the cards left, 0 to 5. With five dealt, the first pick costs 0 and the next ones
    // 5, 25, 100 and 500.
    constexpr u32 byCardsLeft[] = {0, 500, 100, 25, 5, 0};
    return byCardsLeft[cardsLeft()];
}

void CCBPanelCardSelectNew::pickFirst() {
    const auto first = std::ranges::find_if(cards, std::identity());
    if (first != cards.end()) onSlotClick(Slot[int(first - cards.begin())]);
}

void CCBPanelCardSelectNew::onSlotClick(Node* slot) {
    // A slot's tag is its index in cards; at() throws for one outside 0 to 4.
    if (!mayPick || !cards.at(slot->tag)) return;
    if (UserData::sharedInstance()->getGold() < nextPrice()) {
        showLocalTip("str_gold_not_enough");
        return countDownTo({this, &CCBPanelCardSelectNew::onClose});
    }
    // The countdown rests until setCardPrize() starts it anew, so it cannot act while the answer
    // is awaited.
    unschedule(this, &CCBPanelCardSelectNew::tick);
    picked = slot->tag;
    if (delegate) delegate->onPanelCardSelectNewSlotClick(nextPrice(), 6 - cardsLeft());
}

void CCBPanelCardSelectNew::setCardPrize(item_unit_t prize) {
    // Emptied first, so that cardsLeft() and nextPrice() below already speak of the next pick. A
    // second answer for the same card finds null and changes nothing. The face shown is the prize
    // passed in, whatever the card bore before the shuffle.
    Sprite* const won = std::exchange(cards[picked], nullptr);
    if (!won) return;
    won->removeAllChildren();
    won->setPicture("BattleResultNew/card_back_light.png");
    won->runAction(flipCard(
        won, [prize](Sprite* card) { showCardFace(card, "BattleResultNew/card_face_light.png", prize); }));

    const std::string price = formatText("%d%s", nextPrice(), getLocalString("txt_gold"));
    for (Sprite* card : cards) {
        if (!card) continue;
        card->removeAllChildren();
        addOutlinedLabel(card, price, 26, card->getContentSize().at({0.5f, 0.14f}), Colors::yellow);
    }
    Gold->text = std::to_string(nextPrice());
    NextPrice->visible = cardsLeft() > 0;

    BtnRenew->visible = true;
    if (!std::exchange(BtnClose->visible, true)) pointAtWayOut(BtnClose);
    countDownTo({this, &CCBPanelCardSelectNew::onClose});
}

void CCBPanelCardSelectNew::countDownTo(Callback<> end) {
    onTimeUp = std::move(end);
    secondsLeft = 20;
    CountDown->text = std::to_string(secondsLeft);
    schedule(this, &CCBPanelCardSelectNew::tick, every(1).times(secondsLeft));
}

void CCBPanelCardSelectNew::tick() {
    CountDown->text = std::to_string(--secondsLeft);
    if (secondsLeft == 0) onTimeUp();
}

void CCBPanelCardSelectNew::onRenew() { GameManager::sharedInstance()->restartBattle(); }

void CCBPanelCardSelectNew::onClose() {
    if (delegate) delegate->onPanelCardSelectNewClose();
    removeFromParent();
}

void CCBPanelCardSelectNew::onReturn() {
    if (delegate) delegate->onPanelCardSelectNewReturn();
    removeFromParent();
}

// The wheel

void CCBPanelDialSelect::loadLayer() {
    touch(-10, -11);

    // Then the first turn connects again.
    CMDProcessor* const processor = CMDProcessor::sharedInstance();
    if (!isConnected(processor->getConnectStatus())) processor->setConnectStatus(ConnectStatus::lost);
}

void CCBPanelDialSelect::setData(const std::vector<item_unit_t>& prizes, u32 price) {
    wheel = PrizeDial::create({Item.begin(), Item.end()}, prizes, getPrority() - 1);
    priceLeft = price;
    LblGoldTotal->text = std::to_string(priceLeft);
    BtnReturn->enabled = false; // until he has had his free turn
}

void CCBPanelDialSelect::onDial() {
    // turnsMade grows only in setPrize(), so a turn that got no answer is asked for again at the
    // same price.
    if (delegate) delegate->onPanelCardSelectNewSlotClick(wheelTurnPrices.at(turnsMade), turnsMade + 1);
}

void CCBPanelDialSelect::setPrize(item_unit_t prize, bool isBagFull) {
    bagFull = isBagFull;
    if (!wheel || turnsMade == wheelTurnPrices.size()) return;
    // A prize that is no longer on the wheel leaves turn, price and buttons as they were.
    if (!wheel->turnTo(prize, 4, wheelPause, {this, &CCBPanelDialSelect::onWheelStopped})) return;

    BtnDial->enabled = BtnGold->enabled = BtnReturn->enabled = false;
    // Takes off this turn's price, but no more than is left, as the unsigned total would wrap
    // round. From 100, the three turns leave 100, 95 and 85.
    priceLeft -= std::min(priceLeft, wheelTurnPrices[turnsMade++]);
    LblGoldTotal->text = std::to_string(priceLeft);
    if (turnsMade < wheelTurnPrices.size()) {
        LblDesc->text = formatText("%d\n%s", wheelTurnPrices[turnsMade], getLocalString("txt_gold"));
    } else {
        LblDesc->text = getLocalString("btn_has_got_txt");
        LblDesc->color = Colors::grey;
    }
}

void CCBPanelDialSelect::onWheelStopped(const PrizeDial::Prize& prize) {
    prize.announce();
    if (bagFull) showLocalTip("str_bag_full");

    BtnDial->enabled = turnsMade < wheelTurnPrices.size();
    BtnGold->enabled = BtnReturn->enabled = true;
    if (turnsMade == 1) pointAtWayOut(BtnReturn);
}

void CCBPanelDialSelect::onGold() {
    // Only asks: the prizes stay on the wheel until getAllBattlePrize() gets the reply.
    if (wheel) OnlineManager::sharedManager()->userGetAllBattlePrize(wheel->prizesLeft());
}

void CCBPanelDialSelect::getAllBattlePrize(const cli_user_get_all_battle_prize_out* reply) {
    if (!reply || !wheel) return;
    BtnGold->visible = BtnDial->visible = false;
    // setData() locked this until the first turn has ended; whoever takes everything before that
    // still has to get out.
    BtnReturn->enabled = true;

    std::vector<item_unit_t> taken;
    for (const PrizeDial::Prize& prize : wheel->takeAll()) taken.push_back(prize.item);

    QzTopLayer::getInstance()->ShowRewards(taken);
    if (reply->bag_full == 1) showLocalTip("str_bag_full");
}

void CCBPanelDialSelect::onReturn() {
    if (delegate) delegate->onPanelCardSelectNewClose();
    removeFromParent();
}
