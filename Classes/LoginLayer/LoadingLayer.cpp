/*
 * Moves a loading bar by 5 every tenth of a second. An empty bar reaches 80 after sixteen steps
 * and rests there until setLoadingFinished() raises the limit.
 */
#include "LoginLayer/LoadingLayer.h"

#include "Controlls/Placement.h"
#include "Global.h"
#include "LoginLayer/ProgressLayerNew.h"
#include "engine/progress.h"
#include "engine/timers.h"

static constexpr float waitsAt = 80, endsAt = 99;

LoadingLayer::LoadingLayer(Callback<> finished) : finished(std::move(finished)) {
    addChild(ColorLayer::create({0, 0, 0, 255}));
    if (Sprite* const background = addChild(Sprite::create("CCBCommunityResource/login_loading_bg.jpg")))
        coverScreen(background);

    const float middle = Global::_screen_middle.x;
    bar = addLoadingBar(this, {middle, 70}, {middle, 30});
    schedule(this, &LoadingLayer::creep, every(0.1));
}

void LoadingLayer::runOffsetPercent(float more) { bar->percentage = std::min(bar->percentage + more, 99.9f); }

void LoadingLayer::creep() {
    if (bar->percentage >= (workDone ? endsAt : waitsAt)) return;

    runOffsetPercent(5);
    // From 80 the bar goes to 85, 90, 95 and then 99.9, where the cap holds it; that is past 99,
    // so the fourth step ends the wait.
    if (bar->percentage >= endsAt && finished) {
        removeFromParent();
        finished();
    }
}
