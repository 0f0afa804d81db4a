#include "Controlls/QzWaitForConnectLayer.h"

#include "Controlls/Placement.h"
#include "Controlls/TouchLayer.h"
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
