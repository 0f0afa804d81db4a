// Scroll views with a priority. A view's content size is its window; how far it scrolls follows from the size
// of its container. Buttons inside stand at a later priority than the view, so that a drag may begin on them.
#pragma once

#include "Controlls/QzContainLayer.h"
#include "engine/scroll_view.h"

#include <optional>

class QzScrollView : public ScrollView {
public:
    static QzScrollView* create(int priority, Size viewSize, Node* container = nullptr);

    Rect getVisableRect() const { return getBounds(); }
    Point getContainLayerPoi() const { return getOffset(); }

protected:
    QzScrollView(int priority, Size viewSize, Node* container);
};

// Which way a finger has set out: for views that lie within each other, and leave the other way to the other.
class DirectionLock {
public:
    static bool hasLeftStart(const Touch& touch);

    // Empty until the finger has left its start; from then on always the same.
    std::optional<ScrollView::Direction> directionOf(const Touch& touch);
    void reset() { decided.reset(); }

private:
    std::optional<ScrollView::Direction> decided;
};

// Follows only a finger that sets out up or down.
class QzVertScrollView : public QzScrollView {
public:
    static QzVertScrollView* create(int priority, Size viewSize, Node* container = nullptr);

    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override;

private:
    using QzScrollView::QzScrollView;

    DirectionLock lock;
};
