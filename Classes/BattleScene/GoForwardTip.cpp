#include "BattleScene/GoForwardTip.h"

#include "BattleScene/HitEffects.h"
#include "BattleScene/MapCoord.h"
#include "Global.h"
#include "engine/actions.h"
#include "engine/timers.h"

GoForwardTip::GoForwardTip() {
    name = "goForward";
    visible = false;
    setPicture("BattleUI/go_forwards.png");
}

void GoForwardTip::updateGoForwardsTipPos(bool wanted) {
    // Between the clock and the counter of hits.
    position = MapCoord::screenToLayer({Global::_screen_width - 80, Global::_screen_height - 170});
    if (shown == (wanted && enabled)) return;

    shown = !shown;
    if (shown) {
        schedule(this, &GoForwardTip::showGoForwardsTip, every(3));
        return showGoForwardsTip();
    }
    cleanUp();
    visible = false;
}

void GoForwardTip::showGoForwardsTip() {
    HitEffects::playSound("go.mp3");
    runAction(Act::blink(2, 5));
}
