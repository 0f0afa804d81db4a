// The long road: each of the three heroes from the title screen to the last bell, by taps and with real
// fights; and the first town for one who only walks up and strikes. After a change to the sample world, read
// their table. With LONG_ROAD=fights it lists every fight too, and with SEED=2 chance takes another course.
//
//     build/bin/bench --benchmark_filter='longRoad|clumsyStart'
#include "bench/Launched.h"
#include "engine/clock.h"
#include "engine/random.h"
#include "tools/traveller/Traveller.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

namespace {

void listFights(const Traveller::Journal& journal) {
    fmt::print("mission  level  might  seconds  life %\n");
    for (const auto& [mission, level, fightPoints, won, seconds, lifeLeft] : journal.fights) {
        const std::string end = won ? fmt::format("{:.0f}", 100 * lifeLeft) : "lost";
        fmt::print("{:7} {:6} {:6} {:8.0f} {:>7}\n", mission, level, fightPoints, seconds, end);
    }
}

// 101 to 105, which are for beginners.
double leastLifeAtTheStart(const Traveller::Journal& journal) {
    double least = 1;
    for (const Traveller::Journal::Fight& fight : journal.fights)
        if (fight.mission >= 101 && fight.mission <= 105) least = std::min(least, fight.lifeLeft);
    return least;
}

// False when he gets stuck.
bool travel(benchmark::State& state, Traveller& traveller, int hero, int lastTask) {
    const char* const seed = std::getenv("SEED");
    Random::fixSeed(seed ? u32(std::atoi(seed)) : 1);
    for (auto _ : state) {
        try {
            traveller.signUp(hero);
            traveller.travelThrough(lastTask);
        } catch (const std::runtime_error& stuck) {
            state.SkipWithError(stuck.what());
            return false;
        }
    }
    if (std::getenv("LONG_ROAD")) listFights(traveller.journal);
    for (const std::string& confusion : traveller.journal.confusions) fmt::print("{}\n", confusion);
    return true;
}

// The argument is the hero.
void longRoad(benchmark::State& state) {
    constexpr int mostDays = 3, mostDefeats = 5; // in one mission
    constexpr double leastLife = 0.5;            // at the start

    Launched game;
    Traveller traveller(game.server);
    const std::int64_t firstMidnight = Clock::midnight();
    if (!travel(state, traveller, int(state.range()), Traveller::lastTask)) return;

    const Traveller::Journal& journal = traveller.journal;
    const int days = 1 + int((Clock::now() - firstMidnight) / Clock::secondsADay);
    const double lifeAtTheStart = leastLifeAtTheStart(journal);
    const bool holds = days <= mostDays && journal.mostDefeatsInOneMission() <= mostDefeats &&
                       journal.confusions.empty() && lifeAtTheStart >= leastLife;
    state.SetLabel(fmt::format(
        "{} fights, {} defeats (at most {} in one mission), {} day(s) with {:.0f} minutes of "
        "play; longest without a new task: {:.0f} minutes, {} fights; at least {:.0f} % of his life "
        "left in 101 to 105{}",
        journal.fights.size(),
        journal.defeats(),
        journal.mostDefeatsInOneMission(),
        days,
        (journal.seconds - journal.secondsAway) / 60,
        journal.longestStretch.seconds / 60,
        journal.longestStretch.fights,
        100 * lifeAtTheStart,
        holds ? "" : "; OUT OF BALANCE"));
}

void clumsyStart(benchmark::State& state) {
    constexpr int taskOf105 = 6, mostDefeats = 1; // in one mission

    Launched game;
    Traveller traveller(game.server, true);
    if (!travel(state, traveller, int(state.range()), taskOf105)) return;

    const Traveller::Journal& journal = traveller.journal;
    const int most = journal.mostDefeatsInOneMission();
    state.SetLabel(fmt::format("{} fights, {} defeats (at most {} in one mission){}",
                               journal.fights.size(),
                               journal.defeats(),
                               most,
                               most > mostDefeats ? "; OUT OF BALANCE" : ""));
}

} // namespace

BENCHMARK(longRoad)->DenseRange(1, 3)->Unit(benchmark::kSecond)->Iterations(1)->UseRealTime();
BENCHMARK(clumsyStart)->DenseRange(1, 3)->Unit(benchmark::kSecond)->Iterations(1)->UseRealTime();
