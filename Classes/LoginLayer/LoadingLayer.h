// A loading screen for work of unknown length: its bar creeps to 80 %, and on to the end once it is told that
// the work is done. With a callback it then closes and calls; without one it stays.
#pragma once

#include "Controlls/TouchLayer.h"

class Progress;

class LoadingLayer : public TouchLayer {
public:
    static LoadingLayer* create(Callback<> finished = {}) { return new LoadingLayer(std::move(finished)); }

    void setTargetFunction(Callback<> call) { finished = std::move(call); }
    void setLoadingFinished() { workDone = true; }
    void runOffsetPercent(float more);

private:
    explicit LoadingLayer(Callback<> finished);

    void creep();

    Callback<> finished;
    Progress* bar;
    bool workDone = false;
};
