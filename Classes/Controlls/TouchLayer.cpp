/*
 * Ties panels to the rest of the game: coming and going are reported through panelHooks, and
 * closing goes through the router or is a plain detach, depending on the parent.
 */
#include "Controlls/TouchLayer.h"

#include "Community/SubLayerManager.h"
#include "Controlls/PanelHooks.h"
#include "TimerManager.h"

void ThirdLayer::setPrority(int priority) {
    setTouchPriority(priority);
    setTouchEnabled(true);
}

void TouchLayer::onEnter() {
    ThirdLayer::onEnter();
    panelHooks().panelEntered(this);
}

void TouchLayer::onExit() {
    panelHooks().panelLeft(this);
    TimerManager::getInstance()->removeCountDownLabel(this);
    ThirdLayer::onExit();
}

void TouchLayer::removeFromParent() {
    // The first test matters when there is no menu node: a layer without a parent would otherwise
    // match it, null against null, and go to the router.
    if (getParent() && getParent() == panelHooks().menuNode())
        SubLayerManager::getInstance()->removeSubLayer(this);
    else detach();
}

bool TouchLayer::onBackKey() {
    logLine("apple.....keyBackClicked");
    return false;
}

GrayLayer::GrayLayer() {
    constexpr float beyond = 1000;
    const Size screen = getContentSize();
    // The margin is added on both sides: a layer of 960 × 640 gets a backdrop of 2960 × 2640 that
    // starts at (-1000, -1000).
    auto* const backdrop =
        ColorLayer::create({0, 0, 0, 200}, {screen.width + 2 * beyond, screen.height + 2 * beyond});
    backdrop->position = {-beyond, -beyond};
    addChild(backdrop, -1, backdropTag);
}
