// A newcomer's road through the story, by somebody who only ever taps where he is pointed.

#include "BattleScene/BattleEntry.h"
#include "BattleScene/BattleLayer.h"
#include "Community/CommunityLayer.h"
#include "Community/MenuRoutes.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "Network/BattleReport.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "Tutorial/Controls/AssistantControl.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/StartTutorialLayer.h"
#include "Tutorial/TutorialManager.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

using namespace testing;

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
        const std::vector<Node*> open = game.getCommunityLayer()->getMenuNode()->getChildren();
        return open.empty() ? nullptr : open.front();
    }

    void skipTheBattles() {
        game.setSceneFactory(SceneType::battle, [](bool, int) { return new UnfoughtBattle; });
    }

    void fight(u32 missionId, BattleReport::Result result) {
        OnlineManager* const online = OnlineManager::sharedManager();
        server.edit(user.userId, [](Server::Role& role) { role.energy = role.max_energy; });
        online->userBattleStart(missionId, 0);
        settle();
        game.enterBattleLayer(int(missionId));
        player.step(0.1);
        online->battleOverToOnline({.missionId = missionId, .result = result, .hpPercent = 100});
        settle();
        returnToTown();
    }

    // Notes which step of the tutorial is on show, each time that it has come anew.
    void watchTheTutorial() {
        const TutorialManager* const tutorial = TutorialManager::getInstance();
        const bool isShowing = tutorial->getTutorialStatus() == Tutorial_status::show;
        const std::pair now(isShowing ? tutorial->getCurStep() : 0, tutorial->getCurSubStep());
        if (now.first && now.first != lastSeen) stepsSeen.push_back(now.first);
        if (now.first) lastSeen = now.first;
    }

    // One thing that a player would do next.
    void doTheObvious() {
        const Point anywhere{480, 420};
        const CommunityLayer* const town = game.getCommunityLayer();
        if (!town) return playTheBattle();
        if (!town->getHero()) return player.step(0.2);

        settle();
        watchTheTutorial();
        const TaskConfig_t* const task = GameData::getTaskConf(user.ex->lastMainTask + 1);
        Node* const panel = openPanel();
        const int menu = panel ? panel->tag : MenuTag::none;
        const bool isAtMissions = menu == MenuTag::worldMap || menu == MenuTag::missions || menu == MenuTag::hardMissions;

        if (shown<StartTutorialLayer>() || shown<AssistantControl>() || shown<MovieClip>() ||
            (!handsTarget() && player.find("Tap the screen to go on"))) {
            player.tap(anywhere);
        } else if (menu == MenuTag::levelUpGift) {
            player.tap("btnSure");
        } else if (menu == MenuTag::npcDialog && task) {
            player.tap(player.find("Choices")->getChildByTag(task->ID));
        } else if (menu == MenuTag::taskAward) {
            player.tap("BtnAction");
        } else if (Node* const target = handsTarget(); target && (target->name != "BtnTask" || !panel)) {
            const Driver::Taken taken = player.tap(target);
            trail += fmt::format("[step {}: {} {}] ", lastSeen, taken ? taken->kind : "", taken ? taken->name : "");
        } else if (isAtMissions && task && user.ex->getCurGotTask() == task->ID) {
            atTheMissions(*task);
        } else if (QzTutorialLayer::getInstance()->getChildByTag(QzTutorialLayer::blockerTag)) {
            // An icon is flying.
        } else if (panel && ++patience > 2) {
            panel->removeFromParent();
        } else if (!panel && task && !player.find("On the way…")) {
            user.ex->setCurTask(task->ID);
            player.tap("BtnTask");
        }
        if (!panel || handsTarget()) patience = 0;
        player.step(0.35);
    }

    virtual void atTheMissions(const TaskConfig_t& task) { fight(task.needID, BattleReport::won); }

    virtual void playTheBattle() { returnToTown(); } // the opening one

    AssertionResult playUntil(const std::function<bool()>& done) {
        for (int moves = 0, task = user.ex->lastMainTask; moves < 150; ++moves) {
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
    player.tap("BtnMap");
    player.step(0.2);

    stepsSeen.clear();
    fight(101, BattleReport::lost);
    player.step(2);
    EXPECT_FALSE(QzTutorialLayer::getInstance()->isInTutorialMode());
    logInAgain();
    ASSERT_TRUE(playUntil([&] { return user.hero->getLV() >= 2; }));
    EXPECT_THAT(stepsSeen, IsEmpty());
}

TEST_F(NewcomersRoad, EveryStepOfTheTownShowsOnceAndItsHandLeadsOn) {
    skipTheBattles();
    logIn();
    ASSERT_TRUE(playUntil([&] { return user.ex->lastMainTask == lastStoryTask && !openPanel(); }));

    for (const auto& [step, conf] : GameData::pTutorialConfig->getStepMap()) {
        if (conf.ui_id != TutorialUI::town || conf.play_describe.empty()) continue;
        EXPECT_EQ(std::ranges::count(stepsSeen, conf.step), 1) << "step " << step;
    }
    EXPECT_THAT(QzTutorialLayer::getInstance()->getChildren(), IsEmpty());
    settle();
    expectAgreement(server);
}

TEST_F(NewcomersRoad, StepsWhoseFeatureIsLackingAreFinishedUnseen) {
    auto& built = const_cast<std::map<std::string, PanelKind>&>(panels());
    for (const kUIMenuTag menu : {MenuTag::moneyTree, MenuTag::welfare, MenuTag::smithy})
        built.erase(findMenuRoute(menu)->panelClass);
    skipTheBattles();
    enterTownAtLesson(8, {43, 44, 66, 10, 11, 12});

    ASSERT_TRUE(playUntil([&] { return user.ex->lastMainTask == 10; }));
    EXPECT_THAT(stepsSeen, ElementsAre(12)) << "the lessons that wait for their panels hold nothing up";
    EXPECT_TRUE(TutorialManager::getInstance()->hasExecStep(43));
}

} // namespace
