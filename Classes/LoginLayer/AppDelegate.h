// The game, as its host sees it: the launch, and the ways into the background and back.
#pragma once

#include "engine/director.h"

class AppDelegate : public Application {
public:
    void launched() override;
    void enteredBackground() override;
    void enteredForeground() override;

private:
    bool wasPaused = false; // by the game itself, when it left
};

void logTime(const char* what); // a mark in the log, with the time of day in milliseconds
