#include "engine/control_button.h"
#include "engine/scroll_view.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

namespace {

struct ScrollListener : Node, ScrollViewDelegate {
    void scrollViewDidScroll(ScrollView* view) override { offsets.push_back(view->getOffset().y); }
    void tapped() { ++taps; }

    std::vector<float> offsets;
    int taps = 0;
};

// A window of 200 × 200 at (100, 100) onto a list that is 1,000 high.
struct ScrollViews : testing::Test, Stage {
    ScrollViews() {
        view->position = {100, 100};
        view->direction = ScrollView::Direction::vertical;
        view->delegate = listener;
        view->getContainer()->setContentSize({200, 1000});
    }

    float offset() const { return view->getOffset().y; }

    ScrollListener* const listener = scene->addChild(new ScrollListener);
    ScrollView* const view = scene->addChild(ScrollView::create({200, 200}));
};

TEST_F(ScrollViews, FollowsTheFingerAlongItsDirectionAndSlowsDownAfterIt) {
    drag({200, 250}, {240, 210});
    EXPECT_EQ(view->getOffset(), (Point{0, -40}));
    frames(2);
    EXPECT_FLOAT_EQ(offset(), -40 - 10 - 9.5f);
    seconds(2);
    EXPECT_NEAR(offset(), -220, 1);
    EXPECT_EQ(listener->offsets.back(), offset());

    drag({200, 250}, {200, 210});
    tapAt({200, 200});
    seconds(1);
    EXPECT_NEAR(offset(), -260, 1) << "a finger stops it";

    Touches::begin(0, {200, 250});
    Touches::move(0, {200, 200});
    seconds(1);
    Touches::end(0, {200, 200});
    seconds(1);
    EXPECT_NEAR(offset(), -310, 1) << "a finger that has come to rest flings nothing";
}

TEST_F(ScrollViews, ComesToRestWithinItsBounds) {
    const struct {
        float height, from, pull, rest;
    } cases[] = {{1000, 0, 80, 0}, {1000, -700, -80, -800}, {150, 50, 80, 50}, {150, 50, -80, 50}};
    for (const bool bounces : {true, false}) {
        for (const auto& [height, from, pull, rest] : cases) {
            view->bounces = bounces;
            view->getContainer()->setContentSize({200, height});
            view->setOffset({0, from});
            drag({200, 200}, {200, 200 + pull});
            EXPECT_TRUE(bounces ? offset() == from + pull : view->isWithinBounds());
            seconds(2);
            EXPECT_EQ(offset(), rest) << height << " high, pulled by " << pull;
        }
    }
}

TEST_F(ScrollViews, CodeSetsAnyOffsetAndTheLastOneCounts) {
    view->setOffset({0, 500});
    seconds(1);
    EXPECT_EQ(offset(), 500);
    view->setOffset({0, -300}, true);
    frames(3);
    EXPECT_TRUE(offset() < 500 && offset() > -300);
    view->setOffset({0, -10});
    seconds(1);
    EXPECT_EQ(offset(), -10);
}

TEST_F(ScrollViews, ItsRowsGetTapsButNoDrags) {
    ControlButton* const row = view->getContainer()->addChild(ControlButton::create());
    row->setContentSize({200, 200});
    row->position = {100, 100};
    row->addHandler({listener, &ScrollListener::tapped});
    EXPECT_EQ(tapAt({200, 200}), row);
    drag({200, 250}, {200, 200});
    EXPECT_EQ(listener->taps, 1);
    EXPECT_EQ(offset(), -50);
}

TEST_F(ScrollViews, TakesNoTouchOutsideHiddenOrSwitchedOff) {
    EXPECT_EQ(tapAt({200, 350}), nullptr);
    scene->visible = false;
    EXPECT_EQ(tapAt({200, 200}), nullptr);
    scene->visible = true;

    Touches::begin(3, {200, 200});
    view->setTouchEnabled(false);
    Touches::end(3, {200, 200});
    EXPECT_EQ(tapAt({200, 200}), nullptr);

    view->setTouchEnabled(true);
    drag({200, 200}, {200, 280});
    seconds(1);
    EXPECT_EQ(offset(), 0) << "the finger that it lost does not hold it";
}

} // namespace
