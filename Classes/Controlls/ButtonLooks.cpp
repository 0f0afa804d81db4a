/*
 * Changes the backgrounds of buttons and manages two kinds of extra node for them. A grey
 * substitute is a sibling of the hidden button and is remembered in that button's userObject, so
 * userObject must not be used for anything else on such buttons. Flames are children found again
 * by their tag, which keeps a second call from adding another. The rest greys sprites, patches and
 * single button states.
 */
#include "Controlls/ButtonLooks.h"

#include "Controlls/CRUtils.h"
#include "Controlls/QzButton.h"
#include "ResourcesManager/ParticleResource.h"

namespace CommonUtility {

using State = ControlButton::State;

ControlButton* createControlButton(const std::string& normalImage,
                                   const std::string& highlightImage,
                                   float width,
                                   float height,
                                   bool mirrored) {
    ControlButton* const button = ControlButton::create();
    for (const auto& [image, state] :
         {std::pair{normalImage, State::normal}, {highlightImage, State::highlighted}}) {
        NinePatch* const background = NinePatch::create(image, {0, 0, width, height});
        // Only the background is flipped, not the button, so a title would stay readable.
        if (background && mirrored) background->scaleX = -1;
        button->setBackground(background, state);
    }
    button->setContentSize({width, height});
    return button;
}

void setButtonEnableImg(ControlButton* button, const std::string& image, Callback<Node*> onTap) {
    // If the picture cannot be had, the button keeps its look and size but still gets the new
    // handler.
    if (NinePatch* const background = NinePatch::create(image)) {
        button->setBackground(background);
        button->setBackground(image, State::highlighted);
        button->setContentSize(background->getNaturalSize());
    }
    button->setHandler(onTap);
}

// Substitutes

static Node* substituteOf(const ControlButton* button) {
    // Anything in userObject that is not a ControlButton, null included, counts as no substitute.
    return dynamic_cast<ControlButton*>(static_cast<Object*>(button->userObject));
}

static void dropSubstitute(ControlButton* button) {
    Node* const substitute = substituteOf(button);
    if (!substitute) return;
    substitute->detach();
    button->userObject = nullptr;
}

void setDisabledButton(ControlButton* button,
                       const std::string& greyImage,
                       float fontSize,
                       Callback<Node*> onTap) {
    // The old substitute goes first, so repeated calls do not pile them up, and the new one takes
    // the button's present disabled title, position and priority.
    dropSubstitute(button);
    button->visible = false;
    // The substitute needs a parent to stand in; without one the button is merely hidden.
    if (!button->getParent()) return;

    ControlButton* const substitute = ControlButton::create(button->getTitle(State::disabled), greyImage);
    substitute->setTitleSize(fontSize);
    if (const NinePatch* background = substitute->getBackground())
        substitute->setContentSize(background->getNaturalSize());
    // The centre of the bounding box is the same spot whatever anchor the button has.
    substitute->position = button->getBoundingBox().centre();
    substitute->setTouchPriority(button->getTouchPriority());
    substitute->setHandler(onTap);
    // The same parent and z-order keep the substitute at the button's depth among its neighbours.
    button->userObject = button->getParent()->addChild(substitute, button->getZOrder());
}

void setButtonEnableState(ControlButton* button,
                          bool enabled,
                          const std::string& greyImage,
                          float fontSize,
                          Callback<Node*> onGreyTap) {
    if (!enabled) return setDisabledButton(button, greyImage, fontSize, onGreyTap);
    dropSubstitute(button);
    button->visible = button->enabled = true;
}

// Showing a greyed button shows its substitute, and the button itself stays hidden. Since hiding
// drops the substitute, a later show brings back the ready button, and a caller who wants it grey
// must disable it again.
void setButtonVisible(ControlButton* button, bool visible) {
    if (!visible) dropSubstitute(button);
    Node* const substitute = substituteOf(button);
    (substitute ? substitute : button)->visible = visible;
}

// Flames

static Node* flameOf(Node* node, Rect rect, int tag) {
    // A flame that is already there is returned as it is, and a new rect does not move it. The
    // result is null if none could be made.
    Node* flame = node->getChildByTag(tag);
    if (!flame && (flame = ParticleResource::createFireEffect(node, rect, 0.5f))) flame->tag = tag;
    return flame;
}

void createButtonEffect(Node* node, Rect rect) { flameOf(node, rect, effectTag); }
void removeButtonEffect(Node* node) { node->removeChildByTag(effectTag); }

void setBtnState(ControlButton* button, bool enabled) {
    button->enabled = enabled;
    // This flame has a tag of its own, so removeButtonEffect() leaves it alone. It is made even
    // when the first call disables the button, and is then only hidden.
    if (Node* const flame = flameOf(button, button->getBounds(), 2001)) flame->visible = enabled;
}

// Grey

void setNodeGrayState(Node* node, bool gray) {
    // Null and nodes of other classes are passed over; grayControlButtonDisabledState() relies on
    // that when a button has no background.
    if (auto* const sprite = dynamic_cast<Sprite*>(node)) sprite->grey = gray;
    else if (auto* const patch = dynamic_cast<NinePatch*>(node)) patch->grey = gray;
}

void grayControlButtonDisabledState(ControlButton* button) {
    NinePatch* background = button->getBackground(State::disabled);
    // Both states can hold the very same patch, and greying it would grey the ready button. The
    // disabled state then gets a second patch made from the same frame.
    if (background && background == button->getBackground()) { // the normal state must keep its colours
        background = NinePatch::create(background->getFrame());
        button->setBackground(background, State::disabled);
    }
    setNodeGrayState(background, true);
}

void setButtonGrayBg(QzButton* button, bool enabled, const std::string& image, const std::string& grayImage) {
    // The grey frame is needed either way: as one of the three looks of an enabled button, or as
    // all three.
    SpriteFrame* const grey =
        grayImage.empty() ? CRUtils::getGraySpriteFrame(image) : CRUtils::initSpriteFrameWithName(grayImage);
    if (enabled)
        button->setButtonBgImage(
            CRUtils::initSpriteFrameWithName(image), CRUtils::getlightSpriteFrame(image), grey);
    else button->setButtonBgImage(grey, grey, grey);
}

} // namespace CommonUtility
