/*
 * Runs a counter on the shared timer and posts a note when it enters another stage; reset() sets
 * it going.
 */
#include "Community/Recharge/RechargeManger.h"

#include "TimerManager.h"

#include <utility>

RechargeManger* RechargeManger::sharedInstance() {
    static auto* const instance = new RechargeManger;
    return instance;
}

RechargeManger::RechargeManger() {
    TimerManager::getInstance()->addTimerDelegate(this);
    setRun(false);
}

void RechargeManger::reset(int seconds) {
    counter = float(seconds);
    stagesPassed = 0;
    setRun(true);
}

void RechargeManger::updateTimer(float seconds) {
    counter += seconds;
    // Gives 0 to 3: at 1900 it is 2. After reset(700) the first update finds 1 instead of 0 and
    // posts at once.
    const int passed = (counter > 600) + (counter > 1800) + (counter > 3600);
    if (std::exchange(stagesPassed, passed) != passed) post("GET_DAILY_VIP_FAKE_EFFECT_NOTE");
}
