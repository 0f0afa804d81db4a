/*
 * Puts widgets made in code where a layout has placeholder nodes. The list and scroll views take
 * their size from the placeholder, and inPlaceOf() then swaps the two and returns the widget in
 * its own type. A horizontal list is made as an ordinary list scroll view and then configured by
 * the same reset method that can refill it later.
 */
#include "Controlls/CCBUtils.h"

#include "Controlls/Placement.h"
#include "Controlls/QzDownButton.h"

namespace {

template <class Widget> Widget* inPlaceOf(Node* placeholder, Widget* widget) {
    replacePlaceholder(placeholder, widget);
    return widget;
}

} // namespace

Progress* CCBUtils::createProcess(Sprite* sprite) {
    // The sprite is both the bar's picture and the node that it replaces, so its scale is copied
    // to keep the size.
    Progress* const bar = Progress::create(sprite);
    bar->midpoint = bar->anchor = Anchor::bottomLeft;
    // With the midpoint at the left and a change in x only, the bar grows from left to right at
    // full height.
    bar->changeRate = {1, 0};
    bar->scaleX = sprite->scaleX;
    bar->scaleY = sprite->scaleY;
    return inPlaceOf(sprite, bar);
}

QzDownButton* CCBUtils::createDownButton(const std::string& normal,
                                         const std::string& light,
                                         int priority,
                                         Node* placeholder) {
    return inPlaceOf(placeholder, QzDownButton::create(normal, light, priority));
}

QzListView* CCBUtils::createListView(int priority, Node* placeholder) {
    // The size is read as the widget is created, before the swap takes the placeholder out.
    return inPlaceOf(placeholder, QzListView::createWith(priority, placeholder->getContentSize()));
}

QzScrollView* CCBUtils::createScrollView(int priority, Node* placeholder) {
    return inPlaceOf(placeholder, QzScrollView::create(priority, placeholder->getContentSize()));
}

QzListScrollView* CCBUtils::createListScrollView(int priority, Node* placeholder) {
    const Size size = placeholder->getContentSize();
    return inPlaceOf(placeholder, QzListScrollView::create(0, 1, size.width, priority, size));
}

QzListScrollView* CCBUtils::createHorizontalListScrollView(
    int priority, Node* placeholder, int count, int columns, int rows, ScrollViewChildCreator* creator) {
    QzListScrollView* const view = createListScrollView(priority, placeholder);
    resetHorizontalListScrollView(view, QzContainLayer::create(priority), count, columns, rows, creator);
    return view;
}

void CCBUtils::resetHorizontalListScrollView(
    QzListScrollView* view, Node* layer, int count, int columns, int rows, ScrollViewChildCreator* creator) {
    // The config is replaced as a whole, so settings not named here fall back to their defaults.
    // It is set before resetChildren(), so that the new children follow it.
    view->config = {.columns = columns, .rows = rows, .creator = creator, .creatorPlacesCells = true};
    view->resetChildren(count, layer);
}
