/*
 * Holds what the battles share: loading, building, the player's input, the life warning, the
 * pause, and a result that has to outlast a broken connection. loadResource puts up a progress
 * screen whose end calls LoadcreateBattle, and this builds world, hero and HUD, with virtual steps
 * for the derived layer between. From onStart on, update runs every frame and turns held controls
 * into the hero's deeds before it moves the world on. A result is kept in pendingResult until
 * acceptResult clears it, so that onReConnect can send it again.
 */
#include "BattleScene/BattleLayerBase.h"

#include "BattleScene/BattleCacheManager.h"
#include "BattleScene/BattleEntry.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/SubLayer/HpBars.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/ProgressLayerNew.h"
#include "Network/CMDProcessor.h"
#include "Network/DealErrorCode.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/clock.h"
#include "engine/director.h"
#include "engine/pictures.h"
#include "engine/timers.h"
#include "engine/touches.h"

#include <cmath>

using LocalLanguage::getLocalString;

namespace {

constexpr double usualFrameInterval = 1.0 / 60;
constexpr double longestTapPause = 0.35; // from one tap on the attack to the next
constexpr double longestHoldUp = 0.5;    // of a roll or a skill, by a blow

// Lies over the controls while the hero fights by himself.
class AutoFightLayer : public LayoutPanel<AutoFightLayer> {
public:
    static constexpr auto layoutFile = "BattleUI/AutoFight.ccbi";

    Callback<> cancelled;

private:
    CCB_SELECTORS(onCancelAutoFight)

    void loadLayer() override { touch(-10, -11); }
    void onCancelAutoFight() { cancelled(); }
};

} // namespace

BattleLayerBase::BattleLayerBase(const MissionConf_t& mission) : mission(mission) {
    // Skill 0 is left out here; LoadcreateBattle hands it to the hero separately.
    std::copy_n(UserData::sharedInstance()->hero->skills.begin() + 1, skills.size(), skills.begin());
}

u32 BattleLayerBase::getMissionId() const { return mission.ID; }

Node* BattleLayerBase::getMapLayer() { return world; }

void BattleLayerBase::onEnter() {
    Layer::onEnter();
    Touches::setMultiTouch(true);
    // Both hooks hold this layer's pointer, so onExit must clear them before the layer can go.
    Director::needsKeys = [this] { return needsKeys(); };
    Director::goesOnUnseen = [this] { return goesOnUnseen(); };
}

void BattleLayerBase::onExit() {
    Touches::setMultiTouch(false);
    Director::needsKeys = Director::goesOnUnseen = {};
    // A pause or another frame interval set during the battle would otherwise last into the next
    // scene.
    Director::frameInterval = usualFrameInterval;
    Director::resume();
    Layer::onExit();
}

// The server's clock waits for nobody.
bool BattleLayerBase::needsKeys() const {
    if (isBossBattle(battleType) || battleType == BattleType::interception) return false;
    // Before the hero exists the answer is true. Once he does, it is false as soon as the AI leads
    // him or the fight is decided.
    return !hero || !(hero->aiEnabled || world->isDecided());
}

// A story waits for him, and so does the result once the server knows it; or a question on the way there.
bool BattleLayerBase::goesOnUnseen() const {
    // A world not yet built counts as fought. But needsKeys is true until there is a hero, so only
    // boss battles and interceptions go on loading unseen.
    const bool isFought = !world || (world->isFighting() && !world->getisStop());
    const bool isReporting = pendingResult && !QzTopLayer::getInstance()->HasShowAnyKindOfBox();
    return (isFought || isReporting) && !needsKeys() && !Director::isPaused();
}

// Building it

void BattleLayerBase::loadResource(const Fighter* guest) {
    BattleCacheManager* const cache = BattleCacheManager::sharedInstance();
    cache->loadResourcesBeforBattle(mission.ID, skills);
    // The guest's pictures are not covered by the mission's list, and must be asked for before the
    // list of sheets is taken.
    if (guest) cache->loadUnitResource(guest->unit.resourceId, guest->skills);

    std::vector<std::string> sheets = cache->getResourcesVec();
    sheets.emplace_back("BattleUI/battle_ui.plist");
    Node* const screen = ProgressLayerNew::create(sheets, true, {this, &BattleLayerBase::LoadcreateBattle});
    addChild(screen, loadingZ)->position = Global::_screen_middle;
}

void BattleLayerBase::LoadcreateBattle() {
    // The world shakes and zooms its parent, which therefore holds nothing else.
    world = addChild(Node::create())->addChild(BattleMapUnits::create(mission, battleType, this));
    // The hero needs the world, so the one test below covers a failure of either.
    if (world)
        hero = HeroSprite::create(*world, heroRecord(), skills, UserData::sharedInstance()->hero->skills[0]);
    if (!hero) return abandonBattle();

    // The order matters. onMpChange writes to the HUD and the hero's bar, so both must exist;
    // prepareHero settles his life and rage before he enters the world; createbattle comes last
    // because it may start the fight at once.
    createUI();
    createUnitHpBar();
    prepareHero();
    world->createSelf(hero);
    onMpChange();
    createbattle();
}

void BattleLayerBase::createUI() { hud = addChild(BattleUILayer::create(this, skills), hudZ); }

UnitBaseConf BattleLayerBase::heroRecord() const {
    UserData& user = *UserData::sharedInstance();
    user.hero->refreshBaseAttr();
    // This is a copy, so a derived layer can change the values for one battle without touching the
    // user's hero.
    UnitBaseConf record = user.hero->unit;
    record.resourceId = user.hero->roleId;
    record.name = user.nickname;
    return record;
}

// The fight

void BattleLayerBase::onStart() { schedule(this, &BattleLayerBase::update, everyFrame()); }

void BattleLayerBase::update(float seconds) {
    // LogicManager has nothing to say to some replies, such as a tower's floor that brings no prize.
    if (pendingResult && status.resultReceived) return returnToTown();
    if (pendingResult && status.disconnected &&
        isConnected(CMDProcessor::sharedInstance()->getConnectStatus()))
        QzTopLayer::getInstance()->ShowWaiting(); // for a login that has begun while he fought

    sinceKeepAlive += seconds;
    // Only a change to a new direction ends the tapping. One that stays held leaves it alone.
    const BattleUILayer::Direction before = std::exchange(walking, hud->getHeldDirection());
    if (walking != before && walking != BattleUILayer::Direction::none) {
        tapsOn = false; // also when the last one has not been lifted yet
        endTaps();
    }
    if (seconds > 0 && world->isFighting() && !world->getisStop()) {
        if (hud->getHeldDirection() == BattleUILayer::Direction::backward) hero->goBack();
        if (hud->getHeldDirection() == BattleUILayer::Direction::forward) hero->goForward();
        // Each frame gives a waiting roll or skill another chance, up to its time limit.
        tryDeed();
    }
    // Called even while the fight is stopped; only the hero's controls above are held back.
    world->battleMapUpdate(seconds);
}

void BattleLayerBase::startClock(int seconds) {
    timeLeft = seconds;
    // Without a positive time no timer is started, and the fight cannot run out.
    if (timeLeft <= 0) return;
    showTime();
    schedule(this, &BattleLayerBase::updatelastTime, every(1));
}

void BattleLayerBase::updatelastTime() {
    // While the world is stopped, for a story or a lesson, no second is taken off.
    if (world->getisStop()) return;
    --timeLeft;
    showTime();
    if (timeLeft <= 0) world->decide(mission.fancy != 0);
}

void BattleLayerBase::oneTickProtoRecived() {
    const u32 now = UserDataEx::shareInstance()->serverTime;
    if (!firstServerTime) firstServerTime = now;
    else if (sinceKeepAlive > 2 * (double(now) - *firstServerTime))
        logLine("Update too fast in local device");
    sinceKeepAlive = 0;
}

// The player's hands

void BattleLayerBase::directMoveOutside() {
    if (hero->getAction() == RoleAction::run) hero->stopRunning();
}

void BattleLayerBase::directTouchEnd() { hero->stopRunning(); }

void BattleLayerBase::onAttackTouchBegan() {
    // The press is not even noted, so it leaves nothing behind when the combo skill ends.
    if (hero->isInComboSkill()) return;
    // A finger that has only moved is no tap, but gets him going again.
    if (std::exchange(attackPressed, true) && hero->getAction() != RoleAction::stand) return;
    const double before = std::exchange(lastStrike, Clock::elapsed());
    // Presses at 10.0 and 10.3 seconds count as tapping on, presses at 10.0 and 10.4 do not.
    tapsOn = lastStrike - before <= longestTapPause;
    // A waiting roll or skill goes first. The press is remembered in attackPressed, and tryDeed
    // takes the attack up from there.
    if (awaited) return;
    hero->attackHeld = true;
    hero->attackBegin();
}

// No finger taps as fast as light blows follow each other: he who taps on strikes like one who holds.
void BattleLayerBase::onAttackTouchEnded() {
    attackPressed = false;
    // Pressed at 10.0 and lifted at 10.1, the attack stays held for another 0.25 seconds, so that
    // the next tap finds it still going.
    const double pause = lastStrike + longestTapPause - Clock::elapsed();
    if (tapsOn && pause > 0) schedule(this, &BattleLayerBase::endTaps, after(pause));
    else endTaps();
}

void BattleLayerBase::endTaps() {
    // The finger may be down again when the delay ends, and then the attack goes on.
    if (!attackPressed) hero->attackHeld = false;
}

void BattleLayerBase::onRollTouchBegan(QzRollButton* pad) {
    if (!pad->getEnable()) showLocalTip("str_rage_not_enough");
    // The arrow is often let go before the blow has ended.
    doSoon([this, pad, asked = hud->getHeldDirection()] {
        using enum BattleUILayer::Direction;
        // An arrow held at the moment of the roll wins over the one held when the button was
        // pressed. With neither, the hero's roll gets no direction.
        const auto held = hud->getHeldDirection(), way = held == none ? asked : held;
        const bool rolls = way == none ? hero->roll() : hero->roll(way == forward);
        if (rolls) pad->showProgressSprite();
        return rolls;
    });
}

void BattleLayerBase::onSkillTouchBegan(QzRollButton* pad) {
    if (!pad->getEnable()) showLocalTip("str_rage_not_enough");
    else doSoon([this, slot = pad->tag] { return hero->skillAttack(slot); });
}

// Who strikes on leaves no moment for it between two blows. So it waits for one, and the next blow for it.
void BattleLayerBase::doSoon(std::function<bool()> deed) {
    // There is room for one deed only, so a later one replaces the one still waiting.
    awaited = std::move(deed);
    awaitedUntil = Clock::elapsed() + longestHoldUp;
    tryDeed();
}

void BattleLayerBase::tryDeed() {
    if (!awaited) return;
    // Letting go of the attack and dropping the blow in line makes the gap that the deed needs.
    hero->attackHeld = false;
    hero->forgetNextBlow();
    // Asked for at 10.0 seconds, it is tried until 10.5. It is given up unrun when that time has
    // passed or a combo skill is on, and forgotten as soon as it succeeds.
    if (!hero->isInComboSkill() && Clock::elapsed() <= awaitedUntil && !awaited()) return;
    awaited = {};
    // If the finger is still on the attack, the blows go on from here.
    hero->attackHeld = attackPressed;
}

void BattleLayerBase::onComboSkillBegan(QzRollButton* pad) {
    if (!pad->getEnable()) showLocalTip("str_battle_cbsk_tip3");
    else if (hero->getMp() < hero->getMaxMp()) showLocalTip("str_rage_not_enough");
    else hero->comboSkillAttck();
}

void BattleLayerBase::onAutoFightTouchBegan(QzToggleButton* toggle) {
    hud->removeTip();
    if (!toggle->getTurnOn()) return cancelAutoFight();

    AutoFightLayer* const cover = addChild(AutoFightLayer::create(), hudZ);
    // A touch on the cover ends the auto-fight the same way as switching the button off.
    cover->cancelled = {this, &BattleLayerBase::cancelAutoFight};
    autoFightLayer = cover;
    hero->setAutoFight(true);
}

void BattleLayerBase::cancelAutoFight() {
    // calmDown calls this whether or not he was fighting by himself, so there may be no cover to
    // remove.
    if (autoFightLayer) autoFightLayer->removeFromParent();
    hud->getAutoFightButton()->setselect(false);
    hero->setAutoFight(false);
}

// What the HUD shows of the hero

void BattleLayerBase::showUnitHp(BattleUnitSprite* unit) {
    if (!unit || unit != hero) return;
    heroBar->showUnit(hero);
    // At 250 of 1000 HP the warning is on, at 251 it is off. Death or the decision of the fight
    // ends it too.
    if (!world->isDecided() && hero->isAlive() && hero->getHpShare() <= 0.25) hpWarning();
    else stopHpWarning();
}

void BattleLayerBase::hpWarning() {
    // Called again with each change of a low life, but one frame is enough.
    if (warningFrame) return;
    Sprite* const frame = addChild(Sprite::create("BattleUI/alert_hp.png"), warningZ);
    if (!frame) return;
    coverScreen(frame);
    frame->opacity = 0;

    // coverScreen has scaled the picture to the screen, so the pulse has to be relative to that
    // scale and not to 1.
    const float scale = frame->scaleX;
    frame->runAction(
        Act::forever(Act::sequence({Act::together({Act::scaleTo(0.3, 1.05f * scale), Act::fadeTo(0.3, 76)}),
                                    Act::together({Act::scaleTo(0.5, scale), Act::fadeTo(0.5, 204)})})));
    warningFrame = frame;
}

void BattleLayerBase::stopHpWarning() {
    if (warningFrame) warningFrame->removeFromParent();
}

void BattleLayerBase::onMpChange() {
    if (!hud) return;
    heroBar->setMp(hero->getMp(), hero->getMaxMp());
    hud->showRage(hero->getMp());
}

void BattleLayerBase::onAIPlaySkill(const int* slot) {
    if (hud && slot) hud->showSkillUsed(*slot);
}

void BattleLayerBase::onAIPlayComboSkill() {
    if (hud) hud->beginComboSkill();
    // This bars the back key as well, since onBackKey asks whether the button is enabled.
    // onComboSkillOver has to enable it again.
    if (QzScaleButton* const pause = getPauseBt()) pause->setEnable(false);
}

void BattleLayerBase::onComboSkillOver() {
    hud->endComboSkill();
    hud->showRage(hero->getMp());
    if (QzScaleButton* const pause = getPauseBt()) pause->setEnable(true);
}

// It is tossed up at some angle, and then drawn in.
void BattleLayerBase::flyItemToPortrait(u32 itemId, Point onScreen) {
    Sprite* const icon = addChild(Sprite::create(formatText("item_%d.png", itemId)), panelZ);
    if (!icon) return;
    icon->position = onScreen;

    constexpr float toss = 200;
    const float aside = decoration.between(-toss, toss);
    // The peak lies 200 from the start at whatever angle: 120 aside gives a height of 160.
    const Point peak = onScreen + Point{aside, std::sqrt(toss * toss - aside * aside)};
    const Point portrait = heroBar->position + Point{40, -40};
    icon->runAction(Act::sequence(
        {Act::together({Act::curveTo(1, peak, peak, portrait), Act::scaleTo(1, 0.5f)}), Act::removeSelf()}));
}

// The pause

bool BattleLayerBase::onBackKey() {
    const QzScaleButton* const button = getPauseBt();
    // A battle without a pause button can still be paused by the key; a hidden or disabled button
    // forbids it.
    const bool allowed = !button || (button->isShown() && button->getEnable());
    if (hero && !world->isDecided() && allowed) onPause();
    return true; // in a fight it never asks whether to quit
}

void BattleLayerBase::showPauseBox(const char* titleKey, const char* questionKey) {
    const auto resume = [](BattleLayerBase*) { Director::resume(); };
    const auto leave = [](BattleLayerBase* battle) {
        // The director must run again before the battle is left.
        Director::resume();
        battle->onBack();
    };
    BaseMessageBox* const box = BaseMessageBox::create(
        getLocalString(titleKey), getLocalString(questionKey), true, {this, resume}, {this, leave});
    box->setBtnText(1, getLocalString("txt_continue"));
    box->setBtnText(2, getLocalString("txt_exit"));
    box->setMsgAlignment(Align::centre);
    box->leaveByFirst();
    box->showMessageBox();

    Director::frameInterval = usualFrameInterval;
    // From here on only the two answers of the box resume the director, so a further way of
    // closing it would have to do so too.
    Director::pause();
}

// Its end

void BattleLayerBase::onBattleEnd() {
    OnlineManager::sharedManager()->heartbeat(); // finds a dead connection before the result needs it
    calmDown();
    showEndFlash();
}

// Runs at the end of the fight and again from closeFight, so each step must bear being repeated.
void BattleLayerBase::calmDown() {
    unschedule(this, &BattleLayerBase::updatelastTime);
    stopHpWarning();
    cancelAutoFight();
    hero->attackHeld = false;
}

// Between the scenery and the fighters, and so inside the world, whose scrolling it has to undo.
void BattleLayerBase::showEndFlash() {
    Sprite* const flash = world->addChild(Sprite::create(), BattleMapUnits::trapZ - 1);
    const auto show = [flash](const char* picture) {
        const auto cover = [picture](Sprite* sprite) {
            sprite->setPicture(picture);
            // Fitted anew with each picture, because the world may have moved since the last one.
            coverScreen(sprite);
        };
        return Act::sequence({Act::call(flash, cover), Act::delay(0.1)});
    };
    // Ten rounds of two pictures at 0.1 seconds each make a flash of 2 seconds.
    flash->runAction(Act::sequence(
        {Act::repeat(Act::sequence({show("BattleUI/flash1.png"), show("BattleUI/flash2.png")}), 10),
         Act::removeSelf()}));
}

void BattleLayerBase::closeFight() {
    status.isOver = true;
    world->breakOff();
    calmDown();
    hud->removeTip();

    Pictures::loadSheet("item/items.plist");
    Pictures::loadSheet("cardicon/cardicon.plist");
}

bool BattleLayerBase::isOnline() const {
    return !status.disconnected && isConnected(CMDProcessor::sharedInstance()->getConnectStatus());
}

void BattleLayerBase::beforeSendBattleResult(int result) {
    // Noted before anything is sent: if the line is down, onReConnect finds the result here.
    pendingResult = result;
    status.sendingResult = true;
    if (isOnline()) return sendBattleResult(result);

    // Else the login is under way, or another device has it.
    status.disconnected = true;
    const ConnectStatus line = CMDProcessor::sharedInstance()->getConnectStatus();
    // A login under way is left to finish, and after a kick none is begun, as it would take the
    // account back from the other device.
    if (!isConnected(line) && line != ConnectStatus::kicked)
        OnlineManager::sharedManager()->onReconnectOnline();
}

void BattleLayerBase::onReConnect() {
    status.disconnected = false;
    if (pendingResult) sendBattleResult(*pendingResult);
}

void BattleLayerBase::onRefused(const Refusal* refusal) {
    // Refusals of other commands, or those that come when no result is waiting, are not for the
    // battle.
    if (!refusal || !pendingResult || refusal->command != resultCommand()) return;
    // Here the request was lost and not turned down, so pendingResult is kept.
    if (refusal->result == Refusal::lost) {
        status.disconnected = true; // it goes out again after the login
        return;
    }
    onResultRefused();
    DealErrorCode::dealErrorFunc(refusal->result); // the way back has cleared what was said
}

void BattleLayerBase::acceptResult() {
    // With nothing pending, neither a reconnect nor a late refusal can touch the result any more.
    pendingResult.reset();
    status.resultReceived = true;
}

Node* BattleLayerBase::addPopup(const char* className, kUIMenuTag otherwise, const char* layout) {
    Node* const popup = addChild(CCBDefine::createCCBNode(className, layout), panelZ);
    // A null answer means that the way back to the town has already been taken, so the caller must
    // do nothing more.
    if (!popup) returnToTown(otherwise);
    return popup;
}

void BattleLayerBase::showRewards(bool won,
                                  const List<item_unit_t>& rewards,
                                  kUIMenuTag then,
                                  const char* layout) {
    Node* const panel = addPopup("CCBBodyguardCompleteLayer", then, layout);
    auto* const popup = dynamic_cast<RewardResultPopup*>(panel);
    if (!popup) return;
    centre(panel);
    using enum RewardResultPopup::Occasion;
    popup->setAward(won ? victory : defeat, rewards);
    popup->setDelegate(this);
    // Read when the popup reports back through its delegate, which then leads to this panel.
    panelAfterRewards = then;
}

void BattleLayerBase::onBodyguardCompleteLayerGetBonus() { returnToTown(panelAfterRewards); }
