// Measuring against the bounds in ARCHITECTURE.md. A row's `ratio` stands beside its `bound`, and one that is
// over it says so.
#pragma once

#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>

template <class Work> double secondsFor(Work&& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Of this thread alone: waiting for a server, or for a turn on a busy machine, does not count.
template <class Work> double busySecondsFor(Work&& work) {
    const auto now = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
    };
    const double start = now();
    work();
    return now() - start;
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
    for (auto _ : state) spent += busySecondsFor(work);
    reportRatio(state, spent / double(state.iterations()) / allowedSeconds, 1);
}
