/*
 * Lets named pads write down which touches reach them and compares that record with an expected
 * string. Each pad appends to touchStory as its handlers are called, and told() hands the record
 * over and empties it. Fingers puts pads on the stage with a priority and a choice of swallowing.
 * HastyHand adds a stopped clock and taps made by hand, to find how long a second tap on the same
 * spot is held back after the first one.
 */
#include "engine/clock.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

namespace {

// Shared by the pads of all tests here, so whatever a test leaves unread would turn up at the
// start of the next record.
std::string touchStory;

struct Pad : Layer {
    bool touchBegan(const Touch&) override {
        // The name is written even if the pad then refuses, so the record shows who was asked and
        // not just who took the touch.
        touchStory += name;
        return claims;
    }
    void touchEnded(const Touch& touch) override {
        // "^" marks a tap, "~" a drag and "!" a cancelled touch.
        touchStory += name + (touch.isDrag() ? "~" : "^");
        // Emptying the field first makes the deed run once, and the local copy keeps the function
        // alive while it runs, even if it takes this pad off the stage.
        if (const auto due = std::exchange(deed, {})) due();
    }
    void touchCancelled(const Touch&) override { touchStory += name + "!"; }
    void touchesBegan(std::span<const Touch> touches) override {
        // Writes the finger's number in place of a name, which tells this way of delivery from the
        // other.
        touchStory += std::to_string(touches[0].finger);
    }
    bool onBackKey() override { return claims; }
    std::string shownText() const override { return text; }

    bool claims = true;
    std::string text;
    std::function<void()> deed; // at the end of its first touch
};

struct Fingers : testing::Test, Stage {
    Pad* add(const std::string& name, int priority, bool swallows) {
        Pad* const pad = new Pad;
        pad->name = name;
        pad->swallowsTouches = swallows;
        pad->setTouchPriority(priority);
        pad->setTouchEnabled(true);
        return scene->addChild(pad);
    }
    static std::string told() { return std::exchange(touchStory, ""); }
};

TEST_F(Fingers, GoByPriorityThenByAgeUntilOneSwallows) {
    add("a", 0, true);
    add("b", -5, false);
    Pad* const c = add("c", -5, true);
    add("d", -9, true)->claims = false;
    // d is asked first and refuses, so it hears no end. b takes the touch without swallowing it,
    // and c swallows it, so a is never asked. The answer is c, though b heard it earlier.
    EXPECT_EQ(tapAt({5000, 5000}), c);
    EXPECT_EQ(told(), "dbcb^c^");

    c->setTouchPriority(0); // as a new registration: behind a
    Touches::begin(0, {0, 0});
    Touches::move(0, {36, 0});
    // The finger ends where it began, but having moved 36 away in between it counts as a drag for
    // both.
    Touches::end(0, {0, 0});
    EXPECT_EQ(told(), "dbab~a~");
}

TEST_F(Fingers, GoInAPileToWhatLiesOnTop) {
    Pad* const pile = add("p", -9, false);
    pile->asksTopmostFirst = true;
    // add() first puts the pad on the scene, and addChild() then moves it into the pile.
    const auto lay = [&](const std::string& name, int priority, int z) {
        Pad* const pad = add(name, priority, false);
        pile->addChild(pad, z);
        return pad;
    };
    lay("e", -50, 0)->addChild(add("d", -51, false));
    lay("b", -1, 1)->addChild(add("a", -2, false));
    lay("c", -1, 0);
    add("first ", -10, false);
    add(" last", -8, false);
    tapAt({});
    // The pile takes its turn as a whole at its own -9, between -10 and -8, whatever the
    // priorities inside. Within it the higher z comes first, then the later sibling, a child
    // before its parent, and the pile itself last. The 17 characters are the begins; the marks of
    // the ends follow them.
    EXPECT_EQ(told().substr(0, 17), "first abcdep last");
}

TEST_F(Fingers, AreLostByLeavingAndNotGainedByEntering) {
    Pad* const a = add("a", 0, false);
    Pad* const b = add("b", 1, false);
    Touches::begin(0, {});
    add("c", -1, true);
    scene->addChild(a); // leaves and enters again
    b->setTouchPriority(2);
    Touches::end(0, {});
    // c came after the touch began and hears nothing of it. a lost it by leaving the scene,
    // although it came back at once, while b keeps it through a change of priority.
    EXPECT_EQ(told(), "abb^");

    Touches::begin(0, {});
    Director::enterBackground();
    Touches::end(0, {});
    // Going to the background cancels the touch, so the end that follows reaches nobody.
    EXPECT_EQ(told(), "cc!");
}

TEST_F(Fingers, CancelledByTheirOwnHandlerAreOverForEverybody) {
    struct Interrupter : Pad {
        bool touchBegan(const Touch& touch) override {
            // Cancels while the touch is still being handed round: a, who has it already, is told
            // at once. b then claims a touch that is over and gets its "!" too, and c is never
            // asked.
            Touches::cancelAll();
            return Pad::touchBegan(touch);
        }
    };
    add("a", -1, false);
    add("c", 1, true);
    Pad* const b = new Interrupter;
    b->name = "b";
    b->swallowsTouches = false;
    b->setTouchEnabled(true);
    scene->addChild(b);
    tapAt({});
    EXPECT_EQ(told(), "aa!bb!");
}

TEST_F(Fingers, ForgetANodeThatRegisteredOffStageAndDied) {
    // This pad is registered without ever being put on the scene; one frame later a tap must meet
    // nobody.
    Touches::addTargeted(new Pad, 0, true);
    frames(1);
    EXPECT_EQ(tapAt({}), nullptr);
}

TEST_F(Fingers, BeyondTheFirstCountOnlyWithMultiTouch) {
    add("m", -100, true)->setTouchMode(Layer::TouchMode::multiTouch);
    Pad* const a = add("a", 0, true);
    Touches::begin(1, {});
    a->claims = false;
    Touches::begin(2, {});
    Touches::setMultiTouch(true);
    Touches::begin(3, {});
    // Finger 1 is swallowed by a, so m does not hear of it. Finger 2 leaves no trace while
    // multi-touch is off. Finger 3 is offered to a first, in spite of m's -100, and goes on to m
    // when a refuses.
    EXPECT_EQ(told(), "aa3");
}

TEST_F(Fingers, TheBackKeyGoesToTheTopmostLayerThatWantsIt) {
    Pad* const below = add("below", 0, true);
    Pad* const box = below->addChild(new Pad);
    add("deaf", 0, true)->claims = false;
    // "deaf" lies on top but refuses, so the key goes on to box, which lies above its parent.
    EXPECT_EQ(Touches::pressBack(), box);
    box->visible = false;
    EXPECT_EQ(Touches::pressBack(), below);
}

struct HastyHand : Fingers {
    // With the clock stopped, time passes only as tap() advances it, so gaps are exact and no test
    // waits.
    HastyHand() { Clock::stopAt(0); }

    // Answers who has heard of it.
    static std::string tap(double wait = 0, Point place = {100, 100}) {
        Clock::advance(wait);
        Touches::beginByHand(0, place, Clock::elapsed());
        Touches::end(0, place);
        return told();
    }
};

TEST_F(HastyHand, MeetsWithItsSecondTapOnlyWhatTheFirstOneMet) {
    // Caught by reference in the deeds below, because each round fills them with new pads after
    // the table has been built.
    Pad *button = nullptr, *hidden = nullptr;
    const auto addHarmless = [this](const char* text) {
        Pad* const gift = add("gift", -9, true);
        gift->isHarmless = true;
        gift->text = text;
    };
    const auto closeOver = [&](const char* text) {
        button->removeFromParent();
        addHarmless(text);
    };
    const struct {
        const char* answer;
        std::function<void()> deed;
        // Seconds after the first tap from which a second one on the same spot counts again; 0
        // means that it is never held back.
        double countsAfter;
    } cases[] = {
        {"none", {}, 0},
        {"a mark through which touches pass", [&] { add("mark", -9, false); }, 0},
        {"a list that puts it back in its place", [&] { scene->addChild(button); }, 0},
        {"the next gift of a list", [&] { closeOver(""); }, 0.25},
        {"a gift beneath a window that closes", [&] { closeOver("Claim"); }, 0.5},
        {"a window whose way out lies there", [&] { addHarmless(""); }, 0.5},
        {"a pad beneath a page",
         [&] {
             button->removeFromParent();
             add("pad", -9, true)->takesEachPress = true;
         },
         0},
        {"a page over a pad",
         [&] {
             add("pad", -9, true)->takesEachPress = true;
             add("page", -10, true);
         },
         0.5},
        {"something that was hidden", [&] { hidden->visible = hidden->claims = true; }, 0.5},
        {"a new window", [&] { add("window", -9, true); }, 0.5},
        {"it says something else", [&] { button->text = "Take off"; }, 0.5},
        {"it moves away", [&] { button->position.x = 5000; }, 0.5},
        {"it hides", [&] { button->visible = button->claims = false; }, 0.5},
        {"it closes", [&] { button->removeFromParent(); }, 0.5},
    };
    for (const auto& [answer, deed, countsAfter] : cases) {
        for (const double gap : {0.0, 0.2, 0.3, 0.45, 0.55}) {
            scene->removeAllChildren();
            add("floor", 0, true);
            // Refuses but is asked before the button in each round, so the tap has to be judged by
            // who took it, not by who was asked first.
            add("passed by", -8, true)->claims = false;
            hidden = add("hidden", -7, true);
            hidden->visible = hidden->claims = false;
            button = add("button", -5, true);
            button->deed = deed;
            // Waiting a second outlasts the longest hold of 0.5, so the round before cannot hold
            // back this first tap.
            tap(1);
            // An empty record means that the tap was held back. With 0.25, for example, the gaps 0
            // and 0.2 must stay silent and 0.3 must be heard.
            EXPECT_EQ(!tap(gap).empty(), gap >= countsAfter) << answer << " after " << gap;
        }
    }
}

TEST_F(HastyHand, IsHeldBackOnlyThereAndThen) {
    add("floor", 0, true);
    Pad* const window = add("window", -1, true);
    const auto hide = [&] { window->visible = window->claims = false; };
    const auto tapItAway = [&] {
        window->visible = window->claims = true;
        window->deed = hide;
        tap(1);
    };
    tapItAway();
    EXPECT_EQ(tap(0.4), "");
    // This comes 0.6 after the tap that closed the window. Had the ignored tap at 0.4 started a
    // new wait, it would still be held back.
    EXPECT_NE(tap(0.2), "") << "what did not count prolongs nothing";

    tapItAway();
    // Another place 100 to the right is free at once, with no time gone by.
    EXPECT_NE(tap(0, {200, 100}), "");

    tapItAway();
    Touches::beginByHand(0, {300, 100}, Clock::elapsed());
    Touches::end(0, {100, 100});
    EXPECT_NE(tap(), "") << "a drag is no tap";

    // The window's deed was used up by the last tap, so from here on it stays in place and the
    // flags alone decide.
    window->visible = window->claims = window->isSwitch = true;
    EXPECT_NE(tap(1), "");
    // Nothing on the stage has changed, yet a switch holds for longer than 0.4; the next tap, 0.6
    // after the first, counts.
    EXPECT_EQ(tap(0.4), "") << "it would switch back";
    EXPECT_NE(tap(0.2), "");

    window->isSwitch = false;
    window->paysAnew = true;
    EXPECT_NE(tap(1), "");
    EXPECT_EQ(tap(0.2), "") << "a double click buys one";
    // 0.2 + 0.1 = 0.3 after the first tap, so paying again is held back for less time than a
    // switch.
    EXPECT_NE(tap(0.1), "") << "he buys on";
}

} // namespace
