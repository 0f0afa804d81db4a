// A column or a row of ready-made nodes that scrolls. Each needs a content size; the list anchors it at its
// lower left, and hides it while it is outside the window.
//
//     list = QzListView::createEx(priority, listPlace, rows, true, 10);    in place of a layout's node
//     list->resetarr(rows, true, false);                                   new rows, and it stays where it is
#pragma once

#include "Controlls/QzScrollView.h"

class QzListView;

class ListViewChildCreator {
public:
    virtual ~ListViewChildCreator() = default;
    virtual Node* createListViewChild(QzListView* list, int index) = 0;
};

enum class TYPE_ALIGN { start, centre, end }; // across the way that it scrolls

class QzListView : public Layer, public ScrollViewDelegate {
public:
    using Items = std::vector<Node*>; // null ones are left out
    static constexpr int atStart = -1;

    static QzListView* createWith(int priority, Size size, const Items& items = {}, TYPE_ALIGN align = {});

    // These two take the place of the placeholder; null when that has no parent.
    static QzListView* createEx(int priority,
                                Node* placeholder,
                                const Items& items = {},
                                bool vertical = true,
                                float gap = 0,
                                float crossMargin = 0,
                                float edgeMargin = 0,
                                int index = atStart,
                                TYPE_ALIGN align = {});
    static QzListView* create(int priority,
                              Node* placeholder,
                              ListViewChildCreator* creator,
                              int count,
                              bool vertical = true,
                              float gap = 0,
                              float crossMargin = 0,
                              float edgeMargin = 0,
                              int index = atStart,
                              TYPE_ALIGN align = {});

    // They count from the next reset.
    float distence = 0;     // between two items
    float topDistence = 0;  // before the first and after the last
    float leftDistence = 0; // at the side
    TYPE_ALIGN align = TYPE_ALIGN::start;
    Weak<ListViewChildCreator> creator;

    void setDistence(float gap) { distence = gap; }
    void settopDistence(float margin) { topDistence = margin; }
    void setleftDistence(float margin) { leftDistence = margin; }

    // With `rebuild`, and the first time, it begins at its start, or if vertical just far enough down to show
    // the item `index`. Without, it keeps its place, counted from the start, and its direction.
    void resetarr(const Items& items, bool vertical = true, bool rebuild = true, int index = atStart);
    void resetChildren(int count, bool vertical = true, int index = atStart); // with rows from the creator
    void resetListView(bool vertical, bool rebuild);                          // lays the same items out again

    Items getItems() const { return {items.begin(), items.end()}; }
    bool isInViewArr(const Node* node) const;
    QzScrollView* getScrollView() const { return scrollView; }
    Node* getContainer() const { return scrollView->getContainer(); }

protected:
    QzListView(int priority, Size size);

    void onEnter() override;

private:
    void placeItems(bool vertical);
    void scrollToItem(int index);
    void updateVisible();
    void scrollViewDidScroll(ScrollView*) override { updateVisible(); }

    const Ref<QzScrollView> scrollView;
    std::vector<Ref<Node>> items;
    bool hasContainer = false;
};
