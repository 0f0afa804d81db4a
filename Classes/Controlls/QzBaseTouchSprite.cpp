/*
 * Turns touches into presses and taps: touchBegan() calls touchBegin(), while a finger that leaves
 * or lifts, or the sprite's exit, leads to endPress(). That can run more than once for one press,
 * so an override must bear repeats.
 */
#include "Controlls/QzBaseTouchSprite.h"

QzBaseTouchSprite* QzBaseTouchSprite::create(const std::string& picture, int priority) {
    return made<QzBaseTouchSprite>(picture, priority);
}

bool QzBaseTouchSprite::initWithFile(const std::string& picture, int priority) {
    imageName = picture;
    setTouchPriority(priority);
    return setPicture(picture);
}

bool QzBaseTouchSprite::touchBegan(const Touch& touch) {
    if (!isShown() || !acceptsInput() || !isUnder(touch)) return false;
    touchBegin();
    return true;
}

void QzBaseTouchSprite::touchMoved(const Touch& touch) {
    if (!isUnder(touch)) endPress();
}

void QzBaseTouchSprite::touchEnded(const Touch& touch) {
    // Decided at the size that it has while it is pressed.
    const bool tapped = acceptsInput() && isUnder(touch) && !touch.isDrag();
    // The press is taken back before the tap is told, because the handler may remove the sprite.
    endPress();
    if (tapped) touchEnd();
}

void QzBaseTouchSprite::onExit() {
    endPress();
    Sprite::onExit();
}
