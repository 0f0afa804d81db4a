// The actions that change one thing. Those that contain others are in action_groups.cpp.

#include "engine/actions.h"

#include "engine/progress.h"
#include "engine/random.h"
#include "engine/sprite.h"

#include <algorithm>
#include <cmath>

namespace {

// Changes one property of a node over time, or does one thing to it at once. An action takes what
// it needs from the node in start(), then update() gets the fraction of its duration that has
// passed, and stop() puts back what was only borrowed. Some write a value computed from the start,
// others add just the difference since the last step, so that they can share a property. The
// functions at the end choose the kind and supply what it reads and writes.
template <class T> T mix(T from, T to, float t) { return t == 1 ? to : from + (to - from) * t; }

// An easing can take t past its ends. From 0 to 255, 1.2 gives 306, which would wrap to 50 in a
// byte if it were not clamped.
std::uint8_t mixBytes(std::uint8_t from, std::uint8_t to, float t) {
    return std::clamp<long>(std::lround(mix<float>(from, to, t)), 0, 255);
}

// Reads what it starts from once, and then writes the node's state at each moment.
template <class Read, class Write> struct Tween : CustomAction<Tween<Read, Write>> {
    Tween(double seconds, Read read, Write write) : CustomAction<Tween>(seconds), read(read), write(write) {}
    // Read at each run, so a repeated tween sets out from where the last round left the node. The
    // earlier value is not kept for a way back, and reverse() stays null.
    void start() override { from = read(*this->target); }
    void update(float t) override { write(*this->target, from, t); }

    Read read;
    Write write;
    std::invoke_result_t<Read, Node&> from{};
};

// Adds to a member what has become due since the last frame.
template <class T> struct Shift : CustomAction<Shift<T>> {
    Shift(double seconds, T Node::*member, T amount)
        : CustomAction<Shift>(seconds), member(member), amount(amount) {}
    void start() override { done = 0; }
    // `done` is the fraction already added: for an amount of 80, steps to 0.25 and 0.5 add 20
    // each. When an easing comes back from 1.1 to 1, the surplus is taken off again.
    void update(float t) override { this->target->*member += amount * (t - std::exchange(done, t)); }
    Action* reverse() const override { return new Shift(this->duration, member, -amount); }

    T Node::*member;
    T amount;
    float done = 0;
};

struct Shake : CustomAction<Shake> {
    Shake(double seconds, Point strength) : CustomAction(seconds), strength(strength) {}
    // A copy made of a running shake brings along an offset that is not its own to take back.
    void start() override { offset = {}; }
    void update(float) override {
        static Dice dice; // decoration: it draws nothing from the game's chance
        moveTo({dice.between(-strength.x, strength.x), dice.between(-strength.y, strength.y)});
    }
    void stop() override { moveTo({}); }
    // Swaps the old offset for the new one, from 3 to -2 by adding -5, so that what other actions
    // do to the position meanwhile is kept.
    void moveTo(Point next) { target->position += next - std::exchange(offset, next); }

    Point strength, offset;
};

struct Fade : CustomAction<Fade> {
    Fade(double seconds, bool in) : CustomAction(seconds), in(in) {}
    void update(float t) override { target->opacity = mixBytes(0, 255, in ? t : 1 - t); }
    Action* reverse() const override { return new Fade(duration, !in); }

    bool in;
};

struct Blink : CustomAction<Blink> {
    Blink(double seconds, int times) : CustomAction(seconds), times(times) {}
    // Not each run ends with stop(): abandon() only drops the target. The list holds plain
    // pointers, so none may outlive its blink.
    ~Blink() override { std::erase(running(), this); }

    // One that starts in the dark of another must not take that for the node's own state.
    void start() override {
        const auto other =
            std::ranges::find(running(), target, [](const Blink* one) -> Node* { return one->node; });
        // If the first blink began on a visible node and has it dark now, the second takes over
        // "visible" from the first. Whichever stops last then leaves the node as it was before
        // both.
        wasVisible = other == running().end() ? target->visible : (*other)->wasVisible;
        node = target;
        running().push_back(this);
    }
    // Each blink is dark in its first half: of 3, t = 0.1 gives 0.3, dark, and 0.2 gives 0.6,
    // visible. At t = 1 the remainder is 0, dark again, which stop() makes good.
    void update(float t) override { target->visible = std::fmod(t * times, 1.f) >= 0.5f; }
    void stop() override {
        target->visible = wasVisible;
        std::erase(running(), this);
    }
    Action* reverse() const override { return copy(); }

    static std::vector<const Blink*>& running() {
        static auto& all = *new std::vector<const Blink*>;
        return all;
    }

    int times;
    bool wasVisible = true;
    Weak<Node> node; // the target, which may die without stopping this
};

struct Animate : CustomAction<Animate> {
    explicit Animate(const Animation& animation)
        : CustomAction(animation.frames.size() * double(animation.delay)), animation(animation) {}
    Sprite* sprite() const { return dynamic_cast<Sprite*>(target); }
    void start() override { first = sprite() ? sprite()->getFrame() : nullptr; }
    void update(float t) override {
        const int count = animation.frames.size();
        const int due = t * count + 1e-3f; // a frame that is due just now, whatever the rounding
        // Of 4 frames, t = 0.5 shows index 2, and t = 1 would give 4, hence the clamp. Without
        // frames its upper bound would be -1, so that case is left out.
        if (sprite() && count > 0) sprite()->setFrame(animation.frames[std::clamp(due, 0, count - 1)]);
    }
    void stop() override {
        if (sprite() && animation.restoresFirst) sprite()->setFrame(first);
    }
    Action* reverse() const override {
        auto* const back = new Animate(*this);
        std::ranges::reverse(back->animation.frames);
        return back;
    }

    Animation animation;
    Ref<SpriteFrame> first;
};

struct Delay : CustomAction<Delay> {
    using CustomAction::CustomAction;
    // A null here would make a whole sequence with a pause in it irreversible.
    Action* reverse() const override { return copy(); }
};

struct Show : CustomAction<Show> {
    explicit Show(bool visible) : CustomAction(0), visible(visible) {}
    void update(float) override { target->visible = visible; }
    Action* reverse() const override { return new Show(!visible); }

    bool visible;
};

template <class Deed> struct Instant : CustomAction<Instant<Deed>> {
    explicit Instant(Deed deed) : CustomAction<Instant>(0), deed(deed) {}
    void update(float t) override {
        // With no duration, t is 1 at once. If it was given one, the steps before the end come
        // with less, and the deed waits.
        if (t >= 1) deed(this->target);
    }
    Action* reverse() const override { return this->copy(); }

    Deed deed;
};

Point positionOf(Node& node) { return node.position; }

void setPercentage(Node& node, float percentage) {
    if (auto* progress = dynamic_cast<Progress*>(&node)) progress->percentage = percentage;
}

} // namespace

Action* Act::moveTo(double seconds, Point to) {
    return new Tween(
        seconds, positionOf, [to](Node& node, Point from, float t) { node.position = mix(from, to, t); });
}

Action* Act::moveBy(double seconds, Point distance) { return new Shift(seconds, &Node::position, distance); }

Action* Act::curveTo(double seconds, Point first, Point second, Point end) {
    return new Tween(seconds, positionOf, [=](Node& node, Point from, float t) {
        const float u = 1 - t;
        // The four weights add up to 1. At t = 1 only that of `end` is left, so the node arrives
        // there exactly.
        node.position =
            from * (u * u * u) + first * (3 * u * u * t) + second * (3 * u * t * t) + end * (t * t * t);
    });
}

Action* Act::shake(double seconds, Point strength) { return new Shake(seconds, strength); }

Action* Act::scaleTo(double seconds, float scale) { return scaleTo(seconds, scale, scale); }

Action* Act::scaleTo(double seconds, float x, float y) {
    const auto read = [](Node& node) { return Point{node.scaleX, node.scaleY}; };
    return new Tween(seconds, read, [x, y](Node& node, Point from, float t) {
        node.scaleX = mix(from.x, x, t);
        node.scaleY = mix(from.y, y, t);
    });
}

Action* Act::rotateTo(double seconds, float degrees) {
    const auto read = [](Node& node) { return node.rotation; };
    return new Tween(seconds, read, [degrees](Node& node, float from, float t) {
        // From 350 to 10 the difference of -340 becomes 20: the node turns on to 370, and the last
        // step writes 10. Half a turn can come out with either sign, so -180 is made 180.
        const float way = std::remainder(degrees - from, 360.f);
        node.rotation = t == 1 ? degrees : from + (way == -180 ? 180 : way) * t;
    });
}

Action* Act::rotateBy(double seconds, float degrees) { return new Shift(seconds, &Node::rotation, degrees); }

Action* Act::fadeIn(double seconds) { return new Fade(seconds, true); }
Action* Act::fadeOut(double seconds) { return new Fade(seconds, false); }

Action* Act::fadeTo(double seconds, std::uint8_t to) {
    const auto read = [](Node& node) { return node.opacity; };
    return new Tween(seconds, read, [to](Node& node, std::uint8_t from, float t) {
        node.opacity = mixBytes(from, to, t);
    });
}

Action* Act::tintTo(double seconds, Color to) {
    const auto read = [](Node& node) { return node.color; };
    return new Tween(seconds, read, [to](Node& node, Color from, float t) {
        node.color = {mixBytes(from.r, to.r, t), mixBytes(from.g, to.g, t), mixBytes(from.b, to.b, t)};
    });
}

Action* Act::blink(double seconds, int times) { return new Blink(seconds, times); }

Action* Act::animate(const Animation& animation) { return new Animate(animation); }

Action* Act::progressTo(double seconds, float to) {
    const auto read = [](Node& node) {
        const auto* const progress = dynamic_cast<Progress*>(&node);
        return progress ? progress->percentage : 0;
    };
    return new Tween(
        seconds, read, [to](Node& node, float from, float t) { setPercentage(node, mix(from, to, t)); });
}

Action* Act::progressFromTo(double seconds, float from, float to) {
    // Ignores the node, so each round of a repeat starts over from the same value, where
    // progressTo() would find itself at its goal.
    const auto read = [from](Node&) { return from; };
    return new Tween(
        seconds, read, [to](Node& node, float from, float t) { setPercentage(node, mix(from, to, t)); });
}

Action* Act::delay(double seconds) { return new Delay(seconds); }
Action* Act::show() { return new Show(true); }
Action* Act::hide() { return new Show(false); }

Action* Act::place(Point position) {
    return new Instant([position](Node* node) { node->position = position; });
}

Action* Act::removeSelf() {
    return new Instant([](Node* node) { node->removeFromParent(); });
}

// Takes no time: in a sequence after a part of 1 second, a step to 1.02 makes the call in that
// same frame and leaves the next part 0.02.
Action* Act::call(Callback<Node*> callback) { return new Instant(std::move(callback)); }
