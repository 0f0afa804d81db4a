// Whole fights on the shipped tables. These are a few cases of the bench's sweep, which has them all.
#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/HeroSprite.h"
#include "engine/device.h"
#include "engine/log.h"
#include "tests/support/Player.h"
#include "tools/gallery/SampleFight.h"

#include <gmock/gmock.h>

// The three jobs are numbered 1 to 3, and each plays mission 101 in a fight of its own. The
// streamed job number tells which of them failed.
TEST(WholeFight, EveryNewHeroWinsTheFirstMissionAndIsNoMatchForALateOne) {
    // Must be open before the first fight, so that the count at the end covers the lost fight as
    // well as the three won ones.
    const LogCapture log;
    for (u32 job = 1; job <= 3; ++job) {
        const SampleHero newcomer{.job = job, .outfit = SampleHero::starting};
        const FightOutcome first = SampleFight({101, newcomer}).play();
        EXPECT_EQ(first.end, FightOutcome::won) << job;
        // Bounded on both sides: a first mission that is over in 20 seconds fails here just as one
        // of 70 does.
        EXPECT_THAT(first.seconds(), testing::AllOf(testing::Ge(25), testing::Le(60))) << job;
        EXPECT_GT(first.life, 0.4) << job;
        EXPECT_EQ(first.report.kills.at(1013), 1) << job;
    }
    EXPECT_EQ(SampleFight({207, {.outfit = SampleHero::starting}}).play().end, FightOutcome::lost);
    EXPECT_EQ(log.count("Change action error"), 0);
}

TEST(WholeFight, FromTheThirdTownOnItTakesWhatTheStoryHasPaidFor) {
    // Mission, job and level are the same in both fights. The outfit alone differs, so it is what
    // turns the win into a defeat.
    EXPECT_EQ(SampleFight({305, {.job = 1, .level = 30}}).play().end, FightOutcome::won);
    EXPECT_EQ(SampleFight({305, {.job = 1, .level = 30, .outfit = SampleHero::starting}}).play().end,
              FightOutcome::lost);
}

TEST(WholeFight, ASeedGivesTheSameFightAgain) {
    // Builds hero, plan and companion anew for each call, so two calls share nothing but what the
    // seed decides. The five results come back as one tuple to be compared at once.
    const auto fight = [](u32 seed) {
        const SampleHero hero{.job = 3, .level = 26};
        FightPlan plan{.mission = 303, .hero = hero, .seed = seed};
        plan.options.companion = hero.asFighter();
        const FightOutcome outcome = SampleFight(plan).play(1500);
        const BattleReport& report = outcome.report;
        return std::tuple(outcome.life, report.kills, report.silver, report.maxCombo, report.hitsTaken);
    };
    // Seed 8 is played between the two fights of seed 7. If a fight left something behind that
    // changed the next one, the last comparison would show it.
    const auto first = fight(7);
    // One differing value of the five is enough here, while the line below needs all five to be
    // equal.
    EXPECT_NE(fight(8), first);
    EXPECT_EQ(fight(7), first);
}

TEST(WholeFight, WhoTapsTheAttackStrikesAsOftenAsWhoHoldsItAndOnceForOneTap) {
    for (u32 job = 1; job <= 3; ++job) {
        // Without hands of its own the fight leaves the hero to the presses of the player below.
        // The calls of blows share this one fight, so each has to leave the hero at rest for the
        // next.
        SampleFight fight({.mission = 101, .hero = {.job = job}, .hands = FightPlan::none});
        Player player;
        fight.step(30); // he lands
        // In three seconds, with a tenth of a second for each press but a held one.
        const auto blows = [&](std::initializer_list<int> presses, bool held = false) {
            int count = 0;
            for (int frame = 0; frame < 180; ++frame) {
                // A press at frame 23 is repeated at 26, as a moving finger does, and let go at
                // 29. A held one skips the release and lasts until the loop is over.
                if (std::ranges::count(presses, frame)) player.press(2, "PadAttack");
                if (std::ranges::count(presses, frame - 3)) player.press(2, "PadAttack"); // the finger moves
                if (std::ranges::count(presses, frame - 6) && !held) player.release(2);
                const bool wasHitting = fight.hero().isHitting();
                fight.step();
                // Counts the frame in which hitting begins, not the frames it lasts: a blow of 20
                // frames adds one. The state has to be read before the step for that.
                count += !wasHitting && fight.hero().isHitting();
            }
            // Lifts the finger of the held case. The 60 steps after it let the last blow run out
            // uncounted, or it would spill into the next call.
            player.release(2);
            fight.step(60);
            return count;
        };
        EXPECT_EQ(blows({0}), 1) << job;
        EXPECT_EQ(blows({0, 23}), 2) << job << ", the second while a slow blow ends";
        const int held = blows({0}, true);
        // Whole numbers, rounded down: if holding gives 6 blows, 24 / 5 asks for 4 from the twelve
        // taps.
        EXPECT_GE(blows({0, 15, 30, 45, 60, 75, 90, 105, 120, 135, 150, 165}), held * 4 / 5) << job;
    }
}

TEST(WholeFight, ASkillOrARollThatIsPressedAmidBlowsFollowsTheBlow) {
    const std::pair<const char*, kRoleActionType> deeds[] = {{"PadRoll", RoleAction::roll},
                                                             {"PadSkill1", RoleAction::skillBegin}};
    // The moments are 60, 65 and 70 steps after the attack is pressed, so the second button comes
    // at different points of a blow. With three jobs and two deeds that makes 18 separate fights.
    for (u32 job = 1; job <= 3; ++job)
        for (int moment = 60; moment < 75; moment += 5)
            for (const auto& [pad, deed] : deeds) {
                SampleFight fight({.mission = 101, .hero = {.job = job}, .hands = FightPlan::none});
                const auto does = [&](kRoleActionType action, int soon) {
                    return fight.stepUntil([&] { return fight.hero().getAction() == action; }, soon);
                };
                Player player;
                fight.step(30); // he lands
                player.press(2, "PadAttack");
                fight.step(moment);
                // Finger 3 presses while finger 2 stays on the attack. The numbers keep the two
                // apart, and each release has to name its own.
                player.press(3, pad);
                EXPECT_TRUE(does(deed, 25)) << job << pad << moment;
                EXPECT_TRUE(does(RoleAction::attackHit, 90)) << "he holds on";
                player.release(3);
                player.release(2);
            }
}

TEST(WholeFight, ARollGoesWhereTheArrowPointedAndAllTheWayThoughItIsLetGo) {
    for (u32 job = 1; job <= 3; ++job)
        for (int moment = 60; moment < 75; moment += 5)
            for (const int framesOfATap : {5, 12}) {
                SampleFight fight({.mission = 101, .hero = {.job = job}, .hands = FightPlan::none});
                const HeroSprite& hero = fight.hero();
                // Asks the hero anew at each call, so it can serve both as the condition to wait
                // for and, negated, as the end of the roll.
                const auto rolls = [&] { return hero.getAction() == RoleAction::roll; };
                Player player;
                fight.hero().position.x = 600; // no wall is near
                fight.step(30);                // he lands
                player.press(2, "PadAttack");
                fight.step(moment);
                // Taken before the arrow is pressed, so any steps to the left before the roll
                // count towards the 150 as well.
                const float from = hero.position.x;
                player.press(1, "PadLeft");
                player.press(3, "PadRoll");
                fight.step(framesOfATap);
                player.release(1);
                // The start has to be awaited before the end: until the roll begins, "not rolling"
                // is already true and the next wait would stop at once.
                ASSERT_TRUE(fight.stepUntil(rolls, 25));
                ASSERT_TRUE(fight.stepUntil([&] { return !rolls(); }, 60));
                EXPECT_LT(hero.position.x, from - 150) << job << ' ' << moment << ' ' << framesOfATap;
                player.release(3);
                player.release(2);
            }
}

TEST(WholeFight, WhoHoldsTheAttackStrikesOnAlthoughHeLetsGoOfAnArrow) {
    // Two ways in which the hero comes back to himself: after a skill, and after he was knocked
    // down.
    for (const kRoleActionType ending : {RoleAction::skillEnd, RoleAction::getUp}) {
        SampleFight fight({.mission = 101, .hero = {}, .hands = FightPlan::none});
        const auto does = [&](kRoleActionType action) {
            return fight.stepUntil([&] { return fight.hero().getAction() == action; }, 180);
        };
        Player player;
        fight.step(30); // he lands
        player.press(2, "PadAttack");
        if (ending == RoleAction::getUp) fight.hero().knockBack();
        else player.press(3, "PadSkill1");
        // The arrow goes down while the skill or the fall is under way, and up at the moment the
        // ending begins. Finger 2 stays on the attack throughout.
        player.press(1, "PadRight");
        ASSERT_TRUE(does(ending));
        player.release(1);
        EXPECT_TRUE(does(RoleAction::attackHit)) << ending;
    }
}

TEST(WholeFight, NothingJumpsWhenItsCountdownIsOver) {
    const FightPlan floor{
        .mission = MissionId::towerBase + 1, .hero = {.level = 22}, .options = {BattleType::tower}};
    const FightPlan duel{.hero = {.level = 22}, .opponent = SampleHero{.level = 22}};
    for (const FightPlan& plan : {floor, duel}) {
        SampleFight fight(plan);
        // Where the visible children of the world stand, in the order of the children. Hidden ones
        // are left out.
        const auto places = [&] {
            std::vector<Point> all;
            for (const Node* node : fight.world().getChildren())
                if (node->visible) all.push_back(node->getWorldBox().origin());
            return all;
        };
        const std::vector<Point> before = places();
        ASSERT_TRUE(fight.stepUntil([&] { return fight.world().getFrameCount() == 1; }));
        // Places are matched by their position in the two lists. As i has moved on by the time it
        // is printed, the message counts from 1. Less than half a unit of movement is let pass.
        for (std::size_t i = 0; const Point now : places())
            EXPECT_LT((now - before[i++]).length(), 0.5) << plan.mission << ' ' << i;
    }
}

TEST(WholeFight, ADuelOfEqualsIsDecidedBeforeItsClock) {
    const LogCapture log;
    const FightOutcome duel =
        SampleFight({.hero = {.level = 22}, .opponent = SampleHero{.job = 1, .level = 22}}).play();
    // Either winner will do, as the two are equals. What fails is an end that names none.
    EXPECT_THAT(duel.end, testing::AnyOf(FightOutcome::won, FightOutcome::lost));
    EXPECT_EQ(log.count("Change action error"), 0);
}

TEST(WholeFight, AutoFightTurnsBackForTheUrnsThatTheHeroHasPassed) {
    constexpr u32 vault = 90002;
    SampleFight fight({.mission = vault, .hero = {.level = 20}, .hands = FightPlan::none});
    // The condition does the walking too: at each check it sends the hero forward, then looks
    // whether he is past 1700.
    ASSERT_TRUE(
        fight.stepUntil([&] { return fight.hero().goForward(), fight.hero().position.x > 1700; }, 600));
    // Switched on only now, with the urns behind him, so the win depends on his turning back. The
    // play below goes on with this same fight.
    fight.hero().setAutoFight(true);
    EXPECT_EQ(fight.play().end, FightOutcome::won);
}

TEST(WholeFight, TheTemplesWavesFollowEachOtherWithTheirOwnSheets) {
    const FightPlan plan{
        .mission = MissionId::temple, .hero = {.level = 60}, .options = {BattleType::temple}, .waves = 3};
    const FightOutcome run = SampleFight(plan).play();
    EXPECT_EQ(run.end, FightOutcome::won);
    // Kills are kept by kind, so six entries need three waves that share no kind. Waves that
    // repeated the first one's sheet would leave two.
    EXPECT_EQ(run.report.kills.size(), 6); // two kinds in each
    EXPECT_THAT(Device::messageBoxes(), testing::IsEmpty());
}
