// From the chapter map into the fight and back; raids, treasures, the tower and teams.

#include "BattleScene/BattleEntry.h"
#include "BattleScene/BattleLayer.h"
#include "Community/CmtLayer/CmtMap.h"
#include "Community/CommunityLayer.h"
#include "Community/Control/NoticeCoat.h"
#include "Community/Group/CCBGroupDetail.h"
#include "Community/Map/MissionButton.h"
#include "Community/MenuTag.h"
#include "Community/Mission/RaidManager.h"
#include "Community/SubLayerManager.h"
#include "Controlls/QzNumberView.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/All.h"
#include "Network/NetworkManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TaskConfig.h"
#include "Rules/ActiveDegree.h"
#include "Rules/MissionRules.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/TutorialManager.h"
#include "engine/clock.h"
#include "localserver/Heroes.h"
#include "localserver/Lists.h"
#include "localserver/World.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"
#include "tests/support/online/SecondPlayer.h"

using Server::Role;
using testing::Contains, testing::ElementsAre, testing::IsEmpty, testing::SizeIs;

namespace {

struct MissionStories : LaunchedGame {
    void enterAsVeteran(const std::function<void(Role&)>& prepare = {}) {
        enterTown([&](Role& role) {
            Server::makeVeteran(role);
            role.progress.extension.normal_star_claimed = role.progress.extension.hard_star_claimed = 0x7FFF;
            if (prepare) prepare(role);
        });
        settle();
    }

    static void keepMissions(Role& role, u32 lastNormal, u32 lastElite) {
        std::erase_if(role.missions, [&](const Server::MissionRecord& won) {
            return won.mission_id > (MissionRules::isElite(won.mission_id) ? lastElite : lastNormal);
        });
    }

    void press(const std::string& what) {
        player.tap(what);
        settle();
    }

    void open(kUIMenuTag tag) {
        ASSERT_TRUE(game.showLayerWithMenuType(tag, ShowSubLayerType::fresh));
        settle();
    }

    void openChapter(int map, int chapter) {
        user.chapter.mapId = map;
        open(MenuTag::worldMap);
        press("Chapter" + std::to_string(chapter));
    }

    template <class T> T* shown() const {
        for (Node* node : Player::nodes())
            if (auto* found = dynamic_cast<T*>(node); found && node->isShown()) return found;
        return nullptr;
    }

    std::string textOf(const std::string& name) const {
        const Node* const node = player.find(name);
        return node ? node->shownText() : "(no " + name + ")";
    }

    std::string pointedAt() const {
        std::string names;
        for (Node* node : Player::nodes())
            if (auto* hand = dynamic_cast<ControlTipsEx*>(node); hand && hand->isShown() && hand->getTarget())
                names += hand->getTarget()->name;
        return names;
    }

    static bool isWaiting() { return QzTopLayer::getInstance()->getChildByTag(QzTopLayer::waitingTag); }

    void follow(std::initializer_list<std::string> controls) {
        for (const std::string& control : controls) {
            ASSERT_TRUE(player.waitUntil([&] { return pointedAt() == control && !isWaiting(); }))
                << control << " / " << pointedAt();
            press(control);
        }
    }

    // Those of all pages; a closed one is negative.
    std::vector<int> tiles() const {
        std::vector<int> ids;
        for (Node* node : Player::nodes())
            if (auto* tile = dynamic_cast<MissionButton*>(node))
                ids.push_back(tile->isUnlocked() ? tile->tag : -tile->tag);
        return ids;
    }

    BattleLayerBase* battle() const { return game.getBattleLayer<BattleLayerBase>(); }

    void waitForTheFight() {
        ASSERT_TRUE(player.waitUntil([&] { return battle() && battle()->getHero(); }));
    }

    // At once and unhurt. The town then opens the panel that the fight began in.
    void winAndReturn(kUIMenuTag panel) {
        ASSERT_NO_FATAL_FAILURE(waitForTheFight());
        battle()->getWorld()->onWinNotice();
        for (int taps = 0; taps < 200 && battle() && !battle()->status.resultReceived; ++taps) {
            if (battle()->getWorld()->getisStop()) player.tap(Point{480, 600}); // through a story
            player.step(0.2);
        }
        settle();
        if (battle()) returnToTown(panel); // a team's fight goes there by itself
        ASSERT_TRUE(player.waitUntil(
            [&] { return game.getCommunityLayer() && game.getCommunityLayer()->getHero(); }));
        player.step(0.5);
        settle();
    }

    void beginRaid(const std::string& button, int rounds, const std::string& confirm = "btnSure") {
        press(button);
        ASSERT_TRUE(shown<QzNumberView>());
        shown<QzNumberView>()->setTimes(rounds);
        press(confirm);
    }

    void pass(int seconds) {
        server.advanceTime(seconds);
        player.step(seconds);
        settle();
    }

    // A long time, which need not be stepped through.
    void sleep(int seconds) {
        server.advanceTime(seconds);
        Clock::advance(seconds);
        restart();
    }

    void restart() {
        logInAgain();
        player.step(1);
        settle();
    }

    RaidManager& raid = *RaidManager::sharedInstance();
};

// The map and the lists

TEST_F(MissionStories, TheHandLeadsANewcomerFromTheTownToHisFirstMission) {
    enterTownAtLesson(1, {2}, [](Role& role) { role.progress.tasks = {{2, 1, taskAccepted, 0, 1}}; });
    follow({"BtnMap", "Chapter1", "startBtn"});
    waitForTheFight();
    EXPECT_EQ(server.requests(Cmd::battleStart).at(0).mission_id, 101u);
}

TEST_F(MissionStories, ABusyServerCostsNeitherTheListNorTheVictoryNorItsTask) {
    enterTownAtLesson(1, {2}, [](Role& role) { role.progress.tasks = {{2, 1, taskAccepted, 0, 1}}; });
    for (const u16 command : {Cmd::getMissions.id, Cmd::battleStart.id, Cmd::battleOver.id, Cmd::getTasks.id})
        for (int refusal = 0; refusal < 2; ++refusal) server.script(command, {.result = 10024});
    follow({"BtnMap", "Chapter1", "startBtn"});
    winAndReturn(MenuTag::none);
    EXPECT_TRUE(player.waitUntil([&] { return user.ex->tasks.at(2).progress == 1; }));
    expectAgreement(server);
}

TEST_F(MissionStories, TheHandLeadsOverTheHardTabToTheFirstHardMission) {
    enterTownAtLesson(6, {9}, [](Role& role) {
        role.progress.tasks = {{7, 1, taskAccepted, 0, 1}};
        role.missions = {{101, 3, 1}, {102, 3, 1}, {103, 3, 1}};
    });
    follow({"BtnMap", "Chapter1", "hardFightBtn", "startBtn"});
    waitForTheFight();
    EXPECT_EQ(server.requests(Cmd::battleStart).at(0).mission_id, 30101u);
}

TEST_F(MissionStories, AMissionOpensWithTheOneBeforeItAndItsLevelAndThreeStarsPayOnce) {
    enterAsVeteran([](Role& role) {
        role.missions.clear();
        role.exp = GameData::getLVExp(3);
        role.map_id = 1;
    });
    open(MenuTag::worldMap);
    EXPECT_FALSE(player.find("BtnPrevious"));
    EXPECT_FALSE(player.find("Chapter2")->acceptsInput());
    press("Chapter2");
    EXPECT_TRUE(player.sees("Win the missions before it first."));
    player.step(3);
    press("Chapter1");
    EXPECT_THAT(tiles(), ElementsAre(101, -102, -103, -104));
    press("Wolf Hollow");
    EXPECT_TRUE(player.sees("Win the missions before it first."));
    press("Frozen Ford");
    EXPECT_TRUE(player.sees("This mission opens at level 4."));
    press("btnRaid");
    EXPECT_TRUE(player.seesPartly("Win three stars here"));

    const u32 tea = server.role(user.userId).count(69001);
    for (int victory = 1; victory <= 2; ++victory) {
        press("Pine Trail");
        player.tap("startBtn");
        winAndReturn(MenuTag::missions);
        EXPECT_EQ(server.requests(Cmd::battleStart).back().mission_id, 101u);
        EXPECT_THAT(tiles(), ElementsAre(101, 102, -103, -104));
        EXPECT_EQ(textOf("lblMission"), "Wolf Hollow");
        EXPECT_EQ(server.role(user.userId).count(69001), tea + 2);
    }
    expectAgreement(server);
}

TEST_F(MissionStories, TheFirstMissionOfATownWaitsForItsLevelToo) {
    enterAsVeteran([](Role& role) {
        keepMissions(role, 107, 0);
        role.exp = GameData::getLVExp(10);
        role.map_id = 2;
    });
    openChapter(2, 1);
    EXPECT_THAT(tiles(), ElementsAre(-201, -202, -203, -204));
    press("startBtn");
    EXPECT_TRUE(player.sees("This mission opens at level 11."));
}

TEST_F(MissionStories, WithoutEnergyNothingIsSentAndTheTabsKeepTheWayBackToTheMap) {
    enterAsVeteran([](Role& role) {
        keepMissions(role, 102, 0);
        role.energy = 4;
    });
    openChapter(1, 1);
    press("hardFightBtn");
    EXPECT_THAT(tiles(), ElementsAre(30101, -30103));

    user.ex->checkMapStarReward(); // lists that are not this one's
    settle();
    EXPECT_THAT(tiles(), ElementsAre(30101, -30103));

    press("startBtn");
    EXPECT_TRUE(player.seesPartly("Not enough energy to fight."));
    EXPECT_THAT(server.requests(Cmd::battleStart), IsEmpty());
    press("btnClose");

    press("BtnClose");
    EXPECT_TRUE(player.find("Chapter1"));
}

TEST_F(MissionStories, AFancyMissionIsWonOnlyOnce) {
    server.edit(
        [](Server::World&) { const_cast<MissionConf_t*>(GameData::getBattleMission(104))->fancy = 1; });
    enterAsVeteran();
    openChapter(1, 1);
    EXPECT_THAT(tiles(), ElementsAre(101, 102, 103, -104));
    EXPECT_EQ(textOf("lblMission"), "Charcoal Camp");
    press("Frozen Ford");
    EXPECT_TRUE(player.sees("This mission can be won only once."));
}

TEST_F(MissionStories, TheHeroWalksToHandInWhenTheListIsClosedAndNotWhenItsTabChanges) {
    enterTownAtLesson(7, {}, [](Role& role) { role.progress.tasks = {{8, 1, taskAccepted, 1, 1}}; });
    settle();
    openChapter(1, 1);
    user.findTarget = {.mapId = 1};
    press("hardFightBtn");
    EXPECT_EQ(user.findTarget.pointId, -1);
    EXPECT_THAT(tiles(), SizeIs(2));

    press("BtnClose");
    EXPECT_TRUE(player.waitUntil([] {
        const kUIMenuTag tag = SubLayerManager::getInstance()->getCurTag();
        return tag == MenuTag::npcDialog || tag == MenuTag::taskAward;
    }));
}

TEST_F(MissionStories, OnlyTheTownsButtonLeadsToAStarRewardWhichIsPaidWithTheLowerOnes) {
    enterAsVeteran([](Role& role) { role.progress.extension.normal_star_claimed &= ~0b111u; });
    user.ex->checkMapStarReward();
    openChapter(3, 1);
    user.ex->checkMapStarReward();
    settle();
    EXPECT_THAT(tiles(), ElementsAre(301, 302, 303, 304));

    press("BtnClose");
    press("BtnReturn");
    EXPECT_TRUE(player.find("BtnMap")->getChildByTag(noticeCoatTag));
    press("BtnMap");
    EXPECT_EQ(textOf("labStars"), "21/21");
    player.tap("BtnReturn");
    ASSERT_TRUE(player.find("labStars")) << "the map's button was reached through the popup";

    const u32 gold = user.getGold();
    press("btnGift2");
    EXPECT_EQ(user.getGold(), gold + 20 + 30);
    EXPECT_TRUE(player.find("BtnBox")->getChildByTag(noticeCoatTag));
    press("btnGift3");
    EXPECT_FALSE(player.find("BtnBox")->getChildByTag(noticeCoatTag));
    expectAgreement(server);

    restart();
    EXPECT_FALSE(player.find("BtnMap")->getChildByTag(noticeCoatTag));
}

TEST_F(MissionStories, EliteBossesAppearOneByOneAndOnlySoOftenADay) {
    enterAsVeteran([](Role& role) { keepMissions(role, 204, 10104); });
    open(MenuTag::eliteBosses);
    EXPECT_THAT(tiles(), ElementsAre(10104, 10107, -10204));

    player.tap("startBtn");
    winAndReturn(MenuTag::none);
    const std::pair<int, int> led[] = {{10107, 10107}, {10207, 10204}, {10507, 10204}}; // and where to
    for (const auto& [wanted, next] : led) {
        SCOPED_TRACE(wanted);
        SubLayerManager::getInstance()->removeAllSubLayers();
        game.findRoadByType(TaskConfig_t::passEliteMission, wanted);
        settle();
        EXPECT_THAT(tiles(), ElementsAre(10104, 10107, 10204, -10207));
        EXPECT_EQ(textOf("lblMission"), GameData::getBattleMission(next)->name);
        EXPECT_EQ(pointedAt(), "startBtn");
    }

    const int left = user.ex->eliteLeft;
    press(GameData::getBattleMission(10104)->name);
    press("btnRaid");
    press("btReward");
    shown<QzNumberView>()->setTimes(50);
    EXPECT_EQ(textOf("costGold"), std::to_string(20 * left));
    press("btnSure");
    ASSERT_TRUE(player.wait("Raid again", 60));
    press("Raid again");
    EXPECT_TRUE(player.sees("You have no fights left here today."));
    press("OK");

    server.forgetRequests();
    EXPECT_TRUE(player.sees("Fights left today: 0"));
    press("startBtn");
    EXPECT_TRUE(player.sees("See VIP"));
    EXPECT_THAT(server.requests(Cmd::battleStart), IsEmpty());
    press("Cancel");
    expectAgreement(server);

    press("BtnClose");
    game.findRoadByType(TaskConfig_t::passEliteMission, 10204);
    settle();
    EXPECT_EQ(pointedAt(), "");
    passMidnight();
    EXPECT_EQ(pointedAt(), "startBtn");
}

// Raids

TEST_F(MissionStories, ARaidRunsBesideAllElseAndOutlastsARefusalAndANewLogin) {
    enterAsVeteran();
    openChapter(1, 1);
    beginRaid("btnRaid", 3);
    for (const char* button : {"startBtn", "btnRaid"}) {
        EXPECT_TRUE(player.find("BtnRemove"));
        press("btnClose");
        press(button);
    }
    press("btnClose");

    open(MenuTag::treasureMissions);
    for (const char* button : {"Fight90002", "Raid90003"}) {
        press(button);
        EXPECT_TRUE(player.sees("Raiding Frozen Ford"));
        press("Cancel");
    }
    EXPECT_THAT(server.requests(Cmd::battleStart), IsEmpty());
    press("BtnClose");

    server.script(Cmd::getRaidRounds, {.result = 10006});
    pass(62);
    EXPECT_EQ(raid.getNum(), 3);
    pass(6);
    EXPECT_EQ(raid.getNum(), 2);

    user.ex->battleTarget = 0;
    restart();
    EXPECT_EQ(user.ex->battleTarget, 104u);
    press("BtnRaiding");
    pass(60);
    pass(60);
    ASSERT_TRUE(player.wait("Raid again"));
    EXPECT_FALSE(player.sees("Round 3")) << "the first was told before";
    EXPECT_TRUE(player.sees("Power: 176"));
    EXPECT_EQ(user.ex->activityCounters[ActiveDegree::mission - 1], 3);
    expectAgreement(server);
}

TEST_F(MissionStories, ARaidsWindowStaysUntilTheRaidIsStopped) {
    enterAsVeteran();
    openChapter(1, 1);
    beginRaid("btnRaid", 3);
    loseConnection();
    player.tap("Stop the raid"); // brings no more than the login
    comeBack();
    EXPECT_EQ(raid.getNum(), 3);

    server.script(Cmd::stopRaid, {.result = 10006});
    press("Stop the raid");
    EXPECT_EQ(raid.getNum(), 3);

    pass(62);
    press("Stop the raid");
    EXPECT_EQ(raid.getNum(), 0);
    EXPECT_FALSE(player.find("Rounds"));
    expectAgreement(server);
}

TEST_F(MissionStories, ARaidOfImpossibleLengthCanBeStopped) {
    enterAsVeteran();
    server.push(Cmd::getRaidRounds,
                {.mission_id = 90002, .seconds_left = INT32_MAX, .fights_left = 1u << 31});
    settle();
    EXPECT_GT(raid.getNum(), 0);
    player.step(1.5);
    server.push(Cmd::stopRaid, {});
    settle();
    EXPECT_EQ(raid.getNum(), 0);
}

TEST_F(MissionStories, ARaidsTotalIsDoubledOnlyWhereEachRoundWas) {
    enterAsVeteran();
    openChapter(1, 1);
    beginRaid("btnRaid", 3);
    const auto_battle_t doubled = {.bonus_exp = 78, .prizes = {{ItemId::heroExp, 156}}},
                        plain = {.prizes = {{ItemId::heroExp, 78}}};
    server.push(Cmd::getRaidRounds, {.fights_left = 1, .fights = {doubled, doubled}});
    settle();
    EXPECT_TRUE(player.wait("EXP: 156 × 2"));
    server.push(Cmd::getRaidRounds, {.fights = {plain}});
    settle();
    EXPECT_TRUE(player.wait("EXP: 390"));
}

TEST_F(MissionStories, APaidRaidCostsWhatIsShownAndAStoppedOneOnlyItsRounds) {
    enterAsVeteran([](Role& role) { role.energy = role.max_energy + 50; }); // so that none grows back
    const u32 energy = user.getEnery();
    const i32 spent = server.role(user.userId).cost_gold;
    openChapter(2, 1);
    press("btnRaid");
    shown<QzNumberView>()->setTimes(2);
    EXPECT_EQ(textOf("costGold"), "0");
    press("btReward");
    EXPECT_EQ(textOf("costGold"), "10");
    press("btnSure");
    EXPECT_EQ(server.role(user.userId).cost_gold, spent + 10u);
    ASSERT_TRUE(player.wait("Raid again"));
    EXPECT_TRUE(player.sees("Round 2"));

    beginRaid("Raid again", 5);
    pass(61);
    press("Stop the raid");
    EXPECT_EQ(raid.getCounter(), 0);
    EXPECT_EQ(user.getEnery(), energy - 3 * 5);
    expectAgreement(server);
}

TEST_F(MissionStories, ARaidsCountStaysAsChosenUnlessEnergyIsBoughtThere) {
    enterAsVeteran([](Role& role) { role.energy = 24; });
    openChapter(1, 1);
    press("btnRaid");
    shown<QzNumberView>()->setTimes(3);

    server.edit(user.userId, [](Role& role) { role.energy = 30; });
    OnlineManager::sharedManager()->getUserAttrToOnline();
    settle();
    ASSERT_EQ(user.getEnery(), 30u);
    EXPECT_EQ(shown<QzNumberView>()->getTimes(), 3);

    press("BtAddEnery");
    press("OK");
    EXPECT_GT(user.getEnery(), 30u);
    EXPECT_EQ(shown<QzNumberView>()->getTimes(), int(user.getEnery() / 5));
}

TEST_F(MissionStories, RaidingAgainAsksForWhatIsLackingBeforeThePanelAndMakesWayForTheShop) {
    enterAsVeteran([](Role& role) {
        role.energy = 60;
        role.gold = 5 + 20 + 4; // a round, more energy, and too little for a second round
    });
    openChapter(1, 1);
    press("btnRaid");
    press("btReward");
    press("btnSure");
    ASSERT_TRUE(player.wait("Raid again"));
    press("Raid again");
    press("BtAddEnery");
    press("OK");
    EXPECT_EQ(user.getGold(), 4u);

    press("btReward");
    for (const char* answer : {"Cancel", "Top up"}) {
        ASSERT_TRUE(shown<QzNumberView>());
        press("btnSure");
        press(answer);
    }
    EXPECT_FALSE(shown<QzNumberView>());
    EXPECT_TRUE(player.find("1980 gold"));
}

TEST_F(MissionStories, ARaidKeepsItsCountWhileTheShopIsOpenAndOffersWhatANewVipLevelAllows) {
    enterAsVeteran([](Role& role) { role.gold = 3; });
    open(MenuTag::eliteBosses);
    press("btnRaid");
    shown<QzNumberView>()->setTimes(2);
    press("BtAddGold");
    press("1980 gold");
    ASSERT_TRUE(player.waitUntil([&] { return user.getVipLevel() > 0; }));
    settle();
    player.back();
    settle();
    ASSERT_TRUE(shown<QzNumberView>());
    EXPECT_EQ(shown<QzNumberView>()->getTimes(), 2);
    shown<QzNumberView>()->setTimes(50);
    const u32 left = user.ex->eliteLeft;
    press("btnSure");
    EXPECT_EQ(server.requests(Cmd::startRaid).at(0).times, left);
}

TEST_F(MissionStories, TreasuresAreCountedByFightAndByRoundAndReturnTheNextDay) {
    enterAsVeteran([](Role& role) { role.buy_gold = 60, role.buy_gold_spec = 0; }); // VIP 1: three visits
    open(MenuTag::treasureMissions);
    player.tap("Fight90004");
    winAndReturn(MenuTag::treasureMissions);
    EXPECT_EQ(textOf("LblLeft"), "2");

    beginRaid("Raid90004", 2, "btnNorSure");
    server.script(Cmd::stopRaid, {.delay = std::chrono::milliseconds(1), .cutAfter = 0});
    player.tap("Stop the raid");
    player.step(1);
    comeBack();
    EXPECT_EQ(textOf("LblLeft"), "2") << "the reply was lost, and the raid has ended";

    beginRaid("Raid90004", 9, "btnSuperSure");
    EXPECT_EQ(server.requests(Cmd::startRaid).back().times, 2u);
    press("btnClose");
    EXPECT_EQ(textOf("LblLeft"), "0");
    expectAgreement(server);

    restart();
    open(MenuTag::treasureMissions);
    EXPECT_FALSE(player.find("Raid90004")->acceptsInput());
    press("Fight90004");
    EXPECT_TRUE(player.seesPartly("no fights left today"));
    press("Cancel");
    press("BtnClose");

    sleep(24 * 3600);
    open(MenuTag::treasureMissions);
    EXPECT_EQ(textOf("LblLeft"), "3");
}

TEST_F(MissionStories, TheHandPointsAtANewTreasureOnce) {
    constexpr int vaultLesson = 40;
    enterAsVeteran();
    TutorialManager::getInstance()->setCurStep(vaultLesson);
    TutorialManager::getInstance()->setTutorialStatus(Tutorial_status::show);
    open(MenuTag::treasureMissions);
    EXPECT_EQ(pointedAt(), "Fight90002");
    press("BtnClose");
    open(MenuTag::treasureMissions);
    EXPECT_EQ(pointedAt(), "");
}

// The tower

TEST_F(MissionStories, TheTowerIsClimbedResetOnceAndSwept) {
    enterAsVeteran();
    open(MenuTag::tower);
    press("BtnSweep");
    EXPECT_TRUE(player.seesPartly("only floors that you have won"));
    press("BtnReset");
    EXPECT_TRUE(player.seesPartly("at the foot of the tower already"));
    for (int floor = 1; floor <= 2; ++floor) {
        player.tap("BtnFight");
        winAndReturn(MenuTag::tower);
    }
    EXPECT_EQ(textOf("LblCurrent"), "Floor 3");

    press("BtnReset");
    EXPECT_EQ(textOf("LblCurrent"), "Floor 1");
    press("BtnReset");
    EXPECT_THAT(server.requests(Cmd::resetTower), SizeIs(1));

    server.script(Cmd::sweepTower, {.result = 10022});
    press("BtnSweep");
    press("btnNorSure");
    EXPECT_FALSE(player.find("BtnGetAll"));

    press("BtnSweep");
    EXPECT_EQ(textOf("costGold"), std::to_string(MissionRules::towerSweepPrice(1, 2)));
    press("btnSuperSure");
    EXPECT_THAT(player.texts(), Contains("Silver").Times(1));
    press("BtnGetAll");
    EXPECT_EQ(textOf("LblCurrent"), "Floor 3");
    expectAgreement(server);
}

TEST_F(MissionStories, TheSecondTowerCountsFromOneAndEndsAtTheSky) {
    enterAsVeteran();
    server.reply(Cmd::getTower, {.floor = 121, .top_floor = 130});
    open(MenuTag::tower);
    EXPECT_EQ(textOf("LblCurrent"), "Floor 1");
    EXPECT_EQ(textOf("LblBest"), "Floor 10");
    server.reply(Cmd::sweepTower, {.fights = {{.mission_id = 20121, .prizes = {{ItemId::silver, 1}}}}});
    press("BtnSweep");
    press("btnNorSure");
    EXPECT_TRUE(player.seesPartly("Sky Tower floor 10"));
    press("btnClose");
    press("BtnClose");

    server.reply(Cmd::getTower, {.floor = 151, .top_floor = 150});
    open(MenuTag::tower);
    press("BtnFight");
    EXPECT_TRUE(player.sees("OK"));
    EXPECT_THAT(server.requests(Cmd::battleStart), IsEmpty());
}

// Teams

TEST_F(MissionStories, AFriendHelpsOnceADayForAHeart) {
    Role helper;
    server.edit([&](Server::World& world) {
        Server::addResidents(world);
        helper = *Server::findBy(world.roles, &Role::nickname, "Cloud Sage");
    });
    enterAsVeteran([&](Role& role) { role.relations = {{helper.user_id, Server::befriended}}; });
    const u32 hearts = user.getredHearts();

    open(MenuTag::teamMissions);
    press("Pirate Wedding");
    press("btnStart");
    press("btnStart");
    EXPECT_TRUE(player.sees("Choose a friend first."));
    press(helper.nickname.str());
    server.script(Cmd::battleStart, {.cutAfter = 4});
    player.tap("btnStart");
    ASSERT_TRUE(player.waitUntil([] { return !NetworkManager::shareNetworkManager()->isOnlineConnected(); }));
    comeBack();
    EXPECT_EQ(textOf("curEntry"), std::to_string(hearts)) << "no fight has begun";

    press(helper.nickname.str());
    player.tap("btnStart");
    waitForTheFight();
    EXPECT_EQ(battle()->getBattleType(), BattleType::withFriend);
    EXPECT_TRUE(player.sees(helper.nickname.str()));
    winAndReturn(MenuTag::teamMissions);

    const cli_user_battle_start_in start = server.requests(Cmd::battleStart).at(0);
    EXPECT_EQ(std::tuple(start.mission_id, start.team_mode, start.friend_id),
              std::tuple(80102u, 1, helper.user_id));
    EXPECT_EQ(textOf("curEntry"), std::to_string(hearts - 1));
    EXPECT_THAT(server.role(user.userId).fight.dial, IsEmpty()) << "it shows none";

    user.noWarningFlags[19] = 1; // the smithy's
    press("btnheart");
    EXPECT_THAT(server.requests(Cmd::buyRedHearts), IsEmpty());
    press("OK");
    EXPECT_GT(user.getredHearts(), hearts);
    press("btnStart");
    EXPECT_TRUE(player.seesPartly("Look for new ones"));
    expectAgreement(server);

    server.edit(user.userId, [](Role& role) { role.red_hearts = 0; });
    passMidnight();
    EXPECT_EQ(textOf("curEntry"), std::to_string(hearts));
}

TEST_F(MissionStories, WhoIsAFriendNoLongerLeavesTheInvitation) {
    Role helper, faithful;
    server.edit([&](Server::World& world) {
        Server::addResidents(world);
        helper = *Server::findBy(world.roles, &Role::nickname, "Cloud Sage");
        faithful = *Server::findBy(world.roles, &Role::nickname, "Dragon Jin");
    });
    const Server::Relation stays = {faithful.user_id, Server::befriended};
    enterAsVeteran([&](Role& role) { role.relations = {{helper.user_id, Server::befriended}, stays}; });

    open(MenuTag::teamMissions);
    press("btnStart");
    press(helper.nickname.str());
    const auto rows = [] { return std::ranges::count(Player::nodes(), "LblNick", &Node::name); };
    EXPECT_EQ(rows(), 2);

    server.edit(user.userId, [&](Role& role) { role.relations = {stays}; });
    press("btnStart");
    EXPECT_TRUE(player.sees("That hero was not found."));
    EXPECT_EQ(rows(), 1);
}

struct TeamRooms : MissionStories {
    void join(u32 teamId) {
        struct Chat : Object {};
        const ::Ref<Chat> chat = new Chat;
        const auto showRoom = [&](Chat*, const Payload& news) {
            player.show(CCBGroupDetail::create())->setContent(*news.as<cli_user_join_team_out>(), -60);
        };
        const Observer joined("JOIN_TEAM", chat, Callback<const Payload&>(&*chat, showRoom));
        OnlineManager::sharedManager()->userJoinTeam(teamId, 80101);
        settle();
        ASSERT_TRUE(player.find("BtnLeave"));
    }
};

TEST_F(TeamRooms, CloseWhenTheCaptainGoesAndLeadIntoTheFightWhenHeStarts) {
    enterAsVeteran();
    SecondPlayer mei(server, "Mei");
    join(mei.ask(Cmd::createTeam, {80101}).team_id);
    EXPECT_FALSE(player.find("BtnStart"));
    mei.ask(Cmd::quitTeam);
    settle();
    EXPECT_TRUE(player.sees("The captain has dismissed the team."));
    EXPECT_FALSE(shown<CCBGroupDetail>());

    join(mei.ask(Cmd::createTeam, {80101}).team_id);
    mei.ask(Cmd::startTeamBattle);
    settle();
    waitForTheFight();
    EXPECT_EQ(game.getSceneValue(), 80101);
}

TEST_F(TeamRooms, SendAwayOnlyWhomTheQuestionHasNamed) {
    enterAsVeteran();
    SecondPlayer mei(server, "Mei"), bo(server, "Bo");
    OnlineManager::sharedManager()->userCreateTeam(80101);
    settle();
    const u32 team = mei.ask(Cmd::getTeams, {80101}).teams.at(0).team_id;
    player.show(CCBGroupDetail::create())->setContent({team, 80101, user.userId}, -60);

    mei.ask(Cmd::joinTeam, {team, 80101});
    settle();
    press("BtnKick");
    EXPECT_TRUE(player.sees("Send Mei away?"));
    mei.ask(Cmd::quitTeam);
    bo.ask(Cmd::joinTeam, {team, 80101});
    settle();
    press("OK");
    EXPECT_THAT(server.requests(Cmd::kickTeamMember), IsEmpty());
    press("BtnKick");
    press("OK");
    EXPECT_EQ(bo.next(Cmd::teamLeft).user_id, bo.userId);
}

TEST_F(TeamRooms, AResidentCallsAfterTheLoginAndStartsAMomentAfterThePlayerHasJoined) {
    server.edit(Server::addResidents);
    enterAsVeteran();
    const auto call =
        std::ranges::find_if(user.globalMessages, [](auto& line) { return line.second.IsJson; });
    ASSERT_NE(call, user.globalMessages.end());

    join(call->second.TargetID);
    server.advanceTime(5);
    settle();
    waitForTheFight();
}

TEST_F(TeamRooms, PutWhoeverIsRefusedHisFightOutAndSayWhy) {
    enterAsVeteran();
    SecondPlayer mei(server, "Mei");
    join(mei.ask(Cmd::createTeam, {80101}).team_id);
    server.script(Cmd::battleStart, {.result = 10006, .text = "The road is snowed up"});
    mei.ask(Cmd::startTeamBattle);
    settle();
    EXPECT_TRUE(player.sees("The road is snowed up"));
    EXPECT_FALSE(shown<CCBGroupDetail>());
}

// All the ways into a fight, for somebody who cannot fight now. The friend's duel, the arena's and the bosses
// bring nothing for the bag, and few fights cost energy.
struct WaysIntoAFight : TeamRooms {
    struct Way {
        const char* name;
        bool costsEnergy, needsRoom;
        std::function<void()> goUpTo; // ends with the tap that would begin the fight
    };

    void SetUp() override {
        TeamRooms::SetUp();
        server.edit([&](Server::World& world) {
            Server::addResidents(world);
            helper = *Server::findBy(world.roles, &Role::nickname, "Cloud Sage");
        });
        enterAsVeteran([&](Role& role) { role.relations = {{helper.user_id, Server::befriended}}; });
        server.edit([&](Server::World& world) {
            world.guilds.add(user.userId, {.id = user.userId, .name = "Cranes"});
            world.roles.edit(user.userId).guild_id = user.guildId = user.userId;
        });
        mei = std::make_unique<SecondPlayer>(server, "Mei");
    }

    void openAndPress(kUIMenuTag panel, std::initializer_list<std::string> buttons) {
        open(panel);
        for (const std::string& button : buttons) press(button);
    }

    void fallInTheTemple() {
        server.reply(Cmd::getTemple, {.state_date = user.ex->lastLoginDate, .revives_used = 1});
        openAndPress(MenuTag::temple, {"btnFight"});
    }

    void followTheCaptain() {
        join(mei->ask(Cmd::createTeam, {80101}).team_id);
        mei->ask(Cmd::startTeamBattle);
        settle();
        EXPECT_FALSE(shown<CCBGroupDetail>());
    }

    void sparWithAFriend() {
        open(MenuTag::rankings);
        post("GET_FRIEND_LIST_NOTE",
             cli_user_get_friend_list_out{
                 {{.relation = 1, .user_id = 77, .unit_id = 1, .nick = "Mei", .greeted_time = 1}}});
        server.reply(Cmd::touchFriend, {{{ItemId::power, 20}}});
        press("Greet");
        press("Spar");
    }

    void stopACaravan() {
        open(MenuTag::escort);
        dynamic_cast<QzBaseTouchSprite*>(player.find("Road")->getChildren().back())->touchEnd();
        settle();
        press("Intercept");
    }

    void walkUpToTheBoss() {
        constexpr int bossNpc = 9901;
        game.showLayerWithMenuType(MenuTag::worldBoss, ShowSubLayerType::fresh);
        const auto map = [&] {
            return game.getCommunityLayer() ? game.getCommunityLayer()->getMap() : nullptr;
        };
        ASSERT_TRUE(
            player.waitUntil([&] { return user.getCurCommunityID() == UserData::worldBossMap && map(); }));
        pass(12); // until the fire line has burnt down
        map()->onCallNpcID(bossNpc);
        player.step(8);
    }

    const std::vector<Way> ways = {
        {"mission", true, true, [this] { openChapter(1, 1), press("startBtn"); }},
        {"hard mission", true, true, [this] { openAndPress(MenuTag::hardMissions, {"startBtn"}); }},
        {"elite boss", true, true, [this] { openAndPress(MenuTag::eliteBosses, {"startBtn"}); }},
        {"treasure", false, true, [this] { openAndPress(MenuTag::treasureMissions, {"Fight90002"}); }},
        {"tower", false, true, [this] { openAndPress(MenuTag::tower, {"BtnFight"}); }},
        {"temple", false, true, [this] { openAndPress(MenuTag::temple, {"btnFight"}); }},
        {"temple after a fall", false, true, [this] { fallInTheTemple(); }},
        {"with a friend",
         false,
         true,
         [this] {
             openAndPress(MenuTag::teamMissions, {"btnStart", helper.nickname.str(), "btnStart"});
         }},
        {"team room", false, true, [this] { followTheCaptain(); }},
        {"guild war", false, true, [this] { openAndPress(MenuTag::guildWarField, {"btnAttack"}); }},
        {"interception", false, true, [this] { stopACaravan(); }},
        {"arena", true, false, [this] { openAndPress(MenuTag::arena, {"BtnFight"}); }},
        {"friend's duel", false, false, [this] { sparWithAFriend(); }},
        {"boss", false, false, [this] { walkUpToTheBoss(); }},
    };

    void expectOffer(const std::string& offer, const std::string& refusal, auto isBarred) {
        server.forgetRequests();
        for (const Way& way : ways | std::views::filter(isBarred)) {
            SCOPED_TRACE(way.name);
            way.goUpTo();
            ASSERT_TRUE(player.seesPartly(offer));
            press(refusal);
            player.step(2);
        }
        EXPECT_THAT(server.requests(Cmd::battleStart), IsEmpty());
        EXPECT_THAT(server.requests(Cmd::reviveInTemple), IsEmpty());
        EXPECT_THAT(server.requests(Cmd::startInterception), IsEmpty());
        EXPECT_THAT(server.requests(Cmd::startArenaBattle), IsEmpty());
        EXPECT_THAT(server.requests(Cmd::startFriendFight), IsEmpty());
        EXPECT_THAT(server.requests(Cmd::startBossBattle), IsEmpty());
    }

    Role helper;
    std::unique_ptr<SecondPlayer> mei;
};

TEST_F(WaysIntoAFight, AllOfferToStopARaid) {
    raid.requestRaid(103, 10, false);
    settle();
    press("btnClose");
    expectOffer("Raiding Charcoal Camp", "Cancel", [](const Way&) { return true; });
}

TEST_F(WaysIntoAFight, ThoseThatCostEnergyShowWhereToGetIt) {
    server.edit(user.userId, [](Role& role) { role.energy = 4; });
    restart();
    expectOffer("Not enough energy to fight.", "btnClose", &Way::costsEnergy);
}

TEST_F(WaysIntoAFight, ThoseThatFillTheBagOfferToOpenAFullOne) {
    server.edit(user.userId, [](Role& role) { role.bag_capacity = role.usedCells(); });
    restart();
    expectOffer("Your bag is full. Make some room.", "Cancel", &Way::needsRoom);

    openAndPress(MenuTag::tower, {"BtnFight", "Open the bag"});
    EXPECT_EQ(SubLayerManager::getInstance()->getCurTag(), MenuTag::bag);
    press("btnClose");
    EXPECT_EQ(SubLayerManager::getInstance()->getCurTag(), MenuTag::tower);
}

// The server

TEST_F(MissionStories, TheServerRefusesWhatIsNotEarned) {
    const Server::Credentials me = server.addPlayer("Mei");
    server.edit(me.userId, [](Role& role) {
        role.missions = {{101, 3, 1}, {102, 2, 1}, {103, 3, 1}};
        role.exp = GameData::getLVExp(10);
        role.energy = 14;
        role.gold = 9;
    });
    SecondPlayer mei(server, me);
    const auto claimStars = [&](u32 id) {
        return mei.result(Cmd::claimBonus, {PlatformBonusType::missionStars, id});
    };

    for (const cli_user_start_auto_battle_in wish : {cli_user_start_auto_battle_in{102, 1},
                                                     {104, 1},
                                                     {101, 0},
                                                     {101, 3},
                                                     {101, 2, 1},
                                                     {90002, 3},
                                                     {20001, 1}})
        EXPECT_NE(mei.result(Cmd::startRaid, wish), 0u) << wish.mission_id << " x " << wish.times;
    for (const u32 id : {0x102, 0x100, 0x104, 0x201, 0x601, 0x10101, 0x20101})
        EXPECT_NE(claimStars(id), 0u) << id;
    EXPECT_NE(mei.result(Cmd::battleStart, {.mission_id = 20002}), 0u);
    EXPECT_NE(mei.result(Cmd::battleStart, {.mission_id = 80101, .team_mode = 1, .friend_id = 5}), 0u);
    EXPECT_NE(mei.result(Cmd::battleStart, {.mission_id = 80101}), 0u) << "without a friend or a room";
    EXPECT_NE(mei.result(Cmd::sweepTower), 0u);

    EXPECT_EQ(claimStars(0x101), 0u);
    EXPECT_NE(claimStars(0x101), 0u);
    EXPECT_NE(mei.result(Cmd::resetTower), 0u) << "at its foot";
    EXPECT_EQ(mei.result(Cmd::startRaid, {101, 2}), 0u);
    EXPECT_NE(mei.result(Cmd::startRaid, {103, 1}), 0u);
    EXPECT_NE(mei.result(Cmd::battleStart, {.mission_id = 101}), 0u);
}

} // namespace
