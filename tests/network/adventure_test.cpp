// Battles, sweeps and tasks.
#include "Network/BattleReport.h"
#include "Network/Messages/Battle.h"
#include "Network/Messages/Mission.h"
#include "Network/Messages/Raid.h"
#include "Network/Messages/Task.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/ActiveDegree.h"
#include "tests/network/ConnectedPlayer.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Key;

using Battles = ConnectedPlayer;

// Both results are out before the first reply comes, and a reply gives the kind but not the
// mission. The game has to remember what it sent and settle in that order: first 103 with 50
// silver, then 30101 with 7 more, which makes 57.
TEST_F(Battles, TwoResultsUnderWayAreEachSettledAsTheirOwn) {
    online.battleOverToOnline({.missionId = 103,
                               .result = BattleReport::won,
                               .kills = {{1032, 1}, {1031, 6}},
                               .pickedItems = {{ItemId::silver, 50}, {10001, 1}}});
    online.battleOverToOnline({.missionId = 30101, .pickedItems = {{ItemId::silver, 7}}});
    const cli_user_battle_over_in sent = server.expect(Cmd::battleOver);
    // The kills go out sorted by monster id, whatever order they were reported in.
    EXPECT_EQ(sent.kills, (List<kill_monster_info_t>{{1031, 6}, {1032, 1}}));
    EXPECT_EQ(sent.picked_items, (List<item_unit_t>{{0, 50}, {10001, 1}}));

    arrives(Cmd::battleOver, {.mission_kind = 1, .outcome = 1, .stars = 1});
    EXPECT_EQ(ex.getMaxMission(), 103);
    EXPECT_EQ(user.getyxb(), 50);
    arrives(Cmd::battleOver, {.mission_kind = 6, .outcome = 1, .stars = 1});
    EXPECT_EQ(ex.getMaxHardMission(), 30101);
    EXPECT_EQ(user.getyxb(), 57);
}

// A normal mission (kind 1) needs outcome 1 and a pass, so 105 without a pass moves nothing. The
// elite 10103 (kind 2) moves on outcome 1 even without one, but not on outcome 2. Kind 4 has no
// furthest mission here. Normal mission 101 lies behind 103 and moves nothing, but its pass makes
// the stored stars of chapter 1 out of date, so they are dropped.
TEST_F(Battles, OnlyAPassBeyondTheFurthestMovesItOn) {
    struct Case {
        u32 mission, kind, outcome, pass;
        std::array<i32, 3> furthest;
        bool keepsStars;
    };
    const Case cases[] = {
        {105, 1, 1, 0, {103, 10102, 30102}, true},
        {101, 1, 1, 1, {103, 10102, 30102}, false},
        {10103, 2, 2, 1, {103, 10102, 30102}, true},
        {10103, 2, 1, 0, {103, 10103, 30102}, true},
        {30103, 6, 1, 1, {103, 10102, 30103}, true},
        {20005, 4, 1, 1, {103, 10102, 30102}, true},
    };
    for (const Case& battle : cases) {
        SCOPED_TRACE(battle.mission);
        // Puts the three furthest missions back, so that no case builds on the one before.
        arrives(Cmd::getMaxMissions, {{103, 10102, 30102}});
        ex.normalStars[1] = {3, 21};
        online.battleOverToOnline({.missionId = battle.mission});
        arrives(Cmd::battleOver, {battle.kind, battle.outcome, battle.pass});
        EXPECT_EQ((std::array{ex.getMaxMission(), ex.getMaxEliteMission(), ex.getMaxHardMission()}),
                  battle.furthest);
        EXPECT_EQ(ex.normalStars.contains(1), battle.keepsStars);
    }
}

// Both replies are empty and alike, so the mark has to come from the command they answer.
TEST_F(Battles, OnlyTheCommandTellsHardMissionsFromNormalOnes) {
    const auto lists = Payloads<cli_user_get_mission_out>::of("GETMISSIONCOMPLETE_NOTE");
    arrives(Cmd::getHardMissions);
    arrives(Cmd::getMissions);
    EXPECT_TRUE(lists->values.at(0)->is_hard);
    EXPECT_FALSE(lists->values.at(1)->is_hard);
}

// One raid of two fights brings 100 and 30 silver and 50 experience, so both raids together bring
// 260 and 100. The two wins of 103 raise the task and the day's counter to 2. Those of 10103 pay
// the same but add to neither, which is why the loop expects 2 both times.
TEST_F(Battles, ARaidPaysItsFightsAndCountsThemForTheDay) {
    constexpr u16 campPatrol = 1; // asks for wins of mission 103
    ex.wantedTasks[campPatrol] = {.task_id = campPatrol, .goal = 5, .state = wantedAccepted};
    const List<auto_battle_t> fights = {{.prizes = {{0, 100}, {1, 50}}}, {.extra_items = {{0, 30}}}};

    for (const u32 mission : {103, 10103}) {
        online.userStartAutoBattle(mission, 2, 0);
        arrives(Cmd::startRaid, {.fights = fights});
        EXPECT_THAT(sentCommands(), ElementsAre(Cmd::startRaid, Cmd::getTasks, Cmd::getAttributes));
        EXPECT_EQ(ex.wantedTasks[campPatrol].progress, 2);
        EXPECT_EQ(ex.activityCounters[ActiveDegree::mission - 1], 2);
    }
    EXPECT_EQ(user.getyxb(), 260);
    EXPECT_EQ(user.hero->getExp(), 100);

    // The sweep of two fights takes 10 of the 12 energy.
    user.setEnery(12);
    arrives(Cmd::sweepBosses, {.fights = fights});
    EXPECT_EQ(user.getEnery(), 2);
}

// A lost battle does not count and a won one counts once, even if its reply comes twice. A raid
// counts all its rounds at the start: 1 and 5 make 6. Stopping takes back the rounds not fought: 3
// are left, so 3 remain. The second stop has nothing more to take back.
TEST_F(Battles, ATreasureIsVisitedByEachVictoryAndByEachRoundThatIsNotStopped) {
    constexpr u32 vault = 90002;
    const auto report = [&](u32 outcome) {
        online.battleOverToOnline({.missionId = vault});
        arrives(Cmd::battleOver, {.mission_kind = 7, .outcome = outcome});
    };
    report(0);
    EXPECT_EQ(ex.getTreasureVisits(vault), 0);
    report(1);
    arrives(Cmd::battleOver, {.mission_kind = 7, .outcome = 1}); // once more, unasked
    EXPECT_EQ(ex.getTreasureVisits(vault), 1);

    online.userStartAutoBattle(vault, 5, 0);
    arrives(Cmd::startRaid, {.state = 1});
    EXPECT_EQ(ex.getTreasureVisits(vault), 6);
    // The reply to a stop carries no number, so the game has to know from here how many rounds are
    // left.
    arrives(Cmd::getRaidRounds, {.mission_id = vault, .fights_left = 3});
    for (int stop = 0; stop < 2; ++stop) arrives(Cmd::stopRaid);
    EXPECT_EQ(ex.getTreasureVisits(vault), 3);

    // The visits are kept for each player, so another id on the same device starts from 0.
    user.userId = other;
    EXPECT_EQ(ex.getTreasureVisits(vault), 0);
}

// The story's task 1 is to visit somebody, 2 and 3 are battles, and 3 needs level 2. All begin in town 1.
class Tasks : public ConnectedPlayer {
protected:
    // The hook records the task that the game would lead the hero to, in place of the walk. A test
    // reads from walks whether and where he set out.
    Tasks() {
        user.setCurCommunityID(1, UserData::inTown);
        hooks.taskFindRoad = [this](int task) { walks.push_back(task); };
    }

    // The goal is 1, so a progress of 1 already meets the task.
    static task_info_t task(u32 id, u8 state, u8 progress = 0) { return {id, 1, state, progress, 1}; }

    // The game first has to hold the task as accepted and met; the reply to the handing in comes
    // after that.
    void handIn(u32 id, List<item_unit_t> rewards = {}) {
        arrives(Cmd::getTasks, {{task(id, taskAccepted, 1)}});
        arrives(Cmd::finishTask, {.task_id = id, .rewards = std::move(rewards)});
    }

    std::vector<int> walks;
};

TEST_F(Tasks, ProgressIsMergedAndAMetTaskIsAnnounced) {
    const Ref<Heard> heard = Heard::of({"RAIDTASK_COMPLETELNOTE"});
    arrives(Cmd::setTask, {{task(1, taskAccepted)}});
    EXPECT_EQ(ex.getCurTask(), 1);

    // The server's older state for task 1 is refused together with its progress, which stays 0,
    // and logged once. Task 2 in the same message is still taken.
    arrives(Cmd::setTask, {{task(1, taskOffered, 1), task(2, taskOffered)}}); // accepted stays accepted
    EXPECT_EQ(ex.tasks.at(1), task(1, taskAccepted));
    EXPECT_EQ(log.count("task_state error"), 1);
    EXPECT_THAT(walks, IsEmpty());

    // Meeting the visit sends the hero on his way but raises no note; that is kept for a battle,
    // as with task 2 below.
    arrives(Cmd::setTask, {{task(1, taskAccepted, 1)}});
    EXPECT_THAT(walks, ElementsAre(1));
    EXPECT_THAT(heard->take(), IsEmpty());

    ex.setCurTask(2);
    // The goal of 9 is not taken over. The task keeps the goal of 1 that the game knows, so a
    // progress of 1 meets it.
    arrives(Cmd::setTask, {{{.task_id = 2, .state = taskAccepted, .progress = 1, .goal = 9}}});
    EXPECT_EQ(ex.tasks.at(2), task(2, taskAccepted, 1));
    EXPECT_EQ(heard->take().size(), 1);
}

// At level 1 the story stops after task 2, with no task held and -1 as the current one. The second
// time the reward is entered before the next task is looked for, so the 300 experience lift the
// hero to level 2 in time.
TEST_F(Tasks, TheNextOfTheStoryIsOfferedOnceTheHeroHasItsLevel) {
    const auto handedIn = Payloads<int>::of("POST_TASK_DATA_TUTORIAL");
    handIn(2);
    EXPECT_THAT(ex.tasks, IsEmpty());
    EXPECT_EQ(ex.getCurTask(), -1);
    EXPECT_THAT(walks, IsEmpty());

    handIn(2, {{ItemId::heroExp, 300}}); // the reward itself brings it
    EXPECT_EQ(ex.tasks.at(3), task(3, taskOffered));
    EXPECT_EQ(ex.getCurTask(), 3);
    EXPECT_THAT(walks, ElementsAre(3));

    // Task 701 is not of the story, so the last main task stays 2, though its handing in is
    // announced like the others.
    handIn(701);
    EXPECT_EQ(ex.lastMainTask, 2);
    EXPECT_THAT(handedIn->values, ElementsAre(2, 2, 701));
}

TEST_F(Tasks, TheHeroWalksOnUnlessSomethingElseHoldsThePlayer) {
    const auto walksOnAfter = [&](u32 finished) {
        arrives(Cmd::getTasks, {{task(finished, taskAccepted, 1), task(2, taskOffered)}});
        arrives(Cmd::finishTask, {.task_id = finished});
        // Empties walks while reading it, so that each call sees its own walk alone.
        return !std::exchange(walks, {}).empty();
    };
    constexpr u32 withLesson = 1, withoutLesson = 701;
    EXPECT_TRUE(walksOnAfter(withoutLesson));

    // From here on a tutorial is running. It holds the hero back after task 701 but not after task
    // 1.
    hooks.getTutorialStatus = [] { return 1; };
    EXPECT_FALSE(walksOnAfter(withoutLesson));
    EXPECT_TRUE(walksOnAfter(withLesson));

    // The offered task begins in town 1, so from town 2 he does not set out.
    user.setCurCommunityID(2, UserData::inTown);
    EXPECT_FALSE(walksOnAfter(withLesson));

    user.setCurCommunityID(1, UserData::inTown);
    // While the level-up award is shown the walk is not dropped but noted for later.
    hooks.getHaveShowLvupAward = [] { return true; };
    EXPECT_FALSE(walksOnAfter(withLesson));
    EXPECT_TRUE(ex.walkDeferred);
}

// The reward is paid all the same, and the task that is held stays as it was. The request for the
// list then brings both sides together again.
TEST_F(Tasks, HandingInOneThatTheGameDoesNotHoldFetchesTheList) {
    arrives(Cmd::getTasks, {{task(701, taskAccepted)}});
    arrives(Cmd::finishTask, {.task_id = 1, .rewards = {{ItemId::silver, 10}}});
    EXPECT_THAT(ex.tasks, ElementsAre(Key(701)));
    EXPECT_EQ(ex.getCurTask(), 701);
    EXPECT_EQ(user.getyxb(), 10);
    EXPECT_THAT(sentCommands(), ElementsAre(Cmd::getTasks));
}

// Rushing lifts the progress from 0 to its goal of 2 and upgrading raises the fourth value from 1
// to 5. The costs come to 20 of each currency: gold goes from 50 to 30, and silver from 50 to 1030
// with the reward of 1000. One of the 3 accepts is gone at the end.
TEST_F(Tasks, AWantedTaskIsRaisedFinishedAndHandedIn) {
    user.setGold(50);
    user.setyxb(50);
    arrives(Cmd::getWantedTasks,
            {.accepts_left = 3, .tasks = {{{1, 0, 2, 1, wantedAccepted}, {2}, {3}, {4}}}});
    arrives(Cmd::upgradeWantedTask, {1, 10, 20});
    // No task 99 is held, and the reply must not create one.
    arrives(Cmd::upgradeWantedTask, {99, 10, 20});
    arrives(Cmd::rushWantedTask, {1, 10, 20});
    arrives(Cmd::finishWantedTask, {1, {{ItemId::silver, 1000}}});
    EXPECT_THAT(ex.wantedTasks, ElementsAre(Key(1), Key(2), Key(3), Key(4)));
    EXPECT_EQ(ex.wantedTasks.at(1), (award_task_info_t{1, 2, 2, 5, wantedHandedIn}));
    EXPECT_EQ(ex.wantedAcceptsLeft, 2);
    EXPECT_EQ(user.getGold(), 30);
    EXPECT_EQ(user.getyxb(), 1030);
}

// The reply carries no equipment; the game enters it by itself when the request had auto_equip
// set, which is so for sub step 1 alone. Six pieces join the one already worn, and the weapon in
// slot 1 is not replaced.
TEST_F(Tasks, OneStepOfTheTutorialFillsTheEmptySlots) {
    constexpr u32 step = 0x6000F;
    user.hero->addEquipItem({2001, 40002});
    hooks.getServerStepValue = [](u32) { return step; };

    for (const u16 subStep : {2, 1}) {
        hooks.getCurSubStep = [=] { return subStep; };
        online.userSetGuideStep(step, 0, subStep, 3, {});
        const cli_user_set_guide_step_in sent = server.expect(Cmd::setGuideStep);
        // The number of sub steps stands in the upper half and the present one in the lower, as in
        // 0x30002.
        EXPECT_EQ(sent.sub_steps, 0x30000 + subStep);
        EXPECT_EQ(sent.auto_equip, subStep == 1);
        arrives(Cmd::setGuideStep);
        EXPECT_EQ(user.hero->equipment.size(), sent.auto_equip ? 7 : 1);
    }
    EXPECT_EQ(user.hero->equipment.at(1).item_id, 40002);
    // The key is made of the hero's role and the slot: 2 and 8 give 2008, as 2 and 1 gave 2001
    // above.
    EXPECT_EQ(user.hero->equipment.at(8), (package_equipment_t{2008, 40301, 1}));
}
