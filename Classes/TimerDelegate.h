// Mixed into what the TimerManager is to tick. It leaves the manager by itself when it is destroyed.
#pragma once

#include "engine/node.h"

class Label;

class TimerDelegate {
public:
    TimerDelegate() = default;
    TimerDelegate(const TimerDelegate&) = delete;
    virtual ~TimerDelegate();

    // Each second while it runs. After an absence, once with all the seconds that have passed.
    virtual void updateTimer(float /*seconds*/) {}

    // A count-down of its timer parent has ended.
    virtual void overTimer(Node* /*parent*/, Label* /*label*/) {}

    Node* getTimerParent() const { return timerParent; }
    void setTimerParent(Node* node) { timerParent = node; }
    bool getRun() const { return timerRuns; }
    void setRun(bool run) { timerRuns = run; }

private:
    Weak<Node> timerParent;
    bool timerRuns = true;
};
