// What all actions are made of; the ready ones are in actions.h. One of your own says what happens at each
// moment:
//
//     struct Wobble : CustomAction<Wobble> {
//         using CustomAction::CustomAction;
//         void update(float t) override { target->rotation = 10 * std::sin(t * 20); }
//     };
//     node->runAction(new Wobble(0.5));
#pragma once

#include "engine/object.h"

#include <cstdint>

class Node;

class Action : public Object {
public:
    static constexpr std::uint32_t noTag = 0xFFFFFFFF;

    double duration; // may be changed before it starts; of zero, it ends at its first step
    std::uint32_t tag = noTag;

    virtual Action* copy() const = 0;
    virtual Action* reverse() const { return nullptr; } // null where there is no way back
    bool isRunning() const { return target != nullptr; }

    // For the frame.
    static void beginFrame(); // what was started before this has its turn
    static void runAll(double seconds);

protected:
    explicit Action(double duration) : duration(duration) {}
    Action(const Action& other) : Object(), duration(other.duration), tag(other.tag) {}

    virtual void start() {}             // at each run: take the values to start from here
    virtual void update(float /*t*/) {} // from 0 to 1; an easing may overshoot
    virtual void stop() {}              // at the end, or when it is cut short
    virtual void seek(double seconds);  // calls update(); those that contain others override this instead

    Node* target = nullptr; // from start() to stop()

private:
    friend class Node;
    friend class ActionPart;

    Action* unused();
    Action* runOn(Node* node);
    void begin(Node* node);
    bool advanceTo(double seconds);
    void end();
    void cancel();
    void abandon() { target = nullptr; }

    Ref<Action> original; // of a copy that runs in its place
    double elapsed = 0;
};

template <class Self> class CustomAction : public Action {
public:
    explicit CustomAction(double duration) : Action(duration) {}
    Action* copy() const override { return new Self(static_cast<const Self&>(*this)); }
};

// An action inside another, which owns it alone: copying the part copies the action.
class ActionPart {
public:
    ActionPart(Action* action); // null is a pause of no length
    ActionPart(const ActionPart& other) : ActionPart(other.action->copy()) {}
    ActionPart(ActionPart&&) = default;

    const Action* operator->() const { return action; }

    // Begins it if need be and brings it to that time. True when it has ended with that.
    bool advanceTo(Node* target, double seconds);
    void overshoot(Node* target, double seconds); // the same without ending, however far that is
    void cutShort() { action->end(); }

private:
    Ref<Action> action;
};
