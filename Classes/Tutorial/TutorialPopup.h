// What the tutorial's two popups share: a window that shows an icon on a pedestal, with rays that turn behind
// it and a title below.
#pragma once

#include "engine/label.h"
#include "engine/sprite.h"

class TutorialPopup : public Sprite {
protected:
    explicit TutorialPopup(const std::string& background);

    void placePedestal(Point where, float raysScale);
    void addTitle(const std::string& text, float y, float shadeScale);
    bool setIcon(const std::string& picture); // false when there is no such picture
    void popIn();

    Label* title = nullptr;

private:
    Sprite* const rays = addChild(Sprite::create());
    Sprite* const pedestal = addChild(Sprite::create());
    Sprite* const icon = addChild(Sprite::create());
};
