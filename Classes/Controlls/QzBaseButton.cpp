/*
 * A touch sprite that swaps its picture with its state and carries a caption and further pictures
 * as children. Its own frames are normal, light and grey; where one of the last two is lacking,
 * CRUtils is asked for one by the normal picture's name. After stretchTo() a nine-patch does the
 * drawing and takes over frame, colour, opacity and greyness at each draw. The caption's place is
 * kept as a share of the button's size, so that it can be reckoned again when that size changes.
 * readLayout() sets all this up from a layout's properties.
 */
#include "Controlls/QzBaseButton.h"

#include "Controlls/CRUtils.h"
#include "ResourcesManager/AudioResource.h"
#include "engine/layout.h"

#include <algorithm>

namespace {

// Its button answers for its text, so that whoever looks for the text finds the button.
struct Caption : Label {
    std::string shownText() const override { return {}; }
};

} // namespace

QzBaseButton* QzBaseButton::create(const std::string& picture, int priority) {
    return made<QzBaseButton>(picture, priority);
}

QzBaseButton* QzBaseButton::createWithFileAndPriority(const std::string& normal,
                                                      const std::string& light,
                                                      const std::string& grey,
                                                      int priority) {
    return made<QzBaseButton>(normal, light, grey, priority);
}

bool QzBaseButton::initWithFile(const std::string& picture, int priority) {
    return initWithFile(picture, {}, {}, priority);
}

bool QzBaseButton::initWithFile(const std::string& normal,
                                const std::string& light,
                                const std::string& grey,
                                int priority) {
    setTouchPriority(priority);
    setButtonBgImage(normal, light, grey);
    // False when no normal picture was found; the touch priority is set all the same.
    return normalFrame != nullptr;
}

// Its own picture

void QzBaseButton::setEnable(bool enable) {
    // Without a change the frame stays as it is, even if it shows the pressed picture just now.
    if (enable == getEnable()) return;
    // The base keeps the state, and showResting() reads it, so this comes first.
    QzBaseTouchSprite::setEnable(enable);
    showResting();
}

void QzBaseButton::showResting() {
    setFrame(normalFrame);
    if (!getEnable()) setFrame(greyFrame ? &*greyFrame : CRUtils::getGraySpriteFrame(imageName));
}

void QzBaseButton::showPressed() {
    // A disabled button keeps its resting picture under the finger.
    if (getEnable()) setFrame(lightFrame ? &*lightFrame : CRUtils::getlightSpriteFrame(imageName));
}

// Unlike showPressed(), this asks for no substitute: without a light picture of its own the button
// shows the normal one.
void QzBaseButton::setButtonLight(bool lit) { setFrame(lit && lightFrame ? lightFrame : normalFrame); }

void QzBaseButton::setButtonBgImage(const std::string& normal,
                                    const std::string& light,
                                    const std::string& grey) {
    const auto replace = [](Ref<SpriteFrame>& frame, const std::string& name) {
        SpriteFrame* const found = CRUtils::initSpriteFrameWithName(name);
        // A name that yields no frame leaves the old one in place, so a caller can change some of
        // the three pictures and keep the others.
        if (found) frame = found;
        return found != nullptr;
    };
    // The name changes only together with the frame, since the substitutes for light and grey are
    // looked up by it.
    if (replace(normalFrame, normal)) imageName = normal;
    replace(lightFrame, light);
    replace(greyFrame, grey);
    setFrame(normalFrame);
}

void QzBaseButton::setButtonBgImage(SpriteFrame* normal, SpriteFrame* light, SpriteFrame* grey) {
    // Here null clears a picture, where the overload with names would keep the old one.
    normalFrame = normal;
    lightFrame = light;
    greyFrame = grey;
    setFrame(normal);
}

void QzBaseButton::stretchTo(Size size) {
    // Not added as a child: draw() visits it directly. Its lower left anchor makes it start at the
    // button's own origin.
    stretched = NinePatch::create();
    stretched->anchor = Anchor::bottomLeft;
    stretched->setContentSize(size);
    // The same share of a new size: a caption at (0.5, 0.5) of 200 × 60 comes to stand at (100,
    // 30), and is fitted to the new width.
    setLblPosition(captionPlace.x, captionPlace.y);
}

Size QzBaseButton::getContentSize() const {
    // Captions and pictures on top are placed by this size, so it has to be the stretched one.
    return stretched ? stretched->getContentSize() : Sprite::getContentSize();
}

void QzBaseButton::draw(Canvas& canvas) {
    if (!stretched) return Sprite::draw(canvas);
    // The state functions change only the sprite's frame, so the patch catches up here, and only
    // when the frame differs.
    if (stretched->getFrame() != getFrame()) stretched->setFrame(getFrame());
    // Outside the tree of nodes the patch would not notice changes to the button, so these are
    // copied each time.
    stretched->color = color;
    stretched->opacity = opacity;
    stretched->grey = grey;
    stretched->visit(canvas);
}

// The caption

Label* QzBaseButton::setLbl(const std::string& text, const std::string& font, float size) {
    Label* caption = getLbl();
    // Font and size count only when the caption is made; a later call changes the text and keeps
    // the look.
    if (!caption) {
        caption = addChild(new Caption, 2, captionTag);
        caption->font = font;
        caption->fontSize = size;
        caption->shrinksToFit = true;
        caption->position = getContentSize().at(captionPlace);
    }
    caption->text = text;
    fitCaption();
    return caption;
}

void QzBaseButton::setLblColor(Color captionColor) {
    if (Label* caption = getLbl()) caption->color = captionColor;
}

void QzBaseButton::setLblPosition(float x, float y) {
    // Kept even while there is no caption, for the one that setLbl() may make later.
    captionPlace = {x, y};
    if (Label* caption = getLbl()) caption->position = getContentSize().at(captionPlace);
    fitCaption();
}

// A caption that fits, or stands beside the button, keeps its own width: it may be anchored at an end.
void QzBaseButton::fitCaption() {
    Label* const caption = getLbl();
    if (!caption) return;
    // Without a box the label can be measured at its natural width; the box from the last fitting
    // would falsify that.
    caption->box = {};
    // The margin on each side is an eighth of the width, at most 14: a button 80 wide leaves 60
    // for the text, one 200 wide leaves 172.
    const float width = getContentSize().width, room = width - 2 * std::min(width / 8, 14.f);
    // A share below 0 or above 1 lies outside the button, whose width then sets no limit.
    const bool beside = captionPlace.x < 0 || captionPlace.x > 1;
    if (!beside && caption->getContentSize().width > room) caption->box = {room, 0};
}

std::string QzBaseButton::shownText() const {
    const Label* const caption = getLbl();
    // A hidden caption counts as no text.
    return caption && caption->visible ? caption->text : "";
}

// Pictures on top

Sprite* QzBaseButton::addImage(const std::string& picture, int z, float scale, float x, float y) {
    Sprite* const image = addChild(Sprite::create(picture), z);
    if (!image) return nullptr;
    // Shares of the size, as for the caption, but reckoned only once: stretchTo() does not move
    // these pictures, so stretch the button before adding them.
    image->position = getContentSize().at({x, y});
    image->setScale(scale);
    return image;
}

Sprite* QzBaseButton::addImage(const std::string& picture, int z, int childTag) {
    Sprite* const image = addImage(picture, z, 1, 0.5f, 0.5f);
    // Pictures added this way pile up, even under one tag; setImage() replaces instead.
    if (image) image->tag = childTag;
    return image;
}

Sprite* QzBaseButton::setImage(const std::string& picture, int z, float scale, float x, float y) {
    // The old picture goes first, so a new one that cannot be found leaves the button without any.
    removeImage();
    Sprite* const image = addImage(picture, z, scale, x, y);
    if (image) image->tag = imageTag;
    return image;
}

Sprite* QzBaseButton::setGayImage(const std::string& picture, int z) {
    Sprite* const image = setImage(picture, z);
    if (image) image->grey = true;
    return image;
}

Sprite* QzBaseButton::setBustImage(const std::string& maskedJpg, int z) {
    // The bust has its own tag, and so can be changed without touching the picture of setImage().
    removeChildByTag(bustTag);
    Sprite* const bust = addChild(Sprite::create(CRUtils::getJpgImage(maskedJpg)), z, bustTag);
    if (!bust) return nullptr;
    bust->anchor = Anchor::bottomLeft;
    // Fixed points from the lower left corner, not shares: the place does not depend on the
    // button's size.
    bust->position = {15, 35};
    bust->setScale(0.4f);
    return bust;
}

Sprite* QzBaseButton::setBustGayImage(const std::string& maskedJpg, int z) {
    Sprite* const bust = setBustImage(maskedJpg, z);
    // Dimmed by its opacity, where setGayImage() greys the picture.
    if (bust) bust->opacity = 180;
    return bust;
}

void QzBaseButton::click() const {
    if (sound) AudioResource::shareAudioResource()->playClickSound();
}

void QzBaseButton::clickAndCall(const Callback<Node*>& callback) {
    // Without a callback there is no click sound either.
    if (!callback) return;
    // Before the callback, which may remove this button.
    click();
    callback(this);
}

// The caller names the property that holds the light picture; the other names are fixed.
void QzBaseButton::readLayout(LayoutProperties& from, const char* lightProperty) {
    setButtonBgImage(from.get<std::string>("picture"),
                     from.get<std::string>(lightProperty),
                     from.get<std::string>("disabledPicture"));
    // Before the caption is made, so that setLbl() places and fits it by the final size.
    if (Size size; from.read("size", size)) stretchTo(size);
    from.get<float>("inset"); // the styles of control buttons serve here too; the middle third stretches

    const float fontSize = from.get("fontSize", 20.f);
    const Color textColor = from.get("textColor", Colors::white);
    std::string text;
    from.readText("text", text);
    // Called for an empty text too, so that there is a caption which setLblColor() and others can
    // find.
    setLbl(text, Fonts::bold, fontSize)->color = textColor;
    from.read("sound", sound);
    // After the pictures, since setButtonBgImage() shows the normal frame and would hide the grey
    // one.
    if (!from.get("enabled", true)) setEnable(false);
}
