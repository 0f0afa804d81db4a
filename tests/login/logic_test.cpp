// What replies do to a running battle and to the panels' numbers, and where a goal leads.

#include "Community/MenuRoutes.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/PanelHooks.h"
#include "LoginLayer/FeatureHooks.h"
#include "Network/Messages/Battle.h"
#include "Network/Messages/Cultivation.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TaskConfig.h"
#include "tests/support/launched/LaunchedGame.h"

#include <fmt/format.h>

using testing::ElementsAre;

namespace {

// Tests what a server reply changes in the game and which screens a goal opens. For battles, a
// layer that records its callbacks stands in for the real scene; results go straight into the
// network hooks, and its text and the user's counters are compared. For panels, the test server
// pushes messages and an observer keeps the numbers they turn into. For goals, the panel classes
// and the walking hook are swapped for recorders that append to one shared string, which must be
// emptied between checks so that each sees only its own steps.
struct RecordingBattle : Layer, RunningBattle {
    Node* getMapLayer() override { return this; }
    void restartBattle() override {}
    void onBattleWin(const cli_user_battle_over_out&) override { told += "win"; }
    void onBattleLose(u32 type) override { told += fmt::format("lose {}", type); }
    void onTowerBattleLose() override { told += "tower lost"; }
    void onTempleWin() override { told += "temple"; }
    void onTeamBattleEnd(bool won, const List<item_unit_t>&) override { told += fmt::format("team {}", won); }

    std::string told;
};

struct Logic : LaunchedGame {
    RecordingBattle* enterBattle(int missionId) {
        // The factory has to be in place before the battle is entered, because entering builds the
        // scene. Each entry makes a new layer with an empty record, so a case compares only its
        // own callbacks.
        game.setSceneFactory(SceneType::battle, [](bool, int) { return new RecordingBattle; });
        game.enterBattleLayer(missionId);
        return game.getBattleLayer<RecordingBattle>();
    }
};

TEST_F(Logic, ABattleIsToldItsResultAndAVictoryCounts) {
    const struct {
        int mission;
        u32 type, outcome;
        const char* told;
        // Counted from one, with 0 for a battle that must move no counter: 4 expects counters[3]
        // to become 1.
        int counter; // of the day's activity
    } cases[] = {
        {101, 1, 0, "lose 1", 0},
        {101, 1, 2, "win", 4},
        {101, 1, 3, "", 0},
        {90001, 1, 1, "win", 0}, // the opening, which the server does not count either
        {30101, 6, 1, "win", 7},
        {90003, 7, 1, "win", 2},
        {10101, 2, 1, "win", 10},
        {20001, 4, 0, "tower lost", 0},
        {20001, 4, 1, "", 0},
        {20001, 4, 2, "win", 16},
        {90011, 8, 3, "temple", 0},
        {80101, 9, 0, "team false", 0},
        {81001, 12, 1, "win", 0},
        {101, 5, 1, "", 0},
    };
    enterTown();
    for (const auto& [mission, type, outcome, told, counter] : cases) {
        SCOPED_TRACE(fmt::format("mission {}, type {}, outcome {}", mission, type, outcome));
        RecordingBattle* const battle = enterBattle(mission);
        // Every case starts from zeros, and the whole array is compared afterwards, so a count in
        // the wrong place fails as well as a missing one.
        std::array<u8, 60> counters{};
        user.ex->activityCounters = counters;

        networkHooks().battleOverToOnlineSucc({.mission_kind = type, .outcome = outcome});

        if (counter) counters[counter - 1] = 1;
        EXPECT_EQ(battle->told, told);
        EXPECT_EQ(user.ex->activityCounters, counters);
        EXPECT_TRUE(networkHooks().battle()->resultReceived);
    }

    game.exitBattleLayer();
    networkHooks().battleOverToOnlineSucc({.mission_kind = 1, .outcome = 1});
    // This total relies on the last row of the table counting nothing, since its zeros are what
    // the user still holds here. A counting row added at the end would break it.
    EXPECT_EQ(user.ex->getActiveDegreeTotal(), 0) << "the battle has been left";
}

TEST_F(Logic, ABattleGoesOnWithoutTheServerAndIsToldSo) {
    enterTown();
    const Ref<RecordingBattle> battle = enterBattle(101);
    loseConnection();
    player.step(0.1);
    EXPECT_TRUE(battle->status.disconnected);

    // The return from the background must not start a new connection while the battle is running.
    Director::enterBackground();
    Director::enterForeground();
    EXPECT_EQ(CMDProcessor::sharedInstance()->getConnectStatus(), ConnectStatus::lost);
}

TEST_F(Logic, PanelsGetTheirNumbersInOrder) {
    struct Panel : Node {
        // Copies the payload, replacing the earlier numbers, so they can be read after the
        // notification is over.
        void take(const std::vector<int>* payload) { numbers = *payload; }
        std::vector<int> numbers;
        Observer nerve{"NERVE_UPGRADE_SUCC_NOTE", this, &Panel::take};
        Observer coolDown{"GET_NERVE_UNGRADE_CD_SUCC_NOTE", this, &Panel::take};
    };
    const Ref<Panel> panel = new Panel;
    const auto takeIn = [&] { // what was pushed comes before the reply
        OnlineManager::sharedManager()->getUserAttrToOnline();
        player.step(0.5);
    };
    enterTown();

    // Each value is its own place in the message, so the expected list reads as places: second,
    // third, seventh, fifth, first.
    server.push(Cmd::upgradeNerve, {1, 2, 3, 4, 5, 6, 7, 8});
    takeIn();
    EXPECT_THAT(panel->numbers, ElementsAre(2, 3, 7, 5, 1));

    server.push(Cmd::getCooldown, {.kind = 1001, .cd_seconds = 90, .cd_locked = 1});
    takeIn();
    // The 90 seconds come after a 1, and the kind, 1001, is not passed on.
    EXPECT_THAT(panel->numbers, ElementsAre(1, 90));
}

// Every panel of the town is one that writes down where it is led, and so is the hero's walk.
struct FindRoad : LaunchedGame {
    // Each override appends one step with a trailing space, so the text shows the order of the
    // calls as well as their arguments.
    struct Panel : TouchLayer, RoutedPanel {
        static Panel* create() { return new Panel; }
        void onRouted(kUIMenuTag tag, int) override { way += fmt::format("open {} ", int(tag)); }
        void onSelectTab(int tab) override { way += fmt::format("tab {} ", tab); }
        void selectActivity(int activity) override { way += fmt::format("activity {} ", activity); }
        void selectMissionByMissionID(int mission) override { way += fmt::format("mission {} ", mission); }
        void setShowParameter(int a, int b, int c) override { way += fmt::format("show {},{},{} ", a, b, c); }
    };

    void SetUp() override {
        launch();
        enterTown();
        // The registry is handed out as const, hence the cast. Assigning by key also adds a class
        // that had no entry yet.
        for (const MenuRoute& route : menuRoutes())
            const_cast<std::map<std::string, PanelKind>&>(panels())[route.panelClass] = panelKindOf<Panel>();
        // An empty answer stands for no lock, so no goal is held up by what the hero has yet to
        // unlock.
        panelHooks().lockedFunction = [](int) { return std::optional<u32>(); };
        // The hook gets no arguments: the target must already be in user.findTarget when it is
        // called.
        featureHooks().findRoad = [this] {
            way += fmt::format("walk {},{} ", user.findTarget.mapId, user.findTarget.pointId);
        };
    }

    // Returns the steps so far and empties the record. A check that skipped this would leave its
    // steps to the next one, even in another test.
    static std::string takeWay() { return std::exchange(way, {}); }
    // Static because create() makes panels without a fixture to point to, yet they and the walking
    // hook must write into the same text.
    static inline std::string way;
};

TEST_F(FindRoad, AGoalLeadsToItsPanelOrItsGate) {
    const std::tuple<int, int, const char*> taskGoals[] = {
        {2, 203, "walk 2,200 "},
        {2, 30101, "open 257 open 318 mission 30101 "},
        {2, 77, ""},
        {3, 1, ""},
        {13, 10104, "open 309 mission 10104 "},
        {18, 0, "open 302 show -1,3,0 "},
        {28, 0, "open 329 "},
    };
    for (const auto& [goal, parameter, expected] : taskGoals) {
        // True means the goal is known here, not that it led anywhere: {2, 77} and {3, 1} return
        // it with an empty way.
        EXPECT_TRUE(game.findRoadByType(goal, parameter));
        EXPECT_EQ(takeWay(), expected) << goal;
    }
    EXPECT_FALSE(game.findRoadByType(24, 0)) << "only the helper knows it";

    // The helper numbers its goals differently from the tasks: 28 opens 252 here but 329 above.
    const std::pair<int, const char*> helperGoals[] = {
        {1, "open 257 open 330 mission 101 "},
        {3, ""},
        {27, "open 153 tab 5 "},
        {28, "open 252 "},
        {35, "open 335 "},
        {49, "open 252 activity 6 "},
        {53, "open 304 tab 3 "},
        {54, "open 252 activity 7 "},
    };
    for (const auto& [goal, expected] : helperGoals) {
        game.helperFindRoad(goal, ShowSubLayerType::push);
        EXPECT_EQ(takeWay(), expected) << goal;
    }
}

TEST_F(FindRoad, ATaskLeadsToWhoeverItWaitsFor) {
    // Searches upwards for the first task that is finished by passing a mission. The table must
    // hold one, with no gap in the ids before it, because each result is dereferenced.
    int id = 1;
    while (GameData::getTaskConf(id)->finishType != TaskConfig_t::passMission) ++id;
    const TaskConfig_t& conf = *GameData::getTaskConf(id);
    // A reference into the user's own map, so the later changes of state and progress are seen by
    // the game at once.
    task_info_t& task = user.ex->tasks[id] = {.task_id = u32(id), .state = taskOffered, .goal = 1};
    user.ex->curTask = id;

    EXPECT_TRUE(game.getFinishTask());
    EXPECT_EQ(takeWay(), fmt::format("walk 1,{} ", conf.accpeptNPC));

    task.state = taskAccepted;
    // Progress 0 is short of the goal of 1, so there is nobody to report to yet and the road leads
    // to the mission's gate.
    EXPECT_FALSE(game.getFinishTask());
    game.taskFindRoad(id);
    EXPECT_EQ(takeWay(), "walk 1,100 ");
    EXPECT_EQ(user.findTarget.missionId, conf.needID);

    // Reaching the goal is enough: the state is still taskAccepted, yet the road now leads to the
    // finishing NPC.
    task.progress = 1;
    EXPECT_TRUE(game.getFinishTask());
    EXPECT_EQ(takeWay(), fmt::format("walk 1,{} ", conf.finishNPC));

    game.enterBattleLayer(101);
    game.taskFindRoad(id);
    EXPECT_EQ(takeWay(), "") << "there is no town";
}

} // namespace
