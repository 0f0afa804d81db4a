/*
 * Counts ticks up to ticksToRun; the tick after the last clears both counts and stops the timer,
 * so the same node can be started again.
 */
#include "Controlls/ScheduleBase.h"

#include "engine/timers.h"

void ScheduleBase::startWork(float interval) {
    schedule(this, &ScheduleBase::scheduleUpdate, every(interval));
    scheduleUpdate();
}

bool ScheduleBase::scheduleUpdate() {
    if (ticksDone < ticksToRun) {
        ++ticksDone;
        return true;
    }
    ticksDone = ticksToRun = 0;
    unschedule(this, &ScheduleBase::scheduleUpdate);
    return false;
}
