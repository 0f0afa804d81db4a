// A node that ticks a number of times, and then stops its timer. Only TipsEffect uses it.
#pragma once

#include "engine/node.h"

class ScheduleBase : public Node {
public:
    virtual void startWork(float interval); // the first tick comes at once

protected:
    virtual bool scheduleUpdate(); // false for the tick after the last

    int ticksToRun = 0;

private:
    int ticksDone = 0;
};
