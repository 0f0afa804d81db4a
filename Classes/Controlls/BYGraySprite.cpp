/*
 * Greys a picture and scales its colour by the absolute sine of the elapsed seconds, so it starts
 * black and is black again about every 3.14 seconds.
 */
#include "Controlls/BYGraySprite.h"

#include "engine/timers.h"

#include <cmath>

BYGraySprite* BYGraySprite::create(const std::string& picture) {
    auto* const sprite = new BYGraySprite;
    if (!sprite->setPicture(picture)) return nullptr;
    sprite->grey = true;
    sprite->update(0);
    schedule(sprite, &BYGraySprite::update, everyFrame());
    return sprite;
}

void BYGraySprite::update(float seconds) {
    time += seconds;
    const auto brightness = std::uint8_t(255 * std::abs(std::sin(time)));
    color = {brightness, brightness, brightness};
}
