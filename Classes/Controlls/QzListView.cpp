/*
 * Lays nodes out along one axis in a scrolling container and hides those outside the window.
 * Filling the list ends in resetarr, which takes the items over, makes a new container when asked
 * or at first, places the items and then settles the offset. The first item of a vertical list
 * lies at the top of the content, so its start is the least offset and 0 is its far end.
 * Visibility is worked out after each reset, at each scroll callback and ten times a second.
 */
#include "Controlls/QzListView.h"

#include "Controlls/Placement.h"
#include "engine/timers.h"

#include <algorithm>

namespace {

Size scaledSize(const Node* node) {
    const Size size = node->getContentSize();
    return {size.width * node->scaleX, size.height * node->scaleY};
}

// `room` is what the item leaves free across the list. With 300 across, an item of 100 and a
// margin of 10, room is 200: start gives 10, centre 110 and end 190. In a centred list the margin
// thus shifts items off the middle.
float alignedIn(float room, float margin, TYPE_ALIGN align) {
    if (align == TYPE_ALIGN::end) return room - margin;
    return align == TYPE_ALIGN::centre ? margin + room / 2 : margin;
}

} // namespace

QzListView::QzListView(int priority, Size size) : scrollView(QzScrollView::create(priority, size)) {
    setContentSize(size);
    scrollView->direction = ScrollView::Direction::vertical;
    scrollView->getContainer()->setContentSize(size);
    addChild(scrollView);
}

QzListView* QzListView::createWith(int priority, Size size, const Items& items, TYPE_ALIGN align) {
    auto* const list = new QzListView(priority, size);
    list->align = align;
    if (!items.empty()) list->resetarr(items);
    return list;
}

QzListView* QzListView::createEx(int priority,
                                 Node* placeholder,
                                 const Items& items,
                                 bool vertical,
                                 float gap,
                                 float crossMargin,
                                 float edgeMargin,
                                 int index,
                                 TYPE_ALIGN align) {
    if (!placeholder) return nullptr;
    // Made empty on purpose: placing the items reads the gap and margins, which are set only
    // further down.
    QzListView* const list = createWith(priority, placeholder->getContentSize(), {}, align);
    if (!replacePlaceholder(placeholder, list)) return nullptr;

    list->distence = gap;
    list->leftDistence = crossMargin;
    list->topDistence = edgeMargin;
    if (!items.empty()) list->resetarr(items, vertical, true, index);
    return list;
}

QzListView* QzListView::create(int priority,
                               Node* placeholder,
                               ListViewChildCreator* creator,
                               int count,
                               bool vertical,
                               float gap,
                               float crossMargin,
                               float edgeMargin,
                               int index,
                               TYPE_ALIGN align) {
    QzListView* const list =
        createEx(priority, placeholder, {}, vertical, gap, crossMargin, edgeMargin, index, align);
    if (!list) return nullptr;
    // Has to come before resetChildren, which does nothing without a creator.
    list->creator = creator;
    list->resetChildren(count, vertical, index);
    return list;
}

void QzListView::resetarr(const Items& newItems, bool vertical, bool rebuild, int index) {
    // resetListView passes a copy from getItems, so clearing the list's own vector does not empty
    // newItems.
    items.clear();
    for (Node* item : newItems) {
        if (!item) continue;
        item->detach(Cleanup::no); // one that stays keeps its actions
        items.emplace_back(item);
    }

    // Measured before the content changes its size, as the least offset moves with it. At offset
    // -120 with a least of -300, 180 has passed; if the least becomes -400, the list goes to -220
    // and shows the same place.
    const float passed = scrollView->getOffset().y - scrollView->getMinOffset().y; // from the top
    const bool anew = rebuild || !hasContainer;
    // Without a rebuild the scroll direction stays as it was, while placeItems follows the
    // argument, so `vertical` must then match the last rebuild.
    if (anew) {
        scrollView->setContainer(QzContainLayer::create(scrollView->getTouchPriority()));
        scrollView->direction =
            vertical ? ScrollView::Direction::vertical : ScrollView::Direction::horizontal;
        hasContainer = true;
    }
    // Nodes that stay were detached above, so this removes just those that are no longer in the
    // list.
    getContainer()->removeAllChildren();
    placeItems(vertical);

    if (anew && vertical) scrollToItem(index);
    else if (vertical) getContainer()->position.y = scrollView->getMinOffset().y + passed;

    // A list that has shrunk must not be left showing nothing.
    const Point offset = scrollView->getOffset(), least = scrollView->getMinOffset();
    // Also corrects scrollToItem, which can ask for a place beyond either end.
    scrollView->setOffset({std::clamp(offset.x, least.x, 0.f), std::clamp(offset.y, least.y, 0.f)});
    updateVisible();
}

void QzListView::resetChildren(int count, bool vertical, int index) {
    // With nothing to make, the rows already there stay as they are.
    if (count < 1 || !creator) return;
    Items rows;
    for (int i = 0; i < count; ++i) rows.push_back(creator->createListViewChild(this, i));
    resetarr(rows, vertical, true, index);
}

void QzListView::resetListView(bool vertical, bool rebuild) { resetarr(getItems(), vertical, rebuild); }

bool QzListView::isInViewArr(const Node* node) const {
    return std::ranges::any_of(items, [&](const Node* item) { return item == node; });
}

void QzListView::placeItems(bool vertical) {
    // Member pointers choose the axes, so that one loop serves columns and rows alike.
    const auto along = vertical ? &Size::height : &Size::width;
    const auto across = vertical ? &Size::width : &Size::height;

    // Taking one gap off here makes up for the one that the loop adds after the last item. Three
    // items of 50 with a gap of 10 and an edge of 20 give 40 - 10 + 3 * 60 = 210.
    float length = items.empty() ? 0 : 2 * topDistence - distence;
    for (const Node* item : items) length += scaledSize(item).*along + distence;
    Size content = scrollView->getContentSize();
    // Never less than the scroll view's own content size, so a short column still hangs from the
    // top rather than the bottom.
    content.*along = std::max(content.*along, length);
    getContainer()->setContentSize(content);

    float passed = topDistence;
    for (Node* item : items) {
        const Size size = scaledSize(item);
        const float side = alignedIn(content.*across - size.*across, leftDistence, align);
        // A column is filled downwards from the content's top, with y growing upwards: in a
        // content of 210, the three items of 50 above get y 140, 80 and 20.
        const Point corner =
            vertical ? Point{side, content.height - passed - size.height} : Point{passed, side};
        place(getContainer(), item, corner, Anchor::bottomLeft);
        passed += size.*along + distence;
    }
}

void QzListView::scrollToItem(int index) {
    const bool isItem = index >= 0 && index < std::ssize(items);
    // Puts the item's lower edge topDistence above the window's bottom. An item at y 300 with an
    // edge of 10 gives -290.
    getContainer()->position.y =
        isItem ? topDistence - items[index]->position.y : scrollView->getMinOffset().y;
}

void QzListView::onEnter() {
    Layer::onEnter();
    scrollView->delegate = this;
    schedule(this, &QzListView::updateVisible, every(0.1)); // for those who move the container themselves
}

void QzListView::updateVisible() {
    // Item boxes are in the container's coordinates, so the visible rectangle is brought there
    // through the inverse of the container's transform.
    const Rect window = getContainer()->toParentTransform().inverse()(scrollView->getVisableRect());
    for (Node* item : items) {
        const bool isLiftedOut = item->getParent() != getContainer(); // by a lesson
        item->visible = isLiftedOut || item->getBoundingBox().intersects(window);
    }
}
