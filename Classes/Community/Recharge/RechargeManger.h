// Counts the seconds on from what the login has told, and posts "GET_DAILY_VIP_FAKE_EFFECT_NOTE" whenever
// they pass ten minutes, half an hour or an hour.
#pragma once

#include "TimerDelegate.h"

class RechargeManger : public TimerDelegate {
public:
    static RechargeManger* sharedInstance(); // which stands still until its first reset()

    void reset(int seconds);
    void updateTimer(float seconds) override;

    float getCounter() const { return counter; }
    void setCounter(float seconds) { counter = seconds; }

private:
    RechargeManger();

    float counter = 0;
    int stagesPassed = 0;
};
