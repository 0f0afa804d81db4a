// The long road: each of the three heroes from the title screen to the last bell, by taps and with real
// fights. After a change to the sample world, read its table; with LONG_ROAD=fights it lists every fight too.
//
//     build/bin/bench --benchmark_filter=longRoad
#include "bench/Launched.h"
#include "engine/clock.h"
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

// The argument is the hero.
void longRoad(benchmark::State& state) {
    constexpr int mostDays = 3, mostDefeats = 5; // in one mission

    Launched game;
    Traveller traveller(game.server);
    const Traveller::Journal& journal = traveller.journal;
    const std::int64_t firstMidnight = Clock::midnight();
    for (auto _ : state) {
        try {
            traveller.signUp(int(state.range()));
            traveller.travelThrough(Traveller::lastTask);
        } catch (const std::runtime_error& stuck) {
            return state.SkipWithError(stuck.what());
        }
    }
    if (std::getenv("LONG_ROAD")) listFights(journal);
    for (const std::string& confusion : journal.confusions) fmt::print("{}\n", confusion);

    const int days = 1 + int((Clock::now() - firstMidnight) / Clock::secondsADay);
    const bool holds =
        days <= mostDays && journal.mostDefeatsInOneMission() <= mostDefeats && journal.confusions.empty();
    state.SetLabel(
        fmt::format("{} fights, {} defeats (at most {} in one mission), {} day(s) with {:.0f} minutes of "
                    "play; longest without a new task: {:.0f} minutes, {} fights{}",
                    journal.fights.size(),
                    journal.defeats(),
                    journal.mostDefeatsInOneMission(),
                    days,
                    (journal.seconds - journal.secondsAway) / 60,
                    journal.longestStretch.seconds / 60,
                    journal.longestStretch.fights,
                    holds ? "" : "; OUT OF BALANCE"));
}

} // namespace

BENCHMARK(longRoad)->DenseRange(1, 3)->Unit(benchmark::kSecond)->Iterations(1)->UseRealTime();
