/*
 * A tab that stays selected when tapped. The selected look either replaces the button's own
 * picture or is a child laid over it, and a pulsing copy may lie on top of both.
 */
#include "Community/Control/PressedButton.h"

#include "AudioResource.h"
#include "Controlls/CRUtils.h"

// The tags must differ, for deselecting removes the pulse but merely hides the cover.
constexpr int coverTag = 201, pulseTag = 24;

PressedButton* PressedButton::create(const std::string& normalImage,
                                     const std::string& selectedImage,
                                     int priority,
                                     bool useTexture) {
    auto* const button = made<PressedButton>(normalImage, priority);
    if (!button) return nullptr;
    button->selectedImage = selectedImage;
    button->useTexture = useTexture;
    return button;
}

Sprite* PressedButton::addSelectedPicture(int z, int childTag) {
    Sprite* const picture = addChild(Sprite::create(), z, childTag);
    picture->setPicture(selectedImage);
    picture->position = getContentSize().centre();
    return picture;
}

void PressedButton::setBg(const std::string& picture) {
    if (useTexture) {
        setPicture(picture);
        return;
    }
    // The cover is made at the first call and then kept. In this mode the button's own picture
    // never changes: a name other than selectedImage just hides the cover.
    Node* cover = getChildByTag(coverTag);
    if (!cover) cover = addSelectedPicture(0, coverTag);
    cover->visible = picture == selectedImage;
}

void PressedButton::setSelected(bool on) {
    if (on == selected) return;
    selected = on;
    setBg(on ? selectedImage : imageName);
    if (!on) removeChildByTag(pulseTag);
    else if (animate) addSelectedPicture(1, pulseTag)->runAction(CRUtils::createPulse());
}

void PressedButton::touchEnd(bool withSound) {
    if (selected) return;
    // Selected before the base class handles the tap, so that its handlers already find the new
    // state.
    setSelected(true);
    if (onTouchEnd && withSound) AudioResource::shareAudioResource()->playClickSound();
    QzBaseTouchSprite::touchEnd();
}
