/*
 * Each picture gets its own endless fade, half of the period in and half out. A picture that
 * cannot be created is left out, and the other still flashes.
 */
#include "Controlls/FlashSprite.h"

#include "Controlls/Placement.h"
#include "engine/actions.h"

static void addFlash(Node* parent, const std::string& picture, float period, float delay) {
    Sprite* const flash = parent->addChild(Sprite::create(picture));
    if (!flash) return;
    // Hidden at first, because the second picture would otherwise show during its delay.
    flash->opacity = 0;
    Action* const cycle = Act::sequence({Act::fadeIn(period / 2), Act::fadeOut(period / 2)});
    // The delay stands outside the loop, so it passes once and the two stay apart by it.
    flash->runAction(Act::sequence({Act::delay(delay), Act::forever(cycle)}));
}

FlashSprite*
FlashSprite::create(const std::string& first, const std::string& second, float period, float delay) {
    auto* const pair = new FlashSprite;
    addFlash(pair, first, period, 0);
    addFlash(pair, second, period, delay);
    return pair;
}

FlashButton* FlashButton::create(const std::string& picture,
                                 const std::string& first,
                                 const std::string& second,
                                 float period,
                                 float delay,
                                 int priority) {
    auto* const button = made<FlashButton>(picture, priority);
    if (button)
        place(button, FlashSprite::create(first, second, period, delay), button->getContentSize().centre());
    return button;
}
