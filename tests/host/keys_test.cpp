#include "engine/layer.h"
#include "host/Fingers.h"
#include "tests/support/Player.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Four pads side by side, the last of them hidden. It notes over which one each finger is.
class Pads : public Layer {
public:
    Pads() {
        for (const char* pad : {"PadLeft", "PadRight", "PadAttack", "PadRoll"}) {
            Node* const node = addChild(ColorLayer::create({}, {100, 100}));
            node->name = pad;
            node->position.x = 100 * (getChildren().size() - 1);
        }
        getChildren().back()->visible = false;
        Touches::setMultiTouch(true);
    }

    std::vector<std::string> take() { return std::exchange(heard, {}); }

private:
    void onEnter() override {
        Layer::onEnter();
        Touches::addTargeted(this, 0, true);
    }
    bool touchBegan(const Touch& touch) override { return note("down", touch), true; }
    void touchMoved(const Touch& touch) override { note("to", touch); }
    void touchEnded(const Touch& touch) override { note("up", touch); }

    void note(const std::string& what, const Touch& touch) {
        heard.push_back(what + ' ' + getChildren().at(touch.location.x / 100)->name);
    }

    std::vector<std::string> heard;
};

TEST(Keys, BothDirectionsShareAFingerAndTheOtherKeysHaveTheirOwn) {
    Player player;
    Pads* const pads = player.show(new Pads);
    KeyFingers keys;

    for (const auto key : {SDL_SCANCODE_D, SDL_SCANCODE_J, SDL_SCANCODE_LEFT}) keys.press(key);
    EXPECT_THAT(pads->take(), ElementsAre("down PadRight", "down PadAttack", "to PadLeft"));

    for (const auto key : {SDL_SCANCODE_LEFT, SDL_SCANCODE_D, SDL_SCANCODE_J}) keys.release(key);
    EXPECT_THAT(pads->take(), ElementsAre("to PadRight", "up PadRight", "up PadAttack"));

    for (const auto key : {SDL_SCANCODE_K, SDL_SCANCODE_1, SDL_SCANCODE_Z}) { // hidden, absent, unbound
        keys.press(key);
        keys.release(key);
    }
    EXPECT_THAT(pads->take(), IsEmpty());
}

} // namespace
