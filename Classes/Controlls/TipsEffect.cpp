/*
 * Queues texts and shows one at each tick; addTips raises ticksToRun with each text, so a tick
 * that counts finds one waiting.
 */
#include "Controlls/TipsEffect.h"

#include "Controlls/QzTopLayer.h"

void TipsEffect::addTips(const std::string& text) {
    tips.push(text);
    ++ticksToRun;
}

void TipsEffect::startWork(float interval) {
    // Joins the overlay first, because the first tick comes at once and, without texts, already
    // removes the node.
    QzTopLayer::getInstance()->addChild(this);
    ScheduleBase::startWork(interval);
}

bool TipsEffect::scheduleUpdate() {
    if (!ScheduleBase::scheduleUpdate()) {
        removeFromParent();
        return false;
    }
    QzTopLayer::getInstance()->ShowTip(tips.front());
    tips.pop();
    return true;
}
