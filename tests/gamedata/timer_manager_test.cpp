/*
 * Drives the shared TimerManager with simulated time and checks that count downs, bonus, farmland,
 * server time and activities agree on how much has passed. Stage::seconds runs frames and so lets
 * the manager tick, while Clock moves time that no frame reports. Taking the manager out of the
 * scene plays a battle, and enterTown brings it back; recordLeaveTime and calculateTime enclose a
 * stay in the background. ClockPanel registers as a delegate and keeps the calls it receives for
 * comparison.
 */
#include "TimerManager.h"
#include "engine/clock.h"
#include "tests/gamedata/SmallWorld.h"
#include "tests/support/Stage.h"

using testing::ElementsAre;

namespace {

struct ClockPanel : Node, TimerDelegate {
    ClockPanel() { TimerManager::getInstance()->addTimerDelegate(this, this); }

    Label* countDown(int seconds, const std::string& format = {}) {
        Label* const label = addChild(Label::create());
        TimerManager::getInstance()->setCountDownLabel(this, label, format, seconds);
        return label;
    }

    void updateTimer(float seconds) override { ticks.push_back(seconds); }
    void overTimer(Node*, Label* label) override {
        // Recorded before onEnd runs, because onEnd may take this panel out of the scene.
        ended.push_back(label);
        if (onEnd) onEnd();
    }

    std::vector<float> ticks;
    std::vector<Label*> ended;
    std::function<void()> onEnd;
};

} // namespace

class TownClock : public SmallWorld {
protected:
    TownClock() { enterTown(); }

    // Half a second more, so that whole seconds from here on end between two ticks.
    void enterTown() {
        stage.scene->addChild(timers);
        Stage::seconds(0.5);
    }

    void reportFarm(std::vector<villa_land_info_t> plots) {
        post("GET_VILLA_INFO_NOTE", cli_user_get_villa_info_out{.lands = std::move(plots)});
    }

    // Must stay above panel: members are initialized in the order of declaration, and panel is
    // added to stage.scene. The constructor's enterTown runs after all of them.
    Stage stage;
    TimerManager* const timers = TimerManager::getInstance();
    ClockPanel* const panel = stage.scene->addChild(new ClockPanel);
};

TEST_F(TownClock, MakesUpForABattleAndTheBackgroundDuringIt) {
    ex->serverTime = 1000;
    timers->synchTime(300, 2, 0, 50);
    reportFarm({{1, 0, 0}, {2, 7, 500}, {3, 7, 60}});
    Label* const early = panel->countDown(1);
    Label* const middle = panel->countDown(30);
    Label* const late = panel->countDown(3725, "%dh %dm %ds");
    Stage::seconds(3);
    EXPECT_THAT(panel->ended, ElementsAre(early));
    EXPECT_EQ(middle->text, "00:00:27");
    // The timer follows the nearest harvest, 60 - 3. Plot 1, with zeros for its last two values,
    // does not count as ripe.
    EXPECT_EQ(timers->getFarmlandTimer(), 57);
    EXPECT_FALSE(timers->getHasHarvest());
    // Empties the journal, so that the later check sees only news from after the battle.
    journal->take();

    timers->removeFromParent();
    Stage::seconds(2);
    Clock::advance(38);
    timers->recordLeaveTime();
    Clock::advance(60);
    timers->calculateTime();
    EXPECT_EQ(timers->getOlineBonusTimer(), 297) << "nothing moves before the town is back";

    Director::timeScale = 2;
    enterTown();
    // The absence lasted 2 + 38 + 60 = 100 seconds, but the bonus moves by 95: an absence counts
    // five seconds less there. The panel is told the full 100.
    EXPECT_EQ(timers->getOlineBonusTimer(), 297 - 95);
    EXPECT_EQ(timers->getDoubleExpTimer(), 0);
    EXPECT_TRUE(timers->getHasHarvest());
    Stage::seconds(2);
    expectNews("HAS_DAILY_NOTE");
    // The ticks add up to 104, which is also how far serverTime has moved. The last one is still 1
    // although the game runs at double speed.
    EXPECT_THAT(panel->ticks, ElementsAre(1, 1, 1, 100, 1));
    EXPECT_EQ(ex->serverTime, 1104u);
    EXPECT_THAT(panel->ended, ElementsAre(early, middle));
    EXPECT_EQ(late->text, "1h 0m 20s");
}

TEST_F(TownClock, CountsASlowFrameAndTheWholeMachinesSleepInFull) {
    // What a frame's work has taken is in the next one's time step.
    const auto workHard = [] {
        // One second of the first frame's own and two of work that show up in the second frame's
        // step make three.
        Director::frame(1, [] { Clock::advance(2); });
        Director::frame(2);
    };
    // The calendar time at which the elapsed time was zero. Moving it forward by 60 looks like a
    // sleep of a minute, and setting it back to start like a corrected calendar.
    const i64 start = Clock::now() - i64(Clock::elapsed());
    const struct {
        std::function<void()> pass;
        int seconds;
        const char* text;
    } cases[] = {{workHard, 3, "00:01:35"},
                 {[=] { Clock::stopAt(start + 60); }, 60, "00:00:38"}, // and no frame knows of it
                 {[=] { Clock::stopAt(start); }, 0, "00:01:38"}};      // the calendar was put back
    Label* const brief = panel->countDown(30);
    for (const auto& [pass, seconds, text] : cases) {
        // Each round starts from the same values, so the cases do not add up. Only brief runs
        // through them all and has to end once.
        ex->serverTime = 1000;
        timers->synchTime(300, 2, 0, 0);
        reportFarm({{1, 7, 200}});
        const Label* const label = panel->countDown(100);
        pass();
        Stage::seconds(2);
        EXPECT_EQ(ex->serverTime, 1002u + seconds);
        EXPECT_EQ(timers->getOlineBonusTimer(), 298 - seconds);
        EXPECT_EQ(timers->getFarmlandTimer(), 198 - seconds);
        EXPECT_EQ(label->text, text);
    }
    EXPECT_THAT(panel->ended, ElementsAre(brief));
}

TEST_F(TownClock, ASleepCountsOnceWhateverComesBeforeTheNextTick) {
    const i64 start = Clock::now() - i64(Clock::elapsed());
    timers->synchTime(300, 2, 0, 0);
    Clock::stopAt(start + 100);
    timers->removeFromParent(); // he leaves the town as soon as the machine wakes
    enterTown();
    // Of the 100 seconds slept 95 count, once, even though waking and leaving the town could each
    // claim them.
    EXPECT_EQ(timers->getOlineBonusTimer(), 205);

    Clock::stopAt(start + 200);
    timers->synchTime(300, 2, 0, 0); // it is another day, or the line was lost
    Stage::seconds(1);
    // The sleep lies before the new values from synchTime and must not be taken off them; only the
    // one tick is.
    EXPECT_EQ(timers->getOlineBonusTimer(), 299);
}

TEST_F(TownClock, TimeThatTheServerToldDuringABattleDoesNotCountTwice) {
    ex->serverTime = 1000;
    ex->activityFlag = 1;
    timers->setActivityTime(1250);
    timers->removeFromParent();
    Clock::advance(180);
    timers->synchServerTime(1180);
    Clock::advance(20);

    enterTown();
    Stage::seconds(1);
    // 1180 from the server plus the 20 seconds after it and one tick. Adding the whole absence
    // again would give 1381, past the activity's end at 1250.
    EXPECT_NEAR(ex->serverTime, 1201, 1);
    EXPECT_EQ(ex->activityFlag, 1);
    EXPECT_THAT(panel->ticks, ElementsAre(200));
}

TEST_F(TownClock, ALoginDuringAnAbsenceStartsItAnew) {
    timers->recordLeaveTime();
    Clock::advance(500);
    timers->synchTime(300, 2, 0, 0);
    Clock::advance(20);
    timers->calculateTime();
    // The 500 seconds before the login are void. Of the 20 after it 15 count.
    EXPECT_EQ(timers->getOlineBonusTimer(), 285);
}

TEST_F(TownClock, AnnouncesTheHarvestAndTheEndOfAnActivityOnce) {
    player->userId = 77;
    timers->synchFarmlandTime();
    reportFarm({{1, 7, 0}});
    EXPECT_TRUE(timers->getHasHarvest());
    reportFarm({{1, 7, 3}});
    expectNews("ask villa 77", "HAS_DAILY_NOTE", "HAS_DAILY_NOTE");

    Stage::seconds(1);
    EXPECT_FALSE(timers->getHasHarvest());
    Stage::seconds(3);
    EXPECT_TRUE(timers->getHasHarvest());
    expectNews("HAS_DAILY_NOTE");

    ex->activityFlag = 1;
    timers->setActivityTime(int(ex->serverTime) + 2);
    Stage::seconds(1);
    EXPECT_EQ(ex->activityFlag, 1);
    Stage::seconds(2);
    EXPECT_EQ(ex->activityFlag, 0);
    expectNews("HAS_DAILY_NOTE");
}

TEST_F(TownClock, AFinishedCountDownCanBeWoundUpAgainUnlessItRemovesItself) {
    const Ref<TimerNode> entry = TimerNode::create();
    entry->setTimerParent(panel);
    entry->setTimerLabel(panel->addChild(Label::create()));
    entry->setTimerFormat("%02d:%02d");
    entry->setTimerFormatType(kTimeMinutesSeconds);
    timers->setTimerNode(entry);
    Stage::seconds(1);

    entry->setTimerCount(3726);
    Stage::seconds(1);
    // 3725 seconds are 62 minutes and 5 seconds; this format drops the full hour.
    EXPECT_EQ(entry->getTimerLabel()->text, "02:05");

    entry->setTimerCount(0);
    entry->setRemoveSelf(true);
    Stage::seconds(2);
    entry->setTimerCount(9);
    Stage::seconds(1);
    // Still 9 after a second: the entry has left the manager and is kept alive only by the Ref
    // here.
    EXPECT_EQ(entry->getTimerCount(), 9);
    EXPECT_EQ(panel->ended.size(), 1u);
}

TEST_F(TownClock, APanelThatClosesIsLeftAlone) {
    ClockPanel* const closing = stage.scene->addChild(new ClockPanel);
    closing->countDown(0);
    closing->countDown(0);
    panel->countDown(0);
    panel->setRun(false);
    // Counted outside the panel, since closing is not touched again once it has left the scene.
    // Its second count down ends in the same tick and must not call it.
    int ends = 0;
    closing->onEnd = [&] {
        ++ends;
        closing->removeFromParent();
    };

    Stage::seconds(3);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(panel->ended.size(), 1u);
    // setRun(false) stops the ticks but not the end of a count down, which the panel was still
    // told.
    EXPECT_THAT(panel->ticks, ElementsAre());
}
