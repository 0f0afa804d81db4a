// A newcomer's road through the story, by somebody who only ever taps where he is pointed.

#include "BattleScene/BattleEntry.h"
#include "Community/CmtLayer/CmtBtnLayer.h"
#include "Community/CommunityLayer.h"
#include "Community/MenuRoutes.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/RunningBattle.h"
#include "Network/BattleReport.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Rules/MissionRules.h"
#include "Tutorial/Controls/AssistantControl.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/MenuFunctions.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/StartTutorialLayer.h"
#include "Tutorial/TutorialManager.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

#include <fmt/format.h>

#include <ranges>

using testing::PrintToString, testing::IsEmpty, testing::IsSupersetOf, testing::AssertionResult,
    testing::AssertionSuccess, testing::AssertionFailure;

namespace {

constexpr int lastStoryTask = 41;

struct UnfoughtBattle : Layer, RunningBattle {
    Node* getMapLayer() override { return this; }
    void restartBattle() override {}
};

struct NewcomersRoad : LaunchedGame {
    template <class T> static T* shown() {
        for (Node* const node : Driver::nodes() | std::views::reverse)
            if (auto* const found = dynamic_cast<T*>(node); found && node->isShown()) return found;
        return nullptr;
    }

    static Node* handsTarget() {
        const ControlTipsEx* const hand = shown<ControlTipsEx>();
        return hand ? hand->getTarget() : nullptr;
    }

    Node* openPanel() const {
        const CommunityLayer* const town = game.getCommunityLayer();
        const std::vector<Node*> open = town ? town->getMenuNode()->getChildren() : std::vector<Node*>{};
        return open.empty() ? nullptr : open.front();
    }

    void skipTheBattles() {
        game.setSceneFactory(SceneType::battle, [](bool, int) { return new UnfoughtBattle; });
    }

    // The result is only reported, and the energy comes back.
    void endTheBattle() {
        if (const u32 missionId = game.getSceneValue(); missionId != MissionRules::openingMission) {
            server.edit(user.userId, [](Server::Role& role) { role.energy = role.max_energy; });
            OnlineManager::sharedManager()->battleOverToOnline(
                {.missionId = missionId, .result = outcome, .hpPercent = 100});
            settle();
        }
        returnToTown();
    }

    // Notes which step of the tutorial is on show, each time that it has come anew.
    void watchTheTutorial() {
        const TutorialManager* const tutorial = TutorialManager::getInstance();
        const bool isShowing = tutorial->getTutorialStatus() == Tutorial_status::show;
        if (isShowing && std::exchange(lastSeen, tutorial->getCurStep()) != tutorial->getCurStep())
            stepsSeen.push_back(lastSeen);
    }

    bool heedsHandsIn(int menu) const {
        return followsTasks || menu == MenuTag::none || menu == MenuTag::functions;
    }

    // One thing that a player would do next.
    void doTheObvious() {
        const Point anywhere{480, 420};
        const CommunityLayer* const town = game.getCommunityLayer();
        if (!town) return endTheBattle();
        if (!town->getHero()) return player.step(0.2);

        watchTheTutorial();
        const TaskConfig_t* const task =
            followsTasks ? GameData::getTaskConf(user.ex->lastMainTask + 1) : nullptr;
        Node* const panel = openPanel();
        const int menu = panel ? panel->tag : MenuTag::none;
        const bool isAtMissions = menu == MenuTag::missions || menu == MenuTag::hardMissions;

        if (shown<StartTutorialLayer>() || shown<AssistantControl>() || shown<MovieClip>() ||
            QzTopLayer::getInstance()->getChildByTag(QzTopLayer::cardRevealTag) ||
            (!handsTarget() && player.find("Tap the screen to go on"))) {
            player.tap(anywhere);
        } else if (menu == MenuTag::levelUpGift) {
            if (player.find("btnSure")) player.tap("btnSure"); // it comes after the task's rewards
        } else if (menu == MenuTag::npcDialog && task) {
            player.tap(player.find("Choices")->getChildByTag(task->ID));
        } else if (menu == MenuTag::taskAward) {
            player.tap("BtnAction");
        } else if (Node* const target = handsTarget(); target && heedsHandsIn(menu)) {
            const Driver::Taken taken = player.tap(target);
            patience = 0;
            trail += fmt::format(
                "[step {}: {} {}] ", lastSeen, taken ? taken->kind : "", taken ? taken->name : "");
        } else if (isAtMissions && task && user.ex->getCurGotTask() == task->ID) {
            player.tap("startBtn");
        } else if (QzTutorialLayer::getInstance()->getChildByTag(QzTutorialLayer::blockerTag)) {
            // An icon is flying.
        } else if (panel && ++patience > (followsTasks ? 16 : 1)) {
            panel->removeFromParent();
        } else if (!panel && task && !player.find("On the way…")) {
            user.ex->setCurTask(task->ID);
            player.tap("BtnTask");
        }
        if (!panel) patience = 0;
        player.step(0.35);
    }

    AssertionResult playUntil(const std::function<bool()>& done) {
        for (int moves = 0, task = user.ex->lastMainTask; moves < 90; ++moves) {
            settle(); // nothing comes between the look and the tap
            if (done()) return AssertionSuccess();
            doTheObvious();
            if (std::exchange(task, user.ex->lastMainTask) != user.ex->lastMainTask) {
                moves = 0;
                trail.clear();
            }
        }
        return AssertionFailure() << "stuck after task " << user.ex->lastMainTask << " at step "
                                  << TutorialManager::getInstance()->getCurStep() << "; tapped " << trail
                                  << "; sees " << PrintToString(player.texts());
    }

    void acceptTask(int task) {
        player.tap("BtnTask");
        ASSERT_TRUE(player.wait("Choices"));
        player.step(0.3);
        player.tap(player.find("Choices")->getChildByTag(task));
        settle();
        player.tap("BtnAction");
        settle();
    }

    void fightForTheTask() {
        player.tap("BtnTask");
        ASSERT_TRUE(player.wait("startBtn"));
        settle();
        player.step(0.5);
        player.tap("startBtn");
        ASSERT_TRUE(player.waitUntil([&] { return !game.getCommunityLayer(); }));
        endTheBattle();
        ASSERT_TRUE(player.waitUntil([&] { return game.getCommunityLayer()->getHero(); }));
        settle();
    }

    bool followsTasks = true; // else he does only what the town's own hand shows
    BattleReport::Result outcome = BattleReport::won;
    std::vector<int> stepsSeen;
    int lastSeen = 0;
    int patience = 0; // with a panel in which nothing is pointed at
    std::string trail;
};

TEST_F(NewcomersRoad, NeitherALostFightNorARestartRepeatsAStep) {
    skipTheBattles();
    logIn();
    ASSERT_TRUE(shown<StartTutorialLayer>());

    ASSERT_TRUE(playUntil([&] { return player.find("Welcome"); }));
    EXPECT_EQ(std::tuple(user.getyxb(), user.getGold()), std::tuple(5000u, 100u));
    player.step(0.3);
    player.tap("btnSure");
    settle();
    EXPECT_EQ(std::tuple(user.getyxb(), user.getGold(), user.getCostGold()), std::tuple(5000u, 100u, 0));
    EXPECT_TRUE(player.wait("Elder Song:")) << "he sets off by himself";

    ASSERT_TRUE(playUntil([&] { return handsTarget() && handsTarget()->name == "BtnMap"; }));
    EXPECT_TRUE(user.hero->hasEquipItem(1));

    // The map points on, also after a lost line and on the way back from its missions.
    player.tap("BtnMap");
    player.step(1);
    const std::string chapter = handsTarget() ? handsTarget()->name : "";
    EXPECT_EQ(chapter, "Chapter1");
    loseTheLine();
    player.step(1);
    EXPECT_TRUE(handsTarget() && handsTarget()->name == chapter);
    player.tap("BtnNext");
    player.step(0.1);
    EXPECT_FALSE(handsTarget()) << "nothing is open there yet";
    player.tap("BtnPrevious");
    player.step(0.1);
    player.tap(chapter);
    openPanel()->removeFromParent();
    player.step(1);
    EXPECT_TRUE(handsTarget() && handsTarget()->name == chapter);

    outcome = BattleReport::lost;
    ASSERT_TRUE(playUntil([&] { return !game.getCommunityLayer(); }));
    endTheBattle();
    stepsSeen.clear();
    outcome = BattleReport::won;
    player.step(2);
    EXPECT_FALSE(QzTutorialLayer::getInstance()->isInTutorialMode());
    logInAgain();
    ASSERT_TRUE(playUntil([&] { return user.hero->getLV() >= 2; }));
    EXPECT_THAT(stepsSeen, IsEmpty());
    ASSERT_TRUE(playUntil([&] { return user.hero->hasEquipItem(3); }));
    settle();
    expectAgreement(server);
}

TEST_F(NewcomersRoad, TheLessonOfSkillsIsOverBeforeTheSwordIsAnnounced) {
    enterTownAtLesson(4, {7, 15, 25, 68}, [](Server::Role& role) {
        role.exp = GameData::getLVExp(5);
        role.power = 5000;
    });
    ASSERT_TRUE(playUntil([&] { return player.find("A Sword to Ride"); }));
    EXPECT_TRUE(player.sees("From level 20"));
    EXPECT_THAT(stepsSeen, testing::ElementsAre(7, 25, 15));
}

TEST_F(NewcomersRoad, WhoeverTalksInsteadOfFollowingTheHandFindsItWaitingAlsoAfterAFight) {
    skipTheBattles();
    enterTownAtLesson(3, {5, 6}, [](Server::Role& role) {
        for (const u32 won : {101, 102}) role.missions.push_back({.mission_id = won, .stars = 3, .wins = 1});
    });
    const auto pointsAtTheSmithy = [&] { return handsTarget() && handsTarget()->name == "BtnSmithy"; };
    ASSERT_TRUE(playUntil(pointsAtTheSmithy));
    player.strike(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(player.wait("Do you want to leave the game?")) << "the hand holds the menu open";
    player.strike(SDL_SCANCODE_ESCAPE);

    player.step(0.5);
    player.tap("BtnToggle");
    player.step(0.5);
    EXPECT_TRUE(player.find("BtnBag")) << "he may want something else first";
    EXPECT_FALSE(handsTarget());
    player.tap("BtnToggle");
    player.step(0.5);
    EXPECT_TRUE(pointsAtTheSmithy());

    player.tap("Npc103");
    ASSERT_TRUE(player.wait("Pedlar Qian:"));
    EXPECT_FALSE(handsTarget());
    openPanel()->removeFromParent();
    player.step(0.6);
    EXPECT_TRUE(pointsAtTheSmithy());

    // He accepts his next task, and sets off for it only when he wants to.
    acceptTask(4);
    player.step(2);
    EXPECT_TRUE(pointsAtTheSmithy());
    EXPECT_FALSE(openPanel());

    outcome = BattleReport::lost;
    fightForTheTask();
    if (openPanel()) openPanel()->removeFromParent();
    ASSERT_TRUE(playUntil(pointsAtTheSmithy));
    player.tap("BtnSmithy");
    settle();
    player.step(1);
    EXPECT_EQ(TutorialManager::getInstance()->getCurStep(), 6);
    EXPECT_TRUE(handsTarget());
}

TEST_F(NewcomersRoad, TheDotBeneathAHandComesBackWhenThatHasGone) {
    enterTownAtLesson(8, {66}, [](Server::Role& role) { role.progress.sealed_extra = 1; });
    ASSERT_TRUE(playUntil([&] { return handsTarget() && handsTarget()->name == "BtnWelfare"; }));
    const CmtBtnLayer* const bar = game.getCommunityLayer()->getBtnLayer();
    EXPECT_FALSE(bar->hasIconEffect(MenuTag::welfare));
    player.tap("BtnGiveVIP"); // which leads there, too
    player.step(0.6);
    EXPECT_TRUE(bar->hasIconEffect(MenuTag::welfare));
}

TEST_F(NewcomersRoad, AHandThatComesBackStopsNobodyWhoHandsInHisTask) {
    skipTheBattles();
    enterTownAtLesson(3, {5, 6}, [](Server::Role& role) {
        for (const u32 won : {101, 102}) role.missions.push_back({.mission_id = won, .stars = 3, .wins = 1});
    });
    const auto pointsAtTheSmithy = [&] { return handsTarget() && handsTarget()->name == "BtnSmithy"; };
    const Point farFromTheSmith{150, 150};
    ASSERT_TRUE(playUntil(pointsAtTheSmithy));
    player.tap(farFromTheSmith);
    player.step(5);
    returnToTown();
    player.step(6);
    EXPECT_TRUE(pointsAtTheSmithy());
    EXPECT_FALSE(openPanel()) << "the next task is only offered";

    acceptTask(4);
    player.tap(farFromTheSmith);
    player.step(5);
    fightForTheTask();
    EXPECT_TRUE(player.wait("Smith Tie:"));
    openPanel()->removeFromParent();
    player.step(0.6);
    EXPECT_TRUE(pointsAtTheSmithy());
}

TEST_F(NewcomersRoad, NorWhoGoesToAnotherTown) {
    enterTownAtLesson(9, {10});
    ASSERT_TRUE(playUntil([&] { return handsTarget() && handsTarget()->name == "BtnSmithy"; }));
    acceptTask(10);
    player.tap("BtnTask");
    EXPECT_TRUE(player.waitUntil([&] { return shown<MovieClip>(); })) << PrintToString(player.texts());
}

TEST_F(NewcomersRoad, AHandWhoseButtonIsFoldedAwayHoldsNobodyBack) {
    enterTownAtLesson(3, {5, 6}, [](Server::Role& role) {
        for (const u32 won : {101, 102}) role.missions.push_back({.mission_id = won, .stars = 3, .wins = 1});
    });
    ASSERT_TRUE(playUntil([&] { return handsTarget() && handsTarget()->name == "BtnSmithy"; }));
    player.step(0.5);
    player.tap("BtnToggle");
    player.step(0.5);
    acceptTask(4);
    ASSERT_TRUE(player.wait("startBtn"));
    while (openPanel()) openPanel()->removeFromParent();
    player.tap("BtnToggle");
    player.step(0.5);
    EXPECT_TRUE(handsTarget() && handsTarget()->name == "BtnSmithy");
}

TEST_F(NewcomersRoad, AHandThatIsLeftWaitingMakesWayForTheNextLesson) {
    enterTownAtLesson(4, {25, 68, 50});
    ASSERT_TRUE(playUntil([&] { return handsTarget() && handsTarget()->name == "BtnSkills"; }));
    acceptTask(5);
    ASSERT_TRUE(player.wait("A Sword to Ride"));
    ASSERT_TRUE(playUntil([&] { return handsTarget(); }));
    user.ex->lastMainTask = 5;
    EXPECT_TRUE(player.wait("Followers"));
}

// The tasks are only declared done, one after the other, and the lessons inside the panels are left out.
TEST_F(NewcomersRoad, EachFunctionIsAnnouncedOnceAndItsHandIsOnAButtonThatAnswers) {
    std::vector<int> announced;
    for (const auto& [step, conf] : GameData::pTutorialConfig->getStepMap())
        if (conf.type == TutorialManager::newFunctionStep && !conf.play_describe.empty())
            announced.push_back(conf.step);
    enterTownAtLesson(2, announced, [](Server::Role& role) { role.exp = GameData::getLVExp(70); });
    followsTasks = false;

    const TutorialManager* const tutorial = TutorialManager::getInstance();
    const auto isAtRest = [&] {
        return !tutorial->isTownStepComing() && tutorial->getTutorialStatus() == Tutorial_status::choose &&
               !openPanel() && QzTutorialLayer::getInstance()->getChildren().empty();
    };
    for (int task = 3; task <= lastStoryTask; ++task) {
        user.ex->lastMainTask = task;
        ASSERT_TRUE(playUntil(isAtRest));
    }

    EXPECT_THAT(stepsSeen, IsSupersetOf(announced));
    EXPECT_EQ(std::set(stepsSeen.begin(), stepsSeen.end()).size(), stepsSeen.size());
}

} // namespace
