// The order within a frame, scenes, nodes, and timers.

#include "engine/actions.h"
#include "engine/main_thread.h"
#include "engine/timers.h"
#include "tests/support/Stage.h"

#include <gmock/gmock.h>

#include <thread>

using testing::ElementsAre;

namespace {

std::string story;

struct Teller : Scene {
    explicit Teller(const std::string& who) { name = who; }
    ~Teller() override { story += "~" + name + " "; }
    void onEnter() override { story += "+" + name + " "; }
    void onExit() override { story += "-" + name + " "; }
};

struct Frame : testing::Test, Stage {
    Node* const node = scene->addChild(Node::create());
};

TEST_F(Frame, KeepsItsOrderAndStartsNothingNewUntilTheNext) {
    const auto tell = [](const char* what) { return [what](Node*) { story += what; }; };
    Director::setPresenter(tell("draw "));
    Director::frame(sixtieth, [&] {
        schedule(scene->addChild(Node::create()), tell("timer "), every(0));
        schedule(node, tell("update "), everyFrame());
        node->runAction(Act::call(node, tell("action ")));
    });
    EXPECT_EQ(std::exchange(story, ""), "draw ");

    Director::replaceScene(new Teller("skipped"));
    Director::replaceScene(new Teller("new"));
    postToMain([] { story += "posted "; });
    Director::frame(sixtieth, [] { story += "input "; });
    EXPECT_EQ(story, "input posted action update timer +new draw ~skipped ");
}

TEST_F(Frame, LeavesOutOnlyTimeWhilePaused) {
    float ticked = 0;
    const auto tick = [&](Node*, float seconds) { ticked += seconds; };
    schedule(node, tick, everyFrame());
    Director::pause();
    postToMain([] { story += "posted"; });
    Director::frame(60);
    Director::frame(60, Director::resume); // this time step still lies in the pause
    Director::frame(1);
    EXPECT_EQ(story, "posted");
    EXPECT_EQ(ticked, 1);
}

TEST_F(Frame, WhatALeavingNodeHandsToTheNextSceneArrivesThere) {
    struct Messenger : Node {
        void onExit() override { Director::nextScene()->addChild(Node::create(), 0, 7); }
    };
    node->addChild(new Messenger);
    Director::replaceScene(Scene::create());
    frames(1);
    EXPECT_TRUE(Director::runningScene()->getChildByTag(7));
}

TEST(DesignSize, IsWidenedToTheScreensShape) {
    for (const auto& [screen, design] : {std::pair<Size, Size>{{960, 640}, {960, 640}},
                                         {{1280, 720}, {1280 * 640.f / 720, 640}},
                                         {{1024, 768}, {960, 720}}}) {
        Director::launch(nullptr, screen);
        EXPECT_EQ(Layer::create()->getContentSize(), design);
    }
}

TEST(PostedWorkThreads, ArrivesFromAllWorkersInTheirOrder) {
    std::vector<int> next(4);
    {
        std::vector<std::jthread> workers;
        for (int who = 0; who < 4; ++who)
            workers.emplace_back([&next, who] {
                for (int n = 0; n < 500; ++n) postToMain([&next, who, n] { EXPECT_EQ(next[who]++, n); });
            });
        Stage::frames(5);
    }
    Stage::frames(1);
    EXPECT_THAT(next, testing::Each(500));
}

using Nodes = Frame;

TEST_F(Nodes, EnterParentsFirstAndLeaveParentsLast) {
    Node* const parent = new Teller("parent");
    parent->addChild(new Teller("child"));
    scene->addChild(parent);
    node->addChild(parent); // moves
    parent->addChild(node); // refused: it would be below itself
    parent->removeFromParent();
    frames(1);
    EXPECT_EQ(story, "+parent +child -child -parent +parent +child -child -parent ~parent ~child ");
}

TEST_F(Nodes, StandByZThenByArrival) {
    Node* const a = node->addChild(Node::create(), 1, 7);
    Node* const b = node->addChild(Node::create(), 0, 7);
    Node* const c = node->addChild(Node::create(), 1, INT32_MAX);
    EXPECT_THAT(node->getChildren(), ElementsAre(b, a, c));
    EXPECT_EQ(node->getChildByTag(7), b);
    b->setZOrder(1);
    EXPECT_THAT(node->getChildren(), ElementsAre(a, b, c));
    EXPECT_EQ(node->getChildByTag(7), a);
}

TEST_F(Nodes, TurnAndScaleAboutTheirAnchorWhetherItIsIgnoredOrNot) {
    node->setContentSize({100, 40});
    node->anchor = Anchor::centre;
    node->position = {200, 200};
    node->rotation = 90;
    node->scaleX = 2;
    const auto expectNear = [](Point found, Point wanted) { EXPECT_LT((found - wanted).length(), 1e-3); };
    expectNear(node->toWorld({100, 20}), {200, 100}); // the right end points down
    expectNear(node->fromWorld({200, 100}), {100, 20});
    expectNear(node->getBoundingBox().origin(), {180, 100});
    node->ignoresAnchor = true;
    expectNear(node->getWorldBox().centre(), {250, 220});
    node->scaleX = 0;
    EXPECT_FALSE(node->getBounds().contains(node->fromWorld({250, 220})));
}

TEST_F(Nodes, TenThousandDeepAreRemovedAndDestroyed) {
    Node* tree = Node::create();
    const Weak<Node> deepest(tree);
    for (int depth = 0; depth < 10'000; ++depth) {
        Node* const parent = Node::create();
        parent->addChild(std::exchange(tree, parent));
    }
    node->addChild(tree);
    node->removeFromParent();
    EXPECT_FALSE(deepest);
    frames(1);
}

struct Ticker : Node {
    void tick(float seconds) { ticks.push_back(seconds); }
    void closePanel() {
        getParent()->removeFromParent();
        ticks.push_back(-1);
        schedule(this, &Ticker::closePanel, after(0)); // never comes: it is closed
    }

    std::vector<float> ticks;
};

struct TimersOf : Frame {
    Ticker* const ticker = node->addChild(new Ticker);
    const Ref<Ticker> kept = ticker;
};

TEST_F(TimersOf, ANodePassWholeIntervalsAndKeepTheRest) {
    schedule(ticker, &Ticker::tick, every(1));
    frames(59);
    EXPECT_THAT(ticker->ticks, ElementsAre());
    frames(1);
    Director::frame(5.5);
    Director::frame(0.5);
    EXPECT_THAT(ticker->ticks, ElementsAre(1, 5, 1));
}

TEST_F(TimersOf, ANodeCountTheirCallsWaitOffStageAndStartAnewWhenReplaced) {
    schedule(ticker, &Ticker::tick, every(1));
    seconds(0.9);
    schedule(ticker, &Ticker::tick, every(1).firstAfter(0.5).times(2));
    seconds(0.4);
    ticker->detach(Cleanup::no);
    seconds(5);
    node->addChild(ticker);
    EXPECT_THAT(ticker->ticks, ElementsAre());
    seconds(5);
    EXPECT_THAT(ticker->ticks, ElementsAre(0.5, 1));
    EXPECT_FALSE(isScheduled(ticker, &Ticker::tick));
}

TEST_F(TimersOf, ANodeMayCloseItsPanelAndGoOn) {
    schedule(ticker, &Ticker::closePanel, every(0));
    schedule(ticker, &Ticker::tick, every(0));
    frames(3);
    EXPECT_THAT(ticker->ticks, ElementsAre(-1));
}

TEST_F(TimersOf, AFreeObjectKeepItUntilTheirLastCall) {
    int calls = 0;
    const auto count = [&](Node*) { ++calls; };
    const Weak<Node> watched(Node::create());
    scheduleFree(&*watched, count, every(0.001).times(3));
    frames(2);
    EXPECT_TRUE(watched);
    frames(2);
    EXPECT_EQ(calls, 3);
    EXPECT_FALSE(watched);
}

TEST_F(TimersOf, AMillionTicksDoNotDrift) {
    int ticks = 0, wholeSeconds = 0;
    const auto count = [&](Node*) { ++ticks; };
    const auto addUp = [&](Node*, float seconds) { wholeSeconds += seconds; };
    schedule(node, count, every(sixtieth));
    schedule(node, addUp, every(1));
    Timers::beginFrame();
    for (int frame = 0; frame < 1'000'020; ++frame) Timers::runIntervals(sixtieth);
    EXPECT_EQ(ticks, 1'000'020);
    EXPECT_EQ(wholeSeconds, 16'667);
}

} // namespace
