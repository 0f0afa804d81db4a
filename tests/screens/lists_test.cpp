/*
 * Drives the list, grid, picker and counter widgets with made-up touches and clock steps, then
 * checks where their contents stand and what they report. The tests run on the Lists fixture,
 * whose Stage base supplies the scene and whose Owner node collects clicks, page turns, picks and
 * finished rolls. Rows and cells are plain boxes of known size, so the expected positions are sums
 * on a window of 400 × 300. Where a widget goes on moving after a touch, seconds() has to run
 * before the result is read.
 */
#include "Controlls/CCBUtils.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzNumberView.h"
#include "Controlls/QzRollNumEx.h"
#include "Tutorial/LiftedControl.h"
#include "tests/support/Stage.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr int listPriority = -30;

Node* box(Size size) {
    Node* const node = Node::create();
    node->setContentSize(size);
    return node;
}

// Hears everything that the widgets report.
struct Owner : Node, QzScrollDelegate, ScrollViewChildCreator, QzNumberViewDelegate, QzRollNumDelegate {
    void clicked(Node* button) { clicks.push_back(button->tag); }
    void scrollViewIndex(int page) override { pages.push_back(page); }
    void scrollToEnd() override { ++ends; }
    void numberChange(int index) override { picked = index; }
    void onRollFinished(QzRollNumEx*) override { ++rolls; }

    Node* createScrollViewChild(QzListScrollView*, int index, int, int, int) override {
        Node* const cell = box({100, 50});
        // Tests find a cell again by this tag, since the grid itself places the cells.
        cell->tag = index;
        return cell;
    }

    std::vector<int> clicks, pages;
    // picked starts at -1 so that a report of index 0 can be told from no report.
    int ends = 0, picked = -1, rolls = 0;
};

struct Lists : testing::Test, Stage {
    // A window of 400 × 300 at (100, 100).
    Node* placeholder() { return place(scene, box({400, 300}), {300, 250}); }

    // 60 high, each with a button in its middle.
    QzListView::Items rows(int count, int buttonPriority = listPriority + 1) {
        // Row i carries a button with tag i, so owner->clicks lists the pressed rows in order. By
        // default the buttons' priority differs by one from the list's own.
        QzListView::Items items;
        for (int i = 0; i < count; ++i) {
            items.push_back(box({400, 60}));
            auto* button =
                place(items.back(), QzButton::create("public/public_btn_red.png", buttonPriority), {200, 30});
            button->tag = i;
            button->onTouchEnd = {owner, &Owner::clicked};
        }
        return items;
    }

    QzListScrollView* threePages() {
        // Nine cells at 2 × 2 a page make pages of 4, 4 and 1. The owner has two parts here:
        // within the layout it makes the cells, and as scrollDelegate it hears of the pages.
        QzListScrollView* const view =
            QzListScrollView::createEx(listPriority, placeholder(), 9, {2, 2, 80, 30, 10, 5, owner});
        view->scrollDelegate = owner;
        return view;
    }

    // The finger rests before it lifts, so that nothing flies on.
    static void pull(Point from, Point to) {
        Touches::begin(0, from);
        Touches::move(0, to);
        seconds(0.3);
        // This move covers no distance and comes 0.3 s after the last, so the finger has no speed
        // left when it lifts.
        Touches::move(0, to);
        Touches::end(0, to);
        seconds(0.3);
    }

    // Stage is a base class and so is built before this member, which needs its scene.
    Owner* const owner = scene->addChild(new Owner);
};

} // namespace

TEST_F(Lists, ADragScrollsWithoutAClickAndATapClicksTheRowUnderIt) {
    const auto items = rows(20);
    // The window shows five rows of 60, numbers 0 to 4, from y = 400 downwards. Row 8 starts out
    // hidden.
    QzListView::createEx(listPriority, placeholder(), items);
    EXPECT_FALSE(items[8]->visible);

    // The pull of 240 is four rows: row 4 now has its middle at y = 370 and row 8 at y = 130,
    // where the taps below land.
    pull({300, 130}, {300, 370});
    EXPECT_THAT(owner->clicks, IsEmpty());
    EXPECT_FALSE(items[0]->visible);
    EXPECT_TRUE(items[8]->visible);

    tapAt({300, 370});
    tapAt({300, 130});
    EXPECT_THAT(owner->clicks, ElementsAre(4, 8));
}

TEST_F(Lists, WhatIsScrolledOutOfTheWindowCannotBePressedWhateverItsPriority) {
    for (const int buttonPriority : {listPriority + 1, listPriority - 1}) {
        QzListView* list = QzListView::createEx(listPriority, placeholder(), rows(20, buttonPriority));
        list->getContainer()->position.y += 30; // the first row's button is half out
        // The window ends at y = 400, which is now the middle of the first button. A tap at 410
        // hits the button's outer half, yet the container must take it; at 390 the button answers.
        EXPECT_EQ(tapAt({300, 410}), list->getContainer());
        EXPECT_THAT(owner->clicks, IsEmpty());

        tapAt({300, 390});
        EXPECT_THAT(std::exchange(owner->clicks, {}), ElementsAre(0));

        // A hidden list takes no touches, which also keeps the first round's list out of the way
        // of the second.
        list->visible = false;
        EXPECT_EQ(tapAt({300, 410}), nullptr);
    }
}

TEST_F(Lists, ARowThatALessonHasLiftedOutStaysShown) {
    const QzListView::Items items = rows(3);
    QzListView::createEx(listPriority, placeholder(), items);
    const LiftedControl lifted(items[0], scene, 1, listPriority - 1);
    // Gives the list time to hide the row, should it take a row that has left for the scene as one
    // scrolled out of the window.
    seconds(0.3);
    EXPECT_TRUE(items[0]->visible);
}

TEST_F(Lists, ItemsKeepTheirMarginsAndNeverOverlap) {
    const QzListView::Items items{box({100, 50}), box({200, 50}), box({100, 50})};
    // The sizes read 10 between items, 8 at the side and 5 at the ends. Item 0 stands at x = 400 -
    // 8 - 100 = 292 and y = 300 - 5 - 50 = 245, item 1 at y = 245 - 10 - 50 = 185. The content
    // needs only 180 in height but still fills the window's 300.
    QzListView* list = QzListView::createEx(
        listPriority, placeholder(), items, true, 10, 8, 5, QzListView::atStart, TYPE_ALIGN::end);
    EXPECT_EQ(list->getContainer()->getContentSize(), (Size{400, 300}));
    EXPECT_EQ(items[0]->position, (Point{292, 245}));
    EXPECT_EQ(items[1]->position, (Point{192, 185}));

    list->align = TYPE_ALIGN::centre;
    // Laid out sideways, the content is 5 + 100 + 10 + 200 + 10 + 100 + 5 = 430 wide, and item 2
    // begins at 325. Centring gives (300 - 50) / 2 = 125, and the side margin of 8 still adds to
    // it, hence 133.
    list->resetListView(false, true);
    EXPECT_EQ(list->getContainer()->getContentSize(), (Size{430, 300}));
    EXPECT_EQ(items[2]->position, (Point{325, 133}));
    EXPECT_TRUE(items[2]->isOnStage());
}

TEST_F(Lists, NewRowsShowTheWantedOneOrStayWhereTheOldOnesWere) {
    QzListView* list = CCBUtils::createListView(listPriority, placeholder());
    const auto offsetAfter = [&](int count, bool rebuild, int index) {
        // With rebuild set, the row at index is brought into view. Without it index has no effect,
        // and the list keeps its distance from the top as far as the new rows allow.
        list->resetarr(rows(count), true, rebuild, index);
        EXPECT_EQ(std::ssize(list->getContainer()->getChildren()), count);
        return list->getScrollView()->getOffset().y;
    };
    // Twenty rows are 1200 high, so the top is at 300 - 1200 = -900. An offset of -600 is five
    // rows further down and shows rows 5 to 9.
    EXPECT_EQ(offsetAfter(20, false, -1), -900) << "the first time, from the top";
    EXPECT_EQ(offsetAfter(20, true, 9), -600);
    EXPECT_EQ(offsetAfter(20, false, 0), -600);
    // Seven rows are 420 high, with offsets from -120 to 0. The old distance of 300 from the top
    // would give 180, so the list stops at 0.
    EXPECT_EQ(offsetAfter(7, false, -1), 0) << "not beyond a list that has shrunk";
    EXPECT_EQ(offsetAfter(20, true, 1), -900);
    EXPECT_EQ(offsetAfter(20, true, 20), -900);
    EXPECT_EQ(offsetAfter(0, true, 0), 0);
}

TEST_F(Lists, AGridFillsPageAfterPageAndFallsBackWhenPagesGo) {
    QzListScrollView* view = threePages();
    EXPECT_EQ(view->getPageCount(), 3);
    // Cell 5 is the second on the second page: x = 400 + 30 + 100 + 10 = 540, y = 300 - 80 = 220.
    // Cell 2 opens the second line of the first page, at y = 220 - 50 - 5 = 165.
    EXPECT_EQ(view->getContainer()->getChildByTag(5)->position, (Point{540, 220}));
    EXPECT_EQ(view->getContainer()->getChildByTag(2)->position, (Point{30, 165}));

    view->setListIndex(2, false);
    // Five cells need two pages, so the third page, shown until now, is gone and the view falls
    // back to index 1.
    view->resetChildren(5);
    EXPECT_EQ(view->getIndex(), 1);
    EXPECT_EQ(view->getOffset().x, -400);
    EXPECT_EQ(view->getContainer()->getChildren().size(), 5u);
}

TEST_F(Lists, AFlickTurnsOnePageAndASlowDragSnapsToTheNearest) {
    const QzListScrollView* view = threePages();
    const auto flick = [](float distance) {
        drag({300, 250}, {300 + distance, 250}, 1);
        seconds(0.3);
    };
    // Nine points are too few to turn a page. Eleven are enough, but before the first page there
    // is none, so the view reports an end instead.
    flick(-9);
    flick(11);
    EXPECT_THAT(owner->pages, IsEmpty());
    EXPECT_EQ(owner->ends, 1);

    flick(-11);
    // A slow drag of 210 passes half the page width of 200 and so goes on to page 2. The flick
    // after it runs into the other end.
    pull({450, 250}, {240, 250});
    flick(-11);
    EXPECT_THAT(owner->pages, ElementsAre(1, 2));
    EXPECT_EQ(owner->ends, 2);
    EXPECT_EQ(view->getOffset().x, -800);
}

TEST_F(Lists, OfTwoViewsWithinEachOtherOnlyOneFollowsAFinger) {
    auto* pages =
        scene->addChild(QzHorizeListScrollView::create(0, 2, 400, listPriority, {400, 300}, box({800, 300})));
    auto* column =
        pages->getContainer()->addChild(QzVertScrollView::create(listPriority, {400, 300}, box({400, 900})));

    const auto wander = [](Point first, Point second) {
        Touches::begin(0, {300, 200});
        Touches::move(0, first);
        Touches::move(0, second);
    };
    // The first move decides who follows: 20 down against 5 across gives the finger to the column.
    // The later 100 across no longer moves the pages.
    wander({295, 180}, {200, 150});
    EXPECT_EQ(pages->getOffset().x, 0);
    EXPECT_EQ(column->getOffset().y, -50);

    wander({280, 195}, {250, 50});
    EXPECT_EQ(pages->getOffset().x, -50);
    EXPECT_EQ(column->getOffset().y, -50);
}

TEST_F(Lists, ThePickerComesToRestOnANumberThatItHas) {
    QzNumberView* picker = scene->addChild(QzNumberView::create(9, listPriority));
    picker->position = {480, 320};
    picker->delegate = owner;

    // One number is about 114 points wide, so 330 points are nearly three numbers, and the picker
    // settles from 1 on 4. The delegate hears the index, which is one less than the number.
    pull({700, 320}, {370, 320});
    EXPECT_EQ(picker->getTimes(), 4);
    EXPECT_EQ(owner->picked, 3);

    // Lifted without a rest, the finger leaves the picker running on past the 200 points dragged,
    // up to its last number.
    drag({600, 320}, {400, 320});
    seconds(3);
    EXPECT_EQ(picker->getTimes(), 9);

    // Numbers outside 1 to 9 are drawn to the nearer end. The delegate hears the target at once,
    // while getTimes() is read only after the picker has had time to arrive.
    for (const auto& [asked, shown] : {std::pair{0, 1}, {50, 9}, {6, 6}}) {
        picker->setTimes(asked);
        EXPECT_EQ(owner->picked, shown - 1);
        seconds(0.5);
        EXPECT_EQ(picker->getTimes(), shown);
    }
}

TEST_F(Lists, ACounterRollsToItsNumberAndReportsOnceEvenWhenInterrupted) {
    QzRollNumEx* counter =
        scene->addChild(QzRollNumEx::create("CCBAcitveResource/bowl_num.png", 0, 3, 0.4f, 0.2f, 0));
    counter->delegate = owner;
    counter->setNumber(987);
    seconds(0.15);
    counter->setNumber(123);
    seconds(0.7);
    EXPECT_EQ(owner->rolls, 0);

    // Asking again for the number already under way must not bring a second report.
    counter->setNumber(123);
    seconds(2);
    EXPECT_EQ(counter->shownText(), "123");
    // The child with tag 2 shows the hundreds. Its digit 1 stands at a tenth of the strip of ten
    // digits.
    EXPECT_NEAR(counter->getChildByTag<QzLoopNumber>(2)->getTextureCoord(), 0.1, 1e-4);
    EXPECT_EQ(owner->rolls, 1);
}
