// A picture that takes touches, and the base of the game's own buttons. The rules of a tap stand here once:
// the finger goes down inside while the sprite is shown and enabled, and comes up inside without having been
// dragged. Each kind of button says only how it differs.
//
//     button->onTouchEnd = {this, &Shop::onBuy};
#pragma once

#include "engine/sprite.h"
#include "engine/touches.h"

#include <optional>

class QzBaseTouchSprite : public Sprite {
public:
    QzBaseTouchSprite() { setTouchEnabled(true); }
    static QzBaseTouchSprite* create(const std::string& picture, int priority);
    bool initWithFile(const std::string& picture, int priority); // false when there is no such picture

    // Both get the sprite, and may remove it or its panel.
    Callback<Node*> onTouchBegin; // the finger has gone down on it
    Callback<Node*> onTouchEnd;   // it was tapped

    bool getEnable() const { return enabled; }
    virtual void setEnable(bool enable) { enabled = enable; }

    int getProirity() const { return getTouchPriority(); }
    void setProirity(int priority) { setTouchPriority(priority); }

    // Its bounds until another is set.
    Rect getTouchRect() const override { return touchRect.value_or(getBounds()); }
    void setTouchRect(Rect rect) { touchRect = rect; }

    // What a press and a tap do. Code may call them in a finger's place.
    virtual void touchBegin() { onTouchBegin(this); }
    virtual void touchEnd() { onTouchEnd(this); }

    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override;
    void touchEnded(const Touch& touch) override;
    void touchCancelled(const Touch&) override { endPress(); }
    bool acceptsInput() const override { return enabled; }

protected:
    // The end of a create(): the sprite, or null when its pictures are missing.
    template <class T, class... Arguments> static T* made(const Arguments&... arguments) {
        T* const sprite = new T;
        return sprite->initWithFile(arguments...) ? sprite : nullptr;
    }

    // Takes back what a press has begun: the finger has left or lifted, or the sprite leaves the stage.
    virtual void endPress() {}

    bool isUnder(const Touch& touch) const { return getTouchRect().contains(fromWorld(touch.location)); }
    void onExit() override;

    std::string imageName; // from which the light and the grey picture are derived

private:
    bool enabled = true;
    std::optional<Rect> touchRect;
};
