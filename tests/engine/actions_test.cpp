#include "engine/actions.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace Act;

namespace {

struct Actions : testing::Test, Stage {
    Action* count() {
        return call(node, [this](Node*) { ++calls; });
    }

    Node* const node = scene->addChild(Node::create());
    int calls = 0;
};

TEST_F(Actions, AreWhereTheyShouldBeHalfwayAndAtTheEnd) {
    using Reading = float (*)(Node&);
    const Reading x = [](Node& n) { return n.position.x; };
    const Reading angle = [](Node& n) { return n.rotation; };
    const Reading scale = [](Node& n) { return n.scaleY; };
    const Reading opacity = [](Node& n) -> float { return n.opacity; };
    const struct {
        Ref<Action> action;
        Reading read;
        float halfway, end;
    } cases[] = {
        {moveTo(1, {100, 0}), x, 50, 100},
        {moveBy(1, {100, 0})->reverse(), x, -50, -100},
        {curveTo(1, {80, 0}, {80, 0}, {0, 0}), x, 60, 0},
        {scaleTo(1, 1, 3), scale, 2, 3},
        {rotateTo(1, 350), angle, -5, 350},
        {rotateTo(1, -180), angle, 90, -180},
        {fadeTo(1, 55), opacity, 155, 55},
        {easeIn(moveBy(1, {100, 0}), 2), x, 25, 100},
        {easeBackOut(moveTo(1, {100, 0})), x, 108.77f, 100},
        {easeOut(sequence({moveBy(0.5, {10, 0}), moveBy(0.5, {100, 0})}), 2), x, 60, 110},
        {easeBackOut(easeIn(moveBy(1, {100, 0}), 2)), x, 100, 100},
        {sequence({moveBy(1, {90, 0}), delay(-1), moveBy(NAN, {10, 0})}), x, 45, 100},
        {together({moveBy(0.25, {10, 0}), moveBy(1, {100, 0})}), x, 60, 110},
        {repeat(moveBy(0.01, {1, 0}), 100), x, 50, 100},
        {sequence({moveBy(0.25, {10, 0}), moveBy(0.75, {90, 0})})->reverse(), x, -60, -100},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(&one - cases);
        Node* const runner = scene->addChild(Node::create());
        runner->runAction(one.action);
        seconds(0.5);
        EXPECT_NEAR(one.read(*runner), one.halfway, 0.01);
        seconds(0.5);
        EXPECT_NEAR(one.read(*runner), one.end, 0.01);
        EXPECT_FALSE(runner->hasActions());
    }
}

TEST_F(Actions, HandTheRestOfAStepOnAndTakeANewLength) {
    node->runAction(Act::forever(sequence({delay(0), moveBy(0.4, {40, 0}), count()})));
    Director::frame(1);
    EXPECT_NEAR(node->position.x, 100, 0.01);
    EXPECT_EQ(calls, 2);

    node->stopAllActions();
    Action* const slow = sequence({moveTo(1, {0, 0}), count()});
    slow->duration = 4;
    node->runAction(slow);
    node->runAction(Act::forever(count())); // takes no time: once a frame
    Director::frame(2);
    EXPECT_NEAR(node->position.x, 50, 0.01);
    EXPECT_EQ(calls, 3);
}

TEST_F(Actions, ThatAreKeptRunOnSeveralNodesAtOnce) {
    const Ref<Action> walk = sequence({moveBy(1, {60, 0})});
    Node* const other = scene->addChild(Node::create());
    node->runAction(walk);
    node->runAction(shake(1, {0, 9}));
    seconds(0.5);
    other->runAction(walk);
    seconds(0.5);
    other->stopAction(walk);
    seconds(1);
    EXPECT_NEAR((node->position - Point{60, 0}).length(), 0, 0.01);
    EXPECT_NEAR(other->position.x, 30, 0.01);
}

TEST_F(Actions, MayCloseTheirPanelOrReplaceThemselves) {
    Node* const button = node->addChild(Node::create());
    const auto close = [](Node* button) {
        button->getParent()->removeFromParent();
        button->name = "still here";
    };
    button->runAction(sequence({together({call(button, close), count()}), count()}));
    button->runAction(count());

    Node* const other = scene->addChild(Node::create());
    const auto replace = [](Node* self) {
        self->stopAllActions();
        self->runAction(place({1, 2}));
    };
    other->runAction(Act::forever(sequence({call(other, replace), hide()})));
    frames(3);
    EXPECT_EQ(calls, 0);
    EXPECT_TRUE(other->visible);
    EXPECT_EQ(other->position, (Point{1, 2}));
}

TEST_F(Actions, BlinksThatOverlapLeaveTheirNodeVisible) {
    node->runAction(sequence({blink(1, 3), count()}));
    frames(2);
    ASSERT_FALSE(node->visible);
    node->runAction(blink(1, 3));
    seconds(2);
    EXPECT_TRUE(node->visible);
}

TEST_F(Actions, WaitOffStageAndAreFoundByTheirTag) {
    const Ref<Node> kept = node;
    node->runAction(blink(1, 2), 0xCCCD0001);
    node->runAction(sequence({delay(1), count()}));
    frames(2);
    EXPECT_FALSE(node->visible);
    node->stopActionByTag(0xCCCD0001);
    EXPECT_TRUE(node->visible);

    node->detach(Cleanup::no);
    seconds(2);
    scene->addChild(node);
    node->paused = true;
    seconds(2);
    EXPECT_EQ(calls, 0);
    node->paused = false;
    seconds(1);
    EXPECT_EQ(calls, 1);
}

} // namespace
