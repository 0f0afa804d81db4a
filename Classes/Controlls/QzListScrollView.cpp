/*
 * Lays cells out in pages and snaps the container to one of them. The offset is the page number
 * times the negative page width, and nearestPage() reads it back the other way. Releasing a finger
 * leads to adjust(), at once or, with inertia, through settle(); it picks the page, moves there
 * with setListIndex() and then tells the delegate. The index is the page aimed at, while
 * getCurIndex() follows the offset during the movement.
 */
#include "Controlls/QzListScrollView.h"

#include "Controlls/Placement.h"

#include <algorithm>
#include <cmath>

// The width is kept at 1 or more because nearestPage() divides by it.
QzListScrollView::QzListScrollView(
    int index, int pageCount, float pageWidth, int priority, Size viewSize, Node* container)
    : QzScrollView(priority, viewSize, container), pageWidth(std::max(pageWidth, 1.f)), pageCount(pageCount) {
    direction = Direction::horizontal;
    setListIndex(index, true);
}

QzListScrollView* QzListScrollView::create(
    int index, int pageCount, float pageWidth, int priority, Size viewSize, Node* container) {
    return new QzListScrollView(index, pageCount, pageWidth, priority, viewSize, container);
}

QzListScrollView*
QzListScrollView::createEx(int priority, Node* placeholder, int count, const ScrollViewConfig& config) {
    if (!placeholder) return nullptr;
    const Size size = placeholder->getContentSize();
    QzListScrollView* const view = create(0, 1, size.width, priority, size);
    if (!replacePlaceholder(placeholder, view)) return nullptr;

    // Must precede resetChildren(), which reads the grid and the creator from it.
    view->config = config;
    view->resetChildren(count, QzContainLayer::create(priority));
    return view;
}

void QzListScrollView::resetChildren(int count, Node* layer) {
    if (layer) setContainer(layer);
    else getContainer()->removeAllChildren();

    const Size window = getContentSize();
    const int columns = std::max(config.columns, 1), perPage = columns * std::max(config.rows, 1);
    // Rounds up: 7 cells at 6 to a page give (7 + 5) / 6 = 2 pages.
    setPageNum((count + perPage - 1) / perPage);
    getContainer()->setContentSize({float(pageCount) * window.width, window.height});

    for (int i = 0; i < count && config.creator; ++i) {
        // With 4 columns and 2 rows, cell 13 falls on page 1, column 1, row 1.
        const int page = i / perPage, column = i % columns, row = i % perPage / columns;
        Node* const cell =
            getContainer()->addChild(config.creator->createScrollViewChild(this, i, page, column, row));
        if (!cell || config.creatorPlacesCells) continue;

        const Size size = cell->getBoundingBox().size();
        // Rows go down from the window's top edge, as y grows upwards. The step is the cell's own
        // size plus the gap, so cells of unequal size do not line up.
        cell->position = {float(page) * window.width + config.leftMargin +
                              float(column) * (size.width + config.horizontalGap),
                          window.height - config.topMargin - float(row) * (size.height + config.verticalGap)};
    }
    // Stays on the same page after a refill, or goes to the last one if there are now fewer.
    setListIndex(existingPage(index), false);
}

// Pages

int QzListScrollView::nearestPage() const {
    // At width 400 an offset of -500 gives floor(1.75) = 1, and -600 gives 2, so the change comes
    // halfway.
    return std::max(0, static_cast<int>(std::floor((pageWidth / 2 - getOffset().x) / pageWidth)));
}

// The lower limit is applied last, so that no pages at all give 0 and not -1.
int QzListScrollView::existingPage(int page) const { return std::max(0, std::min(page, pageCount - 1)); }
int QzListScrollView::getCurIndex() const { return existingPage(nearestPage()); }

void QzListScrollView::setListIndex(int page, bool animated) {
    index = page;
    // Otherwise a glide still under way would go on moving the container.
    stopDecelerating();
    setOffset({float(-index) * pageWidth, 0}, animated);
    if (dots) dots->setCurPageIndex(index);
}

void QzListScrollView::setPageNum(int count) {
    pageCount = count;
    if (dots) dots->setPageNum(count);
}

void QzListScrollView::setScrollPage(Point point, QzListScrollViewPage* indicator) {
    if (!getParent()) return;
    if (dots) dots->removeFromParent();
    dots = place(getParent(), indicator ? indicator : QzListScrollViewPage::create(pageCount), point);
    dots->setCurPageIndex(index);
}

// Fingers

void QzListScrollView::touchMoved(const Touch& touch) {
    QzScrollView::touchMoved(touch);
    // After the base class has moved the container, so that the page is worked out from the new
    // offset.
    reportMove();
}

void QzListScrollView::touchEnded(const Touch& touch) {
    if (inertia) QzScrollView::touchEnded(touch);
    else if (release(touch)) adjust();
}

void QzListScrollView::decelerate() {
    QzScrollView::decelerate();
    reportMove();
}

void QzListScrollView::reportMove() {
    if (scrollDelegate) scrollDelegate->scrollViewMoveChange(getCurIndex());
}

// Without inertia, a quick last move turns one page from the index, however short the drag; a
// slower one settles on the nearest page. From page 2, a last move of -15 leads to page 3.
void QzListScrollView::adjust() {
    constexpr float flick = 10; // points in the finger's last move
    const float lastMove = std::exchange(scrollDistance, {}).x;

    int wanted = nearestPage();
    if (inertia) wanted = getCurIndex();
    else if (lastMove < -flick) wanted = index + 1;
    else if (lastMove > flick) wanted = index - 1;

    // The delegate comes last: it may turn the pages itself, or build them anew.
    const int before = index, page = existingPage(wanted);
    setListIndex(page, true);
    // On the last of 5 pages, a flick to the left wants page 5 and gets 4, which reports the end.
    // With inertia the wanted page is already within range, so this is not called.
    if (page != wanted && scrollDelegate) scrollDelegate->scrollToEnd();
    if (page != before && scrollDelegate) scrollDelegate->scrollViewMoveChange(page);
    // The delegate is held weakly and tested before each call, as the call before may have ended
    // it.
    if (page != before && scrollDelegate) scrollDelegate->scrollViewIndex(page);
}

QzHorizeListScrollView* QzHorizeListScrollView::create(
    int index, int pageCount, float pageWidth, int priority, Size viewSize, Node* container) {
    return new QzHorizeListScrollView(index, pageCount, pageWidth, priority, viewSize, container);
}

bool QzHorizeListScrollView::touchBegan(const Touch& touch) {
    if (!QzListScrollView::touchBegan(touch)) return false;
    // Each touch chooses its direction afresh.
    lock.reset();
    return true;
}

void QzHorizeListScrollView::touchMoved(const Touch& touch) {
    // Other moves are dropped here, so the container stays still and the delegate hears nothing.
    if (DirectionLock::hasLeftStart(touch) && lock.directionOf(touch) == Direction::horizontal)
        QzListScrollView::touchMoved(touch);
}
