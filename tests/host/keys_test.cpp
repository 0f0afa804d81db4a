#include "engine/edit_box.h"
#include "engine/layer.h"
#include "engine/scroll_view.h"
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

TEST(Keys, PressTheForemostButtonThatIsMarkedForThem) {
    Player player;
    Pads* const pads = player.show(new Pads);
    const std::vector<Node*> buttons = pads->getChildren();
    buttons[3]->visible = true;

    constexpr auto space = SDL_SCANCODE_SPACE, enter = SDL_SCANCODE_RETURN, j = SDL_SCANCODE_J;
    constexpr auto escape = SDL_SCANCODE_ESCAPE;
    const struct {
        const char* mark;
        std::vector<SDL_Scancode> keys;
    } marks[] = {{"GoOn", {space, enter, j, escape}},
                 {"MainDeed", {space, enter}},
                 {"Dismiss", {space, enter, escape}},
                 {"WayOut", {escape}}};
    for (const auto& [mark, keys] : marks) {
        buttons[3]->name = mark;
        for (const auto key : {space, enter, j, escape}) {
            player.strike(key);
            const std::string pressed = std::ranges::count(keys, key) ? mark : key == j ? "PadAttack" : "";
            if (pressed.empty()) EXPECT_THAT(pads->take(), IsEmpty()) << mark;
            else EXPECT_THAT(pads->take(), ElementsAre("down " + pressed, "up " + pressed));
        }
    }
}

TEST(Keys, DoNotPressWhatLiesOverTheirButton) {
    struct Button : Layer {
        Button() { setTouchEnabled(true); }
        void touchEnded(const Touch&) override { ++taps; }
        int taps = 0;
    };
    Player player;
    Button *const below = player.show(new Button), *const above = player.show(new Button);
    below->name = "WayOut";
    above->setTouchPriority(-1);
    player.strike(SDL_SCANCODE_ESCAPE);
    EXPECT_EQ(below->taps + above->taps, 0);
    above->visible = false;
    above->setTouchEnabled(false);
    player.strike(SDL_SCANCODE_ESCAPE);
    EXPECT_EQ(below->taps, 1);
}

TEST(Keys, ADirectionHeldThroughAStoryCountsWhenItIsOver) {
    Player player;
    Pads* const pads = player.show(new Pads);
    Node *const arrow = pads->getChildren()[1], *const story = pads->getChildren()[2];
    KeyFingers keys;

    arrow->visible = false;
    story->name = "GoOn";
    keys.press(SDL_SCANCODE_D);
    arrow->visible = true;
    keys.walkOn();
    EXPECT_THAT(pads->take(), IsEmpty()) << "a hint follows the story, and wants to be read";
    story->visible = false;
    for (int frame = 0; frame < 2; ++frame) keys.walkOn();
    EXPECT_THAT(pads->take(), ElementsAre("down PadRight"));

    keys.release(SDL_SCANCODE_D);
    keys.walkOn();
    EXPECT_THAT(pads->take(), ElementsAre("up PadRight"));
}

TEST(Keys, TabGoesRoundTheShownFieldsAndTheWheelStopsAtTheEndsOfAList) {
    Player player;
    Node* const form = player.show(new Node);
    EditBox* const fields[] = {
        form->addChild(new EditBox), form->addChild(new EditBox), form->addChild(new EditBox)};
    fields[1]->visible = false;
    for (const EditBox* next : {fields[0], fields[2], fields[0]}) {
        openNextEditBox();
        EXPECT_EQ(EditBox::opened(), next);
    }

    ScrollView* const list = form->addChild(ScrollView::create({200, 200}));
    list->direction = ScrollView::Direction::vertical;
    list->getContainer()->setContentSize({200, 300});
    for (const auto& [notches, offset] : {std::pair{1.f, -60.f}, {1, -100}, {-5, 0}}) {
        turnWheel(list->getWorldBox().centre(), notches);
        EXPECT_EQ(list->getOffset().y, offset);
    }
}

} // namespace
