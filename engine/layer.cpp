#include "engine/layer.h"

#include "engine/canvas.h"
#include "engine/director.h"

static void coverScreen(Node* node) {
    node->setContentSize(Director::designSize());
    node->anchor = Anchor::centre;
    node->ignoresAnchor = true;
}

Scene::Scene() { coverScreen(this); }

Layer::Layer() { coverScreen(this); }

void Layer::setTouchMode(TouchMode mode) {
    if (std::exchange(touchMode, mode) == mode || !isTouchEnabled()) return;
    setTouchEnabled(false);
    setTouchEnabled(true);
}

void Layer::registerForTouches() {
    if (touchMode == TouchMode::multiTouch) Touches::addMultiTouch(this, getTouchPriority());
    else Node::registerForTouches();
}

ColorLayer::ColorLayer(Rgba fill) {
    color = fill.color();
    opacity = fill.a;
}

ColorLayer* ColorLayer::create(Rgba fill, Size size) {
    ColorLayer* const layer = create(fill);
    layer->setContentSize(size);
    return layer;
}

void ColorLayer::draw(Canvas& canvas) { canvas.fill(getBounds(), Rgba::of(color, opacity)); }

ClippingNode* ClippingNode::create(Size size) {
    auto* const node = new ClippingNode;
    node->setContentSize(size);
    return node;
}

void ClippingNode::drawBranch(Canvas& canvas) {
    const Canvas::Clip clip(canvas, getBounds());
    Node::drawBranch(canvas);
}
