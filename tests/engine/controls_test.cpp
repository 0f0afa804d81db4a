#include "engine/edit_box.h"
#include "engine/menu.h"
#include "engine/notifications.h"
#include "engine/pictures.h"
#include "engine/screen.h"
#include "engine/scroll_view.h"
#include "tests/support/Player.h"
#include "tests/support/Stage.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using State = ControlButton::State;

namespace {

// Notes all that it hears, in order.
struct Panel : Layer, EditBoxDelegate {
    Callback<Node*> note(std::string what) {
        return {this, [what](Panel* self) { self->heard.push_back(what); }};
    }
    std::vector<std::string> take() { return std::exchange(heard, {}); }

    void click() { heard.push_back("click"); }
    void editBoxBegan(EditBox*) override { heard.push_back("began"); }
    void editBoxChanged(EditBox*, const std::string& text) override { heard.push_back(text); }
    void editBoxEnded(EditBox*) override { heard.push_back("ended"); }
    void editBoxReturned(EditBox*) override { heard.push_back("returned"); }

    std::vector<std::string> heard;
    Observer clicks{Control::clickNote, this, &Panel::click};
};

struct Controls : testing::Test, Stage {
    static constexpr Point place{300, 300};

    Controls() {
        button->setContentSize({200, 100});
        button->position = place;
        button->addHandler(panel->note("button"));
    }

    Panel* const panel = scene->addChild(new Panel);
    ControlButton* const button = panel->addChild(ControlButton::create("OK", ""));
};

TEST_F(Controls, OnlyAFingerThatStaysAndLiftsInsideActivates) {
    const struct {
        std::vector<Point> path;
        bool activates;
    } cases[] = {
        {{place}, true},
        {{place, {335, 300}}, true},
        {{place, {336, 300}}, false},
        {{place, {350, 300}, place}, false}, // once a drag, always a drag
        {{{395, 300}, {405, 300}}, false},
        {{{395, 300}, {405, 300}, {395, 300}}, true},
        {{{405, 300}, {395, 300}}, false},
    };
    for (const auto& [path, activates] : cases) {
        SCOPED_TRACE(testing::Message()
                     << path.size() << " points, from " << path.front().x << " to " << path.back().x);
        Touches::begin(0, path.front());
        for (const Point point : path) Touches::move(0, point);
        EXPECT_EQ(button->highlighted, activates);
        Touches::end(0, path.back());
        EXPECT_FALSE(button->highlighted);
        if (activates) EXPECT_THAT(panel->take(), ElementsAre("click", "button"));
        else EXPECT_THAT(panel->take(), IsEmpty());
    }
}

TEST_F(Controls, HiddenOrDisabledItLetsTouchesPassButClearItDoesNot) {
    panel->setTouchPriority(1);
    panel->setTouchEnabled(true);
    for (bool* flag : {&button->enabled, &button->visible, &panel->visible}) {
        *flag = false;
        EXPECT_EQ(tapAt(place), panel);
        *flag = true;

        Touches::begin(0, place);
        *flag = false;
        Touches::end(0, place);
        *flag = true;
    }
    EXPECT_THAT(panel->take(), IsEmpty());
    button->opacity = 0;
    EXPECT_EQ(tapAt(place), button);
}

TEST_F(Controls, APressThatIsCutShortLeavesTheHighlightAsItWas) {
    Touches::begin(0, place);
    button->detach(Cleanup::no);
    panel->addChild(button);
    EXPECT_FALSE(button->highlighted);
    Touches::end(0, place);

    button->highlighted = true; // the open tab of a row
    drag(place, {500, 300});
    EXPECT_TRUE(button->highlighted);
    EXPECT_THAT(panel->take(), IsEmpty());
}

TEST_F(Controls, AHandlerMayReplaceAllHandlers) {
    button->addHandler({panel, [](Panel* self, Node* sender) {
                            static_cast<Control*>(sender)->setHandler(self->note("new"));
                        }});
    button->addHandler(panel->note("removed before its turn"));
    tapAt(place);
    tapAt(place);
    EXPECT_THAT(panel->take(), ElementsAre("click", "button", "click", "new"));
}

TEST_F(Controls, AHandlerMayCloseItsPanelOrSwitchTheSceneAndGoOn) {
    const Weak<Node> watched = button;
    button->setHandler({panel, [](Panel* self, Node* sender) {
                            self->removeFromParent();
                            Director::replaceScene(Scene::create());
                            Director::nextScene()->addChild(Label::create("Town"));
                            self->heard.push_back(sender->shownText());
                        }});
    button->addHandler({panel, [](Panel*) { ADD_FAILURE() << "A closed panel is called"; }});
    Player player;
    EXPECT_EQ(player.tap("OK")->kind, "ControlButton");
    EXPECT_THAT(player.texts(), ElementsAre("Town"));
    EXPECT_EQ(watched, nullptr);
}

TEST_F(Controls, AStateHasTheNormalLookWhereItHasNoneOfItsOwn) {
    Pictures::keep("red", Image::filled(30, 60, {255, 0, 0, 255}));
    Pictures::keep("blue", Image::filled(30, 30, {0, 0, 255, 255}));
    button->setBackground("red");
    button->setBackground("blue", State::disabled);
    button->setBackground("missing", State::disabled);
    button->setTitle("Chosen", State::selected);
    const auto background = [&] { return Screen::render(scene, {400, 400}).at(210, 100); };

    button->selected = true;
    EXPECT_EQ(button->shownText(), "Chosen");
    EXPECT_EQ(background(), (Rgba{255, 0, 0, 255}));
    button->enabled = false;
    EXPECT_EQ(button->shownText(), "OK");
    EXPECT_EQ(background(), (Rgba{0, 0, 255, 255}));
    button->opacity = 0;
    EXPECT_EQ(background().a, 0);

    button->setContentSize({});
    EXPECT_EQ(button->getContentSize().height, 60);
    EXPECT_GT(button->getContentSize().width, button->getTitleLabel()->getContentSize().width);
}

TEST_F(Controls, MenuItemsFollowTheirMenu) {
    MenuItem* const item = MenuItem::create(Label::create("Send"), panel->note("item"));
    item->position = place;
    Menu* const menu = panel->addChild(Menu::create({item}));
    EXPECT_EQ(tapAt(place), item);
    EXPECT_THAT(panel->take(), ElementsAre("click", "item"));
    EXPECT_EQ(tapAt({10, 10}), nullptr);

    menu->enabled = false;
    EXPECT_EQ(tapAt(place), button);
    menu->enabled = true;
    menu->setTouchPriority(1);
    EXPECT_EQ(tapAt(place), button);
}

struct EditBoxes : Controls {
    EditBoxes() {
        box->position = {600, 300};
        box->delegate = panel;
    }

    EditBox* const box = panel->addChild(EditBox::create({200, 40}, NinePatch::create()));
    Player player;
};

TEST_F(EditBoxes, TheDelegateHearsThePlayerAndNotTheCode) {
    box->text = "剑";
    player.tap(box);
    player.type("客");
    box->pressBackspace();
    player.type("\nlost");
    EXPECT_THAT(panel->take(), ElementsAre("began", "剑客", "剑", "ended", "returned"));
    EXPECT_EQ(EditBox::opened(), nullptr);
}

TEST_F(EditBoxes, TakesWholePrintableCharactersUpToItsLength) {
    box->maxLength = 4;
    box->type("a\r\n\t\xff李\xe6白🐺bcd"); // the font has no wolf
    box->type("e");
    EXPECT_THAT(panel->take(), ElementsAre("a李白b"));
    box->password = true;
    EXPECT_EQ(box->shownText(), "••••");

    box->text.clear();
    box->singleLine = false;
    box->pressReturn();
    EXPECT_EQ(box->text, "\n");
}

TEST_F(EditBoxes, TheCaretStandsAtTheEndOfAWrappedText) {
    box->setContentSize({100, 70});
    box->position = {50, 35};
    box->singleLine = false;
    box->text = "一二三四一"; // three to a line
    const Image closed = Screen::render(box, {100, 70});
    box->open();
    const Image open = Screen::render(box, {100, 70});
    constexpr int x = 10 + 2 * 22, y = 42; // behind the second character of the second line
    EXPECT_EQ(closed.at(x, y).a, 0);
    EXPECT_EQ(open.at(x, y).a, 255);
}

TEST_F(Controls, OfRowsWithOneNameThePlayerTapsOneThatIsInTheWindow) {
    ScrollView* const list = panel->addChild(ScrollView::create({400, 400}));
    list->getContainer()->addChild(button);
    list->getContainer()->addChild(ControlButton::create("OK", ""))->position = {300, 500};
    Player().tap("OK");
    EXPECT_THAT(panel->take(), ElementsAre("click", "button"));
}

TEST_F(EditBoxes, ClosesOnATouchElsewhereForAnotherBoxAndOnLeaving) {
    button->setTouchPriority(-1000);
    box->open();
    tapOn(box);
    tapOn(button);
    EXPECT_THAT(panel->take(), ElementsAre("began", "ended", "click", "button"));

    box->visible = false;
    box->open();
    EditBox* const other = panel->addChild(EditBox::create());
    other->open();
    EXPECT_THAT(panel->take(), ElementsAre("began", "ended"));
    other->detach(Cleanup::no);
    panel->addChild(other);
    EXPECT_EQ(EditBox::opened(), nullptr);
}

} // namespace
