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

TEST(Keys, AStoryTakesSpaceReturnAndJAndTheGameAnswersEscape) {
    Player player;
    Pads* const pads = player.show(new Pads);
    Node* const page = pads->getChildren().front();
    page->name = "GoOn";
    for (const auto key : {SDL_SCANCODE_SPACE, SDL_SCANCODE_RETURN, SDL_SCANCODE_J}) {
        player.strike(key);
        EXPECT_THAT(pads->take(), ElementsAre("down GoOn", "up GoOn"));
    }
    page->visible = false;
    player.strike(SDL_SCANCODE_J);
    EXPECT_THAT(pads->take(), ElementsAre("down PadAttack", "up PadAttack"));

    pads->getChildren()[1]->name = "MainDeed";
    player.strike(SDL_SCANCODE_RETURN);
    EXPECT_THAT(pads->take(), ElementsAre("down MainDeed", "up MainDeed"));

    int asked = 0;
    Touches::setCloser([&] { return ++asked == 1; });
    player.strike(SDL_SCANCODE_ESCAPE);
    EXPECT_EQ(asked, 1);
    Touches::setCloser({});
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
