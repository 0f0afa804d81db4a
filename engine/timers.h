// Calls in time. The function is a member of the target, or a lambda that takes the target first; it may take
// the seconds that have passed:
//
//     schedule(this, &Dial::tick, every(1));           while the node is on stage
//     schedule(this, &Ball::update, everyFrame());
//     scheduleFree(this, &Link::ping, after(0.1f));    on stage or not, and keeps its object until then
//
// Scheduling the same object and function again replaces the timer and starts its wait anew. Starting and
// stopping are safe at any time, also from inside the call. A timer has its first turn in the next frame, and
// at most one a frame.
#pragma once

#include "engine/callback.h"

#include <array>
#include <cstring>
#include <optional>
#include <typeinfo>

class Node;

struct Timing {
    double interval = 0;
    std::optional<double> delay; // before the first call; else one interval
    std::optional<int> calls;    // in all; else without end
    bool update = false;

    Timing firstAfter(double seconds) const { return {interval, seconds, calls, update}; }
    Timing times(int count) const { return {interval, delay, count, update}; }
};

// The call is given whole intervals (1.0 each second, 5.0 after a hitch of five); the rest is kept for the
// next.
inline Timing every(double seconds) { return {.interval = seconds}; }
inline Timing after(double seconds) { return every(seconds).times(1); }
// The call is given the frame's time step, and comes before all timers with an interval.
inline Timing everyFrame() { return {.update = true}; }

// Which function a timer calls: a member by its address, a lambda by its type.
struct TimerKey {
    template <class Method> explicit TimerKey(Method method) {
        if constexpr (std::is_class_v<Method>) lambda = &typeid(Method);
        else std::memcpy(member.data(), &method, sizeof method);
    }
    bool operator==(const TimerKey&) const = default;

    std::array<unsigned char, 2 * sizeof(void*)> member{};
    const std::type_info* lambda = nullptr;
};

// What the functions below are made of, and what the frame calls.
namespace Timers {
void start(Object* target, const Node* stage, TimerKey key, Callback<float> call, const Timing& timing);
void stop(const Object* target, TimerKey key);
bool isRunning(const Object* target, TimerKey key);

void beginFrame(); // what was started before this has its turn
void runUpdates(double seconds);
void runIntervals(double seconds);
} // namespace Timers

// Runs while the node is on stage and not paused, and continues when it returns.
template <std::derived_from<Node> T, CallableOn<T, float> Method>
void schedule(T* node, Method method, const Timing& timing) {
    Timers::start(node, node, TimerKey(method), {node, method}, timing);
}

// Runs at once, and keeps its object alive. Any object can have these, a node too.
template <std::derived_from<Object> T, CallableOn<T, float> Method>
void scheduleFree(T* target, Method method, const Timing& timing) {
    Timers::start(target, nullptr, TimerKey(method), {target, method}, timing);
}

template <class Method> void unschedule(const Object* target, Method method) {
    Timers::stop(target, TimerKey(method));
}

template <class Method> bool isScheduled(const Object* target, Method method) {
    return Timers::isRunning(target, TimerKey(method));
}

void unscheduleAll(const Object* target); // both kinds; a node's clean-up does it too
