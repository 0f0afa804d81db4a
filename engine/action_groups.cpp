// The actions that contain others. Each asks isRunning() after a part has had its turn: that may have been a
// call which stopped it.

#include "engine/actions.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace {

// Plays actions inside other actions: one after another, side by side, several times over, or
// along a curve of time. A group is itself an Action: its seek() turns the time since its start
// into a time for its parts, and ActionPart begins a part when needed and tells when it has ended.
// Because one object can run again, inside a repeat for instance, start() has to reset the
// progress a group keeps. The functions at the end build the groups.
constexpr double endless = std::numeric_limits<double>::infinity();

// Made of parts whose own length is `natural`; given another duration, it stretches them.
template <class Self> struct Group : CustomAction<Self> {
    explicit Group(const std::vector<Action*>& actions)
        : CustomAction<Self>(0), parts(actions.begin(), actions.end()) {}

    void lasts(double seconds) { this->duration = natural = seconds; }

    // From the group's time to that of its parts: with a natural length of 2 and a duration of 4,
    // second 1 becomes 0.5. An endless group keeps its pace, as a share of infinity means nothing;
    // a finite duration just cuts it short.
    double stretched(double seconds) const {
        if (this->duration == natural || natural == endless) return seconds;
        return this->duration > 0 ? seconds / this->duration * natural : natural;
    }

    void stop() override {
        for (ActionPart& part : parts) part.cutShort();
    }

    // Empty when one of them has no way back.
    std::vector<Action*> reversedParts() const {
        std::vector<Action*> reversed;
        for (auto part = parts.rbegin(); part != parts.rend(); ++part) reversed.push_back((*part)->reverse());
        return std::ranges::count(reversed, nullptr) ? std::vector<Action*>() : reversed;
    }

    std::vector<ActionPart> parts;
    double natural = 0;
};

struct Sequence : Group<Sequence> {
    explicit Sequence(const std::vector<Action*>& actions) : Group(actions) {
        for (const ActionPart& part : parts) lasts(natural + part->duration);
    }
    void start() override { current = 0, begun = 0; }
    void seek(double seconds) override {
        const double time = stretched(seconds);
        // With parts of 1 and 0.3 seconds, a step to 1.2 ends the first and gives the second 0.2.
        // `current` only grows within a run, so a part that has ended does not begin again when an
        // easing turns time back.
        while (isRunning() && current < parts.size() && parts[current].advanceTo(target, time - begun))
            begun += parts[current++]->duration;
    }
    Action* reverse() const override {
        const auto back = reversedParts();
        return back.empty() ? nullptr : new Sequence(back);
    }

    std::size_t current = 0;
    double begun = 0; // when the current part did
};

struct Together : Group<Together> {
    explicit Together(const std::vector<Action*>& actions) : Group(actions) {
        for (const ActionPart& part : parts) lasts(std::max(natural, part->duration));
    }
    // Without these marks a part that has ended would begin anew at the next step, as it no longer
    // counts as running.
    void start() override { ended.assign(parts.size(), false); }
    void seek(double seconds) override {
        for (std::size_t i = 0; isRunning() && i < parts.size(); ++i) {
            if (!ended[i]) ended[i] = parts[i].advanceTo(target, stretched(seconds));
        }
    }
    Action* reverse() const override {
        auto back = reversedParts();
        // Backwards, the parts must end together instead of starting together: beside one of 3
        // seconds, one of 1 waits for 2.
        for (Action*& part : back) part = Act::sequence({Act::delay(natural - part->duration), part});
        return back.empty() ? nullptr : new Together(back);
    }

    std::vector<bool> ended;
};

struct Repeat : Group<Repeat> {
    Repeat(Action* action, double times) : Group({action}), times(times) {
        lasts(times == endless ? endless : times * parts[0]->duration);
    }
    void start() override { rounds = 0; }
    void seek(double seconds) override {
        const double length = parts[0]->duration;
        while (isRunning() && rounds < times) {
            // With a length of 0.5, a step to 1.2 finishes two rounds and gives the third 0.2. The
            // first round is a case of its own because 0 times an endless length is not a number.
            if (!parts[0].advanceTo(target, stretched(seconds) - (rounds > 0 ? rounds * length : 0))) return;
            ++rounds;
            if (length <= 0 && times == endless) return; // what takes no time happens once a frame
        }
    }
    Action* reverse() const override {
        const auto back = reversedParts();
        return back.empty() ? nullptr : new Repeat(back[0], times);
    }

    double times, rounds = 0;
};

using Curve = std::function<float(float)>;

struct Ease : Group<Ease> {
    Ease(Action* action, Curve curve) : Group({action}), curve(std::move(curve)) {
        lasts(parts[0]->duration);
    }
    void start() override { arrived = false; }
    void seek(double seconds) override {
        if (arrived) return; // an easing around this one overshoots, and asks again
        // Halfway through 2 seconds, a curve that squares puts the part at 0.5. It stays running
        // there, since a curve may pass the end and come back; only the last step ends it. An
        // endless part has no fraction to bend and gets the plain time.
        if (natural == endless) parts[0].advanceTo(target, seconds);
        else if (seconds >= duration) arrived = parts[0].advanceTo(target, natural);
        else parts[0].overshoot(target, curve(std::max(seconds, 0.0) / duration) * natural);
    }
    Action* reverse() const override {
        const auto back = reversedParts();
        return back.empty() ? nullptr : new Ease(back[0], mirrored(curve));
    }

    // From a curve that eases in: one that eases out, and one that does both.
    static Curve mirrored(Curve in) {
        // Serves reverse() too: where squaring has gone 0.0625 of the way at 0.25, its mirror has
        // gone 0.9375 at 0.75, which is the same place seen from the other end.
        return [in](float t) { return 1 - in(1 - t); };
    }
    static Curve both(Curve in) {
        return [in](float t) { return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2; };
    }

    Curve curve;
    bool arrived = false;
};

Curve power(float rate) {
    return [rate](float t) { return std::pow(t, rate); };
}
float sine(float t) { return 1 - std::cos(t * std::numbers::pi_v<float> / 2); }
// The formula alone would give about 0.001 at 0, a small jump at the start.
float exponential(float t) { return t > 0 ? std::exp2(10 * (t - 1)) : 0; }
float backing(float t) { return t * t * (2.70158f * t - 1.70158f); } // by a tenth

} // namespace

Action* Act::sequence(const std::vector<Action*>& actions) { return new Sequence(actions); }
Action* Act::together(const std::vector<Action*>& actions) { return new Together(actions); }
Action* Act::repeat(Action* action, int times) { return new Repeat(action, std::max(times, 0)); }
Action* Act::forever(Action* action) { return new Repeat(action, endless); }

Action* Act::easeIn(Action* action, float rate) { return new Ease(action, power(rate)); }
Action* Act::easeOut(Action* action, float rate) { return new Ease(action, Ease::mirrored(power(rate))); }
Action* Act::easeInOut(Action* action, float rate) { return new Ease(action, Ease::both(power(rate))); }
Action* Act::easeSineIn(Action* action) { return new Ease(action, sine); }
Action* Act::easeSineOut(Action* action) { return new Ease(action, Ease::mirrored(sine)); }
Action* Act::easeSineInOut(Action* action) { return new Ease(action, Ease::both(sine)); }
Action* Act::easeExponentialIn(Action* action) { return new Ease(action, exponential); }
Action* Act::easeExponentialOut(Action* action) { return new Ease(action, Ease::mirrored(exponential)); }
Action* Act::easeBackOut(Action* action) { return new Ease(action, Ease::mirrored(backing)); }
