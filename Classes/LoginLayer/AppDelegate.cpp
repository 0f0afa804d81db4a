// What the game does when it is launched: a street below the mountains, and a wanderer who walks to where one
// taps.

#include "engine/actions.h"
#include "engine/audio.h"
#include "engine/director.h"
#include "engine/layer.h"
#include "engine/particles.h"
#include "engine/pictures.h"
#include "engine/sprite.h"
#include "engine/timers.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace {

// A picture that repeats sideways without end.
class Backdrop : public Node {
public:
    explicit Backdrop(const std::string& picture) : frame(Pictures::find(picture)) {}

    float shift = 0; // to the left

private:
    void draw(Canvas& canvas) override {
        if (!frame) return;
        const Size screen = Director::designSize();
        const Size tile = frame->fullSize * (screen.height / frame->fullSize.height);
        for (float x = std::floor(shift / tile.width) * tile.width - shift; x < screen.width; x += tile.width)
            canvas.picture(*frame, {x, 0, tile.width, tile.height}, {});
    }

    Ref<SpriteFrame> frame;
};

class Wanderer : public Sprite {
public:
    Wanderer() {
        name = "Wanderer";
        anchor = {0.5f, 0.05f}; // between the feet
        Pictures::loadSheet("scenery/wanderer.plist");
        setPicture("wanderer_stand_01.png");
        stand();
    }

    void walkTo(Point goal) {
        constexpr float speed = 190;
        flipX = goal.x < position.x;
        if (!getActionByTag(way)) pose("walk", 20, 0.04f);
        stopActionByTag(way);
        Action* const walk = Act::moveTo((goal - position).length() / speed, goal);
        runAction(Act::sequence({walk, Act::call(this, &Wanderer::stand)}), way);
    }

private:
    enum Tag { way, posture };

    void stand() { pose("stand", 24, 0.08f); }

    void pose(std::string_view action, int frames, float delay) {
        Animation animation{.delay = delay};
        for (int frame = 1; frame <= frames; ++frame)
            animation.frames.push_back(Pictures::find(fmt::format("wanderer_{}_{:02}.png", action, frame)));
        stopActionByTag(posture);
        runAction(Act::forever(Act::animate(animation)), posture);
    }
};

class StreetLayer : public Layer {
public:
    StreetLayer() {
        wanderer->position = {getContentSize().width / 2, 110};
        addChild(ParticleSystem::create("effect/flower_fly_effect.plist"));
        setTouchEnabled(true);
        schedule(this, &StreetLayer::follow, everyFrame());
    }

    bool touchBegan(const Touch& touch) override {
        const Point goal = walkway->fromWorld(touch.location);
        wanderer->walkTo({goal.x, std::clamp(goal.y, 30.0f, getContentSize().height * 0.36f)});
        return true;
    }

private:
    // The view trails the wanderer. What is farther away moves less with it, and drifts with the mist.
    void follow(float seconds) {
        const float behind = wanderer->position.x - getContentSize().width / 2 - street->shift;
        const float move = behind * std::min(seconds * 1.5f, 1.0f);
        far->shift += 0.1f * move + 2 * seconds;
        near->shift += 0.3f * move + 5 * seconds;
        street->shift += move;
        walkway->position.x = -street->shift;
    }

    Backdrop* const far = addChild(new Backdrop("scenery/far.png"));
    Backdrop* const near = addChild(new Backdrop("scenery/near.png"));
    Backdrop* const street = addChild(new Backdrop("scenery/street.png"));
    Node* const walkway = addChild(Node::create());
    Wanderer* const wanderer = walkway->addChild(new Wanderer);
};

class AppDelegate : public Application {
    void launched() override {
        Director::replaceScene(Scene::create());
        Director::nextScene()->addChild(new StreetLayer);
        Audio::playMusic("music/logn.mp3");
    }

    void enteredBackground() override { Audio::pauseMusic(); }
    void enteredForeground() override { Audio::resumeMusic(); }
};

} // namespace

Application* createApplication() {
    static AppDelegate application;
    return &application;
}
