// Life in the town: its street and its bar, the way to a task, errands and bounties, and new levels.

#include "BattleScene/BattleEntry.h"
#include "Community/CmtLayer/CmtBtnLayer.h"
#include "Community/CmtLayer/CmtHero.h"
#include "Community/CmtLayer/CmtMap.h"
#include "Community/CommunityLayer.h"
#include "Community/Control/NoticeCoat.h"
#include "Community/MenuRoutes.h"
#include "Community/MenuTag.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/RunningBattle.h"
#include "Network/CommandInfo.h"
#include "Network/Deeds.h"
#include "Network/Messages/All.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/AwardTaskConfig.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/BountyRules.h"
#include "TimerManager.h"
#include "engine/progress.h"
#include "localserver/Heroes.h"
#include "localserver/World.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"
#include "tests/support/online/SecondPlayer.h"

using testing::ElementsAre, testing::IsEmpty, testing::Not;

namespace {

struct TownStory : LaunchedGame {
    CommunityLayer& town() const { return *game.getCommunityLayer(); }

    std::vector<CmtHero*> othersShown() const {
        std::vector<CmtHero*> others;
        for (Node* const node : town().getMap()->getGround()->getChildren())
            if (auto* const hero = dynamic_cast<CmtHero*>(node);
                hero && hero->visible && hero != town().getHero())
                others.push_back(hero);
        return others;
    }

    std::vector<int> openMenus() const {
        std::vector<int> tags;
        for (const Node* const panel : town().getMenuNode()->getChildren()) tags.push_back(panel->tag);
        return tags;
    }

    void press(const std::string& what) {
        player.tap(what);
        settle();
        player.step(0.4);
    }

    void openTasks() {
        if (town().getBtnLayer()->isFolded()) press("BtnToggle");
        press("BtnTasks");
    }

    // A veteran with these four on his board.
    void enterWithBounties(const std::array<award_task_info_t, 4>& board, const Prepare& prepare = {}) {
        enterTown([&](Server::Role& role) {
            Server::makeVeteran(role);
            if (prepare) prepare(role);
        });
        server.edit(user.userId, [&](Server::Role& role) { role.progress.wanted = board; });
    }
};

// The street

TEST_F(TownStory, ResidentsStrollAndTheSwitchHidesThem) {
    server.edit(Server::addResidents);
    enterTown([](Server::Role& role) { Server::makeVeteran(role); });
    const std::vector<CmtHero*> residents = othersShown();
    ASSERT_THAT(residents, Not(IsEmpty()));
    EXPECT_TRUE(player.waitUntil([&] { return std::ranges::any_of(residents, &CmtHero::isOnHisWay); }, 90));

    press("BtnHidePlayers");
    EXPECT_THAT(othersShown(), IsEmpty());
    press("BtnHidePlayers");
    EXPECT_EQ(othersShown().size(), residents.size());

    server.script(Cmd::townAction, {.result = 10024}); // busy
    ASSERT_TRUE(CmtMap::travelTo(2));
    settle();
    player.step(1);
    EXPECT_THAT(othersShown(), IsEmpty());
    player.step(2.1);
    settle();
    player.step(0.1);
    EXPECT_THAT(othersShown(), Not(IsEmpty()));
}

TEST_F(TownStory, AnotherPlayerEntersRidesAndLeavesAndThirtyAreShownAtMost) {
    enterTown();
    const Server::Credentials rider = server.addPlayer("Mei");
    server.edit(rider.userId, [](Server::Role& role) {
        role.sword_state = UserData::swordWorn;
        role.sword_level = 3;
    });
    std::optional<SecondPlayer> mei(std::in_place, server, rider);
    settle();
    ASSERT_TRUE(player.wait("Mei"));

    mei->ask(Cmd::townAction, {.action = 5, .x = 800, .y = 90});
    settle();
    EXPECT_TRUE(player.waitUntil([&] { return othersShown().at(0)->position.x > 700; }));
    EXPECT_NE(othersShown().at(0)->position, Point(800, 90)) << "who stands there sees himself";

    server.edit(rider.userId, [](Server::Role& role) { role.buy_gold = 60; });
    mei->ask(Cmd::townAction, {.action = 5, .x = 820, .y = 90});
    settle();
    EXPECT_TRUE(player.sees("VIP 1"));

    cli_user_action_out crowd{.community = 1, .action = 5};
    for (u32 id = 500; id < 530; ++id)
        crowd.players.push_back({.user_id = id, .unit_id = 2, .x = 600, .y = 50});
    server.push(Cmd::townAction, crowd, user.userId);
    settle();
    EXPECT_EQ(othersShown().size(), 30u);

    mei.reset();
    settle();
    EXPECT_TRUE(player.waitUntil([&] { return !player.find("Mei"); }));
    EXPECT_EQ(othersShown().size(), 29u);
}

TEST_F(TownStory, FriendsWhoComeAnswerATapInEveryTown) {
    server.edit(Server::addResidents);
    enterTown(Server::makeVeteran);
    SecondPlayer mei(server, "Mei"), wu(server, "Wu"), jin(server, "Jin");
    for (const SecondPlayer* const one : {&mei, &wu, &jin}) server.edit(one->userId, Server::makeVeteran);
    for (u32 id = 1; id <= 5; ++id) {
        SCOPED_TRACE(id);
        ASSERT_TRUE(CmtMap::travelTo(id));
        ASSERT_TRUE(player.waitUntil([&] { return town().getHero(); }));
        for (SecondPlayer* const one : {&mei, &wu, &jin})
            one->ask(Cmd::townAction, {.action = TownAction::enters, .community = id});
        settle();
        for (const char* const nick : {"Mei", "Wu", "Jin"}) {
            ASSERT_TRUE(player.wait(nick));
            player.tap(player.find(nick)->getWorldBox().centre() - Point{0, 80});
            ASSERT_TRUE(player.find("LblName")) << nick;
            EXPECT_EQ(player.find<Label>("LblName")->text, nick);
            player.tap(Point{20, 330});
            player.step(0.1);
        }
    }
}

TEST_F(TownStory, TheBarClosesUpFoldsForARunnerAndFollowsItsClocks) {
    enterTownAtLesson(4, {});
    const auto x = [&](const char* name) { return player.find(name)->position.x; };

    player.tap("BtnToggle");
    player.step(0.1); // others fly past it
    EXPECT_EQ(player.tap("BtnToggle")->name, "BtnToggle");
    player.step(0.5);
    press("BtnToggle");
    EXPECT_FALSE(player.find("BtnFollowers"));
    EXPECT_EQ(x("BtnSettings"), x("BtnSkills") - 80);
    EXPECT_FALSE(player.find("BtnBag"));
    player.tap(Point{250, 120});
    player.step(0.5);
    EXPECT_FALSE(player.find("BtnSettings"));
    EXPECT_TRUE(player.find("BtnBag"));

    TimerManager::getInstance()->synchTime(3, 7, 0, 3);
    post("HAS_DAILY_NOTE");
    EXPECT_TRUE(player.find("BtnDoubleExp"));
    EXPECT_FALSE(town().getBtnLayer()->hasIconEffect(MenuTag::onlineBonus));
    player.step(4);
    EXPECT_FALSE(player.find("BtnDoubleExp"));
    EXPECT_TRUE(town().getBtnLayer()->hasIconEffect(MenuTag::onlineBonus));

    server.push(Cmd::claimBonus, {.bonus_type = PlatformBonusType::onlineTime, .bonus_id = 7});
    settle();
    EXPECT_FALSE(player.find("BtnOnlineBonus")) << "that was the day's last";
}

// The way to a task

TEST_F(TownStory, TheGuideLeadsToAFarTownAndThroughAGateButNotBelowItsLevel) {
    enterTownAtLesson(18, {});
    ASSERT_EQ(user.getCurCommunityID(), 1u);
    player.tap("BtnTask");
    EXPECT_TRUE(player.wait("Commander Shi:"));
    EXPECT_EQ(user.getCurCommunityID(), 3u);
    press("BtnClose");

    user.ex->setCurTask(703); // of the town before
    player.tap("BtnTask");
    EXPECT_TRUE(player.wait("Fishmonger Yu:"));
    EXPECT_EQ(server.role(user.userId).map_id, 2u);
    press("BtnClose");

    user.ex->tasks[27] = {27, 1, taskOffered, 0, 1};
    user.ex->setCurTask(27);
    press("BtnTask");
    EXPECT_TRUE(player.seesPartly("to enter Lantern City"));
    EXPECT_EQ(user.getCurCommunityID(), 2u);
    EXPECT_FALSE(user.hasTarget());
}

// Errands and bounties

TEST_F(TownStory, AnErrandIsAcceptedAndGivenUp) {
    enterTownAtLesson(3, {});
    openTasks();
    press("Warm Blankets");
    EXPECT_FALSE(player.find("btnGiveup"));
    press("btnFollow");
    ASSERT_TRUE(player.wait("Auntie Moss:"));
    player.step(0.3);
    player.tap(player.find("Choices")->getChildByTag(701));
    press("Accept");
    EXPECT_EQ(user.ex->getCurGotTask(), 701);

    // Its giver shows him the way again, though he has meanwhile followed one that is done.
    game.removeAllSubLayersAndResetHero();
    user.ex->tasks[4] = {4, 1, taskAccepted, 1, 1};
    user.ex->setCurTask(4);
    player.tap("Npc104");
    ASSERT_TRUE(player.wait("Auntie Moss:"));
    player.step(0.3);
    player.tap(player.find("Choices")->getChildByTag(701));
    press("On my way");
    EXPECT_THAT(openMenus(), ElementsAre(MenuTag::missions));
    user.ex->tasks.erase(4);

    game.removeAllSubLayersAndResetHero();
    openTasks();
    press("btnGiveup");
    EXPECT_TRUE(player.find("noTask"));
    press("On offer");
    EXPECT_TRUE(player.sees("Warm Blankets"));
    EXPECT_THAT(server.role(user.userId).progress.tasks, IsEmpty());
}

TEST_F(TownStory, ABountyIsAcceptedFulfilledAndClaimed) {
    enterWithBounties({{{1, 0, 2, 1}, {4, 0, 2, 2}, {5, 0, 1, 3}, {7, 0, 1, 4}}});
    openTasks();
    press("Bounties");
    press("Daily Practice");
    press("Accept");
    press("Accepted");
    EXPECT_THAT(openMenus(), ElementsAre(MenuTag::mainTasks));
    press("Bounties");
    press("btnClose");
    EXPECT_THAT(openMenus(), IsEmpty()) << "one close, however often he has changed the tab";

    OnlineManager::sharedManager()->userUpgradeSkillToOnline(1001, user.hero->getSKillLv(1001) + 1);
    settle();
    press("BtnFunctions");
    const Node* const icon = player.find("Bounties")->getParent();
    EXPECT_TRUE(icon->getChildByTag(noticeCoatTag));
    player.tap(icon);
    settle();

    const u64 exp = user.hero->getExp();
    const u32 left = user.ex->wantedAcceptsLeft;
    press("Daily Practice");
    press("Claim");
    EXPECT_EQ(user.hero->getExp() - exp, 180u * 70);
    EXPECT_TRUE(player.sees("Claimed"));
    expectAgreement(server);

    logInAgain();
    EXPECT_EQ(user.ex->wantedAcceptsLeft, left - 1);
}

TEST_F(TownStory, TheBoardsPricesAreTakenOnceAndAUsedUpBoardIsRenewedForFree) {
    constexpr u8 done = wantedHandedIn;
    enterWithBounties({{{1, 0, 2, 1}, {4, 2, 2, 2, done}, {5, 1, 1, 3, done}, {7, 1, 1, 4, done}}},
                      [](Server::Role& role) {
                          role.buy_gold = GameData::getVipFunction(Bounty::raiseVipLevel, vipNeedGold);
                          role.gold = Bounty::raiseGold + Bounty::refreshGold;
                          role.silver = Bounty::rushSilver;
                      });
    game.showLayerWithMenuType(MenuTag::wantedTasks, ShowSubLayerType::fresh);
    settle();
    for (const char* const button : {"btnLeft", "Accept", "btnLeft", "Claim"}) press(button);
    EXPECT_EQ(std::pair(user.getGold(), user.getyxb()), std::pair(Bounty::refreshGold, 5 * 20'000u));
    for (const auto& [id, bounty] : user.ex->wantedTasks) EXPECT_EQ(bounty.state, wantedOffered);

    press("Accept");
    const u32 kept = user.ex->wantedTasks.begin()->first;
    press("refreshBtn");
    EXPECT_EQ(user.getGold(), 0u);
    EXPECT_EQ(user.ex->wantedTasks.size(), 4u);
    EXPECT_EQ(user.ex->wantedTasks.at(kept).state, wantedAccepted);

    server.forgetRequests();
    press("refreshBtn");
    EXPECT_THAT(server.requests(Cmd::refreshWantedTasks), IsEmpty());
    expectAgreement(server);

    server.edit(user.userId, [](Server::Role& role) {
        for (award_task_info_t& bounty : role.progress.wanted)
            bounty.grade = 1; // one of five stars would stay
    });
    server.advanceTime(24 * 3600);
    logInAgain();
    EXPECT_EQ(user.ex->wantedAcceptsLeft, Bounty::perDay(Bounty::raiseVipLevel));
    EXPECT_FALSE(std::ranges::count(
        server.role(user.userId).progress.wanted, wantedAccepted, &award_task_info_t::state));
}

TEST_F(TownStory, EachBountyIsFulfilledByADeedToWhichItLeads) {
    enterTown([](Server::Role& role) { Server::makeVeteran(role); });
    std::set<int> goals = {TaskConfig_t::killMonsters, TaskConfig_t::passMission}; // counted by the victory
    goals.insert(
        deedOf(Cmd::endArenaBattle, encoded(cli_user_over_arena_battle_out{.gains = {{}}})).finishType);
    for (const CommandInfo& command : allCommands())
        goals.insert(deedOf(command.id, command.reply.blank()).finishType);

    for (const auto& [id, bounty] : GameData::pAwardTaskConfig->getTaskMap()) {
        EXPECT_TRUE(goals.contains(bounty.finishType)) << bounty.name;
        EXPECT_TRUE(game.findRoadByType(bounty.finishType, bounty.needID)) << bounty.name;
    }
}

// New levels

TEST_F(TownStory, LevelsGainedInAFightAreCelebratedOnceAndThenThePanelReturns) {
    struct Battle : Layer, RunningBattle {
        Node* getMapLayer() override { return this; }
        void restartBattle() override {}
    };
    enterTownAtLesson(4, {});
    ASSERT_EQ(user.hero->getLV(), 4u);
    game.setSceneFactory(SceneType::battle, [](bool, int) { return new Battle; });
    game.enterBattleLayer(101);
    player.step(0.1);
    const u32 gain = u32(GameData::getLVExp(7) + GameData::getLVExp(8)) / 2 - u32(user.hero->getExp());
    server.edit(user.userId, [gain](Server::Role& role) { role.give(ItemId::heroExp, gain); });
    user.hero->addExp(gain);

    returnToTown(MenuTag::missions);
    ASSERT_TRUE(player.wait("btnSure"));
    EXPECT_TRUE(player.sees("4")) << "it grows with the bar";
    settle();
    player.step(0.3);
    EXPECT_TRUE(player.seesPartly("reached level 7"));
    press("btnSure");
    expectAgreement(server);

    for (const int menu : {MenuTag::missions, MenuTag::worldMap}) {
        ASSERT_THAT(openMenus(), ElementsAre(menu));
        town().getMenuNode()->getChildren().front()->removeFromParent();
        settle();
    }
    EXPECT_THAT(openMenus(), IsEmpty());
    player.step(8);
    EXPECT_NEAR(player.find<Progress>("expBar")->percentage, 50, 1);
    EXPECT_EQ(player.find<Label>("LblLevel")->text, "7");
}

TEST_F(TownStory, TheDaysSignInWaitsForTheAwardOfANewLevelAndTheNextTaskForTheSignIn) {
    enterTownAtLesson(5, {});
    user.ex->setTodayFirstLogin(true);
    --user.ex->celebratedLevel;
    returnToTown();
    ASSERT_TRUE(player.wait("btnSure"));
    settle();
    player.step(0.3);
    EXPECT_THAT(openMenus(), ElementsAre(MenuTag::levelUpGift));

    user.ex->walkDeferred = true;
    press("btnSure");
    EXPECT_THAT(openMenus(), ElementsAre(MenuTag::loginStreak));
}

TEST_F(TownStory, ALevelGainedAnywhereIsCelebratedOnceInTheTown) {
    enterTownAtLesson(4, {});
    const auto gainALevel = [&] { // of which the game hears by itself, or by the next reply
        const u32 gain = u32(GameData::getLVExp(user.hero->getLV() + 1) - user.hero->getExp()) + 1;
        server.edit(user.userId, [gain](Server::Role& role) { role.give(ItemId::heroExp, gain); });
    };
    const auto ask = [] { OnlineManager::sharedManager()->getUserAttrToOnline(); };
    const struct {
        const char* where;
        std::function<void()> gain;
    } cases[] = {
        {"in the street", [&] { gainALevel(), ask(); }},
        {"behind a cut line", [&] { gainALevel(), loseConnection(), ask(); }},
        {"while he leaves for the login", [&] { gainALevel(), logInAgain(); }},
        {"while the town loads", [&] { game.enterCommunity(), gainALevel(), ask(); }},
        {"on a boss's map",
         [&] {
             game.enterWorldBossCommunity(UserData::atWorldBoss);
             player.step(1);
             gainALevel(), ask();
             settle();
             EXPECT_THAT(openMenus(), IsEmpty());
             game.exitWorldBossCommunity(false);
         }},
    };
    for (const auto& [where, gain] : cases) {
        SCOPED_TRACE(where);
        const u32 before = user.hero->getLV();
        gain();
        ASSERT_TRUE(player.wait("btnSure"));
        settle();
        player.step(0.4);
        EXPECT_TRUE(player.seesPartly("reached level " + std::to_string(before + 1)));
        press("btnSure");
        expectAgreement(server);
        returnToTown();
        player.step(1);
        EXPECT_FALSE(player.find("btnSure"));
    }
}

TEST_F(TownStory, NobodyIsToldOfAnothersLevels) {
    enterTownAtLesson(4, {});
    user.hero->addExp(GameData::getLVExp(7) - user.hero->getExp());
    user.ex->celebratedLevel = 4; // as after a fight
    server.edit(user.userId, [](Server::Role& role) { role.nickname = "Wu"; });
    game.doLogout();
    EXPECT_EQ(user.userId, 0u) << "the next choice of a zone sends it";

    enterTown(Server::makeVeteran);
    EXPECT_THAT(openMenus(), IsEmpty());
    expectAgreement(server);
}

TEST_F(TownStory, ALevelGainedUnderAnOpenQuestionBreaksNothing) {
    enterWithBounties({{{1, 0, 2, 1}, {4, 0, 2, 2}, {5, 0, 1, 3}, {7, 0, 1, 4}}},
                      [](Server::Role& role) { role.buy_gold = role.buy_gold_spec = 0; });
    game.showLayerWithMenuType(MenuTag::wantedTasks, ShowSubLayerType::fresh);
    settle();
    player.tap(player.find("RaiseHintPlace")->getChildren().at(0));

    user.hero->addExp(GameData::getLVExp(71) - user.hero->getExp());
    settle();
    press("See VIP");
    EXPECT_THAT(openMenus(), ElementsAre(MenuTag::levelUpGift));
    press("btnSure");
    EXPECT_THAT(openMenus(), IsEmpty());
    EXPECT_FALSE(game.getHaveShowLvupAward());
}

} // namespace
