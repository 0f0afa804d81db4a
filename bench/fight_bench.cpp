// Real fights without a window: how fast they run, and whether the tables are in balance. After a change to a
// fighter's numbers or to a behaviour tree, read the table that this prints:
//
//     build/bin/bench --benchmark_filter=balance
#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/Missiles.h"
#include "BattleScene/MonsterSprite.h"
#include "BattleScene/UnitContainer.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TutorialConfig.h"
#include "UserDataEx.h"
#include "bench/Bounds.h"
#include "engine/director.h"
#include "tools/gallery/SampleFight.h"
#include "tools/gallery/SamplePlayer.h"

#include <fmt/format.h>

namespace {

// The friend is the hero's equal.
FightPlan withFriend(u32 mission, const SampleHero& hero) {
    FightPlan plan{.mission = mission, .hero = hero};
    plan.options.companion = hero.asFighter();
    return plan;
}

// Speed

// Mission after mission, until so many frames have been fought.
void fiveMinutesOfFighting(benchmark::State& state) {
    double spent = 0;
    for (auto _ : state) {
        // At 60 frames a second, 18,000 frames are five minutes. The fights go round missions 301
        // to 307 until these are used up.
        for (int frames = 18'000, fought = 0; frames > 0; ++fought) {
            SampleFight fight({.mission = u32(301 + fought % 7), .hero = {.level = 32}});
            // Only the playing is timed, not the building of the fight. play() is given what is
            // left of the frames, and those it reports as fought are taken off.
            spent += secondsFor([&] { frames -= fight.play(frames).frames; });
        }
    }
    // Two seconds for the five minutes make a ratio of 1; a run of 1.5 s reports 0.75.
    reportRatio(state, spent / double(state.iterations()) / 2, 1);
    Director::shutDown();
}

// A hero, his follower and a friend among eight foes, half of whom shoot. Nobody dies of it.
void frameOfTheBusiestFight(benchmark::State& state) {
    const SampleHero hero{.level = 26};
    SampleFight fight(withFriend(303, hero));
    BattleMapUnits& world = fight.world();
    for (u32 i = 0; i < 8; ++i) {
        // Rows 3031 and 3032 take turns, four foes of each, placed from x = 100 to x = 800.
        const MonsterUnitConf& row = *GameData::getMonsterConf(3031 + i % 2);
        MonsterSprite* const foe = MonsterSprite::create(world, row, row);
        foe->setCenterPosition({100.f + 100 * i, 170});
        world.addMonster(*foe, BattleMapUnits::monsterZ);
    }
    // Visits the whole scene without a window, so that a presented frame also pays for the walk
    // through its nodes.
    Director::setPresenter([](Scene* scene) {
        Canvas canvas(nullptr, Rect::of(Director::designSize()), 1);
        scene->visit(canvas);
    });
    // Everyone is healed before each step, so the last frame measured is as crowded as the first.
    measureWithin(state, 0.002, [&] {
        for (const auto& side : {world.ownUnits().all(), world.monsters().all()})
            for (BattleUnitSprite* unit : side) unit->setHp(unit->getMaxHp());
        fight.step();
    });
    // The presenter is set on the Director itself and would otherwise outlast this benchmark.
    Director::setPresenter({});
    Director::shutDown();
}

// Balance

constexpr u32 jobs = 3, seeds = 3;
constexpr double longestStandstill = 10; // seconds

// Watches for those who stand about with a foe at arm's length, and for a fight in which no blow lands. And
// for the hero's place: at the picture's sides he stands under the buttons.
class Onlooker {
public:
    // Must be called once for each frame, since all its counters are in frames.
    void watch(const BattleMapUnits& world) {
        const HeroSprite& hero = *world.getHero();
        i64 hurt = hero.getHurtHp();
        bool anyFoe = false;
        for (const AiUnitSprite* foe : world.monsters().all()) {
            hurt += foe->getHurtHp();
            const u32 type = foe->getUnitType();
            // The dead and thieves are not expected to fight, so they neither stand idle nor keep
            // the fight going. The harm done to them has been added above all the same.
            if (!foe->isAlive() || type == UnitType::thief) continue;
            anyFoe = true;
            const bool isNear = std::abs(foe->position.x - hero.position.x) < foe->getAttackDistance();
            // Each foe has a streak of his own, which ends as soon as he does anything but stand
            // or the hero is out of his reach.
            count(idle[foe], isNear && foe->getAction() == RoleAction::stand && !UnitType::hitsToBreak(type));
        }
        // The exchange stores this frame's total and answers the previous one. If the two are
        // equal, nobody was hurt in between; this counts only while there is a foe to fight.
        count(withoutBlow, std::exchange(lastHurt, hurt) == hurt && anyFoe);

        const float place = hero.getScreenPosition().x / Global::_screen_width;
        // Frames without a foe are left out of both counts, so walking on between groups does not
        // change the share.
        fought += anyFoe;
        centred += anyFoe && place >= 0.25f && place <= 0.75f;
    }

    double secondsStood() const { return longest / 60.0; }

    int fought = 0, centred = 0; // frames

private:
    // Lengthens a streak or sets it back to 0, and keeps the longest of either kind. A streak of
    // 600 frames is 10 s, which already fails, since the limit must not be reached.
    void count(int& frames, bool goesOn) { longest = std::max(longest, frames = goesOn ? frames + 1 : 0); }

    std::map<const AiUnitSprite*, int> idle;
    i64 lastHurt = 0;
    int withoutBlow = 0, longest = 0;
};

Onlooker watchToTheEnd(SampleFight& fight) {
    Onlooker onlooker;
    // The comma makes the onlooker look first, each time the condition is asked, and then answers
    // whether to stop.
    fight.stepUntil([&] { return onlooker.watch(fight.world()), fight.hasEnded(); });
    return onlooker;
}

// One fight, by every kind of hero with every seed.
struct Trial {
    // Takes the plan by value, because each run writes its own jobs and seed into it. Whatever job
    // or seed the caller chose is therefore replaced.
    explicit Trial(FightPlan plan) {
        for (u32 run = 0; run < jobs * seeds; ++run) {
            // Nine runs with seeds 1 to 9. The hero's job changes with each run and the opponent's
            // after every third, so a duel goes through all nine pairings: run 5 is hero 3 with
            // seed 6 against opponent 2.
            plan.hero.job = 1 + run % jobs;
            plan.seed = 1 + run;
            if (plan.opponent) plan.opponent->job = 1 + run / jobs % jobs;

            SampleFight fight(plan);
            const Onlooker onlooker = watchToTheEnd(fight);
            stood = std::max(stood, onlooker.secondsStood());
            fought += onlooker.fought;
            centred += onlooker.centred;
            // The fight has been watched to its end already; play(0) is called for the outcome,
            // not to fight on.
            const FightOutcome outcome = fight.play(0);

            // A fight may end as neither won nor lost, so wins and losses need not add up to nine.
            wins += outcome.end == FightOutcome::won;
            losses += outcome.end == FightOutcome::lost;
            shortest = std::min(shortest, outcome.seconds());
            longest = std::max(longest, outcome.seconds());
            leastLife = std::min(leastLife, outcome.life);
            mostLife = std::max(mostLife, outcome.life);

            // Only battles against a great boss go on to measure harm. For others leastHarm and
            // mostHarm keep their starting values of 1 and 0.
            if (!isBossBattle(plan.options.type)) continue;
            const double harm =
                double(fight.world().getBossHurHp()) / double(UserDataEx::shareInstance()->bossUnit.maxHP);
            leastHarm = std::min(leastHarm, harm);
            mostHarm = std::max(mostHarm, harm);
        }
    }

    // All nine fights must be won, and the limits hold for the quickest and the slowest, not for
    // an average: with (25, 60), a single win after 61 s fails.
    bool isWon(double from = 0, double to = 600) const {
        return wins == jobs * seeds && shortest >= from && longest <= to;
    }
    // Not one win in nine; a fight that ended undecided does not spoil this.
    bool isLost() const { return wins == 0; }
    // The 1 avoids a division by zero when no frame had a foe in it.
    double shareCentred() const { return double(centred) / std::max(fought, 1); }

    u32 wins = 0, losses = 0;
    // The least values start high and the most values low, so that the first fight replaces them.
    // Since shortest starts at 600, it cannot report more than that.
    double shortest = 600, longest = 0, leastLife = 1, mostLife = 0, stood = 0;
    double leastHarm = 1, mostHarm = 0; // as shares of a great boss's life

private:
    int fought = 0, centred = 0;
};

// He walks up to the boss and never lets go of the attack button.
bool bossLandsABlow(u32 mission, SampleHero hero) {
    // No follower, so that the boss has only the hero to deal with. The hero is a copy, and the
    // caller's keeps his.
    hero.follower = false;
    SampleFight fight({.mission = mission, .hero = hero});
    // Looked up anew at each use, because it answers null when no living boss is there, be it
    // before he appears or after he has died.
    const auto boss = [&] { return fight.world().monsters().getLivingOfType(UnitType::boss); };
    const auto keepAlive = [&] { fight.hero().setHp(fight.hero().getMaxHp()); };
    const auto hasMetHim = [&] { return boss() && boss()->getHurtHp() > 0; };
    // First the hero finds his own way, healed each time the condition is asked, until he has hurt
    // the boss. If the fight ends before that or the boss is gone, the answer is no.
    if (!fight.stepUntil([&] { return keepAlive(), hasMetHim() || fight.hasEnded(); }) || !boss())
        return false;

    // From here on he only holds the attack. Auto-fight goes off first, so that it does not steer
    // him any more.
    fight.hero().setAutoFight(false);
    fight.hero().attackHeld = true;
    fight.hero().attackBegin();
    fight.stepUntil([&] { return keepAlive(), !boss() || boss()->getDamage() > 0 || fight.hasEnded(); });
    // The boss must still be alive here: one who has died by now counts as never having hit.
    return boss() && boss()->getDamage() > 0;
}

// Prints the table's head when it is made and a row for each fight added, and counts the rows that
// fail.
class Sweep {
public:
    Sweep() { fmt::print("{:<28} level  won lost   seconds    life %  standstill  centred\n", "fight"); }

    // A plain function pointer, so the lambdas passed as isFair cannot capture anything; their
    // bounds have to be written into them.
    void add(const std::string& name, const FightPlan& plan, bool (*isFair)(const Trial&)) {
        const Trial trial(plan);
        // Two separate demands: the result is what the caller expects, and nobody stood about for
        // 10 s or more. A balanced result does not excuse a standstill.
        const bool holds = isFair(trial) && trial.stood < longestStandstill;
        faults += !holds;
        fmt::print("{:<28} {:5} {:4} {:4} {:4.0f} -{:4.0f} {:4.0f} -{:4.0f} {:9.1f} s {:6.0f} % {}\n",
                   name,
                   plan.hero.level,
                   trial.wins,
                   trial.losses,
                   trial.shortest,
                   trial.longest,
                   100 * trial.leastLife,
                   100 * trial.mostLife,
                   trial.stood,
                   100 * trial.shareCentred(),
                   holds ? "" : "OUT OF BALANCE");
    }

    int faults = 0;
};

u32 levelThatOpens(Function::Id function) {
    // Stays 1 if the lookup does not write a level.
    int level = 1;
    GameData::pTutorialConfig->getTutorialConfByFuncID(function, &level);
    return u32(level);
}

u32 levelOfFoes(u32 mission) {
    // Goes by the level of the mission's boss, not by the level at which a player may enter. The
    // mission and its boss must be in the tables, as neither pointer is checked.
    return GameData::getMonsterConf(u32(GameData::getBattleMission(mission)->bossID))->level;
}

void sweepStory(Sweep& sweep, u32 town) {
    if (town == 1) {
        const SampleHero newcomer{.outfit = SampleHero::starting};
        sweep.add("101, a new hero", {101, newcomer}, [](const Trial& t) {
            return t.isWon(25, 60) && t.leastLife > 0.4;
        });
        sweep.add("207, a new hero", {207, newcomer}, [](const Trial& t) { return t.isLost(); });
    }
    for (const u32 id : GameData::pBattleMissionConf->getGroup(town)) {
        // A hero arrives at the lowest level that may enter. Mission 101 is left out of the next
        // sweep because it has bounds of its own above.
        const u32 level = u32(GameData::getBattleMission(id)->enterLevel);
        if (id != 101)
            sweep.add(
                std::to_string(id), {id, {.level = level}}, [](const Trial& t) { return t.isWon(35, 120); });
        // From the third town on, level alone must not be enough: all nine fights in starting gear
        // have to be lost.
        if (town >= 3) {
            sweep.add(fmt::format("{}, in starting gear", id),
                      {id, {.level = level, .outfit = SampleHero::starting}},
                      [](const Trial& t) { return t.isLost(); });
        }
        for (u32 job = 1; job <= jobs; ++job) {
            // This check has no row in the table, so it prints a line of its own and adds to the
            // faults directly.
            if (bossLandsABlow(id, {job, level})) continue;
            fmt::print("The boss of {} never hits hero {}, who only holds the attack button\n", id, job);
            ++sweep.faults;
        }
    }
    for (const auto& [id, mission] : GameData::pBattleMissionConf->getMissionMap()) {
        const bool isElite = mission.missionType == MissionKind::elite;
        // The map holds the missions of every town, so others are passed over here, as is any kind
        // but elite and hard. The comparison is the one that is correct for mixed signs.
        if (std::cmp_not_equal(mission.communityID, town) ||
            !(isElite || mission.missionType == MissionKind::hard))
            continue;
        sweep.add(fmt::format("{} {}, trained", isElite ? "elite" : "hard", id),
                  {id, {.level = levelOfFoes(id), .outfit = SampleHero::trained}},
                  [](const Trial& t) { return t.isWon(); });
    }
}

// What opens beside the story, at the level at which it does.
void sweepTheRest(Sweep& sweep) {
    using namespace Function;
    const auto isWon = [](const Trial& t) { return t.isWon(); };
    // All nine lost, the slowest in less than 30 s.
    const auto isOverSoon = [](const Trial& t) { return t.isLost() && t.longest < 30; };
    const auto at = [](Function::Id function) { return SampleHero{.level = levelThatOpens(function)}; };

    for (u32 floor : {1, 2, 3}) {
        sweep.add(
            fmt::format("tower, floor {}", floor),
            {.mission = MissionId::towerBase + floor, .hero = at(tower), .options = {BattleType::tower}},
            isWon);
    }
    // Every tenth floor, by a trained hero of its boss's level. One win in nine is enough, so a
    // floor may be too hard for some jobs but not for all.
    for (u32 floor = 10; floor <= 150; floor += 10) {
        const u32 id = MissionId::towerBase + floor;
        const SampleHero hero{.level = levelOfFoes(id), .outfit = SampleHero::trained};
        sweep.add(fmt::format("floor {}, trained", floor),
                  {.mission = id, .hero = hero, .options = {BattleType::tower}},
                  [](const Trial& t) { return t.wins > 0; });
    }
    sweep.add("floor 148, a new hero",
              {.mission = MissionId::towerBase + 148,
               .hero = {.outfit = SampleHero::starting},
               .options = {BattleType::tower}},
              isOverSoon);
    for (u32 id : {90002, 90003, 90004})
        sweep.add(fmt::format("treasure {}", id), {id, at(treasureMissions)}, isWon);
    sweep.add("temple, five waves",
              {.mission = MissionId::temple, .hero = at(temple), .options = {BattleType::temple}, .waves = 5},
              isWon);
    for (u32 id = 80101; id <= 80107; ++id) {
        // The later of two conditions decides: the level at which the mission may be entered, or
        // the one that opens team missions at all.
        const u32 level = std::max(u32(GameData::getBattleMission(id)->enterLevel), at(teamMissions).level);
        sweep.add(fmt::format("team {}, with a friend", id), withFriend(id, {.level = level}), isWon);
    }
    sweep.add("team 80101, at the top", withFriend(80101, {.level = 105}), isWon);
    // At each of these levels the gear must decide: 81001 can be won without training, while 81003
    // is lost without it and won with it.
    for (const u32 level : {46, 70, 105}) {
        const SampleHero trained{.level = level, .outfit = SampleHero::trained};
        sweep.add("guild war, 81001", {81001, {.level = level}}, isWon);
        sweep.add("guild war, 81002, trained", {81002, trained}, isWon);
        sweep.add("guild war, 81003, trained", {81003, trained}, isWon);
        sweep.add("guild war, 81003", {81003, {.level = level}}, [](const Trial& t) { return t.isLost(); });
    }
    // The clock ends it. A quick result takes a twentieth, and the server counts no more than a quarter.
    for (const u32 level : {27, 50, 70, 105}) {
        // None of the nine may end as won or lost. The harm is measured only if isBossBattle()
        // holds for this type; otherwise the starting values 1 and 0 would pass these bounds
        // unmeasured.
        sweep.add(
            "the Year Eater",
            {.mission = MissionId::worldBoss, .hero = {.level = level}, .options = {BattleType::worldBoss}},
            [](const Trial& t) { return t.wins + t.losses == 0 && t.leastHarm > 0.1 && t.mostHarm < 0.25; });
    }

    // Both sides share level and outfit, while Trial gives them their jobs. Five wins and four
    // losses pass; nine wins fail, and so does any undecided duel.
    for (const SampleHero& hero : {at(arena), SampleHero{.level = 40}, SampleHero{.level = 70}}) {
        sweep.add("duel of equals", {.hero = hero, .opponent = hero}, [](const Trial& t) {
            return t.wins > 0 && t.losses > 0 && t.wins + t.losses == jobs * seeds;
        });
    }
}

// The argument is a town, or 0 for all that is no story.
void balance(benchmark::State& state) {
    loadSamplePlayer();
    for (auto _ : state) {
        Sweep sweep;
        if (state.range() > 0) sweepStory(sweep, u32(state.range()));
        else sweepTheRest(sweep);

        state.counters["faults"] = sweep.faults;
        if (sweep.faults > 0) state.SetLabel("OUT OF BALANCE");
    }
    Director::shutDown();
}

// How often each hero wins against the other two.
void duels(benchmark::State& state) {
    constexpr u32 rounds = 40;
    loadSamplePlayer();
    int faults = 0;
    for (auto _ : state) {
        for (const u32 level : {14, 40, 70}) {
            u32 wins[jobs] = {};
            // 3 × 2 × 40 = 240 duels at each level, so that each ordered pair of different jobs
            // meets 40 times and each job is as often the hero as the opponent.
            for (u32 run = 0; run < jobs * (jobs - 1) * rounds; ++run) {
                // The second term steps over the job itself to one of the other two: run 4 has job
                // 1 and an offset of 1 + 1, so other is (1 + 2) % 3 = 0.
                const u32 job = run % jobs, other = (job + 1 + run / jobs % (jobs - 1)) % jobs;
                const FightPlan plan{.hero = {.job = 1 + job, .level = level},
                                     .seed = 1 + run,
                                     .opponent = SampleHero{.job = 1 + other, .level = level}};
                // Whatever the hero does not win counts for the opponent, even if it was
                // undecided, so the wins always add up to 240.
                ++wins[SampleFight(plan).play().end == FightOutcome::won ? job : other];
            }
            for (u32 job = 0; job < jobs; ++job) {
                // Each job fights 2 × 2 × 40 = 160 times. The division rounds down, so 64 wins are
                // 40 % and pass, 63 are 39 % and fail, and 97 still count as 60 %.
                const u32 percent = 100 * wins[job] / (2 * (jobs - 1) * rounds);
                const bool isFair = percent >= 40 && percent <= 60;
                faults += !isFair;
                fmt::print("level {:2}, hero {} wins {:3} %{}\n",
                           level,
                           1 + job,
                           percent,
                           isFair ? "" : " OUT OF BALANCE");
            }
        }
    }
    state.counters["faults"] = faults;
}

// Each once, by a hero of its boss's level. He may lose, but not get stuck.
void everyMissionEnds(benchmark::State& state) {
    loadSamplePlayer();
    int faults = 0;
    for (auto _ : state) {
        for (const auto& [id, mission] : GameData::pBattleMissionConf->getMissionMap()) {
            const MonsterUnitConf* const boss = GameData::getMonsterConf(u32(mission.bossID));
            if (!boss || id == MissionId::opening) continue; // duels and the temple are swept above

            // The job follows from the id, so a mission gets the same hero in each run: 101 % 3 is
            // 2, which makes hero 3. Bosses below level 15 still meet a hero of level 15.
            SampleFight fight({id, {.job = 1 + id % jobs, .level = std::max(boss->level, 15u)}});
            const double stood = watchToTheEnd(fight).secondsStood();
            // Winning is not asked for; the fight only has to be over, without a standstill of 10
            // s.
            if (fight.hasEnded() && stood < longestStandstill) continue;
            fmt::print("Mission {} stands still for {:.0f} s\n", id, stood);
            ++faults;
        }
    }
    state.counters["faults"] = faults;
    Director::shutDown();
}

} // namespace

BENCHMARK(fiveMinutesOfFighting)->Unit(benchmark::kMillisecond)->Iterations(1);
// 3600 frames are one minute of fighting.
BENCHMARK(frameOfTheBusiestFight)->Unit(benchmark::kMillisecond)->Iterations(3600);
// Both ends are included: 0 sweeps what is beside the story, and 1 to 5 are the towns.
BENCHMARK(balance)->DenseRange(0, 5)->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK(duels)->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK(everyMissionEnds)->Unit(benchmark::kSecond)->Iterations(1);
