// The loading screens, and the pages of tips.

#include "LoginLayer/ImproveTipPanel.h"
#include "LoginLayer/LoadingLayer.h"
#include "LoginLayer/ProgressLayerNew.h"
#include "engine/pictures.h"
#include "engine/progress.h"
#include "tests/support/Player.h"
#include "tools/gallery/SampleStage.h"

namespace {

struct Loading : testing::Test {
    Callback<> countCall() {
        // The callback is bound to the scene and not to the loading screen, which is gone from the
        // stage when its work is done.
        return {&*stage.scene, [this](Scene*) { ++calls; }};
    }

    SampleStage stage;
    Player player;
    int calls = 0;
};

TEST_F(Loading, TakesASheetAFrameAndCallsBackOnce) {
    const Weak<Node> screen = stage.show(ProgressLayerNew::create(
        {"Community/town_1.plist", "gone.plist", "Community/town_2.plist"}, true, countCall()));

    // A step of no length still runs one frame, enough for the first sheet only.
    stage.step(0);
    EXPECT_TRUE(Pictures::findInSheets("town_1_near.png"));
    EXPECT_FALSE(Pictures::findInSheets("town_2_near.png"));
    EXPECT_EQ(calls, 0);

    // The missing sheet in the middle neither stops the loading nor keeps the callback from
    // coming.
    stage.step(1);
    EXPECT_TRUE(Pictures::findInSheets("town_2_near.png"));
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(screen);
}

TEST_F(Loading, EndsWithNothingToLoad) {
    // With no sheet to finish, both kinds of screen must still reach their end by themselves.
    stage.show(ProgressLayerNew::create({}, false, countCall()));
    stage.show(ProgressLayer::create("scenery/day.jpg", {}, false, countCall()));
    stage.step(1.5);
    EXPECT_EQ(calls, 2);
}

TEST_F(Loading, TheCreepingBarWaitsForTheWork) {
    const Weak<LoadingLayer> screen = stage.show(LoadingLayer::create(countCall()));
    stage.step(5);
    // Time alone takes the bar to 80 and no further; the rest waits for setLoadingFinished().
    EXPECT_EQ(screen->getChildByTag<Progress>(1000)->percentage, 80);

    screen->setLoadingFinished();
    stage.step(1);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(screen);
}

TEST_F(Loading, TipsAreTurnedByArrowDotAndSwipe) {
    ImproveTipPanel* const tips = stage.show(ImproveTipPanel::create({"One", "Two"}));
    tips->position = {100, 100};
    const Point left{82, 275}, right{802, 275}, firstDot{410, 210};

    // The pages do not wrap round: the left arrow on the first page and the right arrow on the
    // last leave the page as it is.
    for (const auto& [tapped, page] : {std::pair{left, 0}, {right, 1}, {right, 1}, {firstDot, 0}}) {
        player.tap(tapped);
        stage.step(1);
        EXPECT_EQ(tips->getSelectedOptionIndex(), page);
    }
    player.drag({700, 300}, {200, 300});
    stage.step(1);
    EXPECT_EQ(tips->getSelectedOptionIndex(), 1);
    // The page must have come to rest in the middle of the panel, beyond merely being counted as
    // selected.
    EXPECT_NEAR(player.find("Two")->getWorldBox().centre().x, 440, 1);
}

} // namespace
