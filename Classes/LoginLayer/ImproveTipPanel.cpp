/*
 * Lays the texts out on one wide strip inside a scroll view and keeps the dots in step with the
 * page. Dots and arrows go through turnTo(), which moves the view; scrollViewIndex() then records
 * the page and lights its dot.
 */
#include "LoginLayer/ImproveTipPanel.h"

#include "Community/Control/PressedButton.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"

static constexpr Size pageSize{680, 207};
static constexpr int viewPriority = -11, tipButtonPriority = -13;

ImproveTipPanel::ImproveTipPanel(const std::vector<std::string>& texts) {
    // Leaves view null, which is harmless only because no dot or arrow is made that could call
    // turnTo().
    if (texts.empty()) return;
    const int count = texts.size();

    QzContainLayer* const pages = QzContainLayer::create(tipButtonPriority);
    pages->setContentSize({count * pageSize.width, pageSize.height});
    view = QzListScrollView::create(0, count, pageSize.width, viewPriority, pageSize, pages);
    view->scrollDelegate = this;
    place(this, view, {0, 70}, {0, 0});

    for (int page = 0; page < count; ++page) {
        addLabel(pages, texts[page], 30, {(page + 0.5f) * pageSize.width, 103}, Colors::black)->font =
            "Arial";

        PressedButton* const dot = PressedButton::create(
            "public/option_empty.png", "public/option_orange.png", tipButtonPriority, true);
        // Centres the row of dots, 60 apart: three pages give the offsets -60, 0 and 60, so x is
        // 280, 340 and 400.
        if (!place(this, dot, {pageSize.width / 2 + 30 * (2 * page + 1 - count), 110})) continue;
        dot->onTouchEnd = {this, [page](ImproveTipPanel* self) { self->turnTo(page); }};
        dots.push_back(dot);
    }
    addArrow("left", -18, -1);
    addArrow("right", 702, 1);
    scrollViewIndex(0);
}

void ImproveTipPanel::addArrow(const std::string& side, float x, int pages) {
    const std::string picture = "Equipment/button_" + side;
    QzButton* const arrow = QzButton::createWithFileAndPriority(
        picture + "_unselect.png", picture + "_select.png", {}, tipButtonPriority - 1);
    // Reads the selected page at the touch, not when the arrow is made.
    if (place(this, arrow, {x, 175}))
        arrow->onTouchEnd = {this, [pages](ImproveTipPanel* self) { self->turnTo(self->selected + pages); }};
}

void ImproveTipPanel::turnTo(int page) {
    // An arrow at either end asks for a page that does not exist, such as -1, and nothing moves.
    if (page < 0 || page >= view->getPageCount()) return;
    view->setListIndex(page, true);
    scrollViewIndex(page);
}

void ImproveTipPanel::scrollViewIndex(int page) {
    selected = page;
    for (int index = 0; index < std::ssize(dots); ++index) dots[index]->setSelected(index == page);
}
