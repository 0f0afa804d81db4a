/*
 * A sideways drag slides the container by one view width, and moveOut then empties it, puts it
 * back at the origin and has the filler build a list for the new page.
 */
#include "Controlls/EnlistView.h"

#include "engine/actions.h"

#include <cmath>

EnlistScrollView* EnlistScrollView::create(int priority, Size viewSize, Node* container) {
    return new EnlistScrollView(priority, viewSize, container);
}

void EnlistScrollView::setPageContent(int count, Filler filler) {
    pageCount = count;
    fill = filler;
    page = 0;
    moveOut();
}

void EnlistScrollView::touchEnded(const Touch& touch) {
    const Point way = touch.location - touch.start;
    if (!release(touch) || !touch.isDrag() || std::abs(way.x) < std::abs(way.y)) return;

    const int step = way.x < 0 ? 1 : -1;
    // A slide that is still running blocks the next swipe, so moveOut finishes for one page before
    // the page number changes again.
    if (page + step < 0 || page + step >= pageCount || getContainer()->hasActions()) return;
    page += step;
    getContainer()->runAction(Act::sequence({Act::moveTo(0.2, {float(-step) * getContentSize().width, 0}),
                                             Act::call(this, &EnlistScrollView::moveOut)}));
}

void EnlistScrollView::moveOut() {
    getContainer()->removeAllChildren();
    setOffset({});
    fill(getContainer()->addChild(EnlistView::createWith(getTouchPriority(), getContentSize())), page);
}
