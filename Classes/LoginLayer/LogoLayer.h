// The first scene: a white screen, behind which the game loads its tables. Then comes the login.
#pragma once

#include "Controlls/TouchLayer.h"

class LogoLayer : public TouchLayer {
public:
    enum class Splash { skipped, shown }; // the title, for six seconds

    static LogoLayer* create(Splash splash = Splash::skipped) { return new LogoLayer(splash); }

private:
    explicit LogoLayer(Splash splash);

    void onQQLogoFinished();
    void doSomethingWhenDelay(); // loads the first time; later it has the phone prepare its SDK
    void onTavekLogoFinished();

    int delayCalls = 0;
};
