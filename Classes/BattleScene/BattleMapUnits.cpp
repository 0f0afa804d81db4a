/*
 * Runs one fight from its set-up to its result. Units are made from their records and join one of
 * two sides; each frame then moves the hero and the view, and unless a stop is set, lets both
 * sides strike, move and think. The end comes in two steps: decide() fixes the outcome and starts
 * slow motion, and a scheduled battleWin() or showLosePanel() changes the state and tells the
 * listeners. Until that second step isFighting() stays true, so blows still land. createSelf() has
 * to come before takePlaces() and before any end, as both use the hero unchecked.
 */
#include "BattleScene/BattleMapUnits.h"

#include "AudioResource.h"
#include "BattleScene/BattleCacheManager.h"
#include "BattleScene/BattleCamera.h"
#include "BattleScene/BattleLoot.h"
#include "BattleScene/BattleMap.h"
#include "BattleScene/ComboSkillShow.h"
#include "BattleScene/CompanionSprite.h"
#include "BattleScene/EnemyHeroSprite.h"
#include "BattleScene/GoForwardTip.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/MapCoord.h"
#include "BattleScene/Missiles.h"
#include "BattleScene/MonsterSprite.h"
#include "BattleScene/MonsterWaves.h"
#include "BattleScene/SubLayer/ComboControl.h"
#include "BattleScene/TrapSprite.h"
#include "BattleScene/UnitContainer.h"
#include "Controlls/CRUtils.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/BattleSceneConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "UserDataEx.h"
#include "Utility/Saturating.h"
#include "engine/actions.h"
#include "engine/director.h"
#include "engine/pictures.h"
#include "engine/timers.h"

// Motion counts frames, so fewer frames are slow motion.
static constexpr double fullSpeed = 1.0 / 60, slowMotion = 1.0 / 6;

// The members are built in the order of their declaration, and that order matters: terrain and
// camera ask the map for its length, and terrain is handed the traps. While this constructor runs,
// the world's own pointer to its parts is not set yet, so no part may call loot(), traps() and the
// like from its constructor.
struct BattleMapUnits::Parts {
    Parts(BattleMapUnits& world, const SceneConf_t& scene)
        : map(world, scene, BattleCamera::highestLift(world.mission)),
          terrain(world, world.mission, map.getBattleMapLength(), traps),
          camera(world, map.getBattleMapLength()), waves(world), missiles(world), loot(world) {}

    BattleMap map;
    UnitContainer ownUnits;
    MonsterContainer monsters;
    TrapContainer traps;
    Terrain terrain;
    BattleCamera camera;
    MonsterWaves waves;
    Missiles missiles;
    BattleLoot loot;
};

// These are const, yet hand out parts that can be changed, because const does not reach through
// the pointer.
UnitContainer& BattleMapUnits::ownUnits() const { return parts->ownUnits; }
MonsterContainer& BattleMapUnits::monsters() const { return parts->monsters; }
TrapContainer& BattleMapUnits::traps() const { return parts->traps; }
Terrain& BattleMapUnits::terrain() const { return parts->terrain; }
BattleCamera& BattleMapUnits::camera() const { return parts->camera; }
MonsterWaves& BattleMapUnits::waves() const { return parts->waves; }
Missiles& BattleMapUnits::missiles() const { return parts->missiles; }
BattleLoot& BattleMapUnits::loot() const { return parts->loot; }

// Setting it up

BattleMapUnits*
BattleMapUnits::create(const MissionConf_t& mission, kBattleType type, BattleWorldDelegate* delegate) {
    // The constructor dereferences the scene without a check, so a mission without one has to be
    // turned away here.
    if (!mission.stages.empty() && GameData::getSceneConf(mission.scenesResourceID))
        return new BattleMapUnits(mission, type, delegate);
    logLine("Mission %u has no stage, or no scene", mission.ID);
    return nullptr;
}

BattleMapUnits::BattleMapUnits(const MissionConf_t& mission, kBattleType type, BattleWorldDelegate* delegate)
    : mission(mission), battleType(type), delegate(delegate),
      parts(std::make_unique<Parts>(*this, *GameData::getSceneConf(mission.scenesResourceID))),
      goForwardTip(addChild(GoForwardTip::create(), tipZ)),
      comboCounter(addChild(ComboControl::create(), tipZ)) {
    anchor = {};
    MapCoord::setMainLayer(this);
    // This has to wait for the constructor's body, since traps() goes through the finished parts.
    traps().reset(*this, mission.traps);
}

BattleMapUnits::~BattleMapUnits() = default;

void BattleMapUnits::onExit() {
    // The frame interval is global. Leaving in the middle of the slow seconds would otherwise slow
    // down whatever scene comes next.
    Director::frameInterval = fullSpeed;
    Layer::onExit();
}

void BattleMapUnits::setConfig(std::vector<item_unit_t> dropLimits, std::vector<item_unit_t> thiefPrizes) {
    loot().dropLimits = std::move(dropLimits);
    waves().thiefPrizes = std::move(thiefPrizes);
}

// At once, as he may be held up before his first frame.
static void land(BattleUnitSprite& unit) {
    // A unit that finds no ground is given up after 300 updates, so this cannot hang. The first
    // update is made even for one that already stands.
    int mostFrames = 300;
    do unit.update();
    while (!unit.isOnGround() && --mostFrames > 0);
}

void BattleMapUnits::takePlaces() {
    for (const auto& side : {ownUnits().all(), monsters().all()})
        for (AiUnitSprite* unit : side) land(*unit);
    // The view follows last, when the hero has reached the height at which he will stand.
    followHero();
}

void BattleMapUnits::setCurrentWave(int wave) { waves().setCurrentWave(wave); }

void BattleMapUnits::createSelf(HeroSprite* newHero) {
    if (hero || !newHero) return;
    // Set before addOwnUnit(), which compares with it to leave the hero's own AI switch alone.
    hero = newHero;
    hero->setCenterPosition(mission.rolePos);
    addOwnUnit(*hero, heroZ);
}

BattleUnitSprite* BattleMapUnits::createPartner(UnitBaseConf record, int skillLevel, int quality) {
    if (isOver()) return nullptr;
    record.unitType = UnitType::partner;
    BattleCacheManager::sharedInstance()->loadPartnerResource(record.resourceId);
    PartnerSprite* const follower = PartnerSprite::create(*this, record, skillLevel, quality);
    if (!follower) return nullptr;

    // He enters 200 from the left edge of the screen, wherever the view is by now, so the x has to
    // be turned into the layer's. The height is that of the hero's starting place.
    follower->setCenterPosition({MapCoord::screenToLayer({200, 0}).x, mission.rolePos.y});
    traps().moveClear(*follower, true);
    land(*follower);
    // Set before addOwnUnit() posts its note, so that a listener who calls getPartner() gets the
    // new one.
    partner = follower;
    addOwnUnit(*follower, companionZ);
    return follower;
}

BattleUnitSprite* BattleMapUnits::createFriend(UnitBaseConf record, const SkillCodes& skills) {
    // A friend, an enemy hero or a world boss is refused once the state has left fighting. The two
    // partners are refused earlier, through isOver(): as soon as the fight is decided, and between
    // two waves.
    FriendSprite* const companion = isFighting() ? FriendSprite::create(*this, record, skills) : nullptr;
    if (!companion) return nullptr;
    companion->setCenterPosition(mission.rolePos);
    land(*companion);
    addOwnUnit(*companion, companionZ);
    return companion;
}

BattleUnitSprite* BattleMapUnits::createEmeryHero(UnitBaseConf record, const SkillCodes& skills) {
    EnemyHeroSprite* const opponent = isFighting() ? EnemyHeroSprite::create(*this, record, skills) : nullptr;
    if (!opponent) return nullptr;
    opponent->setCenterPosition({1300, 201});
    enemyHero = opponent;
    addMonster(*opponent, monsterZ);
    return opponent;
}

BattleUnitSprite* BattleMapUnits::createEmeryPartner(UnitBaseConf record, int skillLevel, int quality) {
    if (isOver()) return nullptr;
    record.unitType = UnitType::enemyPartner;
    BattleCacheManager::sharedInstance()->loadPartnerResource(record.resourceId);
    PartnerSprite* const follower = PartnerSprite::create(*this, record, skillLevel, quality);
    if (!follower) return nullptr;

    follower->setCenterPosition({1400, 201});
    addMonster(*follower, companionZ);
    // addMonster() posts this for a boss alone, so the partner's has to be sent here.
    post("UNITHPCHANGE_NOTE", follower);
    return follower;
}

// The server has given him his strength; who he is stands in the table.
BattleUnitSprite* BattleMapUnits::createWorldBoss(UnitBaseConf record) {
    const MonsterUnitConf* const row =
        GameData::getMonsterConf(battleType == BattleType::guildBoss ? 90009 : 90008);
    if (!row || !isFighting()) return nullptr;
    record.unitId = row->unitId;
    record.unitType = row->unitType;
    record.name = row->name;
    record.resourceId = row->resourceId;
    record.aiId = row->aiId;

    MonsterSprite* const boss = MonsterSprite::create(*this, record, *row);
    if (!boss) return nullptr;
    boss->setCenterPosition({1200, mission.rolePos.y});
    land(*boss);
    addMonster(*boss, monsterZ);
    return boss;
}

void BattleMapUnits::addOwnUnit(AiUnitSprite& unit, int z) {
    // Everyone but the hero gets his AI switched on. The hero keeps the setting he came with, as
    // the player may be steering him.
    unit.aiEnabled |= &unit != hero;
    ownUnits().addUnit(*addChild(&unit, z));
    post("UNITHPCHANGE_NOTE", &unit);
}

void BattleMapUnits::addMonster(AiUnitSprite& monster, int z) {
    monster.aiEnabled = true;
    // Flipped means facing left. A monster at 1300 with the hero at 200 is flipped towards him;
    // with no hero yet, it faces left too.
    monster.setFlipX(!hero || monster.position.x > hero->position.x);
    monsters().addMonster(*addChild(&monster, z));
    if (monster.getUnitType() != UnitType::boss) return;

    AudioResource::shareAudioResource()->playBgSound("music/bossmusic.mp3");
    post("UNITHPCHANGE_NOTE", &monster);
}

// A frame

void BattleMapUnits::followHero() {
    // The camera goes first, because the scenery is placed by the world's x. The other way round
    // it would trail one frame behind.
    camera().heroAndLandbgUndate(*hero);
    parts->map.resetBackGroud();
}

void BattleMapUnits::battleMapUpdate(float seconds) {
    if (seconds <= 0 || !hero) return;
    ++frameCount;
    secondsFought += seconds;

    hero->update();
    followHero();
    waves().reachStageBornPos(hero->getCenterPosition().x);

    loot().onGetDropItem(hero->getUnitRect());
    // A stop holds back just this step. The hero, the view, missiles and drops have their update
    // all the same, so a hero stopped in the air still comes down.
    if (!getisStop()) mapUnitsUpdate();
    missiles().updateThrowSpritePos();
    loot().updateDropItemPos();

    goForwardTip->updateGoForwardsTipPos(isFighting() && !getisStop() && waves().wantsHeroToWalkOn());
    updateComboControlPos();
}

// First all blows land, and then everybody moves and makes up his mind.
void BattleMapUnits::mapUnitsUpdate() {
    if (isFighting()) {
        for (AiUnitSprite* unit : ownUnits().all()) onUnitAttack(*unit);
        traps().update(ownUnits());
        for (AiUnitSprite* monster : monsters().all()) onUnitAttack(*monster);
        // While the hero is in his combo skill, missiles fly on but strike nobody.
        if (!hero->isInComboSkill()) missiles().onThrowAttack();
        // Once the outcome is fixed no new wave may come, though blows go on through the slow
        // seconds.
        if (!decided) waves().judgeClipAndBornMonster();
    }
    // Outside the check, so that bodies still fall and fade after the end.
    updateMonsters();
    updateFriend();
}

void BattleMapUnits::onUnitAttack(BattleUnitSprite& unit) {
    if (&unit == hero && hero->isInComboSkill()) {
        // The skill is tried in each frame until it reports a strike, and then not again until
        // iscomboOver() clears the flag. His ordinary blows are not asked for meanwhile.
        if (!comboSkillHasStruck) comboSkillHasStruck = monsters().underComboSkill(*hero);
    } else if (unit.isHitting()) {
        if (UnitType::isOwnSide(unit.getUnitType())) monsters().underAttack(unit);
        else ownUnits().underAttack(unit);
    }
}

void BattleMapUnits::updateMonsters() {
    for (AiUnitSprite* monster : monsters().all()) {
        const float before = monster->position.x;
        // Read before update(), which may end the hurt or flying action in the very frame whose
        // movement still has to be limited.
        const bool reels =
            monster->getAction() == RoleAction::hurt || monster->getAction() == RoleAction::flying;
        monster->update();
        if (reels) monster->position.x = camera().limitKnockBack(before, monster->position.x);

        if (!monster->isAlive()) continue;
        if (isFighting())
            monster->runAIOnce({.target = ownUnits().getNearestUnit(*monster), .leader = enemyHero});
        else monster->stopRunning();
    }
}

void BattleMapUnits::updateFriend() {
    const float screen = Global::_screen_width;
    // On his own he looks three screens far and beyond the edge, so that he walks on to the next
    // monsters. His helpers below look 0.9 of a screen and take only what is visible; with nobody
    // in sight they still have him as leader.
    if (hero->aiEnabled) hero->runAIOnce({.target = getNearestMonster(*hero, 3 * screen, false)});

    for (AiUnitSprite* unit : ownUnits().all()) {
        // battleMapUpdate() has updated him already; a second time would move him at double speed.
        if (unit == hero) continue;
        unit->update();
        if (isFighting())
            unit->runAIOnce({.target = getNearestMonster(*unit, 0.9f * screen, true), .leader = hero});
        else unit->stopRunning();
    }
}

// Whoever stands right before the unit's weapon comes first; then those on the screen; then the nearer. A
// crate that is nearer still is in the way. Who has been left behind comes after the hero, but a thing never
// does.
const BattleUnitSprite*
BattleMapUnits::getNearestMonster(const BattleUnitSprite& unit, float range, bool onScreenOnly) const {
    const auto offsetOf = [&](const BattleUnitSprite* other) {
        return other->getCenterPosition().x - unit.getCenterPosition().x;
    };
    const BattleUnitSprite* nearest = nullptr;
    float shortest = range;

    for (const AiUnitSprite* monster : monsters().all()) {
        if (!monster->isAlive() || monster->hasLeftTheField()) continue;
        const bool seen = monster->isOnScreen(), hasSeenOne = nearest && nearest->isOnScreen();
        const bool follows =
            monster->getScreenPosition().x <= -50 && !UnitType::hitsToBreak(monster->getUnitType());
        if (!seen && (onScreenOnly || hasSeenOne || follows)) continue;

        const float distance = std::abs(offsetOf(monster));
        // The first visible monster need only be within range, so it replaces an unseen one that
        // is nearer. Example: after an unseen one at 400, a visible one at 500 is taken, and the
        // next visible one has to be nearer than 500.
        if (distance >= (seen && !hasSeenOne ? range : shortest)) continue;

        // Distance in the direction the unit faces. Facing left, a monster at offset -80 is 80
        // ahead; with an attack distance of 100 it is returned at once, and the crates are not
        // looked at. One at 10 or less stands too close or behind.
        const float ahead = unit.isFlipX() ? -offsetOf(monster) : offsetOf(monster);
        if (ahead > 10 && ahead < unit.getAttackDistance()) return monster;
        nearest = monster;
        shortest = distance;
    }
    for (const TrapSprite* trap : traps().getTrapSpriteVec()) {
        const float distance = std::abs(offsetOf(trap));
        if (trap->getUnitType() != UnitType::breakable || !trap->isAlive() || !trap->isOnScreen() ||
            distance >= shortest)
            continue;
        nearest = trap;
        shortest = distance;
    }
    return nearest;
}

void BattleMapUnits::updateComboControlPos() {
    comboCounter->setCombo(hero->getCombo());
    // The counter is a child of the moving world, so its fixed place on the screen has to be
    // worked out anew in each frame.
    comboCounter->position = MapCoord::screenToLayer({Global::_screen_width - 150, 360});
}

void BattleMapUnits::enableGoForwardTip(const bool* enabled) {
    // A null pointer leaves the switch as it is.
    if (enabled) goForwardTip->enabled = *enabled;
}

// Stops

void BattleMapUnits::setisStop(StopReason reason, bool stopped) {
    // The reason is the bit's index, so a further StopReason needs a wider bitset.
    stops[std::size_t(reason)] = stopped;
    if (stopped && hero && hero->getAction() == RoleAction::run) hero->stopRunning(); // he alone moves on
}

void BattleMapUnits::onMovieOver(bool finished) {
    setisStop(StopReason::story, !finished);
    post("BATTLEUIVISABLE_NOTE", finished);
    // This is the clip that battleWin() started: the win panel has waited for it. After a clip
    // during the fight the state is still fighting, and the stop is simply lifted.
    if (finished && state == State::won) showWinPanel();
}

// Deaths, and the end

void BattleMapUnits::removeBattleUnit(BattleUnitSprite& unit) {
    if (&unit == hero || &unit == enemyHero) return; // they lie where they fell

    // All three containers are asked, as the unit may be in any of them. The parent comes last,
    // since the unit may not outlive that; callers must not touch it afterwards.
    unit.leaveBehind();
    ownUnits().removeUnit(unit);
    monsters().removeMonster(unit);
    traps().remove(unit);
    unit.removeFromParent();
}

// A count of zero means that kills alone never win. Kills may run past the count, hence no test
// for equality.
bool BattleMapUnits::isKillCountReached() const { return mission.killCnt > 0 && winKills >= mission.killCnt; }

// The end that comes first stands. A last kill after the hero's death is kept for his revive.
void BattleMapUnits::checkWin(const BattleUnitSprite& slain) {
    if (&slain == hero) return decide(false);
    if (slain.getUnitType() != u32(mission.winType)) return;

    // Counted even when the fight is decided. Example: of 10 wanted, 9 are dead when the hero
    // falls, and the tenth dies in the slow seconds. onWinNotice() then does nothing, but revive()
    // finds the count reached and wins.
    ++winKills;
    if (isKillCountReached()) onWinNotice();
}

void BattleMapUnits::onWinNotice() {
    if (decided) return;
    monsters().setMonsterDeath();
    decide(true);
}

void BattleMapUnits::decide(bool won) {
    // Sets the flag and reads its old value in one go, so a second death or the clock cannot post
    // or schedule another end.
    if (std::exchange(decided, true)) return;
    post("BATTLEEND_NOTE", std::string(won ? "1" : "0"));
    Director::frameInterval = slowMotion;
    schedule(this, won ? &BattleMapUnits::battleWin : &BattleMapUnits::showLosePanel, after(2));
}

void BattleMapUnits::end(State outcome) {
    state = outcome;
    Director::frameInterval = fullSpeed;
    hero->attackHeld = hero->aiEnabled = false;
    hero->stopRunning();
}

void BattleMapUnits::battleWin() {
    end(State::won);
    // In slow motion the slain have not even landed, and the report is made now.
    for (AiUnitSprite* monster : monsters().all())
        if (!monster->isAlive()) removeBattleUnit(*monster);
    exchangeTextures();

    const int task = UserDataEx::shareInstance()->getTaskClipByMissionID(int(mission.ID), false);
    // With a clip the panel waits for onMovieOver(true), which needs the state that end() has set
    // above. With no task, or a clip that cannot be made, it comes at once.
    MovieClip* const clip = task < 0 ? nullptr : MovieClip::create(task, kClipState::afterWin, this);
    if (clip) QzTopLayer::getInstance()->addChild(clip, 0, MovieClip::clipTag);
    else showWinPanel();
}

void BattleMapUnits::showWinPanel() { post("BATTLEWIN_NOTE"); }

// The result's panels need the room.
void BattleMapUnits::exchangeTextures() {
    // Traps and monsters go before the sheets, so that no sprite is left showing a picture that is
    // being dropped.
    traps().clearAllTrap();
    monsters().clearAllMonster();
    BattleCacheManager::sharedInstance()->removeMonsterResourceOnlyForBattleEnd();
    Pictures::loadSheet("item/items.plist");
}

void BattleMapUnits::showLosePanel() {
    AudioResource::shareAudioResource()->stopBgSound();
    // Nothing is cleared here, unlike after a win, because revive() goes on with the same
    // monsters.
    end(State::lost);
    post("BATTLELOST_NOTE");
}

void BattleMapUnits::breakOff() {
    if (!isFighting()) return;
    decided = true;
    // The fight may already be decided and waiting out its slow seconds. Without this the waiting
    // result would still be announced.
    unschedule(this, &BattleMapUnits::battleWin);
    unschedule(this, &BattleMapUnits::showLosePanel);
    end(State::lost);
}

void BattleMapUnits::revive() {
    if (state != State::lost) return;
    state = State::fighting;
    // Cleared before the last line, where onWinNotice() would refuse while it is set, and before
    // refillPartner(), whose listener may call createPartner(). The kills so far are kept.
    decided = false;

    hero->reset();
    Pictures::loadSheet("action/born.plist");
    // Half his height and 100 more below his middle: for a height of 160, that is 180. The light
    // is his child and moves with him.
    const Point belowFeet = hero->getUnitOffPos() - Point{0, hero->getUnitSize().height / 2 + 100};
    Sprite* const light = place(hero, Sprite::create(), belowFeet, Anchor::bottom);
    light->setScale(2);
    light->runAction(Act::sequence({Act::animate(CRUtils::createAni("born_", 1, 21)), Act::removeSelf()}));

    monsters().setMonsterBehitFly();
    refillPartner();
    if (isKillCountReached()) onWinNotice();
}

void BattleMapUnits::nextWaveStart() {
    // The wave has to begin first: createPartner() refuses between two waves, so a listener to the
    // note from refillPartner() could not bring the follower back.
    waves().nextWaveStart();
    refillPartner();
}

void BattleMapUnits::refillPartner() {
    BattleUnitSprite* const follower = getPartner();
    if (!follower) return post("BATTLEADDPARTNER_NOTE");
    follower->setHp(follower->getMaxHp());
    post("UNITHPCHANGE_NOTE", follower);
}

// The combo skill

void BattleMapUnits::beginComboSkill() {
    parts->map.convertoBlack(4);
    ComboSkillShow::playFire(*this);
    // The scenery stays dark until nearly 4 seconds, so it brightens again after the white-out has
    // begun.
    schedule(this, &BattleMapUnits::cToWhite, after(3));
}

void BattleMapUnits::cToWhite() { ComboSkillShow::playWhiteOut({this, &BattleMapUnits::iscomboOver}); }

void BattleMapUnits::iscomboOver() {
    if (hero->isInComboSkill()) hero->resetAttackSkill();
    // Left set, it would keep the next combo skill from striking at all.
    comboSkillHasStruck = false;
    if (delegate) delegate->onComboSkillOver();
}

// How it stands

bool BattleMapUnits::isOver() const { return decided || waves().isBetweenWaves(); }
int BattleMapUnits::getCurrentWave() const { return waves().getCurrentWave(); }
int BattleMapUnits::getStageIndex() const { return waves().getStageIndex(); }
float BattleMapUnits::getMapLength() const { return parts->map.getBattleMapLength(); }
u32 BattleMapUnits::getKillsOf(u32 monsterId) const { return loot().getKillsOf(monsterId); }
i64 BattleMapUnits::getBossHurHp() const { return monsters().getBossHurHp(); }
void BattleMapUnits::collectAllItems() { loot().collectAllItems(); }

BattleUnitSprite* BattleMapUnits::getPartner() const {
    // A follower who has fallen but whose body still lies there counts as none.
    return partner && partner->isAlive() ? partner : nullptr;
}

BattleReport BattleMapUnits::makeReport() const {
    BattleReport report{.missionId = mission.ID};
    loot().fillReport(report);
    report.bossHarm = saturatingSum(0, getBossHurHp());
    for (u32 type = UnitType::minion; type <= UnitType::boss; ++type)
        report.killCounts[type - UnitType::minion] = u32(monsters().getKillMonsterSum(type));

    if (hero) {
        report.maxCombo = u32(hero->getMaxCombo());
        report.hitsTaken = u32(hero->getBeHitCount());
        // Rounds down: 50 of 300 gives 16, and a last spark of life may show as 0. The 1 keeps a
        // maximum of zero from dividing by zero.
        report.hpPercent = u32(hero->getHp() * 100 / std::max<i64>(hero->getMaxHp(), 1));
    }
    return report;
}

void BattleMapUnits::setAttacRectShow(bool shown) {
    // Reaches those who are in the world now; whoever joins later is not touched.
    for (Node* child : getChildren()) {
        if (auto* const unit = dynamic_cast<BattleUnitSprite*>(child)) unit->setAttacRectVisible(shown);
        if (auto* const missile = dynamic_cast<ThrowSprite*>(child)) missile->setAttacRectVisible(shown);
    }
}
