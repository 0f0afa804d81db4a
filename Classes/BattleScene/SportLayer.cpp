/*
 * Stages a duel from the loading of both fighters to the panel that shows its outcome. loadLayer()
 * keeps the type and the opponent, on which the heroes' balanced records, the result's command and
 * the panel to return to depend. createbattle() lines up the units, onStart() sets the clock
 * going, and battleWin() or battleLose() leads to finish(). The closing panel then waits for the
 * server's reply, which one of three handlers receives.
 */
#include "BattleScene/SportLayer.h"

#include "BattleScene/HeroSprite.h"
#include "BattleScene/SubLayer/CountdownLayer.h"
#include "BattleScene/SubLayer/HpBars.h"
#include "Community/MenuTag.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/main_thread.h"
#include "engine/settings.h"
#include "engine/timers.h"

SportLayer* SportLayer::create() {
    const MissionConf_t* const ground = GameData::getBattleMission(MissionId::duel);
    if (!ground) postToMain(abandonBattle);
    return ground ? new SportLayer(*ground) : nullptr;
}

void SportLayer::loadLayer(kBattleType type, const Fighter& other) {
    battleType = type;
    // Kept before the loading starts, as heroRecord() weighs the player against the opponent.
    opponent = other;
    status.isArena = type == BattleType::arena;
    loadResource(&opponent);
}

// Building it

Fighter SportLayer::player() const {
    // The base has to be named outright: this class's own heroRecord() calls player(), and the two
    // would call each other without end.
    return {.unit = BattleLayerBase::heroRecord(),
            .fightPoints = u32(UserData::sharedInstance()->hero->getFightPoint())};
}

UnitBaseConf SportLayer::balanced(const Fighter& fighter, const Fighter& other, bool isPlayer) {
    UnitBaseConf record = fighter.unit;

    // Reckoned in doubles, so a lead in levels comes out negative and max() makes it 0. At level
    // 20 against 30, a player's life is multiplied by 4 + 2 = 6, an opponent's by 8 + 6 = 14.
    const double levelsBehind = std::max(0.0, double(other.unit.level) - record.level);
    record.maxHP = u64(double(record.maxHP) * (isPlayer ? 4 + 0.2 * levelsBehind : 8 + 0.6 * levelsBehind));

    if (fighter.fightPoints > other.fightPoints) {
        // Above 1 and at most 2; the divisor is the larger number and so not 0. With 2000 points
        // against 1000 it is 2 - 0.5 = 1.5. The weaker side, or both when equal, keep their
        // values.
        const float edge = 2 - float(other.fightPoints) / float(fighter.fightPoints);
        record.crit *= edge;
        record.toughness *= edge;
    }
    return record;
}

void SportLayer::createUI() {
    BattleLayerBase::createUI();
    hud->getAutoFightButton()->position = {256, Global::_screen_height - 130};

    clock = place(hud, new DigitLabel, {Global::_screen_middle.x, Global::_screen_height - 44});
    clock->setStrip("public/public_lblatles_yellow.png", {72, 89});
    clock->setScale(0.6f);
}

void SportLayer::createUnitHpBar() {
    const float right = Global::_screen_width - 2, top = Global::_screen_height - 4;
    heroBar = addBar(HpBarLayer::createArena(), {2, top});
    partnerBar = addBar(PartnerHpBarLayer::create(), {2, top - 96});

    enemyBar = addBar(HpBarLayer::createArena(), {right, top});
    enemyPartnerBar = addBar(PartnerHpBarLayer::create(), {right, top - 96});
    enemyBar->anchor = enemyPartnerBar->anchor = Anchor::topRight;
    enemyBar->setBarFlipX(false);
    enemyPartnerBar->setBarFlipX(true);
}

void SportLayer::createbattle() {
    BattleUnitSprite* const enemy =
        world->createEmeryHero(balanced(opponent, player(), false), opponent.skills);
    if (!enemy) return abandonBattle();
    lineUp(enemy, 1300);
    showUnitHp(enemy);
    createFollowers();

    constexpr float groundWidth = 1900;
    // Centres the ground: on a screen 960 wide the world starts at -470. The followers, at 530 and
    // 1370, stand 420 to either side of its middle at 950.
    world->position = {(Global::_screen_width - groundWidth) / 2, 0};
    world->takePlaces();

    // A friend's challenge does without the countdown. Either way the clock runs only from
    // onStart().
    if (battleType == BattleType::friendChallenge) schedule(this, &SportLayer::onStart, after(1.2));
    else addChild(CountdownLayer::create({this, &SportLayer::onStart}, hud), panelZ);
}

void SportLayer::createFollowers() {
    UserDataEx& ex = *UserDataEx::shareInstance();
    // Works on a copy, so the record passed in keeps its life. Unlike a hero's, a follower's
    // factor is 4 on both sides and at every level.
    const auto hardened = [](UnitBaseConf record) { return record.maxHP *= 4, record; };

    if (const auto his = ex.partnerUnitConf(opponent.followers))
        lineUp(world->createEmeryPartner(hardened(his->unit), his->skillLevel, his->quality), 1370);
    if (const auto own = ex.partnerUnitConf(ex.followers))
        lineUp(world->createPartner(hardened(own->unit), own->skillLevel, own->quality), 530);
}

// On the hero's line.
void SportLayer::lineUp(BattleUnitSprite* unit, float x) const {
    if (unit) unit->setCenterPosition({x, mission.rolePos.y});
}

// The fight

void SportLayer::onStart() {
    BattleLayerBase::onStart();
    startClock(300);
}

void SportLayer::showUnitHp(BattleUnitSprite* unit) {
    if (!unit || !hud) return;
    switch (unit->getUnitType()) {
    case UnitType::enemyHero:
        return enemyBar->showUnit(unit);
    case UnitType::partner:
        return partnerBar->showUnit(unit);
    case UnitType::enemyPartner:
        return enemyPartnerBar->showUnit(unit);
    default:
        BattleLayerBase::showUnitHp(unit);
    }
}

void SportLayer::showTime() { clock->text = std::to_string(timeLeft); }

// Its end

void SportLayer::onBack() {
    closeFight();
    // Sent directly, not through beforeSendBattleResult(), and the player leaves without waiting
    // for the reply.
    sendBattleResult(lostDuel);
    onReturnCmtLayer();
}

// A victory that the server cannot be told at once is none.
void SportLayer::finish(Result result) {
    closeFight();
    hud->visible = false;
    // Offline, the exchange turns any result into a defeat, and only a former victory brings up
    // the message. Online it is not evaluated, and the result stands.
    if (!isOnline() && std::exchange(result, lostDuel) == wonDuel)
        QzTopLayer::getInstance()->showOKMsgBox(LocalLanguage::getLocalString("duel_line_lost"));
    beforeSendBattleResult(result);
}

void SportLayer::sendBattleResult(int result) {
    OnlineManager* const online = OnlineManager::sharedManager();
    // resultCommand() and homePanel() tell the types apart in the same way, with the arena for
    // whatever is left; a new type has to be added to all three.
    if (battleType == BattleType::interception) online->userOverKeapHorse(result, opponent.userId);
    else if (battleType == BattleType::friendChallenge)
        online->userFinishedFriendFight(result, opponent.userId);
    else online->userOverArenaBattle(result, opponent.userId);
}

u16 SportLayer::resultCommand() const {
    if (battleType == BattleType::interception) return Cmd::endInterception;
    return battleType == BattleType::friendChallenge ? u16(Cmd::endFriendFight) : u16(Cmd::endArenaBattle);
}

kUIMenuTag SportLayer::homePanel() const {
    if (battleType == BattleType::interception) return MenuTag::escort;
    return battleType == BattleType::friendChallenge ? MenuTag::rankings : MenuTag::arena;
}

void SportLayer::onGetBattleResultComplete(const cli_user_over_arena_battle_out* reply) {
    // A reply counts only while a result is pending; the two handlers below keep the same rule.
    if (!reply || !pendingResult) return;
    acceptResult();
    // The reply's verdict picks the panel, not the result that finish() passed on.
    showRewards(reply->won == 1, reply->gains, homePanel(), "CCBSportsResource/CCBCompleteLayer.ccbi");
}

void SportLayer::onGetKeapResultComplete(const cli_user_over_keap_horse_out* reply) {
    if (!reply || !pendingResult) return;
    acceptResult();

    // Here victory is read from the loot: an amount of 0 means defeat.
    const bool won = reply->amount != 0;
    // One count for each user: with userId 7 the key is bodyguardkey_7. A win raises a count of 2
    // to 3, a defeat sets it to 0.
    const std::string winsInARow = formatText("%s_%d", "bodyguardkey", UserData::sharedInstance()->userId);
    Settings::setInt(winsInARow, won ? Settings::getInt(winsInARow) + 1 : 0);

    Node* const panel = addPopup(won ? "CCBInterceptWinLayer" : "CCBInterceptLoseLayer", homePanel());
    if (auto* const popup = dynamic_cast<InterceptWinPopup*>(panel))
        popup->setLoot({reply->item_id, reply->amount});
    if (auto* const popup = dynamic_cast<InterceptLosePopup*>(panel))
        popup->setDescription(LocalLanguage::formatLocalString("str_beat_you", opponent.unit.name));
}

void SportLayer::onGetFriendFightResultComplete(const cli_user_over_arena_battle_out* reply) {
    if (!reply || !pendingResult) return;
    acceptResult();
    if (reply->gains.empty()) return onReturnCmtLayer();

    Node* const panel = addPopup(
        reply->won == 1 ? "CCBQQFriendChallengeWinFrame" : "CCBQQFriendChallengeFailedFrame", homePanel());
    if (auto* const popup = dynamic_cast<FriendChallengePopup*>(panel))
        popup->setReward(reply->gains.front());
}

void SportLayer::battleResultEffect(bool won) {
    const std::string& text = LocalLanguage::getLocalString(won ? "str_victory" : "str_defeat");
    Label* const word =
        addOutlinedLabel(this, text, 72, Global::_screen_middle, won ? Colors::title : Colors::grey);
    word->setZOrder(panelZ);
    // Starts at four times its size, shrinks to its own in 0.6 s, stays for 0.7 s and removes
    // itself.
    word->setScale(4);
    word->runAction(
        Act::sequence({Act::easeIn(Act::scaleTo(0.6, 1), 2), Act::delay(0.7), Act::removeSelf()}));
}
