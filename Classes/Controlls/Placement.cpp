/*
 * Builds labels, plates and stretched pictures in code, and moves or scales nodes to fit the
 * screen or a given room. What is built here goes through place(), which sets anchor and position
 * before adding the child. The functions that aim at a point of the screen share moveOwnPointTo(),
 * which shifts a node by the distance between where one of its points lies and where it should
 * lie.
 */
#include "Controlls/Placement.h"

#include "engine/director.h"
#include "engine/sprite.h"

#include <algorithm>

Label*
addLabel(Node* parent, const std::string& text, float size, Point position, Color color, Point anchor) {
    Label* const label = place(parent, Label::create(text, Fonts::bold, size), position, anchor);
    label->color = color;
    return label;
}

Label* addOutlinedLabel(
    Node* parent, const std::string& text, float size, Point position, Color color, Point anchor) {
    Label* const label = addLabel(parent, text, size, position, color, anchor);
    label->outline.width = 1;
    return label;
}

NinePatch* addNinePatch(Node* parent, const std::string& picture, float inset, Point position, Size size) {
    NinePatch* const patch = place(parent, NinePatch::create(), position);
    // Without the picture there is no size to reckon the insets from; the patch still gets its
    // content size and is returned.
    if (patch->setPicture(picture)) {
        const Size whole = patch->getNaturalSize();
        // With an inset of 10, a picture of 60 × 40 stretches only the 40 × 20 in its middle.
        patch->setFrame(
            patch->getFrame(), {}, {inset, inset, whole.width - 2 * inset, whole.height - 2 * inset});
    }
    patch->setContentSize(size);
    return patch;
}

Label* addTitlePlate(Node* window, const std::string& text) {
    const Point edge = window->getContentSize().at(Anchor::top) - Point{0, 6};
    place(window, Sprite::create("public/title.png"), edge);
    Label* const label = addLabel(window, text, 24, edge, Colors::gold);
    label->box = {240, 0};
    label->shrinksToFit = true;
    return label;
}

static void moveOwnPointTo(Node* node, Point own, Point world) {
    // Both points are compared in the parent's coordinates; a node without a parent takes the
    // world's.
    const Point wanted = node->getParent() ? node->getParent()->fromWorld(world) : world;
    // The transform holds the present scale and anchor, so a difference is enough. A point now at
    // (100, 50) and wanted at (160, 240) moves the node by (60, 190).
    node->position += wanted - node->toParentTransform()(own);
}

void putAtScreenPoint(Node* node, Point world) {
    moveOwnPointTo(node, node->getContentSize().at(node->anchor), world);
}

void centre(Node* node) {
    moveOwnPointTo(node, node->getContentSize().centre(), Director::designSize().centre());
}

void coverScreen(Node* node) {
    const Size screen = Director::designSize(), size = node->getContentSize();
    // An empty node would divide by zero. On a screen of 640 × 960, a node of 320 × 640 has the
    // ratios 2 and 1.5; by 2 it becomes 640 × 1280 and leaves no gap.
    if (!node->getBounds().isEmpty())
        node->setScale(std::max(screen.width / size.width, screen.height / size.height));
    // After scaling, which shifts the middle of a node that is not anchored there.
    centre(node);
}

void reachTop(Node* scenery) {
    const float height = scenery->getContentSize().height;
    if (height > 0)
        scenery->setScale(std::max(1.f, (Director::designSize().height - scenery->position.y) / height));
}

bool replacePlaceholder(Node* placeholder, Node* widget) {
    if (!placeholder || !widget || !placeholder->getParent()) return false;
    // Corners are compared, not positions, since the two may differ in anchor and scale.
    widget->position += placeholder->getBoundingBox().origin() - widget->getBoundingBox().origin();
    widget->name = placeholder->name;
    placeholder->getParent()->addChild(widget, placeholder->getZOrder(), placeholder->tag);
    // Detached last, because until then it still has to name the parent, the z-order and the tag.
    placeholder->detach();
    return true;
}

void shrinkInto(Node* node, Size room) {
    const Size size = node->getContentSize();
    // For 200 × 100 in a room of 100 × 80 the least of 1, 0.5 and 0.8 is taken: 0.5. This replaces
    // any scale set before.
    if (!node->getBounds().isEmpty())
        node->setScale(std::min({1.f, room.width / size.width, room.height / size.height}));
}
