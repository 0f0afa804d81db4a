#include "engine/scroll_view.h"

#include "engine/action.h"
#include "engine/canvas.h"
#include "engine/clock.h"
#include "engine/timers.h"

#include <algorithm>
#include <cmath>

static constexpr std::uint32_t glideTag = 0x5C2011;

// Runs on the container, so that whoever stops the container's actions stops this too.
struct ScrollView::Glide : CustomAction<Glide> {
    Glide(ScrollView* view, Point to) : CustomAction(0.15), view(view), to(to) {}

    void start() override { from = target->position; }
    void update(float t) override {
        if (view) view->moveContainer(t < 1 ? from + (to - from) * (t * (2 - t)) : to);
    }

    Weak<ScrollView> view;
    Point from, to;
};

ScrollView::ScrollView() {
    swallowsTouches = false;
    setTouchEnabled(true);
    setContainer(nullptr);
}

ScrollView* ScrollView::create(Size viewSize, Node* container) {
    auto* const view = new ScrollView;
    view->setContentSize(viewSize);
    if (container) view->setContainer(container);
    return view;
}

void ScrollView::setContainer(Node* newContainer) {
    stopDecelerating();
    if (container) container->stopActionByTag(glideTag);
    if (container && container != newContainer && container->getParent() == this) container->detach();
    container = newContainer ? newContainer : Node::create();
    container->anchor = Anchor::bottomLeft;
    container->ignoresAnchor = false;
    if (container->getParent() != this) addChild(getContainer());
}

// The offset

void ScrollView::setOffset(Point offset, bool animated) {
    container->stopActionByTag(glideTag);
    if (!animated) return moveContainer(offset);
    stopDecelerating();
    container->runAction(new Glide(this, offset), glideTag);
}

void ScrollView::moveContainer(Point offset) {
    container->position = offset;
    if (ScrollViewDelegate* const listener = delegate)
        contained([&] { listener->scrollViewDidScroll(this); });
}

Point ScrollView::getMinOffset() const {
    const Size view = getContentSize(), content = container->getContentSize();
    return {view.width - content.width * container->scaleX, view.height - content.height * container->scaleY};
}

// A container that is smaller than the view rests at the left, and at the top.
Point ScrollView::withinBounds(Point offset) const {
    const Point min = getMinOffset(), max = getMaxOffset();
    if (direction != Direction::vertical) offset.x = std::min(std::max(offset.x, min.x), max.x);
    if (direction != Direction::horizontal) offset.y = std::max(std::min(offset.y, max.y), min.y);
    return offset;
}

bool ScrollView::isWithinBounds() const { return withinBounds(getOffset()) == getOffset(); }

void ScrollView::scrollBy(Point distance) {
    const Point offset = getOffset() + distance;
    moveContainer(bounces ? offset : withinBounds(offset));
}

// Fingers

bool ScrollView::touchBegan(const Touch& touch) {
    if (!isShown() || !getBounds().contains(fromWorld(touch.location))) return false;

    // A finger is never reported as lifted when dragging was switched off under it.
    std::erase_if(heldFingers, [&](int held) { return held == touch.finger || !Touches::isMultiTouch(); });
    heldFingers.push_back(touch.finger);
    scrollDistance = {};
    stopDecelerating();
    container->stopActionByTag(glideTag);
    return true;
}

void ScrollView::touchMoved(const Touch& touch) {
    if (!isShown() || heldFingers.empty() || heldFingers.back() != touch.finger) return;
    scrollDistance = fromWorld(touch.location) - fromWorld(touch.previous);
    if (direction == Direction::vertical) scrollDistance.x = 0;
    if (direction == Direction::horizontal) scrollDistance.y = 0;
    lastMoveTime = Clock::elapsed();
    scrollBy(scrollDistance);
}

void ScrollView::touchEnded(const Touch& touch) {
    if (!release(touch)) return;
    const bool cameToRest = Clock::elapsed() - lastMoveTime > 0.2;
    if (cameToRest) scrollDistance = {};
    startDecelerating();
}

void ScrollView::touchCancelled(const Touch& touch) {
    if (release(touch)) settle();
}

bool ScrollView::release(const Touch& touch) {
    return std::erase(heldFingers, touch.finger) > 0 && heldFingers.empty();
}

// After the finger

void ScrollView::startDecelerating() { schedule(this, &ScrollView::decelerate, everyFrame()); }
void ScrollView::stopDecelerating() { unschedule(this, &ScrollView::decelerate); }

void ScrollView::decelerate() {
    if (scrollDistance != Point{}) scrollBy(scrollDistance);
    scrollDistance = scrollDistance * decelerationRate;
    const bool slow = std::abs(scrollDistance.x) <= 1 && std::abs(scrollDistance.y) <= 1;
    if (!slow && isWithinBounds()) return;
    stopDecelerating();
    settle();
}

void ScrollView::settle() {
    if (!isWithinBounds()) setOffset(withinBounds(getOffset()), true);
}

void ScrollView::drawBranch(Canvas& canvas) {
    if (!clips) return Layer::drawBranch(canvas);
    const Canvas::Clip clip(canvas, getBounds());
    Layer::drawBranch(canvas);
}

void ScrollView::onExit() {
    heldFingers.clear();
    Layer::onExit();
}
