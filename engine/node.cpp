#include "engine/node.h"

#include "engine/action.h"
#include "engine/canvas.h"
#include "engine/timers.h"
#include "engine/touches.h"

#include <algorithm>
#include <cmath>
#include <numbers>

Node::~Node() {
    for (Node* child : children) child->parent = nullptr; // somebody else may hold it
    for (Action* action : actions) action->abandon();
    unscheduleAll(this);
    Touches::remove(this);
}

bool Node::isClosed() const {
    for (const Node* node = this; node; node = node->parent) {
        if (node->Object::isClosed()) return true;
    }
    return false;
}

bool Node::isShown() const {
    for (const Node* node = this; node; node = node->parent) {
        if (!node->visible) return false;
    }
    return true;
}

// Spaces

Transform Node::toParentTransform() const {
    Transform turn{.a = scaleX, .d = scaleY};
    if (rotation != 0) {
        const float angle = rotation * (std::numbers::pi_v<float> / 180);
        const float cos = std::cos(angle), sin = std::sin(angle);
        turn = {cos * scaleX, -sin * scaleX, sin * scaleY, cos * scaleY};
    }
    const Point pivot = getContentSize().at(anchor);
    const Point origin = (ignoresAnchor ? position + pivot : position) - turn(pivot);
    return {turn.a, turn.b, turn.c, turn.d, origin.x, origin.y};
}

Transform Node::toWorldTransform() const {
    Transform transform = toParentTransform();
    for (const Node* above = parent; above; above = above->parent)
        transform = above->toParentTransform() * transform;
    return transform;
}

Rect Node::getBoundingBox() const { return toParentTransform()(getBounds()); }
Rect Node::getWorldBox() const { return toWorldTransform()(getBounds()); }
Point Node::toWorld(Point own) const { return toWorldTransform()(own); }
Point Node::fromWorld(Point world) const { return toWorldTransform().inverse()(world); }
Point Node::toSpaceOf(const Node* other, Point own) const { return other->fromWorld(toWorld(own)); }

// Family

void Node::adopt(Node* child) {
    if (child) adopt(child, child->z);
}

void Node::adopt(Node* child, int z, std::int32_t tag) {
    if (child) child->tag = tag;
    adopt(child, z);
}

void Node::adopt(Node* child, int z) {
    if (!child) return;
    for (const Node* above = this; above && (above == child || !child->children.empty());
         above = above->parent) {
        if (above == child) return logLine("A node cannot be added below itself");
    }
    while (child->parent) child->detach(Cleanup::no); // leaving, it may have been put elsewhere

    static std::uint64_t arrivals = 0;
    child->parent = this;
    child->z = z;
    child->arrival = ++arrivals;
    if (!children.empty() && z < children.back()->z) sorted = false;
    children.emplace_back(child);
    if (onStage) child->enterStage();
}

void Node::detach(Cleanup cleanup) {
    Node* const from = parent;
    if (!from) return;
    if (onStage) leaveStage();
    if (parent != from) return; // it removed or moved itself while leaving
    if (cleanup == Cleanup::yes) cleanUp();
    parent = nullptr;
    std::erase(from->children, this);
}

void Node::removeChildByTag(std::int32_t tag, Cleanup cleanup) {
    if (Node* child = getChildByTag(tag)) child->detach(cleanup);
}

void Node::removeAllChildren(Cleanup cleanup) {
    for (Node* child : getChildren()) {
        if (child->parent == this) child->detach(cleanup);
    }
}

void Node::cleanUp() {
    std::vector<Node*> left{this};
    while (!left.empty()) {
        Node* const node = left.back();
        left.pop_back();
        node->stopAllActions();
        unscheduleAll(node);
        left.insert(left.end(), node->children.begin(), node->children.end());
    }
}

// Z-orders may change many times in a frame, so the children are sorted only when somebody looks.
const std::vector<Ref<Node>>& Node::sortedChildren() const {
    if (!std::exchange(sorted, true))
        std::ranges::sort(
            children, {}, [](const Node* child) { return std::pair(child->z, child->arrival); });
    return children;
}

std::vector<Node*> Node::getChildren() const {
    sortedChildren();
    return {children.begin(), children.end()};
}

Node* Node::getChildByTag(std::int32_t tag) const {
    for (Node* child : sortedChildren()) {
        if (child->tag == tag) return child;
    }
    return nullptr;
}

void Node::setZOrder(int order) {
    if (std::exchange(z, order) != order && parent) parent->sorted = false;
}

// The stage. Entering and leaving may add and remove children, hence the copies; bare pointers will do, since
// nothing dies before the frame ends.

void Node::enterStage() {
    onStage = true;
    renewTouches();
    contained([this] { onEnter(); });
    for (Node* child : getChildren()) {
        if (onStage && child->parent == this && !child->onStage) child->enterStage();
    }
}

void Node::leaveStage() {
    onStage = false;
    Touches::remove(this);
    for (Node* child : getChildren()) {
        if (!onStage && child->parent == this && child->onStage) child->leaveStage();
    }
    contained([this] { onExit(); });
}

// Actions

Action* Node::runAction(Action* action) { return action ? action->runOn(this) : nullptr; }

Action* Node::runAction(Action* action, std::uint32_t tag) {
    Action* const running = runAction(action);
    if (running) running->tag = tag;
    return running;
}

Action* Node::getActionByTag(std::uint32_t tag) const {
    const auto found = std::ranges::find(actions, tag, &Action::tag);
    return found == actions.end() ? nullptr : *found;
}

void Node::stopAction(const Action* action) {
    if (!action) return;
    const auto found = std::ranges::find_if(
        actions, [&](const Action* mine) { return mine == action || mine->original == action; });
    if (found != actions.end()) (*found)->cancel();
}

void Node::stopActionByTag(std::uint32_t tag) { stopAction(getActionByTag(tag)); }

void Node::stopAllActions() {
    for (Action* action : std::exchange(actions, {})) action->end();
}

// Touches

void Node::setTouchEnabled(bool enabled) {
    if (std::exchange(touchEnabled, enabled) == enabled) return;
    if (enabled) renewTouches();
    else Touches::remove(this);
}

void Node::setTouchPriority(int priority) {
    if (std::exchange(touchPriority, priority) != priority) renewTouches();
}

void Node::renewTouches() {
    if (onStage && touchEnabled) registerForTouches();
}

void Node::registerForTouches() { Touches::addTargeted(this, touchPriority, swallowsTouches); }

// Drawing

void Node::visit(Canvas& canvas) {
    if (!visible) return;
    const Transform outer = canvas.transform;
    canvas.transform = outer * toParentTransform();
    drawBranch(canvas);
    canvas.transform = outer;
}

void Node::drawBranch(Canvas& canvas) {
    sortedChildren();
    std::size_t next = 0;
    for (; next < children.size() && children[next]->z < 0; ++next) children[next]->visit(canvas);
    draw(canvas);
    for (; next < children.size(); ++next) children[next]->visit(canvas);
}
