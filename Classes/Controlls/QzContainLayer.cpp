/*
 * Stacks collected nodes into a scrollable layer, and claims touches on its hidden parts.
 */
#include "Controlls/QzContainLayer.h"

QzContainLayer* QzContainLayer::create(int priority) {
    auto* const layer = new QzContainLayer;
    layer->setTouchPriority(priority);
    layer->setTouchEnabled(true);
    return layer;
}

void QzContainLayer::addContain(Node* node) {
    if (node) stack.emplace_back(node);
}

// Nodes of heights 30 and 50 land at y 0 and 30, and the layer becomes 80 high. Its width is the
// last node's.
void QzContainLayer::showAllChild() {
    removeAllChildren();
    Size size;
    for (Node* node : stack) {
        addChild(node)->position = {0, size.height};
        size = {node->getContentSize().width, size.height + node->getContentSize().height};
    }
    setContentSize(size);
}

bool QzContainLayer::touchBegan(const Touch& touch) {
    const auto isUnderTouch = [&](const Node* node) {
        return node->getBounds().contains(node->fromWorld(touch.location));
    };
    // Inside the layer but outside its parent means scrolled out of sight.
    return getParent() && isShown() && isUnderTouch(this) && !isUnderTouch(getParent());
}
