/*
 * Scrolls a container behind a window of fixed size; the vertical view lets a drag through only
 * once DirectionLock has settled that it runs up or down. An accepted new touch clears the lock.
 */
#include "Controlls/QzScrollView.h"

#include <cmath>

QzScrollView::QzScrollView(int priority, Size viewSize, Node* container) {
    setContentSize(viewSize);
    setTouchPriority(priority);
    if (container) setContainer(container);
}

QzScrollView* QzScrollView::create(int priority, Size viewSize, Node* container) {
    return new QzScrollView(priority, viewSize, container);
}

bool DirectionLock::hasLeftStart(const Touch& touch) { return (touch.location - touch.start).length() > 10; }

std::optional<ScrollView::Direction> DirectionLock::directionOf(const Touch& touch) {
    using enum ScrollView::Direction;
    const Point way = touch.location - touch.start;
    // A tie counts as horizontal: a way of {12, 12} gives horizontal, {5, -12} gives vertical. The
    // first answer holds until reset(), however the finger turns later.
    if (!decided && hasLeftStart(touch)) decided = std::abs(way.x) >= std::abs(way.y) ? horizontal : vertical;
    return decided;
}

QzVertScrollView* QzVertScrollView::create(int priority, Size viewSize, Node* container) {
    auto* const view = new QzVertScrollView(priority, viewSize, container);
    view->direction = Direction::vertical;
    return view;
}

bool QzVertScrollView::touchBegan(const Touch& touch) {
    if (!QzScrollView::touchBegan(touch)) return false;
    lock.reset();
    return true;
}

void QzVertScrollView::touchMoved(const Touch& touch) {
    // An empty answer is unequal to vertical, so moves within the first 10 units scroll nothing.
    if (lock.directionOf(touch) == Direction::vertical) QzScrollView::touchMoved(touch);
}
