#include "engine/control.h"

#include "engine/canvas.h"
#include "engine/notifications.h"

#include <algorithm>

Control::Control() {
    anchor = Anchor::centre;
    setTouchEnabled(true);
}

void Control::addHandler(Callback<Node*> handler) {
    handlers.emplace_back(++lastHandler, std::move(handler));
}

void Control::setHandler(Callback<Node*> handler) {
    handlers.clear();
    addHandler(std::move(handler));
}

void Control::tap() {
    if (!enabled) return;
    post(clickNote);
    for (const auto due = handlers; const auto& [id, handler] : due) {
        const bool stillThere = std::ranges::count(handlers, id, [](const auto& one) { return one.first; });
        if (stillThere) handler(this);
    }
}

bool Control::isReachable() const {
    for (const Node* node = this; node; node = node->getParent()) {
        if (!node->visible || !node->acceptsInput()) return false;
    }
    return true;
}

bool Control::isUnder(const Touch& touch) const { return getBounds().contains(fromWorld(touch.location)); }

bool Control::touchBegan(const Touch& touch) {
    if (!isReachable() || !isUnder(touch)) return false;
    if (!std::exchange(pressed, true)) highlightedBefore = highlighted;
    highlighted = true;
    return true;
}

void Control::touchMoved(const Touch& touch) {
    if (pressed) highlighted = highlightedBefore || (!touch.isDrag() && isUnder(touch));
}

void Control::touchEnded(const Touch& touch) {
    if (!pressed) return; // of two fingers, the first to lift has had its say
    endPress();
    if (!touch.isDrag() && isReachable() && isUnder(touch)) tap();
}

void Control::touchCancelled(const Touch&) { endPress(); }

void Control::onExit() {
    endPress();
    Node::onExit();
}

void Control::endPress() {
    if (std::exchange(pressed, false)) highlighted = highlightedBefore;
}

void Control::drawZoomed(Canvas& canvas) {
    constexpr float zoom = 1.08f;
    const Point shift = getContentSize().centre() * (1 - zoom);
    canvas.transform = canvas.transform * Transform{zoom, 0, 0, zoom, shift.x, shift.y};
    Node::drawBranch(canvas);
}
