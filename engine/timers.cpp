#include "engine/timers.h"

#include "engine/node.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace {

constexpr double timerTolerance = 1e-6; // so that sixty sixtieths are a second

struct Timer {
    const Object* target; // null once stopped
    Ref<Object> kept;     // by a free one
    const Node* stage;    // of the other kind
    TimerKey key;
    Callback<float> call;
    Timing timing;
    double elapsed = 0;

    bool isRunning() const { return target && (!stage || (stage->isOnStage() && !stage->paused)); }
};

// During a frame the two lists stand still: new timers wait in `started`, stopped ones are only marked.
struct Schedule {
    std::vector<std::unique_ptr<Timer>> updates, intervals, started;
    std::unordered_multimap<const Object*, Timer*> byTarget;
};

Schedule& all() {
    static auto& schedule = *new Schedule;
    return schedule;
}

auto find(const Object* target, TimerKey key) {
    const auto [first, last] = all().byTarget.equal_range(target);
    const auto found = std::find_if(first, last, [&](const auto& entry) { return entry.second->key == key; });
    return found == last ? all().byTarget.end() : found;
}

void mark(Timer& timer) {
    timer.target = nullptr;
    timer.kept = nullptr;
}

void fire(Timer& timer, double seconds) {
    const Ref<Object> kept = timer.kept; // the last call still finds its object open
    if (timer.timing.calls && --*timer.timing.calls <= 0) Timers::stop(timer.target, timer.key);
    timer.call(seconds);
}

} // namespace

void Timers::start(
    Object* target, const Node* stage, TimerKey key, Callback<float> call, const Timing& timing) {
    const Ref<Object> kept = stage ? nullptr : target;
    stop(target, key);
    if (timing.calls && *timing.calls <= 0) return;
    all().started.push_back(std::make_unique<Timer>(target, kept, stage, key, std::move(call), timing));
    all().byTarget.emplace(target, all().started.back().get());
}

void Timers::stop(const Object* target, TimerKey key) {
    const auto found = find(target, key);
    if (found == all().byTarget.end()) return;
    mark(*found->second);
    all().byTarget.erase(found);
}

bool Timers::isRunning(const Object* target, TimerKey key) {
    return find(target, key) != all().byTarget.end();
}

void unscheduleAll(const Object* target) {
    const auto [first, last] = all().byTarget.equal_range(target);
    for (auto entry = first; entry != last; ++entry) mark(*entry->second);
    all().byTarget.erase(first, last);
}

void Timers::beginFrame() {
    for (auto& timer : all().started)
        (timer->timing.update ? all().updates : all().intervals).push_back(std::move(timer));
    all().started.clear();
    const auto isStopped = [](const auto& timer) { return !timer->target; };
    std::erase_if(all().updates, isStopped);
    std::erase_if(all().intervals, isStopped);
}

void Timers::runUpdates(double seconds) {
    for (const auto& timer : all().updates) {
        if (!timer->isRunning()) continue;
        timer->elapsed += seconds;
        if (timer->elapsed + timerTolerance >= timer->timing.delay.value_or(0)) fire(*timer, seconds);
    }
}

void Timers::runIntervals(double seconds) {
    for (const auto& timer : all().intervals) {
        if (!timer->isRunning()) continue;
        const double interval = timer->timing.interval;
        const double wait = timer->timing.delay.value_or(interval);
        timer->elapsed += seconds;
        const double late = timer->elapsed + timerTolerance - wait;
        if (late < 0) continue;
        const double passed = interval > 0 ? wait + std::floor(late / interval) * interval : timer->elapsed;
        timer->elapsed -= passed;
        timer->timing.delay.reset();
        fire(*timer, passed);
    }
}
