/*
 * Keeps the arrow at one spot of the screen though its parent is the world, and starts or stops
 * its blinking and sound when the wish for it changes.
 */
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
    // Between the counter of hits and the pads.
    position = MapCoord::screenToLayer({Global::_screen_width - 175, 275});
    // Without a change nothing restarts, so the three-second timer survives the calls in between.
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
