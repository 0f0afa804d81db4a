// The world of a fight: its waves, its camera, its loot and its end.
#include "BattleScene/BattleLoot.h"
#include "BattleScene/BattleMap.h"
#include "BattleScene/MapCoord.h"
#include "BattleScene/MonsterWaves.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/BattleSceneConf.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "tests/screens/SmallFight.h"

using testing::ElementsAre;
using testing::Pair;

class BattleWorld : public SmallFight {
protected:
    static std::vector<MonsterUnit> waveOf(std::size_t count, u32 monster = robber) {
        return {count, {.ID = monster, .bornType = 1}};
    }

    void walkTo(float x) {
        const bool right = x > hero->position.x;
        ASSERT_TRUE(stepUntil([&] {
            hero->setAndOpenAngry(1);
            right ? hero->goForward() : hero->goBack();
            return right == (hero->position.x >= x);
        }));
        hero->stopRunning();
    }

    int living(u32 type = UnitType::monster) const { return world->monsters().getMonsterCountByType(type); }
    void fell(u32 type = UnitType::monster) { world->monsters().getLivingOfType(type)->putToDeath(); }

    // He has one point of life left, and a foe strikes him.
    void letHeroFall() {
        ASSERT_TRUE(stepUntil([&] { return hero->canUnderAttack(); }));
        hero->setHp(1);
        addFoe(-60, UnitType::hundredHits)->attackBegin();
        ASSERT_TRUE(stepUntil([&] { return !hero->isAlive(); }));
    }

    const Ref<NoteCount> won = NoteCount::of("BATTLEWIN_NOTE"), lost = NoteCount::of("BATTLELOST_NOTE");
};

TEST(BattleScenery, FillsEveryScreenToTheTop) {
    loadSamplePlayer();
    for (const Size screen : {Size{960, 640}, {1386, 640}, {1024, 768}, {900, 900}}) {
        Director::launch(nullptr, screen);
        for (const u32 id : {101, 201, 301, 401, 501, 601, 701, 801, 901, 1001}) {
            const SceneConf_t& scene = *GameData::getSceneConf(id);
            for (const std::string& sheet : scene.sources) Pictures::loadSheet("BattleScene/" + sheet);
            const Ref<Node> world = Node::create();
            BattleMap(*world, scene);
            const auto reaches = [](const Node* layer) {
                return layer->getBoundingBox().top() >= Director::designSize().height - 0.01f;
            };
            EXPECT_TRUE(std::ranges::any_of(world->getChildren(), reaches)) << id << " at " << screen.width;
        }
    }
}

TEST(BattleScenery, DriftsPastWhoeverWalksOnOrBackAndNeverEnds) {
    loadSamplePlayer();
    const SceneConf_t& barge = *GameData::getSceneConf(901);
    for (const std::string& sheet : barge.sources) Pictures::loadSheet("BattleScene/" + sheet);
    const Ref<Layer> world = Layer::create();
    MapCoord::setMainLayer(world);
    BattleMap scenery(*world, barge);
    const auto& sky = world->getChildren().front()->getChildren();

    for (int frame = 0; frame < 1600; ++frame) {
        world->position.x += frame < 800 ? -5 : 5;
        scenery.resetBackGroud();
        for (const float x : {1.f, Global::_screen_width - 1})
            ASSERT_TRUE(std::ranges::any_of(sky,
                                            [&](const Node* picture) {
                                                return picture->getWorldBox().contains({x, 600});
                                            }))
                << frame << ' ' << x;
    }
}

TEST_F(BattleWorld, WavesWaitForTheHeroAndForEachOtherAndTheThiefComesOnce) {
    loadWorld();
    mission.stages = {{400, 1200, 0, {waveOf(3), waveOf(1)}}, {2400, 800, 0, {waveOf(1)}}};
    begin();
    world->setConfig({}, {{2, 7}});
    const auto cleared = NoteCount::of("BATTLE_STAGE_END_NOTE");
    EXPECT_EQ(living(), 0);

    walkTo(400);
    step(30);
    EXPECT_EQ(living(), 3);
    fell();
    step(30);
    EXPECT_EQ(living(), 2);
    fell();
    step(30);
    EXPECT_EQ(living(), 2); // the straggler, and the next wave

    walkTo(1500);
    stepUntil([&] { return hero->setAndOpenAngry(1), hero->goForward(), false; }, 60);
    EXPECT_FLOAT_EQ(hero->position.x, 1600 - 80);
    fell();
    fell();
    step(10);
    EXPECT_EQ(cleared->times, 1);

    walkTo(2400);
    step(2);
    fell();
    const Ref<AiUnitSprite> thief = world->monsters().getLivingOfType(UnitType::thief);
    ASSERT_TRUE(thief);
    thief->aiEnabled = false;
    thief->stopRunning();
    for (int blow = 0; blow < 3; ++blow) {
        EXPECT_TRUE(thief->isAlive());
        thief->position.x = hero->position.x + 100;
        strikeWith(hero);
    }
    ASSERT_TRUE(stepUntil([&] { return !thief->getParent(); }));

    const BattleReport report = world->makeReport();
    EXPECT_THAT(report.specialItems, ElementsAre(Pair(2, 7)));
    EXPECT_EQ(report.gold, 7);
    EXPECT_THAT(report.killCounts, ElementsAre(0, 5, 0, 0));
    EXPECT_EQ(world->monsters().getBornMonsterSum(UnitType::thief), 1);
}

TEST_F(BattleWorld, ThePictureNeverJumpsAtTheBorderOfAStage) {
    loadWorld();
    mission.stages = {{400, 1200, 0, {{}}}, {2400, 800, 0, {waveOf(1)}}};
    begin();

    float longestStep = 0, view = world->position.x;
    const auto watch = [&](BattleMapUnits*) {
        longestStep =
            std::max(longestStep, std::abs(world->position.x - std::exchange(view, world->position.x)));
    };
    schedule(world, watch, everyFrame());
    walkTo(1620);
    walkTo(1500);
    walkTo(2200);
    stepUntil([&] { return hero->goBack(), false; }, 200);

    EXPECT_LE(longestStep, 2 * hero->getResource().moveSpeed);
    EXPECT_FLOAT_EQ(hero->position.x, 1600 + 80); // the way has closed behind him
}

TEST_F(BattleWorld, BlowsDriveNoFoeUnderThePads) {
    begin();
    walkTo(1100);
    const auto foe = addFoe(100);
    for (int throws = 0; throws < 3; ++throws) {
        foe->setFlipX(true);
        foe->knockBack();
        ASSERT_TRUE(stepUntil([&] { return foe->getAction() == RoleAction::stand; }));
    }
    EXPECT_FLOAT_EQ(foe->position.x, 1600 - 330);
}

TEST_F(BattleWorld, AFoeOfTheRelivingKindComesBackUntilItsWaveIsOver) {
    loadWorld();
    const auto& rows = GameData::pMonsterConf->getMonsterMap();
    const auto servant =
        std::ranges::find_if(rows, [](auto& row) { return row.second.unitType == UnitType::reliving; });
    ASSERT_NE(servant, rows.end());
    for (const std::string& sheet :
         UnitResource::sharedInstance()->getUnitResConf(servant->second.resourceId)->sourceFiles)
        Pictures::loadSheet(sheet);

    std::vector<MonsterUnit> wave = waveOf(2);
    wave.push_back(waveOf(1, servant->first).front());
    mission.stages = {{0, 1600, 0, {wave, waveOf(1)}}};
    begin();
    hero->setAndOpenAngry(60);

    for (int life = 0; life < 2; ++life) {
        ASSERT_TRUE(stepUntil([&] { return living(UnitType::reliving) == 1; }));
        fell(UnitType::reliving);
    }
    ASSERT_TRUE(stepUntil([&] { return living(UnitType::reliving) == 1; }));
    fell();
    step(10);
    fell(UnitType::reliving);
    EXPECT_FALSE(stepUntil([&] { return living(UnitType::reliving) == 1; }, 400));
}

TEST(Foes, GrowWithTheHeroInATeamAndInTheGuildWar) {
    struct Case {
        int kind;
        u32 level;
        int fightPoints;
        float force, guard;
    };
    for (const Case& c : {Case{MissionKind::normal, 60, 0, 1, 1},
                          Case{MissionKind::team, 60, 0, 12, 12},
                          Case{MissionKind::team, 100, 0, 19.6f, 19.6f},
                          Case{MissionKind::guildWar, 105, 3'000'000, 39.2f, 19.6f}}) {
        UnitBaseConf foe{.maxHP = 1000, .outAttack = 10, .outDef = 10, .recoverHP = 10};
        MonsterWaves::reviseConf(foe, c.kind, c.level, c.fightPoints);
        EXPECT_NEAR(foe.maxHP, 1000 * c.force, 1) << c.kind;
        EXPECT_FLOAT_EQ(foe.outAttack, 10 * c.force) << c.kind;
        EXPECT_FLOAT_EQ(foe.outDef, 10 * c.guard) << c.kind;
        EXPECT_EQ(foe.recoverHP, 10);
    }
}

// Loot

TEST_F(BattleWorld, DropsKeepWithinTheirLimitsAndCountWhetherPickedUpOrNot) {
    constexpr u32 whetstone = 21001;
    begin();
    world->setConfig({{whetstone, 2}, {1, 25}}, {});
    BattleLoot& loot = world->loot();

    for (int i = 0; i < 3; ++i) {
        loot.addDropItem({{whetstone, 1, 100}}, hero->position + Point{i ? 5000.f : 0, 0});
        loot.addDropItem({{0, 0, 100}}, hero->position);
        loot.addDropItem({{u32(-1), 1, 100}, {0, 1, 100}}, hero->position);
        loot.addSelfExp(robber, 10);
    }
    step(90);

    ASSERT_EQ(loot.getDrops().size(), 1); // he has picked up the other
    EXPECT_NEAR(loot.getDrops()[0]->getUnitRect().y, mission.horizonHeight, 0.01);
    EXPECT_EQ(loot.getDrops()[0]->position.x, Global::_role_right_clip_pos_x);

    const BattleReport report = world->makeReport();
    EXPECT_THAT(report.pickedItems, ElementsAre(Pair(whetstone, 2)));
    EXPECT_THAT(report.kills, ElementsAre(Pair(robber, 3)));
    EXPECT_EQ(report.silver, 0);
    EXPECT_EQ(report.exp, 25);
}

// The end

TEST_F(BattleWorld, TheBossFallsInSlowMotionAndStillLeavesHisDrop) {
    begin();
    const auto guard = addFoe(500);
    MonsterUnitConf row = *GameData::getMonsterConf(robberChief);
    row.drop = {{0, 1, 100}};
    MonsterSprite* const boss = MonsterSprite::create(*world, row, row);
    boss->setCenterPosition({500, 170});
    world->addMonster(*boss, BattleMapUnits::bossZ);
    boss->aiEnabled = false;
    world->setConfig({{0, 1}}, {});
    slay(boss);
    EXPECT_FALSE(guard->isAlive());

    int frames = 0;
    for (; won->times == 0 && frames < 100; ++frames) Director::frame(Director::frameInterval);
    EXPECT_EQ(frames, 12);
    EXPECT_EQ(world->makeReport().silver, 1);
    EXPECT_DOUBLE_EQ(Director::frameInterval, 1.0 / 60);
    step(5); // the monsters go, and with them what refers to `row`
}

TEST_F(BattleWorld, TheFirstEndStandsAndARevivalWinsWhatWasKilledSince) {
    begin();
    const auto boss = addFoe(500, UnitType::boss);
    letHeroFall();
    boss->putToDeath();
    world->checkWin(*boss);
    step(200);
    EXPECT_EQ(lost->times, 1);
    EXPECT_EQ(won->times, 0);

    world->revive();
    EXPECT_EQ(hero->getHp(), hero->getMaxHp());
    letHeroFall(); // in the two seconds after the win
    step(200);
    EXPECT_EQ(lost->times, 1);
    EXPECT_EQ(won->times, 1);
}

TEST_F(BattleWorld, TheClockDecidesButSlaysNobodyAndWhatIsBrokenOffHasNoOutcome) {
    begin();
    addFoe(500);
    addFoe(700)->putToDeath();
    world->decide(true);
    step(130);
    EXPECT_EQ(won->times, 1);
    EXPECT_THAT(world->makeReport().killCounts, ElementsAre(0, 1, 0, 0));

    begin();
    letHeroFall();
    world->breakOff();
    world->onWinNotice();
    step(200);
    EXPECT_EQ(won->times, 1);
    EXPECT_EQ(lost->times, 0);
}

TEST_F(BattleWorld, ARevivalWinsNothingWhereNoKillsAreAskedFor) {
    begin();
    mission.killCnt = 0;
    const auto foe = addFoe(300);
    letHeroFall();
    step(200);

    world->revive();
    EXPECT_EQ(foe->getAction(), RoleAction::flying);
    EXPECT_FALSE(hero->canUnderAttack());
    step(200);
    EXPECT_TRUE(world->isFighting());
    EXPECT_EQ(won->times, 0);
}

TEST_F(BattleWorld, NothingMovesWhileAnyStopHoldsOrNoTimePasses) {
    begin();
    const auto foe = addFoe(500);
    foe->goBack();
    const Point place = foe->position;

    Director::frame(0);
    world->setisStop(StopReason::hint, true);
    world->onMovieOver(false);
    world->onMovieOver(true);
    step(10);
    EXPECT_EQ(foe->position, place);

    world->setisStop(StopReason::hint, false);
    step();
    EXPECT_LT(foe->position.x, place.x);
}
