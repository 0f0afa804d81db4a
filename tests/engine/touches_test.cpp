#include "tests/support/Stage.h"

#include <gtest/gtest.h>

namespace {

std::string touchStory;

struct Pad : Layer {
    bool touchBegan(const Touch&) override {
        touchStory += name;
        return claims;
    }
    void touchEnded(const Touch& touch) override { touchStory += name + (touch.isDrag() ? "~" : "^"); }
    void touchCancelled(const Touch&) override { touchStory += name + "!"; }
    void touchesBegan(std::span<const Touch> touches) override {
        touchStory += std::to_string(touches[0].finger);
    }
    bool onBackKey() override { return claims; }

    bool claims = true;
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
    EXPECT_EQ(tapAt({5000, 5000}), c);
    EXPECT_EQ(told(), "dbcb^c^");

    c->setTouchPriority(0); // as a new registration: behind a
    Touches::begin(0, {0, 0});
    Touches::move(0, {36, 0});
    Touches::end(0, {0, 0});
    EXPECT_EQ(told(), "dbab~a~");
}

TEST_F(Fingers, GoInAPileToWhatLiesOnTop) {
    Pad* const pile = add("p", -9, false);
    pile->asksTopmostFirst = true;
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
    EXPECT_EQ(told(), "abb^");

    Touches::begin(0, {});
    Director::enterBackground();
    Touches::end(0, {});
    EXPECT_EQ(told(), "cc!");
}

TEST_F(Fingers, CancelledByTheirOwnHandlerAreOverForEverybody) {
    struct Interrupter : Pad {
        bool touchBegan(const Touch& touch) override {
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
    EXPECT_EQ(told(), "aa3");
}

TEST_F(Fingers, TheBackKeyGoesToTheTopmostLayerThatWantsIt) {
    Pad* const below = add("below", 0, true);
    Pad* const box = below->addChild(new Pad);
    add("deaf", 0, true)->claims = false;
    EXPECT_EQ(Touches::pressBack(), box);
    box->visible = false;
    EXPECT_EQ(Touches::pressBack(), below);
}

} // namespace
