/*
 * Simulated touches press, hold and drag the various touch buttons, and the tests check who takes
 * the touch, what is called back and which picture shows. The usual path is that add() hangs
 * callbacks that write letters into story, the finger is moved by hand, and told() reads the
 * letters and empties story. Time passes only as a test steps it, so what a button does over time
 * needs frames() or seconds(). The last two tests need no scene and check the pictures and names
 * that CRUtils makes.
 */
#include "Controlls/CRUtils.h"
#include "Controlls/Placement.h"
#include "Controlls/QzDownButton.h"
#include "Controlls/QzGroup.h"
#include "Controlls/QzLblButton.h"
#include "Controlls/QzScaleButton.h"
#include "Controlls/QzToggleButton.h"
#include "Controlls/QzTouchSprite.h"
#include "Controlls/TouchLayer.h"
#include "Utility/LocalLanguage.h"
#include "engine/audio.h"
#include "engine/device.h"
#include "engine/pictures.h"
#include "engine/utf8.h"
#include "tests/support/Player.h"
#include "tests/support/Stage.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

constexpr auto redPicture = "public/public_btn_red.png", lightPicture = "public/public_btn_red_light.png";
constexpr Point spot{400, 300}, farAway{800, 100};

struct Buttons : testing::Test, Stage {
    Buttons() { LocalLanguage::loadLocalString(); }

    // Only the pointer to word is kept, so word must outlive the callback, as a literal does.
    Callback<Node*> tell(const char* word) {
        return {&*scene, [this, word](Scene*) { story += word; }};
    }
    // Reading empties the story, so each check sees only what came since the last one.
    std::string told() { return std::exchange(story, ""); }

    // Tells "v" when the finger goes down, and "^" when it is tapped.
    template <class T> T* add(T* button, Point at = spot) {
        button->onTouchBegin = tell("v");
        button->onTouchEnd = tell("^");
        return place(scene, button, at);
    }

    std::string story;
};

// The smaller number is asked first: -21 comes before the panel's -20, and -16 behind it.
TEST_F(Buttons, OnlyThoseBeforeAPanelAreReached) {
    scene->addChild(TouchLayer::create())->setPrority(-20);
    QzButton* const behind = add(QzButton::create(redPicture, -16));
    QzButton* const before = add(QzButton::create(redPicture, -21), farAway);
    tapOn(behind);
    EXPECT_EQ(told(), "");
    tapOn(before);
    EXPECT_EQ(told(), "v^");

    // Set through the base class, the number must reach both the button's own getter and the order
    // of touches.
    static_cast<Node*>(behind)->setTouchPriority(-300);
    EXPECT_EQ(behind->getProirity(), -300);
    tapOn(behind);
    EXPECT_EQ(told(), "v^");
}

TEST_F(Buttons, ATapMayWanderThirtyFivePoints) {
    QzButton* const button = add(QzButton::createRed("word_ok", 0));
    for (const auto& [distance, expected] : {std::pair{35.f, "v^"}, {36.f, "v"}}) {
        Touches::begin(0, spot);
        EXPECT_EQ(button->getFrame(), Pictures::find(lightPicture));
        // The finger is back at spot before it lifts, so the wandering alone costs the tap.
        Touches::move(0, spot + Point{distance, 0});
        Touches::end(0, spot);
        EXPECT_EQ(told(), expected);
        EXPECT_EQ(button->getFrame(), Pictures::find(redPicture));
    }
}

TEST_F(Buttons, HiddenOrDisabledTheyLetTouchesPass) {
    QzButton* const button = add(QzButton::create(redPicture, 0));
    // The button itself stays visible; a hidden parent is enough.
    scene->visible = false;
    EXPECT_EQ(tapOn(button), nullptr);
    scene->visible = true;

    // Disabled in the middle of its own tap, the button must not tell "^" when the finger lifts.
    button->onTouchBegin = {button, [](QzButton* self) { self->setEnable(false); }};
    tapOn(button);
    EXPECT_EQ(button->getFrame(), CRUtils::getGraySpriteFrame(redPicture));
    EXPECT_EQ(tapOn(button), nullptr);
    EXPECT_EQ(told(), "");
}

TEST_F(Buttons, AHandlerMayRemoveItsOwnPanel) {
    // The button's tap is still running when its handler removes the panel that holds it.
    const Weak<Node> panel = scene->addChild(Node::create());
    place(panel, QzButton::createRed("word_ok", 0, {&*panel, &Node::removeFromParent}), spot);
    frames(1);
    Player().tap("OK");
    EXPECT_EQ(panel, nullptr);
    EXPECT_THAT(Audio::takePlayedEffects(), ElementsAre("music/click.mp3"));
}

TEST_F(Buttons, ALongCaptionStaysOnItsButton) {
    QzButton* const button = QzButton::create(redPicture, 0);
    EXPECT_LT(button->setLbl("Challenge once more")->getContentSize().width, button->getContentSize().width);
    EXPECT_LT(button->setLbl("Go")->getContentSize().width, 40);
}

TEST_F(Buttons, AGroupKeepsOneSelected) {
    Ref<QzGroup> group = QzGroup::create();
    group->onSelect = tell("!");
    QzSelectButton* const tabs[] = {QzSelectButton::create(redPicture, lightPicture, 0, true),
                                    QzSpecialSelectButton::create(redPicture, lightPicture, 0, false)};
    group->addBtn(place(scene, tabs[0], spot));
    group->addBtn(place(scene, tabs[1], farAway));

    tapOn(tabs[0]), tapOn(tabs[0]);
    EXPECT_EQ(told(), "!");
    tapOn(tabs[1]), tapOn(tabs[1]);
    EXPECT_EQ(told(), "!!");
    EXPECT_EQ(group->getSelectBtn(), tabs[1]);
    EXPECT_EQ(tabs[0]->getFrame(), Pictures::find(redPicture));
    EXPECT_TRUE(tabs[1]->getChildByTag(QzBaseButton::markTag));

    // Choosing by code calls onSelect too: one "!" comes from here, the other from the tap below.
    group->btnTouch(tabs[0]);
    EXPECT_EQ(group->getSelectBtn(), tabs[0]);
    tapOn(tabs[1]);
    EXPECT_EQ(told(), "!!");

    // The callback chooses again from inside a choice; this must come to an end with tab 0 turned
    // off.
    group->onSelect = {&*group, [](QzGroup* self) { self->setSelectButtonByIndex(1); }}; // refuses the choice
    tapOn(tabs[0]);
    EXPECT_FALSE(tabs[0]->getTurnOn());

    // A button must still turn on by itself after its group is let go.
    group = nullptr;
    frames(1);
    tapOn(tabs[0]);
    EXPECT_TRUE(tabs[0]->getTurnOn());
}

TEST_F(Buttons, ATickBoxTurnsOnAndOff) {
    QzToggleButton* const box =
        add(QzToggleButton::create("public/tick_box.png", "public/ticket_green.png", 0));
    for (const bool on : {true, false}) {
        tapOn(box);
        EXPECT_EQ(box->getTurnOn(), on);
        // The tick stays a child in both states and is only hidden.
        EXPECT_EQ(box->getChildByTag(QzBaseButton::tickTag)->visible, on);
        EXPECT_EQ(told(), "v^");
    }
}

TEST_F(Buttons, AHeldButtonRepeatsEverFaster) {
    add(QzDownButton::create(redPicture, lightPicture, 0));
    Touches::begin(0, spot);
    std::vector<int> callFrames;
    // The story is read before the frame is stepped, so the call at touch begin counts as frame 0.
    // Each wait is 0.7 of the one before.
    for (int frame = 0; frame < 70; ++frame, frames(1)) {
        if (told() == "v") callFrames.push_back(frame);
    }
    EXPECT_THAT(callFrames, ElementsAre(0, 30, 30 + 21, 30 + 21 + 15)); // after 0.5, 0.35 and 0.245 seconds
    seconds(2);
    Touches::move(0, farAway);
    told();
    seconds(1);
    Touches::end(0, spot);
    EXPECT_EQ(told(), "");

    // A new press goes on at the pace already reached: a fresh start would give two calls here, at
    // 0 and 0.5 seconds, not six.
    Touches::begin(0, spot);
    seconds(0.55);
    EXPECT_EQ(told(), "vvvvvv");
}

TEST_F(Buttons, ACoolingButtonCountsDownAndRefuses) {
    QzScaleButton* const button = add(QzScaleButton::create(redPicture, 0));
    button->addImage(lightPicture, 0, QzBaseButton::coolDownImageTag);
    button->setCD(3, true);
    // Cooling starts while the finger is still down, so this very tap tells no "^" either.
    button->onTouchBegin = {button, &QzScaleButton::showProgressSprite};
    tapOn(button);
    frames(5);
    for (const char* count : {"3", "2", "1"}) {
        EXPECT_TRUE(Player().sees(count));
        EXPECT_EQ(tapOn(button), nullptr);
        seconds(1);
    }
    EXPECT_EQ(told(), "");
    EXPECT_EQ(button->scaleX, 1);
    EXPECT_EQ(tapOn(button), button);
}

TEST_F(Buttons, TheFightsButtonsFollowTheFinger) {
    const auto slideOff = [&](Node* button) {
        Touches::begin(0, spot);
        frames(5);
        EXPECT_FLOAT_EQ(button->scaleX, 1.1f);
        Touches::move(0, spot + Point{5, 0});
        Touches::move(0, farAway);
        Touches::cancel(0);
        // No frame has passed since the finger slid off, so the size must spring back at once.
        EXPECT_EQ(button->scaleX, 1);
        // The next button goes to the same spot and must not find this one there.
        button->detach();
        return told();
    };
    EXPECT_EQ(slideOff(add(QzBattleButton::create(redPicture, 0))), "vv^^");
    EXPECT_EQ(slideOff(add(QzRollButton::createWithFileAndPriority(redPicture, "", "", 0))), "v");
}

TEST_F(Buttons, ASwipeNeedsMoreThanThirtyFivePointsAlongItsAxis) {
    place(scene, QzTouchSprite::create("public/window.png", true, 0), spot)->onSwipe = {
        &*scene, [this](Scene*, Node*, bool forwards) { story += forwards ? ">" : "<"; }};
    // The first is too short and the second runs along the other axis. The drag of 300 tells
    // nothing either, though it is far longer than 35.
    for (const Point way : {Point{20, 0}, {0, 60}, {40, 0}, {-40, 0}, {300, 0}}) drag(spot, spot + way);
    EXPECT_EQ(told(), "><");
}

TEST_F(Buttons, ALinkIsHitBesideItsLetters) {
    QzLblButton* const link = add(QzLblButton::create("a", Fonts::bold, 20, 0));
    link->setString("a longer link");
    // Measured after the text has changed, for the touch area must grow with it; it reaches some
    // 10 points beyond the letters.
    const Point end = link->getWorldBox().at(Anchor::right);
    EXPECT_EQ(tapAt(end + Point{9, 0}), link);
    EXPECT_EQ(tapAt(end + Point{11, 0}), nullptr);
}

TEST(DerivedPictures, AreLighterGreyOrMasked) {
    Pictures::keep("dots.png",
                   {2, 2, {{255, 0, 0, 255}, {0, 210, 100, 100}, {30, 30, 30, 255}, {0, 31, 0, 255}}});
    const auto pixels = [](const SpriteFrame* frame) { return frame->getImage().pixels; };
    EXPECT_EQ(pixels(CRUtils::getGraySpriteFrame("dots.png"))[0], (Rgba{25, 25, 25, 255}));
    // Each channel, alpha included, grows by half and stops at 255: 210 would be 315, and 100
    // becomes 150.
    EXPECT_EQ(pixels(CRUtils::getlightSpriteFrame("dots.png"))[1], (Rgba{0, 255, 150, 150}));
    // The second row is the mask of the first: 30 hides the pixel above it, 31 keeps that pixel
    // with its own alpha.
    EXPECT_THAT(pixels(CRUtils::getJpgImage("dots.png")),
                ElementsAre(Rgba{255, 255, 255, 0}, Rgba{0, 210, 100, 100}));
    // The same pointer comes back, so a derived picture is made once and kept.
    EXPECT_EQ(CRUtils::getGraySpriteFrame("dots.png"), CRUtils::getGraySpriteFrame("dots.png"));
    EXPECT_EQ(CRUtils::getGraySpriteFrame("dots.gif"), nullptr);
}

TEST(RandomNames, FitANickname) {
    for (const auto language : {Device::Language::english, Device::Language::chinese}) {
        Device::setLanguage(language);
        LocalLanguage::loadLocalString();
        for (int draw = 0; draw < 1000; ++draw) {
            const std::string name = CRUtils::randomName();
            ASSERT_THAT(Utf8::length(name), testing::AllOf(testing::Ge(2u), testing::Le(6u))) << name;
            ASSERT_EQ(name.find_first_of(" ,.\n"), name.npos) << name;
        }
    }
}

} // namespace
