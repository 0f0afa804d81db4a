/*
 * Lays out a popup window for its subclasses: the constructor sets the pictures and hides the
 * rays, and popIn() brings the rays out once the window has grown to its full size.
 */
#include "Tutorial/TutorialPopup.h"

#include "Controlls/Placement.h"
#include "engine/actions.h"

TutorialPopup::TutorialPopup(const std::string& background) {
    setPicture(background);
    rays->setPicture("public/light.png");
    rays->visible = false;
    pedestal->setPicture("Pot/pot_bottom.png");
}

void TutorialPopup::placePedestal(Point where, float raysScale) {
    rays->position = pedestal->position = icon->position = where;
    rays->setScale(raysScale);
}

void TutorialPopup::addTitle(const std::string& text, float y, float shadeScale) {
    const float width = getContentSize().width;
    if (Sprite* shade = place(this, Sprite::create("public/public_label_shade.png"), {width / 2, y}))
        shade->setScale(shadeScale);
    title = addLabel(this, text, 24, {width / 2, y});
    title->box = {width - 50, 0};
    title->shrinksToFit = true;
}

bool TutorialPopup::setIcon(const std::string& picture) { return icon->setPicture(picture); }

void TutorialPopup::popIn() {
    setScale(0.5f);
    runAction(Act::scaleTo(0.4, 1));
    // The two actions on the rays run side by side: they turn from the start, but stay hidden for
    // the 0.4 seconds in which the window grows.
    rays->runAction(Act::sequence({Act::delay(0.4), Act::show()}));
    rays->runAction(Act::forever(Act::rotateBy(4, 360)));
}
