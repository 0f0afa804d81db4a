// Floating tips one after another, instead of on top of each other. It leaves the overlay after the last.
// Nothing in the game uses it.
#pragma once

#include "Controlls/ScheduleBase.h"

#include <queue>

class TipsEffect : public ScheduleBase {
public:
    static TipsEffect* create() { return new TipsEffect; }

    void addTips(const std::string& text); // also while it runs
    void startWork(float interval) override;

private:
    bool scheduleUpdate() override;

    std::queue<std::string> tips;
};
