/*
 * Scrolls a strip of two-digit labels by one cell per number and enlarges the picked one. The
 * strip has two empty cells at either end, so that the first and last numbers can reach the middle
 * of the window too. Swipes and setTimes meet in scrollViewMoveChange, which stores the index,
 * rescales the labels and tells the delegate.
 */
#include "Controlls/QzNumberView.h"

#include "Controlls/Placement.h"
#include "Utility/FormatText.h"
#include "engine/sprite.h"

#include <algorithm>

namespace {

constexpr Size cell{114, 90};
constexpr int beside = 2; // numbers in sight on either side of the picked one
constexpr Size window{(2 * beside + 1) * cell.width, cell.height};
constexpr float pickedScale = 1.3f;

} // namespace

QzNumberView::QzNumberView(int count, int priority) {
    // One number at least, as the label for `picked` is fetched below and the clamp in setTimes
    // needs a range.
    count = std::max(count, 1);
    anchor = Anchor::bottomLeft; // so that it is scaled about the picked number

    auto* const strip = QzContainLayer::create(priority - 2);
    strip->setContentSize({float(count + 2 * beside) * cell.width, cell.height});
    for (int i = 0; i < count; ++i) {
        // The first label's middle is at 2 * 114 + 57 = 285, half of the window's 570.
        const Point middle = Point{float(i + beside) * cell.width, 0} + cell.centre();
        addLabel(strip, formatText("%02d", i + 1), 50, middle)->tag = i;
    }
    strip->getChildByTag(picked)->setScale(pickedScale);

    numbers = QzListScrollView::create(0, count, cell.width, priority - 2, window, strip);
    numbers->position = -window.centre();
    numbers->inertia = true;
    numbers->scrollDelegate = this;

    addChild(Sprite::create("public/public_numberbg.png"));
    addChild(Sprite::create("public/public_number.png"));
    addChild(numbers);
    addChild(Sprite::create("public/public_numberscale.png"));
}

void QzNumberView::setTimes(int times) {
    const int index = std::clamp(times, 1, numbers->getPageCount()) - 1;
    numbers->setListIndex(index, true);
    // Called directly, so getTimes is right as soon as setTimes returns.
    scrollViewMoveChange(index);
}

void QzNumberView::scrollViewMoveChange(int index) {
    picked = index;
    for (Node* label : numbers->getContainer()->getChildren())
        label->setScale(label->tag == index ? pickedScale : 1);
    if (delegate) delegate->numberChange(index);
}
