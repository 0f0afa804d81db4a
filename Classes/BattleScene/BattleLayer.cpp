/*
 * Runs a mission's battle on top of BattleLayerBase, adding the mission HUD, further life bars,
 * partner and friend, medicine, reviving, the temple's waves and analytics. The opening battle
 * loads from its constructor, the others from setConfig. Once loaded, the base calls the building
 * hooks here in a fixed order, and onStart begins the fight, at once or after a countdown. News
 * from the fight and the server comes in through the observers in the header, so several handlers
 * test for a world or HUD that is not built yet. The end of a temple wave shares pendingResult
 * with the final result, and waveCleared tells the two apart.
 */
#include "BattleScene/BattleLayer.h"

#include "AudioResource.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/SubLayer/CountdownLayer.h"
#include "BattleScene/SubLayer/HpBars.h"
#include "BattleScene/SubLayer/MissionHud.h"
#include "BattleScene/SubLayer/UiControlLayer.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "Rules/MissionRules.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/main_thread.h"
#include "platform/TDInterface.h"

using LocalLanguage::formatLocalString, LocalLanguage::getLocalString;

static constexpr int templeWaves = Temple::waves;

BattleLayer* BattleLayer::create(u32 missionId) {
    const MissionConf_t* const mission = GameData::getBattleMission(missionId);
    if (!mission) {
        postToMain(abandonBattle); // not in the middle of the switch that has asked
        return nullptr;
    }
    return new BattleLayer(*mission);
}

BattleLayer::BattleLayer(const MissionConf_t& mission) : BattleLayerBase(mission) {
    // The base has already copied the hero's own skills. Other battles keep those and load when
    // setConfig comes.
    if (!isOpening()) return;

    // He is lent the four skills of his kind, to see what he will be.
    const u32 job = UserData::sharedInstance()->hero->roleId;
    // For job 2 the slots get the codes built from 2001, 2002, 2003 and 2004.
    for (u32 slot = 0; slot < skills.size(); ++slot)
        skills[slot] = SkillCode(job * 1000 + slot + 1, 1).number();
    loadResource();
}

void BattleLayer::setConfig(const cli_user_battle_start_out& reply, const BattleOptions& given) {
    // The opening battle is loading already, and going on would load it a second time.
    if (isOpening()) return;
    options = given;
    battleType = options.type;
    dropLimits = reply.drop_limits;
    thiefPrizes = reply.thief_prizes;
    // The options must be stored before this, since the building steps that follow the loading
    // read the type, wave and companion from them. The guest passed on is the stored copy, not the
    // caller's.
    loadResource(options.companion ? &*options.companion : nullptr);

    // The wave counts from 0 and the analytics from 1, so wave 0 is reported as 1. The number must
    // be set before onTDStatistics, which writes it into the label.
    analyticsNumber = isTemple() ? options.wave + 1 : int(mission.ID - MissionId::towerBase);
    onTDStatistics(Deed::begun);
}

bool BattleLayer::isTemple() const { return mission.missionType == MissionKind::temple; }

// Until the world is built, the wave given at the entry answers.
int BattleLayer::getCurrentWave() const { return world ? world->getCurrentWave() : options.wave; }

// Building it

void BattleLayer::createUI() {
    BattleLayerBase::createUI();
    missionHud = hud->addChild(MissionHud::create());
    missionHud->pausePressed = {this, &BattleLayer::onPause};
    missionHud->medicinePressed = {this, &BattleLayer::onMedicine};
    missionHud->setMedNum(UserData::sharedInstance()->medicineCount);
    missionHud->getMedicineButton()->visible = !isTemple() && !isOpening() && !isBossBattle(battleType);
    showExits(true);

    // Only here is the stage display opened. onBattleStageEnd moves it on if it is showing, so the
    // kinds left out stay without it.
    const int kind = mission.missionType;
    if (mission.fancy == 0 && !isOpening() &&
        (kind == MissionKind::normal || kind == MissionKind::elite || kind == MissionKind::hard))
        missionHud->showStage(1, int(mission.stages.size()));
}

// Auto-fight and the pause, which take the fight out of the player's hands.
void BattleLayer::showExits(bool shown) {
    hud->getAutoFightButton()->visible = shown && !isOpening();
    // The back key obeys this too: onBackKey does not pause while the button is hidden.
    getPauseBt()->visible = shown && !isOpening() && mission.fancy == 0 && !isBossBattle(battleType);
}

QzScaleButton* BattleLayer::getPauseBt() const { return missionHud ? missionHud->getPauseBt() : nullptr; }

void BattleLayer::createUnitHpBar() {
    const float right = Global::_screen_width, top = Global::_screen_height;
    heroBar = addBar(HpBarLayer::create(), {2, top - 2});
    partnerBar = addBar(PartnerHpBarLayer::create(), {2, top - 90});
    friendBar = addBar(PartnerHpBarLayer::create(), {2, top - 156});
    bossBar = addBar(BossHpBarLayer::create(), {right - 4, top - 2});
    bossBar->anchor = Anchor::topRight;
    bossBar->changeHPLen(bossLayers());
}

int BattleLayer::bossLayers() const {
    // Asked anew whenever the boss's bar is drawn, because in the temple the answer grows with the
    // wave.
    return checkAndReturnBosslen(mission.ID, UserDataEx::shareInstance()->towerFloor, getCurrentWave());
}

int BattleLayer::checkAndReturnBosslen(u32 id, int towerFloor, int wave) {
    // Steps 1 to 10 give 5 layers, 11 to 20 give 10, and from 51 on it stays at 30. Wave 0 gives 5
    // as well, since -1 / 10 is cut to 0.
    const auto risingEveryTen = [](int step) { return std::min(((step - 1) / 10 + 1) * 5, 30); };
    if (id >= 20001 && id <= 20150) return risingEveryTen(towerFloor);
    if (id == MissionId::temple) return risingEveryTen(wave);
    // 81001 gives 30 layers, 81002 gives 40 and 81003 gives 50.
    if (id >= 81001 && id <= 81003) return 30 + 10 * int(id - 81001);

    // An elite or a hard mission repeats the story's mission with the same last digits.
    const bool repeats = id / 10000 == 1 || id / 10000 == 3;
    // Mission 10215 repeats story mission 215, which is town 2, number 15, and so gets 20 layers.
    // In town 2 a repeated mission counts from number 1, the story's own from number 10.
    const u32 story = repeats ? id % 10000 : id, town = story / 100, number = story % 100;
    if (town == 1 && number >= 11 && number <= 20) return 10;
    if (town == 2 && number >= (repeats ? 1u : 10u) && number <= 44) return 20;
    if (town >= 3 && town <= 5 && number >= 1 && number <= 40) return 30;
    return 5;
}

UnitBaseConf BattleLayer::heroRecord() const {
    UnitBaseConf record = BattleLayerBase::heroRecord();
    if (!isOpening()) return record;

    // The first lesson cannot be lost.
    record.maxHP = 10'000;
    record.outAttack = record.inAttack = 200;
    record.outDef = 100'000;
    record.inDef = 10'000;
    record.crit = 100;
    record.toughness = record.recoverHP = record.reduceHurt = 1000;
    record.addHurt = 0;
    return record;
}

void BattleLayer::prepareHero() {
    if (isOpening()) {
        // Value and maximum are equal, so he can use the combo skill from the start; it asks for a
        // full bar.
        hero->setMaxMp(10'000);
        hero->setMp(10'000);
    } else if (isTemple()) {
        hero->addFightPoint(options.reviveCount, true);
        // He enters with the share of life given in the options. Multiplying first keeps the
        // integer division from losing the share, and the floor of 1 keeps a tiny share from
        // bringing him in dead.
        hero->setHp(std::max<i64>(1, hero->getMaxHp() * options.lifePrecent / BattleOptions::fullLife));
    }
}

void BattleLayer::createbattle() {
    world->setConfig(dropLimits, thiefPrizes);
    if (isTemple()) {
        // Must come before showWave: with the world built, getCurrentWave asks the world and no
        // longer the options.
        world->setCurrentWave(options.wave);
        showWave();
    }

    createPartnerSprite();
    if (options.companion) world->createFriend(options.companion->unit, options.companion->skills);
    if (const UserDataEx& ex = *UserDataEx::shareInstance(); isBossBattle(battleType) && ex.bossHp != 0)
        world->createWorldBoss(ex.bossUnit);

    // These two kinds line up and wait. Neither the frame updates nor the clock run until the
    // countdown calls onStart, which schedules both.
    if (battleType == BattleType::elite || battleType == BattleType::tower) {
        world->takePlaces();
        addChild(CountdownLayer::create({this, &BattleLayer::onStart}, hud), panelZ);
    } else {
        onStart();
    }
    // Leads to showTutoria, which acts only in the opening battle. That one has no countdown, so
    // its fight has been started by now and can be stopped for the lesson.
    post("BATTLETUTORIA_NOTE");
    // News of the boss's end that is already stored is handled as if it had just come in.
    if (const auto& result = UserDataEx::shareInstance()->bossResult) onWorldBossOverNotice(&*result);
}

void BattleLayer::createPartnerSprite() {
    UserDataEx& ex = *UserDataEx::shareInstance();
    // This also answers a note that can come before the world is built, hence the test for it.
    if (const auto follower = ex.partnerUnitConf(ex.followers); follower && world)
        world->createPartner(follower->unit, follower->skillLevel, follower->quality);
}

// The fight

void BattleLayer::onStart() {
    BattleLayerBase::onStart();
    // A passTime of 0 leaves the fight without a clock.
    startClock(int(mission.passTime));

    const UserDataEx& ex = *UserDataEx::shareInstance();
    // Only a followed task that asks for kills is kept; otherwise killTask stays null and
    // onKillCount does nothing. The call below shows the count before the first kill.
    if (const TaskConfig_t* const task = GameData::getTaskConf(ex.getCurGotTask());
        task && task->finishType == TaskConfig_t::killMonsters)
        killTask = task;
    onKillCount();

    const int storyTask = ex.getTaskClipByMissionID(int(mission.ID), true);
    // With a story to tell, the skill tip is left to onUIVisable, which gives it when the HUD is
    // shown again.
    if (MovieClip* const story = MovieClip::create(storyTask, kClipState::beforeBattle, world))
        QzTopLayer::getInstance()->addChild(story, 0, MovieClip::clipTag);
    else if (!isOpening()) hud->addNewSkillTip();
}

void BattleLayer::onUIVisable(const bool* shown) {
    if (!shown || !hud) return;
    hud->visible = *shown;
    if (*shown && world->isFighting() && !isOpening()) hud->addNewSkillTip(); // it has waited for the story
}

void BattleLayer::showTutoria() {
    if (!isOpening() || !hud) return;
    // The stop takes the way of the note, and setBattleStop enters it under the tutorial's reason.
    post("BATTLE_STOP_NOTE", true);
    hud->addChild(BattleTutorial::create(hud->getTutorialButtons()));
}

void BattleLayer::setBattleStop(const bool* isStopped) {
    // The reason depends on the mission alone, so a note with false lifts the same stop that one
    // with true has set.
    if (isStopped && world)
        world->setisStop(isOpening() ? StopReason::tutorial : StopReason::hint, *isStopped);
}

void BattleLayer::showUnitHp(BattleUnitSprite* unit) {
    if (!unit || !hud) return;
    switch (unit->getUnitType()) {
    case UnitType::hero:
        // The stars depend on his life, so they are worked out again with each change of it.
        updateProcess();
        return BattleLayerBase::showUnitHp(unit);
    case UnitType::boss:
    case UnitType::hundredHits:
        return bossBar->showUnit(unit, bossLayers());
    case UnitType::partner:
        return partnerBar->showUnit(unit);
    case UnitType::friendHero:
        return friendBar->showUnit(unit);
    }
}

void BattleLayer::updateProcess() {
    // Life below 0 counts as 0, and a maximum of 0 as 1 to avoid dividing by zero. 150 of 400 HP
    // give 37, as the fraction is cut off.
    const i64 lifePercent = 100 * std::max<i64>(hero->getHp(), 0) / std::max<i64>(hero->getMaxHp(), 1);
    missionHud->showStars(int(MissionRules::starsFor(u32(lifePercent), medicinesUsed)));
}

void BattleLayer::onBattleStageEnd(const int* cleared) {
    // The index counts from 0 and the display from 1: when stage 0 is cleared, stage 2 is shown.
    if (cleared && missionHud && missionHud->showsStage())
        missionHud->showStage(*cleared + 2, int(mission.stages.size()));
}

void BattleLayer::onKillCount() {
    if (!killTask) return;
    const auto& tasks = UserDataEx::shareInstance()->tasks;
    const auto task = tasks.find(killTask->ID);
    const MonsterUnitConf* const monster = GameData::getMonsterConf(killTask->needID);
    if (task == tasks.end() || !monster) return;

    // The task's stored progress and the kills of this battle are added: 3 from before and 4 now
    // show 7.
    const u32 count = task->second.progress + world->getKillsOf(killTask->needID);
    missionHud->showKills(monster->name, int(count), task->second.goal);
}

void BattleLayer::showTime() { missionHud->showTime(timeLeft); }

// Medicine

void BattleLayer::hpWarning() {
    BattleLayerBase::hpWarning();
    missionHud->urgeMedicine(UserData::sharedInstance()->medicineCount > 0);
}

void BattleLayer::stopHpWarning() {
    BattleLayerBase::stopHpWarning();
    missionHud->urgeMedicine(false);
}

void BattleLayer::onMedicine() {
    using MissionRules::mostMedicines;
    // Only the player's press gets a tip about an empty stock. The AI's note goes straight to
    // onUseMedicine, which then just returns.
    if (UserData::sharedInstance()->medicineCount > 0) onUseMedicine();
    else if (medicinesUsed < mostMedicines) showLocalTip("str_no_medicament");
    else QzTopLayer::getInstance()->ShowTip(formatLocalString("str_medicines_taken", mostMedicines));
}

void BattleLayer::onUseMedicine() {
    // A reference, so the decrement below changes the user's data itself.
    i32& stock = UserData::sharedInstance()->medicineCount;
    if (world->isOver() || !hero->isAlive() || hero->getHp() >= hero->getMaxHp()) return;
    if (stock <= 0 || missionHud->getMedicineButton()->isCooling()) return;

    missionHud->getMedicineButton()->showProgressSprite();
    missionHud->setMedNum(--stock);
    // Counted before updateProcess, because the stars depend on the number taken as well as on the
    // life.
    ++medicinesUsed;
    hero->addHp(hero->getMaxHp() / 2);
    updateProcess();
}

// He fights on, whatever else the server is still asked.
void BattleLayer::holdUpNoLonger() {
    if (!status.isOver) QzTopLayer::getInstance()->RemoveWaiting();
}

void BattleLayer::revive() {
    // Only a lost fight whose final result is not yet on its way can be taken up again. A wave
    // still waiting to be counted does not stand in the way.
    if (isReported() || world->getState() != BattleMapUnits::State::lost) return;
    // Must be cleared first: holdUpNoLonger leaves the waiting box alone while the fight counts as
    // over.
    status.isOver = false;
    holdUpNoLonger();
    ++options.reviveCount;
    showExits(true);
    AudioResource::shareAudioResource()->resumeBgSound();
    // The clock was stopped at the end of the fight. With 40 seconds left he goes on with 40; if
    // time had run out, he gets the full passTime again.
    startClock(timeLeft > 0 ? timeLeft : int(mission.passTime));

    if (isTemple()) hero->addFightPoint(options.reviveCount, false);
    world->revive();
    hero->setAutoFight(hud->getAutoFightButton()->getTurnOn());
    showUnitHp(hero);
}

// The temple's waves

void BattleLayer::showWave() {
    if (getCurrentWave() < templeWaves) missionHud->showWave(getCurrentWave() + 1);
}

// Noted now: the line may be cut, and a missile that still flies may fell him before this can be told.
void BattleLayer::onWaveEnd() {
    // The life is sent as a share of fullLife, the scale on which prepareHero reads lifePrecent.
    waveToTell = {.wave = u32(getCurrentWave()),
                  .hp_ratio = u32(BattleOptions::fullLife * hero->getHp() / hero->getMaxHp())};
    beforeSendBattleResult(waveCleared);
}

void BattleLayer::onWaveEndCbk(const cli_user_one_wave_end_out* reply) {
    if (!reply) return;
    waveToTell.reset();
    // A final result may have taken the place of the wave in the meantime. Then only the note of
    // the wave is dropped, and the wait for the final reply goes on.
    if (pendingResult != waveCleared) return;
    pendingResult.reset();
    status.sendingResult = false;
    holdUpNoLonger();

    if (reply->temple_state == Temple::ended || reply->temple_state == Temple::begunAfresh) {
        closeFight();
        QzTopLayer::getInstance()->showOKMsgBox(
            getLocalString(reply->temple_state == Temple::ended ? "str_dharma_end" : "str_dharma_reset"),
            Align::centre,
            getLocalString("txt_warning"),
            getLocalString("txt_confirm"),
            {this, &BattleLayer::exitGame});
    } else if (getCurrentWave() < templeWaves) {
        CountdownLayer* const countdown = CountdownLayer::create({this, &BattleLayer::onLimiteStart});
        addChild(countdown, hudZ)->addHeading(getLocalString("str_next_wave"));
        showWave();
    }
}

void BattleLayer::onLimiteStart() {
    hero->setMp(hero->getMaxMp() / 2);
    post("MP_CHANGE_NOTE");
    world->nextWaveStart();
}

// Analytics

void BattleLayer::onWaveBegins(int wave) {
    if (!isTemple()) return;
    // When wave 4 (from 0) begins, the fourth has been completed and the fifth begun. The number
    // is set before each call because the label is made from it.
    analyticsNumber = wave;
    onTDStatistics(Deed::completed);
    analyticsNumber = wave + 1;
    onTDStatistics(Deed::begun);
}

void BattleLayer::onTDStatistics(Deed deed) {
    static const std::map<int, const char*> labelKeys = {{MissionKind::normal, "TD_NORMAL"},
                                                         {MissionKind::elite, "TD_ELITE"},
                                                         {MissionKind::tower, "TD_TTT"},
                                                         {MissionKind::hard, "TD_HARD"},
                                                         {MissionKind::treasure, "TD_AWARD"},
                                                         {MissionKind::temple, "TD_DMY"}};
    const auto key = labelKeys.find(mission.missionType);
    // Kinds without a label, such as the opening or the bosses' battles if they are not listed
    // above, are not reported.
    if (key == labelKeys.end()) return;
    const bool isNumbered = isTemple() || mission.missionType == MissionKind::tower;
    const std::string label = formatLocalString(key->second, isNumbered ? analyticsNumber : int(mission.ID));

    TDInterface* const analytics = TDInterface::getInstance();
    if (deed == Deed::begun) analytics->onBegin(label);
    else if (deed == Deed::completed) analytics->onCompleted(label);
    else analytics->onFailed(label, deed == Deed::quit ? "quit" : "fail");
}

void BattleLayer::onShowAttackRect() { addChild(UiControlLayer::create(this), loadingZ); }
