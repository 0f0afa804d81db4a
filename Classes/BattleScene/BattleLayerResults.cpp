// How a mission's battle ends: the report to the server, the panels that its reply brings, the way back.

#include "BattleScene/BattleLayer.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/Results/CCBComboRaise.h"
#include "BattleScene/Results/CCBPanelFailureNew.h"
#include "BattleScene/Results/ResultBar.h"
#include "BattleScene/SubLayer/HpBars.h"
#include "Community/MenuTag.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/FeatureHooks.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/MissionRules.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/FormatText.h"
#include "engine/settings.h"

// The player's guide is worth opening once it has something to advise.
static bool canAdviseAfterDefeat() {
    const auto isOpen = [](u32 function) { return UserDataEx::shareInstance()->isFuncEnabled(function); };
    using namespace Function;
    // The helper has to be open itself, together with at least one of the four features it can
    // point to. With the helper alone the answer is false, and onBattleLose takes the player back
    // without a panel.
    return isOpen(helper) && std::ranges::any_of(std::array{training, smithy, innerForce, skills}, isOpen);
}

// The outcome

void BattleLayer::onBattleEnd() {
    // Goes first because the base lets two slow seconds pass before the outcome, and he should not
    // be able to leave in between.
    showExits(false);
    BattleLayerBase::onBattleEnd();
}

// No victory panel opens here. The report goes out, and the server's reply brings the panels; the
// opening has no report to wait for and leads straight to the town.
void BattleLayer::battleWin() {
    closeFight();
    if (isOpening()) returnToTown();
    else report(BattleReport::won);
}

// Boss battles and those with a friend report the defeat at once. The others first put up a panel,
// and nothing is reported from here until giveUp is called.
void BattleLayer::battleLose() {
    closeFight();
    onTDStatistics(Deed::failed);

    if (isBossBattle(battleType) || battleType == BattleType::withFriend) return giveUp();
    if (battleType == BattleType::temple) {
        // The cast gives null both when no node was made and when it is of another class. The
        // defeat is then reported at once, so that the battle cannot hang without a result.
        auto* const popup = dynamic_cast<TempleDefeatPopup*>(
            addChild(CCBDefine::createCCBNode("LimiteLessLoseLayer"), panelZ));
        return popup ? popup->setBattle(this) : giveUp();
    }

    CCBPanelFailureNew* const panel = addChild(CCBPanelFailureNew::create(), panelZ);
    panel->battle = this;
    // The choice is only remembered here. onBattleLose, onTeamBattleEnd and onResultRefused read
    // it when the server has answered.
    panel->onChoice = {this, [](BattleLayer* battle, kUIMenuTag tag) { battle->panelAfterDefeat = tag; }};
    panel->setNeedRevive(battleType == BattleType::tower);
    // timeLeft is also 0 where no clock was ever started, so the limit is tested first: 180 with 0
    // left is a timeout, 0 with 0 left is not.
    if (mission.passTime > 0 && timeLeft <= 0) panel->setTimeIsUp();
}

void BattleLayer::giveUp() { report(BattleReport::lost); }

void BattleLayer::onBack() {
    // Counted here and not in exitGame, since a refused wave also goes through exitGame without
    // the player having chosen to quit.
    onTDStatistics(Deed::quit);
    exitGame();
}

// He does not wait for the answer.
void BattleLayer::exitGame() {
    closeFight();
    report(BattleReport::left);
    OnlineManager::sharedManager()->getUserAttrToOnline();
    returnToTown(isTemple() ? MenuTag::temple : MenuTag::none);
}

// The report

void BattleLayer::report(BattleReport::Result result) {
    // Several paths lead here, and the first result stands: a later call neither rebuilds the
    // report nor sends it again.
    if (isReported()) return;
    // told must be complete before beforeSendBattleResult, because sendBattleResult reads it,
    // possibly only after the next login.
    told = world->makeReport();
    told.result = result;
    told.medicinesUsed = medicinesUsed;
    beforeSendBattleResult(int(result));
    // battleWin does not bring the opening here, so the step is reset when it is lost or left.
    if (isOpening()) TutorialManager::getInstance()->resetStep();
}

void BattleLayer::sendBattleResult(int result) {
    OnlineManager* const online = OnlineManager::sharedManager();
    if (isBossBattle(battleType)) { // however it has ended, only the damage counts
        UserDataEx::shareInstance()->bossHp = 0;
        online->userWorldBossBTLOver(told.bossHarm, bossKind());
        return;
    }
    // A wave not yet told goes ahead of the battle's own report, so one call can send both. With
    // waveCleared the wave goes alone.
    if (waveToTell) online->userOneWaveEndIn(waveToTell->wave, waveToTell->hp_ratio);
    if (result != waveCleared) online->battleOverToOnline(told);
}

// This choice must stay in step with what sendBattleResult sends. With nothing pending, the
// comparison with waveCleared is false and battleOver is named.
u16 BattleLayer::resultCommand() const {
    if (isBossBattle(battleType)) return Cmd::endBossBattle;
    return pendingResult == waveCleared ? u16(Cmd::endTempleWave) : u16(Cmd::battleOver);
}

void BattleLayer::onResultRefused() {
    if (pendingResult != waveCleared) return returnToTown(panelAfterDefeat);
    // Without this, the report that exitGame makes would send the refused wave once more.
    waveToTell.reset();
    exitGame();
}

// Its reply

void BattleLayer::onBattleWin(const cli_user_battle_over_out& reply) {
    acceptResult();
    // Only for the eye: each pile was counted when it fell, so the report made earlier already
    // holds those still on the ground.
    world->collectAllItems();

    // The tallies come from told, the stars, prizes and record from the reply. A limit of 180 with
    // 50 left gives a duration of 130. Where the reply has no best combo, the hero's own stands
    // in, so the comparison below finds them equal and no record panel opens.
    victory = {.stars = int(reply.stars),
               .exp = told.exp,
               .silver = told.silver,
               .drops = told.pickedItems,
               .dialPrizes = reply.dial_prizes,
               .price = reply.dial_price,
               .maxCombo = int(told.maxCombo),
               .bestCombo = int(reply.best_combo ? reply.best_combo : told.maxCombo), // the first is one too
               .duration = int(mission.passTime) - timeLeft,
               .timeLimit = int(mission.passTime)};
    // A thief's other prizes, his gold among them, are not in pickedItems, so adding them here
    // counts nothing twice.
    for (const auto& [itemId, count] : told.specialItems)
        if (itemId != ItemId::silver) victory.drops[itemId] += count; // a thief's silver is in the total
    for (const auto& [itemId, count] : reply.items_won) victory.drops[itemId] += count;
    // Silver and experience join their totals instead of the list of drops: 300 silver from the
    // fight and 200 from here show as 500.
    for (const auto& [itemId, count] : reply.rewards) {
        if (itemId == ItemId::silver) victory.silver += count;
        else if (itemId == ItemId::heroExp) victory.exp += count;
        else victory.drops[itemId] += count;
    }

    const u32 kind = reply.mission_kind;
    const bool keepsRecords =
        kind == MissionKind::normal || kind == MissionKind::elite || kind == MissionKind::hard;
    // The record panel comes before the victory panel and gets showVictoryPanel as its callback,
    // so victory has to be complete by now.
    if (keepsRecords && victory.maxCombo > victory.bestCombo) {
        addChild(CCBComboRaise::create(), panelZ)
            ->setContent(victory.maxCombo,
                         reply.record_holder.str(),
                         victory.bestCombo,
                         {this, &BattleLayer::showVictoryPanel});
    } else {
        showVictoryPanel();
    }

    if (kind == MissionKind::worldBoss || kind == MissionKind::guildBoss) {
        const char* const word = kind == MissionKind::worldBoss ? "worldbosskey" : "unionbosskey";
        // The key carries the user's id, so that accounts on one device keep separate marks: user
        // 42 sets worldbosskey_42.
        Settings::setInt(formatText("%s_%d", word, UserData::sharedInstance()->userId), 1);
    }
    onTDStatistics(Deed::completed);
}

void BattleLayer::onBattleLose(u32 missionType) {
    // What he chose on the defeat panel outranks the mission's own way back; the helper is
    // considered last.
    if (panelAfterDefeat != MenuTag::none) returnToTown(panelAfterDefeat);
    else if (missionType == MissionKind::tower) returnToTown(MenuTag::tower);
    else if (missionType == MissionKind::temple) returnToTown(MenuTag::temple);
    else returnToTown(canAdviseAfterDefeat() ? MenuTag::helper : MenuTag::none);
}

void BattleLayer::onTeamBattleEnd(bool won, const List<item_unit_t>& rewards) {
    acceptResult();
    if (panelAfterDefeat != MenuTag::none) return returnToTown(panelAfterDefeat);
    showRewards(won, rewards, MenuTag::teamMissions);
}

void BattleLayer::onTempleWin() {
    acceptResult();
    analyticsNumber = getCurrentWave() + 1;
    onTDStatistics(Deed::completed);
    addPopup("LimiteLessWinLayer", MenuTag::temple);
}

// Any type but guildBoss counts as the world's, so the answer means something only in a boss
// battle. sendBattleResult and onWorldBossOverNotice test for that first.
u32 BattleLayer::bossKind() const {
    return battleType == BattleType::guildBoss ? BossKind::guild : BossKind::world;
}

void BattleLayer::onBossDamageCounted() {
    // While the result panel is up he stays with it. Without it the answer itself takes him to the
    // town, and with nothing pending either, nothing happens.
    if (bossResult) acceptResult(); // it has its own way back
    else if (pendingResult) returnToTown();
}

// The round has ended without him. The blows that he has landed still count: once they are reported, the news
// comes anew.
void BattleLayer::onWorldBossOverNotice(const cli_user_world_boss_over_noti_out* news) {
    // The hero is null while the battle is loading, and news of the other kind of boss is not for
    // this fight.
    if (!news || !isBossBattle(battleType) || news->boss_kind != bossKind() || !hero) return;
    if (world->isFighting()) {
        closeFight();
        showExits(false);
        // Set before the report, since onBossDamageCounted goes by this panel to decide whether he
        // stays. The later news finds the fight closed, skips this block and fills the same panel
        // again.
        bossResult = addPopup("BossBattleResultLayer", MenuTag::none);
        report(BattleReport::left);
    }
    auto* const popup = dynamic_cast<BossResultPopup*>(static_cast<Node*>(bossResult));
    if (!popup) return; // he is on his way to the map, which shows it
    centre(bossResult);
    popup->setInTown(false);
    popup->loadData(*news);
}

// After a victory

void BattleLayer::showVictoryPanel() {
    victoryPanel = addChild(CCBPanelVictoryNew1::create(), panelZ);
    victoryPanel->delegate = this;
    victoryPanel->setResult(victory);
}

void BattleLayer::onPanelVictoryDial(u32 price, int slot) {
    // Only the request; the prize arrives through onGetCardPrize.
    OnlineManager::sharedManager()->getCardPrizeToOnline(mission.ID, price, slot);
}

void BattleLayer::onGetCardPrize(const item_unit_t& prize, bool bagFull) {
    if (victoryPanel) return victoryPanel->setPrize(prize, bagFull);
    if (dialPanel) return dialPanel->setPrize(prize, bagFull);
    QzTopLayer::getInstance()->ShowRewards({prize}); // he has closed it without a turn
    if (bagFull) showLocalTip("str_bag_full");
}

void BattleLayer::onPanelVictoryReturn() {
    if (battleType == BattleType::tower) returnToTown(MenuTag::tower);
    else if (battleType == BattleType::elite) returnToTown(MenuTag::eliteBosses);
    else returnToTown(MissionRules::isHard(mission.ID) ? MenuTag::hardMissions : MenuTag::none);
}

void BattleLayer::onPanelVictoryClose() {
    // All of these must exist by now, as each is reached without a test.
    hud->visible = heroBar->visible = bossBar->visible = partnerBar->visible = friendBar->visible = false;
    addChild(ResultBar::create(), panelZ)->setMission(mission);
}

void BattleLayer::restartBattle() {
    if (!featureHooks().mayFight(mission.ID)) return;
    const u32 fightPoints = UserData::sharedInstance()->hero->getFightPoint();
    // The present fight stays on stage until the reply reaches battleRestart, so a start without
    // an answer changes nothing.
    restarting.send(
        [&] { return OnlineManager::sharedManager()->userBattleStart(mission.ID, fightPoints, 0, 0); },
        {this, &BattleLayer::battleRestart});
}

// In a scene of its own, so that nothing is left of the fight before.
void BattleLayer::battleRestart(const Payload& news) {
    const auto* const reply = news.as<cli_user_battle_start_out>();
    if (!reply) return;
    enterBattle(mission.ID, *reply, options);
}

void BattleLayer::onTowerBattleWin(const std::vector<item_unit_t>& prizes, u32 price) {
    closeFight();
    dialPanel = addChild(CCBPanelDialSelect::create(), panelZ);
    dialPanel->delegate = this;
    dialPanel->setData(prizes, price);
}

void BattleLayer::onBattleFirstWin() {
    if (victory.dialPrizes.empty()) return returnToTown();
    std::vector<item_unit_t> prizes = victory.dialPrizes;
    // The division drops the last four digits: 100003 gives 10 and is taken out, 110000 gives 11
    // and stays. It works on a copy, so victory keeps the full list.
    std::erase_if(prizes,
                  [](item_unit_t prize) { return prize.item_id / 10'000 == 10; }); // kept outside the bag
    onTowerBattleWin(prizes, victory.price);
}
