// Who comes when. A mission is a row of stages, a stage a row of waves, and a wave a row of monsters that
// come one by one. The temple is one stage whose waves each wait for the server's word.
#pragma once

#include "ResourcesManager/UnitBaseConf.h"
#include "Utility/Records.h"
#include "engine/geometry.h"

#include <deque>

struct MissionStage_t;
struct MonsterUnit;
struct MonsterUnitConf;
class BattleMapUnits;
class MonsterSprite;

class MonsterWaves {
public:
    explicit MonsterWaves(BattleMapUnits& world) : world(world) {}

    std::vector<item_unit_t> thiefPrizes; // from the second stage on, one for each

    void reachStageBornPos(float heroX); // each frame
    void judgeClipAndBornMonster();      // each frame of fighting
    void queueForReturn(const MonsterUnitConf& monster) { returning.push_back(&monster); }

    int getStageIndex() const { return stageIndex; }
    int getCurrentWave() const { return currentWave; }
    bool wantsHeroToWalkOn() const;

    // The temple
    void setCurrentWave(int wave);
    bool isBetweenWaves() const { return betweenWaves; }
    void nextWaveStart();

    // In a team's mission and in the guild war the foes grow with the hero.
    static void reviseConf(UnitBaseConf& monster, int missionKind, u32 heroLevel, int heroFightPoints);

private:
    const MissionStage_t& stage() const;
    bool isLastStage() const;
    bool isLastWave() const;
    const MonsterUnit* nextPlacement() const; // null when all of the wave have come
    int living(u32 unitType) const;

    void sendThief();
    void sendFirstBurst();
    void judgeCreateMonster();
    void judgeLimitlessCreateMonster();
    void beginWave(int wave);
    void beginNextStage();

    void createMonster(const MonsterUnit& placement);
    void createFollowMonster();
    MonsterSprite* make(const MonsterUnitConf* row) const;
    Point besideScreen(bool right) const;
    void bringIn(MonsterSprite& monster, Point feet) const;

    void loadLimiteMonster();
    void loadSheets(std::size_t most);

    BattleMapUnits& world;
    int stageIndex = 0, currentWave = 0;
    std::size_t waveCount = 0; // who of the wave has come
    int spawnDelay = 0;        // in frames
    bool stageStarted = false, thiefSent = false, betweenWaves = false;

    static constexpr int returnDelay = 180;
    std::deque<const MonsterUnitConf*> returning;
    int returnTimer = returnDelay; // the first comes back at once

    std::deque<std::string> sheetsToLoad;
};
