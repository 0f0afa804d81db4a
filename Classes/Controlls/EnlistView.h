// Upright lists as pages, of which only the open one exists. Nothing in the game uses them.
#pragma once

#include "Controlls/QzListView.h"

using EnlistView = QzListView;

// A swipe sideways slides the page out; then its neighbour is filled and shown.
class EnlistScrollView : public QzScrollView {
public:
    using Filler = Callback<EnlistView*, int /*page*/>;

    static EnlistScrollView* create(int priority, Size viewSize, Node* container = nullptr);

    void setPageContent(int pageCount, Filler fill); // and shows the first
    int getPage() const { return page; }

    void touchMoved(const Touch&) override {}
    void touchEnded(const Touch& touch) override;

private:
    using QzScrollView::QzScrollView;

    void settle() override {}
    void moveOut();

    Filler fill;
    int pageCount = 0, page = 0;
};
