#include "Controlls/QzWaitForConnectLayer.h"

#include "Controlls/Placement.h"
#include "Controlls/TouchLayer.h"
#include "Network/NetworkHooks.h"
#include "engine/actions.h"
#include "engine/sprite.h"

QzWaitForConnectLayer::QzWaitForConnectLayer() {
    setTouchPriority(Priority::waiting);
    setTouchEnabled(true);

    Sprite* const sprite = Sprite::create();
    sprite->setPicture("public/public_loadprocess.png");
    sprite->setScale(0.5f);
    spinner = place(this, sprite, getContentSize().centre());
}

void QzWaitForConnectLayer::runLoading() {
    spinner->stopAllActions();
    spinner->runAction(Act::forever(Act::rotateBy(1, 360)));
}

// The key would pause a fight, and a paused game takes in no reply: the mark would cover the box for good.
bool QzWaitForConnectLayer::onBackKey() { return networkHooks().battle().has_value(); }
