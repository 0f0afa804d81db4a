/*
 * Rebuilds the row of dots from scratch whenever the page count or the current page changes,
 * laying a green dot over the empty one of the current page.
 */
#include "Controlls/QzListScrollViewPage.h"

#include "Controlls/Placement.h"
#include "engine/sprite.h"

QzListScrollViewPage* QzListScrollViewPage::create(int count) {
    auto* const dots = new QzListScrollViewPage;
    dots->anchor = Anchor::centre;
    dots->setPageNum(count);
    return dots;
}

void QzListScrollViewPage::setPageNum(int pages) {
    count = pages;
    setPagePoint();
}

void QzListScrollViewPage::setCurPageIndex(int index) {
    if (index < 0 || index >= count) return;
    current = index;
    setPagePoint();
}

void QzListScrollViewPage::setPagePoint() {
    constexpr float spacing = 36;
    removeAllChildren();
    for (int page = 0; page < count; ++page) {
        // The halving is in whole numbers: five pages stand at -72 to 72, four at -72 to 36.
        const Point at{float(page - count / 2) * spacing, 0};
        place(this, Sprite::create("public/option_empty.png"), at);
        if (page == current) place(this, Sprite::create("public/option_green.png"), at);
    }
}
