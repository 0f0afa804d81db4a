// Pages side by side, which snap into the window. The caller fills the container, or has it filled with a
// grid of cells.
#pragma once

#include "Controlls/QzListScrollViewPage.h"
#include "Controlls/QzScrollView.h"

class QzListScrollView;

class QzScrollDelegate {
public:
    virtual ~QzScrollDelegate() = default;
    virtual void scrollViewIndex(int /*page*/) {}      // the player has turned to another page
    virtual void scrollViewMoveChange(int /*page*/) {} // the nearest one, again and again while it moves
    virtual void scrollToEnd() {}                      // there is no further page that way
};

class ScrollViewChildCreator {
public:
    virtual ~ScrollViewChildCreator() = default;
    virtual Node* createScrollViewChild(QzListScrollView* view, int index, int page, int column, int row) = 0;
};

struct ScrollViewConfig {
    int columns = 1, rows = 1;
    float topMargin = 0, leftMargin = 0; // from a page's upper left to the anchor of its first cell
    float horizontalGap = 0, verticalGap = 0;
    Weak<ScrollViewChildCreator> creator;
    bool creatorPlacesCells = false;
};

class QzListScrollView : public QzScrollView {
public:
    static QzListScrollView*
    create(int index, int pageCount, float pageWidth, int priority, Size viewSize, Node* container = nullptr);

    // A grid in place of the placeholder; null when that has no parent.
    static QzListScrollView*
    createEx(int priority, Node* placeholder, int count, const ScrollViewConfig& config);

    Weak<QzScrollDelegate> scrollDelegate;
    bool inertia = false; // a swipe flies over many pages, instead of turning one
    ScrollViewConfig config;

    // Fills `layer` with the grid and makes it the container; without one, the container is emptied and used.
    void resetChildren(int count, Node* layer = nullptr);

    int getIndex() const { return index; } // the page where it rests, or is going to
    int getCurIndex() const;               // the page nearest to the window now
    void setListIndex(int index, bool animated);

    int getPageCount() const { return pageCount; }
    void setPageNum(int count);

    // Shows page dots at that point of the view's parent.
    void setScrollPage(Point point, QzListScrollViewPage* indicator = nullptr);

    void touchMoved(const Touch& touch) override;
    void touchEnded(const Touch& touch) override;

protected:
    QzListScrollView(int index, int pageCount, float pageWidth, int priority, Size viewSize, Node* container);

    void decelerate() override;
    void settle() override { adjust(); }

private:
    int nearestPage() const; // may lie beyond the last
    int existingPage(int page) const;
    void adjust();
    void reportMove();

    float pageWidth;
    int pageCount;
    int index = 0;
    Weak<QzListScrollViewPage> dots;
};

// Follows only a finger that sets out sideways.
class QzHorizeListScrollView : public QzListScrollView {
public:
    static QzHorizeListScrollView*
    create(int index, int pageCount, float pageWidth, int priority, Size viewSize, Node* container = nullptr);

    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override;

private:
    using QzListScrollView::QzListScrollView;

    DirectionLock lock;
};
