/*
 * Decides when and where a mission's monsters enter. `judgeClipAndBornMonster` drives it: once the
 * hero has reached the stage's line it sends the thief and the first burst, then one placement at
 * a time with a pause between. When a wave is used up, it judges whether the next wave or stage
 * begins. The temple goes its own way and halts between waves until `nextWaveStart`. `stageIndex`,
 * `currentWave` and `waveCount` together point at the next placement, so a new wave or stage must
 * set `waveCount` back to zero.
 */
#include "BattleScene/MonsterWaves.h"

#include "BattleScene/BattleCacheManager.h"
#include "BattleScene/BattleCamera.h"
#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/MapCoord.h"
#include "BattleScene/MonsterSprite.h"
#include "BattleScene/TrapSprite.h"
#include "BattleScene/UnitContainer.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "Utility/Saturating.h"
#include "engine/pictures.h"
#include "engine/random.h"
#include "engine/timers.h"

// A placement's `bornType`; with any other the monster walks in from beside the screen.
namespace BornType {
enum : i32 { waiting = 0, atItsPlace = 3, fromMapStart = 4 };
}

const MissionStage_t& MonsterWaves::stage() const { return world.mission.stages[stageIndex]; }
bool MonsterWaves::isLastStage() const { return stageIndex + 1 >= std::ssize(world.mission.stages); }
bool MonsterWaves::isLastWave() const { return currentWave + 1 >= std::ssize(stage().waves); }
int MonsterWaves::living(u32 unitType) const { return world.monsters().getMonsterCountByType(unitType); }

const MonsterUnit* MonsterWaves::nextPlacement() const {
    // Null means either that the wave is used up or that the index has run past the last wave, as
    // the temple leaves it at its end.
    if (currentWave >= std::ssize(stage().waves)) return nullptr;
    const std::vector<MonsterUnit>& wave = stage().waves[currentWave];
    return waveCount < wave.size() ? &wave[waveCount] : nullptr;
}

// Once set it stays set, even if the hero walks back, until `beginNextStage` clears it.
void MonsterWaves::reachStageBornPos(float heroX) { stageStarted |= heroX >= stage().clipScreenX; }

bool MonsterWaves::wantsHeroToWalkOn() const { return !stageStarted && !stage().waves.empty(); }

void MonsterWaves::judgeClipAndBornMonster() {
    // Counted in calls. While it runs nothing else is judged, so a change of wave waits for it
    // too.
    if (spawnDelay > 0) {
        --spawnDelay;
        return;
    }
    if (!stageStarted || betweenWaves) return;
    // The flag is set before the attempt, so a stage tries only once, whether or not a thief comes
    // of it. This stands ahead of the test for waves, so a stage without any can still have him.
    if (!std::exchange(thiefSent, true)) sendThief();
    if (stage().waves.empty()) return;

    if (waveCount == 0) sendFirstBurst();
    if (const MonsterUnit* const placement = nextPlacement()) {
        if (!isBossBattle(world.battleType))
            createMonster(*placement); // there it is listed only for its sheet
    } else if (world.mission.ID == MissionId::temple) {
        judgeLimitlessCreateMonster();
    } else {
        judgeCreateMonster();
    }
}

// From wave to wave

// The next wave joins the last straggler of this one; a stage must be cleared.
void MonsterWaves::judgeCreateMonster() {
    // Only the kind `monster` counts here. In the last wave, none standing opens the next stage,
    // if there is one; otherwise those who return may come. In an earlier wave, two or more
    // standing also let them come, while one or none brings the next wave.
    const int standing = living(UnitType::monster);
    if (isLastWave() && standing == 0 && !isLastStage()) return beginNextStage();
    if (isLastWave() || standing >= 2) return createFollowMonster();

    // Those queued for a return belong to the old wave and are dropped with it.
    returning.clear();
    world.monsters().setFollowMonsterRelife(false);
    beginWave(currentWave + 1);
}

// After the temple's last wave the layer is told an index one past the end.
void MonsterWaves::beginWave(int wave) {
    currentWave = wave;
    waveCount = 0;
    if (BattleWorldDelegate* const layer = world.getDelegate()) layer->onWaveBegins(wave);
}

void MonsterWaves::beginNextStage() {
    // From here on `stage()` means the next stage, which is where the camera must travel, while
    // the note carries the index of the one just cleared. `stage()` does not check its index, so
    // the caller must first rule out the last stage.
    const int cleared = stageIndex++;
    currentWave = 0;
    waveCount = 0;
    stageStarted = thiefSent = false;
    world.camera().travelTo(stage());
    post("BATTLE_STAGE_END_NOTE", cleared);
}

// The temple

void MonsterWaves::judgeLimitlessCreateMonster() {
    // Unlike in a mission, a boss still standing holds the wave as well.
    if (living(UnitType::monster) > 0 || living(UnitType::boss) > 0) return;

    // Must be asked before `beginWave` moves the index. With five waves, index 3 is not the last,
    // but after the step it is 4 and the answer would be yes, one wave too early.
    const bool wasLast = isLastWave();
    betweenWaves = true;
    beginWave(currentWave + 1);
    if (!wasLast) {
        BattleCacheManager::sharedInstance()->removeMonsterResource();
        loadLimiteMonster();
    }
    post("USER_ONEWAVE_NOTE");
    if (wasLast) world.onWinNotice();
}

void MonsterWaves::setCurrentWave(int wave) {
    // Of five waves, a request for 9 gives 4. The inner `max` serves a stage without waves, where
    // the upper bound would be -1, below the lower one.
    currentWave = std::clamp(wave, 0, std::max(int(stage().waves.size()) - 1, 0));
    loadLimiteMonster();
    loadSheets(SIZE_MAX);
}

void MonsterWaves::nextWaveStart() {
    // Loads at once what the timer has not reached yet, so the sheets are there before the first
    // monster comes.
    loadSheets(SIZE_MAX);
    betweenWaves = false;
}

// One sheet at a time, so that the hero can walk about meanwhile.
void MonsterWaves::loadLimiteMonster() {
    BattleCacheManager* const cache = BattleCacheManager::sharedInstance();
    cache->loadCurrentBornInfo(world.mission.ID, stageIndex, currentWave);
    sheetsToLoad.assign(cache->getMonsterFiles().begin(), cache->getMonsterFiles().end());
    // One call for each sheet. If `loadSheets(SIZE_MAX)` has emptied the list meanwhile, the calls
    // that remain do nothing.
    schedule(
        &world,
        [](BattleMapUnits* world) { world->waves().loadSheets(1); },
        every(0.05).times(int(sheetsToLoad.size())));
}

void MonsterWaves::loadSheets(std::size_t most) {
    for (; most > 0 && !sheetsToLoad.empty(); --most, sheetsToLoad.pop_front())
        Pictures::loadSheet(sheetsToLoad.front());
}

// How they come

void MonsterWaves::sendThief() {
    constexpr u32 thiefId = 90006;
    const MonsterUnitConf* const row = GameData::getMonsterConf(thiefId);
    // The first stage has no thief, and the prizes count from the second: with three of them,
    // stage indices 1 to 3 get one.
    if (!row || stageIndex < 1 || stageIndex > std::ssize(thiefPrizes)) return;

    if (ThiefSprite* const thief = ThiefSprite::create(world, *row, thiefPrizes[stageIndex - 1])) {
        thief->setCenterPosition(besideScreen(false));
        world.traps().moveClear(*thief, false);
        world.addMonster(*thief, BattleMapUnits::thiefZ);
    }
}

// Those at the head of a wave who were waiting drop in together.
void MonsterWaves::sendFirstBurst() {
    // Stops at the first placement that was not waiting; a waiting one further down comes later
    // through `createMonster`, from beside the screen. The count moves on before the monster is
    // made, so one that cannot be made is passed over instead of being tried forever.
    for (const MonsterUnit* placement;
         (placement = nextPlacement()) && placement->bornType == BornType::waiting;) {
        ++waveCount;
        MonsterSprite* const monster = make(GameData::getMonsterConf(placement->ID));
        if (!monster) continue;

        // In the first stage the placement's own x is ignored, and the burst is spread from 100 to
        // 149 beyond the screen's width.
        const float x =
            stageIndex > 0 ? placement->pos.x : Global::_screen_width + 100 + f32(Random::below(50));
        monster->setCenterPosition({x, 300});
        world.addMonster(*monster,
                         monster->getUnitType() == UnitType::boss ? BattleMapUnits::bossZ
                                                                  : BattleMapUnits::monsterZ);
        monster->setFlipX(true);
    }
}

void MonsterWaves::createMonster(const MonsterUnit& placement) {
    ++waveCount;
    // A `refreshTime` of 1.5 gives 90 to 94 calls. The pause is set even if no monster can be
    // made.
    spawnDelay = int(stage().refreshTime * 60) + Random::below(5);
    MonsterSprite* const monster = make(GameData::getMonsterConf(placement.ID));
    if (!monster) return;

    if (placement.bornType != BornType::atItsPlace && placement.bornType != BornType::fromMapStart) {
        // 0 and 1 name a side; with any other value chance picks it.
        const bool anySide = placement.isRight != 0 && placement.isRight != 1;
        return bringIn(*monster, besideScreen(anySide ? Random::below(2) : placement.isRight));
    }
    if (monster->getUnitType() != UnitType::hundredHits) monster->setAlertRange(999999);
    bringIn(*monster,
            placement.bornType == BornType::atItsPlace ? placement.pos
                                                       : Point{-100, world.mission.rolePos.y});
}

void MonsterWaves::createFollowMonster() {
    // The timer moves only while somebody is queued, and one monster comes for each full delay.
    if (returning.empty() || ++returnTimer < returnDelay || world.isKillCountReached()) return;

    returnTimer = 0;
    MonsterSprite* const monster = make(returning.front());
    returning.pop_front();
    if (monster) bringIn(*monster, besideScreen(Random::below(2)));
}

MonsterSprite* MonsterWaves::make(const MonsterUnitConf* row) const {
    if (!row) {
        logLine("BattleMapUnits::createMonsterWithMonsterID error monsterID!");
        return nullptr;
    }
    const UnitBaseConf& hero = world.getHero()->getUnitConf();
    // The copy takes the changes for this mission and hero; the row itself goes along untouched,
    // for its experience and drop.
    UnitBaseConf record = *row;
    reviseConf(record, world.mission.missionType, hero.getLV(), hero.getFightPoint());
    return MonsterSprite::create(world, record, *row);
}

Point MonsterWaves::besideScreen(bool right) const {
    // The 50 is meant on the screen, so it is converted with the camera's move and scale: with the
    // layer at -300 and scale 1, the left side gives x = 250.
    return {MapCoord::screenToLayer({right ? Global::_screen_width + 50 : -50, 0}).x,
            world.mission.rolePos.y};
}

void MonsterWaves::bringIn(MonsterSprite& monster, Point feet) const {
    monster.setCenterPosition(feet);
    // The monster must have its place first, because the side is read from it.
    world.traps().moveClear(monster, monster.getScreenPosition().x > 0);
    world.addMonster(monster, BattleMapUnits::monsterZ);
}

// Fits a monster to the hero's level in team missions and guild wars, and leaves it alone
// elsewhere. At level 50 `guard` is 10, and so is `force` for a team; in a guild war with
// 3,000,000 fight points `force` is 10 + 50 * (0.1 + 0.1) = 20. Below level 5 `guard` is under 1
// and weakens the monster.
void MonsterWaves::reviseConf(UnitBaseConf& monster, int missionKind, u32 heroLevel, int heroFightPoints) {
    const bool isWar = missionKind == MissionKind::guildWar;
    if (missionKind != MissionKind::team && !isWar) return;

    const u32 level = std::min(heroLevel, 98u); // beyond it nobody could win
    const double guard = level * 0.2;
    const double force = isWar ? guard + level * (heroFightPoints / 3e7 + 0.1) : guard;

    // At level 0 `force` is 0, and the lower bound still leaves the monster one point of life.
    monster.maxHP = std::max<u64>(truncated<u64>(double(monster.maxHP) * force), 1);
    for (f32* attribute : {&monster.outAttack, &monster.inAttack}) *attribute *= f32(force);
    for (f32* attribute : {&monster.outDef,
                           &monster.inDef,
                           &monster.crit,
                           &monster.toughness,
                           &monster.reduceHurt,
                           &monster.addHurt})
        *attribute *= f32(guard);
}
