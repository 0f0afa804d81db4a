// A battle's world without its layer: one open stage, a hero of level 1, and whatever a test puts there.
#pragma once

#include "BattleScene/BattleCacheManager.h"
#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/MonsterSprite.h"
#include "BattleScene/UnitContainer.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "engine/device.h"
#include "engine/director.h"
#include "engine/pictures.h"
#include "engine/timers.h"
#include "tools/gallery/SamplePlayer.h"

#include <gmock/gmock.h>

// Counts how often a notification has come.
class NoteCount : public Object {
public:
    static Ref<NoteCount> of(const std::string& name) { return new NoteCount(name); }

    int times = 0;

private:
    explicit NoteCount(const std::string& name) : observer(name, this, &NoteCount::count) {}
    void count() { ++times; }

    Observer observer;
};

class SmallFight : public testing::Test {
protected:
    static constexpr u32 robber = 1011, robberChief = 1013;
    static constexpr SkillCodes heroSkills{2001001, 2002001, 0, 2999001}; // the last is in no table

    // Tables that a test writes must be there before this.
    void loadWorld() {
        loadSamplePlayer();
        mission = *GameData::getBattleMission(101);
        mission.traps.clear();
        mission.stages = {{.clipScreenX = 400, .clipScreenLen = 1200, .refreshTime = 0}};
    }

    void begin() {
        if (mission.stages.empty()) loadWorld();
        BattleCacheManager* const cache = BattleCacheManager::sharedInstance();
        cache->loadResourcesBeforBattle(101, heroSkills);
        for (const TrapUnit& trap : mission.traps) cache->loadUnitResource(trap.resourceId, {});
        for (const std::string& sheet : cache->getResourcesVec()) Pictures::loadSheet(sheet);
        for (const char* sheet : {"BattleUI/battle_ui.plist", "item/battle_items.plist"})
            Pictures::loadSheet(sheet);

        Scene* const scene = Scene::create();
        world =
            scene->addChild(Node::create())->addChild(BattleMapUnits::create(mission, BattleType::ordinary));
        const UnitBaseConf record{
            .level = 1, .maxHP = 1000, .outAttack = 50, .inAttack = 50, .resourceId = 2};
        hero = HeroSprite::create(*world, record, heroSkills, 2100001);
        world->createSelf(hero);
        schedule(world, &BattleMapUnits::battleMapUpdate, everyFrame());
        Director::replaceScene(scene);
        step(15); // he lands
    }

    static void step(int frames = 1) {
        for (; frames > 0; --frames) Director::frame(1.0 / 60);
    }
    static bool stepUntil(const std::function<bool()>& condition, int mostFrames = 900) {
        for (; !condition(); step())
            if (mostFrames-- == 0) return false;
        return true;
    }

    // One who does nothing by himself, so far to the hero's right.
    Ref<MonsterSprite> addFoe(float ahead, u32 type = UnitType::monster, u64 life = 100'000) {
        const MonsterUnitConf& row = *GameData::getMonsterConf(robber);
        UnitBaseConf record = row;
        record.unitType = type;
        record.maxHP = life;
        const Ref<MonsterSprite> foe = MonsterSprite::create(*world, record, row);
        foe->setCenterPosition({hero->position.x + ahead, mission.horizonHeight + 0.5f});
        world->addMonster(*foe, BattleMapUnits::monsterZ);
        foe->aiEnabled = false;
        step(2);
        return foe;
    }

    // One plain blow, from its wind-up until the striker has recovered.
    static void strikeWith(BattleUnitSprite* striker) {
        striker->attackBegin();
        ASSERT_TRUE(stepUntil([&] { return striker->getAction() == RoleAction::stand; }));
    }

    // By the hero's hand, wherever it stands.
    void slay(BattleUnitSprite* foe) {
        foe->setHp(1);
        foe->position.x = hero->position.x + (hero->isFlipX() ? -80 : 80);
        hero->attackBegin();
        ASSERT_TRUE(stepUntil([&] { return !foe->isAlive(); }));
    }

    void TearDown() override {
        EXPECT_EQ(log.count("Change action error"), 0);
        EXPECT_THAT(Device::messageBoxes(), testing::IsEmpty());
        Director::shutDown(); // the world reads `mission`
    }

    MissionConf_t mission;
    BattleMapUnits* world = nullptr;
    HeroSprite* hero = nullptr;
    LogCapture log;
};
