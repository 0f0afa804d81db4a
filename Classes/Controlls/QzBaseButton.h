// A touch sprite with a click, a light and a grey picture, a caption, and pictures on top. It does not light
// up by itself: QzButton does.
#pragma once

#include "Controlls/QzBaseTouchSprite.h"
#include "engine/label.h"

class LayoutProperties;

class QzBaseButton : public QzBaseTouchSprite {
public:
    // The children that buttons look after.
    enum ChildTag {
        captionTag = 20,
        imageTag = 21,
        coolDownImageTag = 22,
        markTag = 23,
        secondMarkTag = 24,
        bustTag = 30,
        tickTag = 2007,
    };

    // An empty name is no picture. Null when the normal one is missing.
    static QzBaseButton* create(const std::string& picture, int priority);
    static QzBaseButton* createWithFileAndPriority(const std::string& normal,
                                                   const std::string& light,
                                                   const std::string& grey,
                                                   int priority);
    bool initWithFile(const std::string& picture, int priority);
    bool
    initWithFile(const std::string& normal, const std::string& light, const std::string& grey, int priority);

    bool getSound() const { return sound; }
    void setSound(bool on) { sound = on; }

    // Its own picture

    void setEnable(bool enable) override; // without a grey picture, one is derived
    void setButtonLight(bool lit);
    void
    setButtonBgImage(const std::string& normal, const std::string& light = {}, const std::string& grey = {});
    void setButtonBgImage(SpriteFrame* normal, SpriteFrame* light, SpriteFrame* grey);
    void stretchTo(Size size); // as a nine-patch, in every state
    Size getContentSize() const override;

    // The caption, which shrinks where it is too long. Font and size count when it is first made.

    Label* setLbl(const std::string& text, const std::string& font = Fonts::bold, float size = 20);
    Label* getLbl() const { return getChildByTag<Label>(captionTag); }
    void setLblColor(Color color);
    void setLblPosition(float x, float y); // in fractions of the size
    std::string shownText() const override;

    // Pictures on top; x and y are fractions of the size. Each answers its sprite, or null.

    Sprite* setImage(const std::string& picture, int z = 0, float scale = 1, float x = 0.5f, float y = 0.5f);
    Sprite* setGayImage(const std::string& picture, int z = 0); // in grey
    void removeImage() { removeChildByTag(imageTag); }
    Sprite* addImage(const std::string& picture, int z, int tag = -1);
    Sprite* addImage(const std::string& picture, int z, float scale, float x, float y);
    Sprite* setBustImage(const std::string& maskedJpg, int z);
    Sprite* setBustGayImage(const std::string& maskedJpg, int z); // paler

    void touchBegin() override { clickAndCall(onTouchBegin); }
    void touchEnd() override { clickAndCall(onTouchEnd); }

    // For a kind of layout node: pictures, size, caption and "enabled", named as those of a ControlButton.
    void readLayout(LayoutProperties& from, const char* lightProperty = "highlightedPicture");

protected:
    void click() const;
    void clickAndCall(const Callback<Node*>& callback);
    void showPressed(); // without a light picture, one is derived
    void showResting();
    void draw(Canvas& canvas) override;

    Ref<SpriteFrame> normalFrame, lightFrame, greyFrame;

private:
    void fitCaption();

    bool sound = true;
    Ref<NinePatch> stretched;
    Point captionPlace = Anchor::centre;
};
