/*
 * Shows small controls one at a time on a stage, acts on them by tap, drag or passing time, and
 * looks at the texts seen and the callbacks counted. The counters come from counting(), which fits
 * callbacks of differing arguments. Seconds matter: where a control changes with time, the test
 * steps up to or past the moment of the change before it looks.
 */
#include "Controlls/CellButton.h"
#include "Controlls/ChatLayer.h"
#include "Controlls/EnlistView.h"
#include "Controlls/ExpBar.h"
#include "Controlls/ExpBarControl.h"
#include "Controlls/QzTopLayer.h"
#include "Controlls/TipsEffect.h"
#include "Controlls/ZQTextLink.h"
#include "HeroData.h"
#include "ResourcesManager/GameData.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/device.h"
#include "tests/support/Player.h"
#include "tests/support/Stage.h"

namespace {

struct SmallWidgets : testing::Test, Stage {
    SmallWidgets() {
        Device::setLanguage(Device::Language::english);
        LocalLanguage::loadLocalString();
    }

    // The callback is bound to the scene and passes over its arguments, only raising calls. It
    // holds calls by reference, so the counter must outlive the control.
    template <class... Args> Callback<Args...> counting(int& calls) {
        return {static_cast<Scene*>(scene), [&calls](Scene*) { ++calls; }};
    }

    Player player;
};

} // namespace

TEST_F(SmallWidgets, QueuedTipsComeOneAfterAnotherAndTheQueueLeaves) {
    scene->addChild(QzTopLayer::getInstance());
    const Weak<TipsEffect> tips = TipsEffect::create();
    tips->addTips("first");
    tips->startWork(1);
    tips->addTips("second");
    EXPECT_TRUE(player.sees("first"));
    EXPECT_FALSE(player.sees("second"));

    // startWork(1) gives each tip a second: at 1.1 the second one is there, and at 2.1 the queue
    // is empty and has removed itself.
    seconds(1.1);
    EXPECT_TRUE(player.sees("second"));
    seconds(1);
    EXPECT_FALSE(tips);
}

TEST_F(SmallWidgets, ABarCountsAlongAndEndsOnItsExactValue) {
    int arrivals = 0;
    ExpBar* bar = player.show(ExpBar::create("public/bar_green.png"));
    bar->setCallback(counting<>(arrivals));
    // A maximum of 0 must not upset the bar, and the next value, set before this one has arrived,
    // leaves one arrival in all.
    bar->setValue(1, 0, true);
    // The maximum is too large for 32 bits, and a float would round the value to 4,000,000,000;
    // the text must still be exact.
    bar->setValue(4'000'000'001, 5'000'000'000, true);
    seconds(0.3);
    EXPECT_EQ(arrivals, 0);
    seconds(1);
    EXPECT_TRUE(player.sees("4000000001/5000000000"));
    EXPECT_EQ(arrivals, 1);
}

TEST_F(SmallWidgets, TheLevelBarPassesThroughEveryLevelGained) {
    ASSERT_TRUE(GameData::loadAllConf());
    player.show(ExpBarControl::create());
    UserData::sharedInstance()->hero->addExp(GameData::getLVExp(3) + 1);
    for (const char* level : {"1", "2", "3", "3"}) {
        EXPECT_TRUE(player.sees(level));
        seconds(0.6);
    }
}

TEST_F(SmallWidgets, ACellHoldsOneItemAndReportsOnceThatItWasDraggedOut) {
    int presses = 0, leavings = 0;
    CellButton* cell = player.show(CellButton::create("public/public_frame_0.png",
                                                      counting<CellButton*, int>(presses),
                                                      counting<CellButton*, int>(leavings)));
    cell->position = {100, 100};
    EXPECT_TRUE(cell->appendItem(5));
    EXPECT_FALSE(cell->appendItem(6));

    drag({100, 100}, {400, 100});
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(leavings, 1);
    EXPECT_EQ(cell->removeItem(), 5);
}

TEST_F(SmallWidgets, ASwipeFillsTheNeighbouringPageIfThereIsOne) {
    int fillings = 0;
    EnlistScrollView* pages = player.show(EnlistScrollView::create(-30, {400, 300}));
    pages->setPageContent(2, counting<EnlistView*, int>(fillings));
    // There are two pages. The second swipe finds none further on, so the page stays 1 and nothing
    // more is filled.
    for (int swipe = 0; swipe < 2; ++swipe) {
        drag({300, 100}, {100, 100});
        seconds(0.5);
    }
    EXPECT_EQ(pages->getPage(), 1);
    EXPECT_EQ(fillings, 2);
}

TEST_F(SmallWidgets, ALinkThatDoesNotFitBeginsTheNextLineAndCanBeTapped) {
    int taps = 0;
    player.show(ZQTextLink::create(
        {{"Please read"}, {"the rules", Colors::green, counting<Node*>(taps)}}, 150, 20, -30));
    // The length of the origin is near 0 only if both x and y are: the link starts at the left
    // edge, on the lowest line.
    EXPECT_NEAR(player.find("the rules")->getWorldBox().origin().length(), 0, 0.01);
    player.tap("the rules");
    EXPECT_EQ(taps, 1);
}

TEST_F(SmallWidgets, TheSampleChatTellsALineForOneFromALineForAll) {
    player.show(ChatLayer::create())->setUser("Mei");
    player.tap(Point{200, 25});
    player.type("@Lin hello\n");
    EXPECT_TRUE(player.seesPartly("Mei says to Lin:"));

    // A lone "@" names nobody, so the line goes to all just as typed.
    player.fillIn("@Lin hello", "@");
    player.tap("Send");
    EXPECT_TRUE(player.sees("Mei says to all: @"));
}
