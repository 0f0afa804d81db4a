/*
 * Opens the message boxes on the shared overlay, answers them through simulated taps and swipes,
 * and checks who hears what, and in which order. The Asker node stands for the calling panel: its
 * answers and the closing notices go into one string, so a single comparison proves both content
 * and order. Player finds buttons by their captions and moves the clock. Tests that go through
 * several boxes empty that string with take() in between.
 */
#include "Community/Control/CCBGetGuideLayer.h"
#include "Community/Control/QzTips.h"
#include "Controlls/GoodsCountMessageBox.h"
#include "Controlls/GoodsUseMessageBox.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/QzTopLayer.h"
#include "Controlls/RemindMessageBox.h"
#include "Network/MessageHandler.h"
#include "Network/NetworkHooks.h"
#include "ResourcesManager/ItemConfig.h"
#include "engine/notifications.h"
#include "platform/PlatformHooks.h"
#include "tests/support/Player.h"
#include "tools/gallery/SampleStage.h"

namespace {

// The panel that asks. It notes its answers, and the closing of every box.
struct Asker : Node {
    BaseMessageBox::Answer notes(const std::string& word) {
        // The answer is tied to this node, so it can lapse when the asker goes. A button's tag is
        // kept because the counting boxes pass the chosen count in it.
        return {this, [word](Asker* self, Node* button) {
                    self->heard += word + " ";
                    self->lastTag = button ? button->tag : -1;
                }};
    }
    void boxClosed() { heard += "closed "; }
    std::string take() { return std::exchange(heard, {}); }

    std::string heard;
    int lastTag = -1;
    // Declared last, so it is destroyed first, and no notice can reach heard after its end.
    Observer closings{"DEAL_MSG_BOX", this, &Asker::boxClosed};
};

struct MessageBoxes : testing::Test {
    bool noBoxIsLeft() const { return overlay->getChildren().empty(); }

    GoodsCountMessageBox* askHowMany(int limit) {
        auto* const box =
            GoodsCountMessageBox::create("Shop", "Tea", {ItemId::gold, 25}, limit, asker->notes("buy"));
        // The box gets half a second to open before a test touches it.
        box->showMessageBox();
        player.step(0.5);
        return box;
    }

    void swipe(int numbers) {
        const Point from{700, 320};
        Touches::begin(0, from);
        for (int step = 1; step <= 60; ++step) {
            // The finger travels for 50 frames and then rests for 10, so the picker gets no push
            // on release. For three numbers that is 342 points, 6.84 a frame. The sum starts from
            // a float, so the division by 50 does not cut it to whole numbers.
            Touches::move(0, from - Point{114.f * numbers * std::min(step, 50) / 50, 0});
            player.step(1.0 / 60);
        }
        Touches::end(0, from - Point{114.f * numbers, 0});
        player.step(2);
    }

    void tapTick() { player.tap("Don't ask again this session"); }

    SampleStage stage;
    Player player;
    // Members are built in the order written, so the stage exists before the overlay and the asker
    // are fetched.
    QzTopLayer* const overlay = QzTopLayer::getInstance();
    Asker* const asker = stage.show(new Asker);
};

TEST_F(MessageBoxes, EachButtonGivesItsAnswerAndClosesTheBox) {
    // A box with one button gives the first answer, whether that button says OK or Cancel. Only
    // with both buttons does Cancel give the second.
    const struct {
        QzMessageBox::Kind kind;
        const char *tapped, *heard, *absent;
    } cases[] = {{QzMessageBox::okOnly, "OK", "first closed ", "Cancel"},
                 {QzMessageBox::cancelOnly, "Cancel", "first closed ", "OK"},
                 {QzMessageBox::okAndCancel, "OK", "first closed ", "Buy"},
                 {QzMessageBox::okAndCancel, "Cancel", "second closed ", "Buy"}};
    for (const auto& one : cases) {
        QzMessageBox::create(one.kind, {}, "Sure?", asker->notes("first"), asker->notes("second"))
            ->showMessageBox();
        EXPECT_FALSE(player.sees(one.absent));
        player.tap(one.tapped);
        // The answer comes before the notice of closing, so a caller is called while its box still
        // counts as open.
        EXPECT_EQ(asker->take(), one.heard);
        EXPECT_TRUE(noBoxIsLeft());
    }
}

TEST_F(MessageBoxes, OnlyTheNewestBoxCanBeTouched) {
    QzButton* const below = stage.show(QzButton::createRed("word_buy", -40, asker->notes("panel")));
    below->position = {100, 100};
    overlay->showOKCancelMsgBox("Older", Align::left, {}, {}, {}, asker->notes("older"));
    overlay->showOKCancelMsgBox("Newer", Align::left, {}, {}, {}, asker->notes("newer"));

    // The panel's button is tapped three times, but only the last tap, with both boxes gone, may
    // leave its word.
    player.tap(below);
    player.tap("OK");
    EXPECT_TRUE(player.sees("Older"));
    player.tap(below);
    player.tap("OK");
    player.tap(below);
    EXPECT_EQ(asker->take(), "newer closed older closed panel ");
}

TEST_F(MessageBoxes, ABoxIsAnsweredWhateverItHasComeOver) {
    const std::function<void()> windows[] = {
        [] { CCBGetGuideLayer::showGetGuideLayer(GuideType::gold, "Lacking"); },
        [] { platformHooks().showUntilTouched(Node::create()); }, // a guest's account and password
        [] { QzTips::showItemTip(10005, QzTips::ownPrice, 1, nullptr, true); },
    };
    for (const auto& open : windows) {
        open();
        // The window opened last is the overlay's last child. It must outlive the box above it,
        // since the tap on OK is not meant for it.
        const Node* const below = overlay->getChildren().back();
        overlay->showOKMsgBox("Later");
        player.tap("OK");
        EXPECT_FALSE(player.sees("Later"));
        ASSERT_EQ(below->getParent(), overlay);
        // Clears the window away so that the next round's one is again the last child.
        overlay->removeAllChildren();
    }
}

TEST_F(MessageBoxes, TheCallerGetsTheCountThatWasSwipedTo) {
    askHowMany(20);
    EXPECT_TRUE(player.sees("25 gold"));
    // From 1, three numbers on is 4, and 4 × 25 gives 100 gold.
    swipe(3);
    EXPECT_TRUE(player.sees("100 gold"));

    // Waiting is switched on twice but off only once below: it does not count its calls. Until
    // then it keeps taps from the box.
    overlay->ShowWaiting();
    overlay->ShowWaiting();
    player.tap("Buy");
    EXPECT_EQ(asker->take(), "");

    overlay->RemoveWaiting();
    player.tap("Buy");
    EXPECT_EQ(asker->take(), "buy closed ");
    EXPECT_EQ(asker->lastTag, 4);

    GoodsUseMessageBox::create("Bag", "Tea", 2, asker->notes("use"))->showMessageBox();
    // The swipe aims for 5, but only 2 are in the bag, so the answer carries 2.
    swipe(4);
    player.tap("OK");
    EXPECT_EQ(asker->lastTag, 2);
}

TEST_F(MessageBoxes, WithoutItsCallerABoxOnlyCloses) {
    askHowMany(20);
    // The answer is tied to the asker, which has gone. The tap must still close the box.
    asker->removeFromParent();
    player.step(0.1);
    player.tap("Buy");
    EXPECT_TRUE(noBoxIsLeft());
}

TEST_F(MessageBoxes, TheCountStaysWithinItsLimit) {
    GoodsCountMessageBox* const box = askHowMany(2);
    // The count begins at 1, so reducing it changes nothing. The second of the two additions stops
    // at the limit and brings the message instead.
    box->onReduceClick();
    EXPECT_EQ(box->getBuyCount(), 1);
    box->onAddClick();
    box->onAddClick();
    EXPECT_EQ(box->getBuyCount(), 2);
    EXPECT_TRUE(player.sees("You can buy 2 at most."));
    EXPECT_EQ(box->getLblTotal()->text, "50 gold");

    box->setBuyCountLimit(CountMessageBox::noLimit);
    swipe(4);
    // Five is beyond the old limit of 2, and fits four numbers swiped from 1.
    EXPECT_EQ(box->getBuyCount(), 5);
}

TEST_F(MessageBoxes, AQuestionIsSkippedOnlyAfterOkWithTheTickOn) {
    const auto ask = [&](int key) {
        return RemindMessageBox::create(key, "Pay?", asker->notes("pay"))->showMessageBox();
    };

    // The tick is on when a box opens. Here two taps turn it off and on again, but Cancel
    // remembers nothing. The second box is confirmed with the tick off, so the question comes a
    // third time, and only that OK with the untouched tick silences it.
    ASSERT_TRUE(ask(4));
    tapTick();
    tapTick();
    player.tap("Cancel");
    ASSERT_TRUE(ask(4));
    tapTick();
    player.tap("OK");
    ASSERT_TRUE(ask(4));
    player.tap("OK");
    EXPECT_EQ(asker->take(), "closed pay closed pay closed ");

    // A silenced question opens no box and returns false, but still gives the OK answer and the
    // closing notice, so callers go on as usual. Another key is asked as before.
    EXPECT_FALSE(ask(4));
    EXPECT_EQ(asker->take(), "pay closed ");
    EXPECT_TRUE(noBoxIsLeft());
    EXPECT_TRUE(ask(5));
}

TEST_F(MessageBoxes, TheProtocolsBoxesComeOneAfterTheOther) {
    MessageHandler* const queue = MessageHandler::shareMessageHandler();
    int reconnects = 0;
    queue->postMsgBox({.kind = MessageBox::okAndCancel,
                       .tag = MessageBox::connectionLost,
                       .text = "Lost",
                       .okCaption = "Again",
                       .onOk = [&] { ++reconnects; }});
    // A posted box need not be there at once, so the test waits for its text.
    ASSERT_TRUE(player.wait("Lost"));
    EXPECT_TRUE(overlay->HasShowAnyKindOfBox());
    player.tap("Again");
    EXPECT_EQ(reconnects, 1);

    queue->postMsgBox({.tag = MessageBox::kicked, .text = "Kicked"});
    ASSERT_TRUE(player.wait("Kicked"));
    EXPECT_TRUE(networkHooks().isBoxShown(MessageBox::kicked));
    // The network side knows its box by the tag and can take it away without an answer.
    networkHooks().removeBox(MessageBox::kicked);
    EXPECT_FALSE(overlay->HasShowAnyKindOfBox());
}

TEST_F(MessageBoxes, OnlyAnOptionalUpdateCanBeDeclined) {
    overlay->ShowUpdate(QzTopLayer::updateByPhone);
    EXPECT_TRUE(noBoxIsLeft());
    overlay->ShowUpdate(QzTopLayer::optionalUpdate);
    // Closing this box first matters: its Cancel would otherwise be found when the forced update
    // is checked.
    player.tap("Cancel");
    overlay->ShowUpdate(QzTopLayer::forcedUpdate);
    EXPECT_TRUE(player.sees("OK"));
    EXPECT_FALSE(player.sees("Cancel"));
}

} // namespace
