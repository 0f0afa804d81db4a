// Nodes as large as the screen: the scene, and the layers that screens are built on.
#pragma once

#include "engine/node.h"
#include "engine/touches.h"

#include <span>

// The root of what the director shows.
class Scene : public Node {
public:
    Scene();
    static Scene* create() { return new Scene; }
};

// Is placed by its lower left corner. Once its touches are enabled it claims them anywhere on the screen,
// visible or not.
class Layer : public Node {
public:
    Layer();
    static Layer* create() { return new Layer; }

    // A targeted layer gets touchBegan() and the others of Node; a multi-touch one gets the four below.
    enum class TouchMode { targeted, multiTouch };
    void setTouchMode(TouchMode mode);

    bool touchBegan(const Touch&) override { return true; }
    virtual void touchesBegan(std::span<const Touch>) {}
    virtual void touchesMoved(std::span<const Touch>) {}
    virtual void touchesEnded(std::span<const Touch>) {}
    virtual void touchesCancelled(std::span<const Touch>) {}

    virtual bool onBackKey() { return false; } // true when it has handled the key

protected:
    void registerForTouches() override;

private:
    TouchMode touchMode = TouchMode::targeted;
};

// Filled with its colour at its opacity.
class ColorLayer : public Layer {
public:
    explicit ColorLayer(Rgba fill = {});
    static ColorLayer* create(Rgba fill = {}) { return new ColorLayer(fill); }
    static ColorLayer* create(Rgba fill, Size size);

protected:
    void draw(Canvas& canvas) override;
};

// Shows of its children only what lies within its size.
class ClippingNode : public Node {
public:
    static ClippingNode* create(Size size = {});

protected:
    void drawBranch(Canvas& canvas) override;
};
