// Measuring against the bounds in ARCHITECTURE.md. A row's `ratio` stands beside its `bound`, and one that is
// over it says so.
#pragma once

#include <benchmark/benchmark.h>

#include <chrono>

template <class Work> double secondsFor(Work&& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

inline void reportRatio(benchmark::State& state, double ratio, double bound) {
    state.counters["ratio"] = ratio;
    state.counters["bound"] = bound;
    if (ratio > bound) state.SetLabel("OVER ITS BOUND");
}

// Against the bare work, in turns, so that a busy machine slows both alike.
template <class Work, class Bare>
void measureAgainst(benchmark::State& state, double bound, Work work, Bare bare) {
    double ours = 0, theirs = 0;
    for (auto _ : state) {
        ours += secondsFor(work);
        state.PauseTiming();
        theirs += secondsFor(bare);
        state.ResumeTiming();
    }
    reportRatio(state, ours / theirs, bound);
}

// Where there is no bare work: the ratio is the share of the allowed time that is used.
template <class Work> void measureWithin(benchmark::State& state, double allowedSeconds, Work work) {
    double spent = 0;
    for (auto _ : state) spent += secondsFor(work);
    reportRatio(state, spent / double(state.iterations()) / allowedSeconds, 1);
}
