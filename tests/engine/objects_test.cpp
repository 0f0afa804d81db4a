// Each test springs a trap that games fall into; the sanitizers are half of the test.

#include "engine/node.h"
#include "engine/notifications.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

const Ref<Node> heldBeforeMain = Node::create();
const Weak<Node> madeBeforeMain(Node::create());

TEST(Objects, CloseAtOnceAndDieWhenTheFrameEnds) {
    endFrame();
    EXPECT_FALSE(madeBeforeMain);
    Node* const panel = Node::create();
    Node* const button = Node::create();
    const Weak<Node> watched(button);
    panel->addChild(button);
    heldBeforeMain->addChild(panel);
    endFrame();
    panel->removeFromParent();
    EXPECT_FALSE(watched);
    heldBeforeMain->addChild(panel); // before the frame ends
    endFrame();
    EXPECT_TRUE(watched);
}

TEST(Objects, DieOneAfterTheOtherHoweverDeepTheTree) {
    Node* tree = Node::create();
    const Weak<Node> deepest(tree);
    for (int depth = 0; depth < 100'000; ++depth) {
        Node* const parent = Node::create();
        parent->addChild(tree);
        tree = parent;
    }
    endFrame();
    EXPECT_FALSE(deepest);
}

// Fails while it is made, or does everything at once while it dies.
struct Rowdy : Node {
    explicit Rowdy(bool fails) {
        if (fails) throw std::runtime_error("no picture");
    }
    ~Rowdy() override {
        const Ref<Node> heldForAMoment(this);
        self = Weak<Node>(this);
        made = Weak<Node>(Node::create());
        post("ROWDY_NOTE");
    }
    void hear() { heard = true; }

    static inline Weak<Node> self, made;
    static inline bool heard = false;
    Observer observer{"ROWDY_NOTE", this, &Rowdy::hear};
    Callback<> circle{this, &Rowdy::hear};
};

TEST(Objects, MayFailWhileTheyAreMadeAndMakeOthersWhileTheyDie) {
    EXPECT_THROW(new Rowdy(true), std::runtime_error);
    const Ref<Node> child = Node::create();
    (new Rowdy(false))->addChild(child);
    endFrame();
    EXPECT_FALSE(Rowdy::self || Rowdy::made || Rowdy::heard);
    EXPECT_EQ(child->getParent(), nullptr);
}

TEST(ObjectsDeathTest, RefuseOtherThreads) {
    // In that style the program starts itself anew, which an emulated one cannot.
    if (!std::getenv("EMULATOR")) GTEST_FLAG_SET(death_test_style, "threadsafe");
    Ref<Node> node = Node::create();
    EXPECT_DEATH(std::thread([&] { node = nullptr; }).join(), "outside the main thread");
}

TEST(Callbacks, MayReplaceThemselvesThrowAndOutliveTheirTarget) {
    Node* const panel = Node::create();
    Callback<> onOk; // of a box that outlives the panel that asked
    const auto answer = [&onOk, text = std::string("longer than a short string")](Node* panel) {
        onOk = {};
        panel->name += text;
    };
    onOk = {panel, answer};
    onOk();
    onOk();
    EXPECT_EQ(panel->name, "longer than a short string");

    LogCapture log;
    Callback<>(panel, [](Node*) { throw std::runtime_error("no picture"); })();
    EXPECT_EQ(log.count("no picture"), 1);

    onOk = {panel, answer};
    endFrame();
    onOk();
}

TEST(Notifications, ReachThoseWhoObservedBeforeAndStillDo) {
    std::string heard;
    const auto observe = [&](char who) {
        Node* const owner = Node::create();
        const auto hear = [&heard, who](Node*) { heard += who; };
        return std::make_unique<Observer>("NOTE", owner, Callback<const Payload&>(owner, hear));
    };
    std::unique_ptr<Observer> ended, begun;
    Node* const meddler = Node::create();
    const auto meddle = [&](Node*) {
        heard += '1';
        ended.reset();
        if (begun) return;
        begun = observe('4');
        post("NOTE");
    };
    const Observer first("NOTE", meddler, {meddler, meddle});
    ended = observe('2');
    const auto third = observe('3');
    post("NOTE");
    EXPECT_EQ(heard, "11343");
    const Observer instead("NOTE", meddler, {meddler, [&](Node*) { heard += '5'; }});
    post("NOTE");
    EXPECT_EQ(heard, "11343534");
}

struct Listener : Node {
    void hearNumber(const int* value) { heard += value ? std::to_string(*value) : "?"; }
    void hearNode(Node* node) { heard += node ? node->name : "?"; }
    void close() {
        getParent()->removeFromParent();
        heard += "closed";
    }

    std::string heard;
    Observer number{"NUMBER", this, &Listener::hearNumber};
    Observer node{"NODE", this, &Listener::hearNode};
    Observer closing{"CLOSE", this, &Listener::close};
};

TEST(Notifications, TellKindsApartAndEndWithThePanel) {
    Listener* const listener = heldBeforeMain->addChild(Node::create())->addChild(new Listener);
    listener->name = "self";
    post("NUMBER", 7);
    post("NUMBER", true);
    post("NODE", listener);
    post("NODE", std::string("text"));
    post("CLOSE");
    post("NUMBER", 8);
    EXPECT_EQ(listener->heard, "7?self?closed");
    endFrame();
    EXPECT_EQ(Observer::count(), 0u);
}

} // namespace
