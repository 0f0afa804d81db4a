/*
 * Writes a small layout, creates panels from it and checks what they bind: nodes by name, number
 * or tag path, button handlers, and posted notes. Handlers append to story, so one string shows
 * which of them ran and in which order. BigShop reuses Shop's layout but declares more than it
 * holds, which shows how a panel lives with gaps. The last tests cover touch priorities, where the
 * lower number comes first, and the swap of a placeholder for a widget.
 */
#include "Community/Control/ListBox.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "tests/support/Layouts.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

namespace {

struct Shop : LayoutPanel<Shop, GrayLayer> {
    static constexpr auto layoutFile = "Test/Shop.ccbi";

    CCB_NODES(ControlButton, BtnBuy, BtnClose)
    CCB_NUMBERED(Label, Slot, 1, 2)
    CCB_AT(Node, listPlace, "100/7")
    CCB_SELECTORS(onBuy)
    CCB_OBSERVE("GOLD_NOTE", hearGold)
    CCB_OBSERVE_ON_STAGE("SILVER_NOTE", hearSilver)

    void loadLayer() override { touch(-20, -40); }
    void onBuy(Node* button) { story += button->name; }
    void hearGold(const int* gold) { story += std::to_string(*gold); }
    void hearSilver() { story += "silver"; }

    std::string story;
};

// A panel made from another, which wants more than the layout has.
struct BigShop : LayoutPanel<BigShop, Shop> {
    // BtnBuy is a ControlButton in the layout, so asking for it as a Label fails, and this member
    // hides Shop::BtnBuy, which stays bound.
    CCB_NODES(Label, LblMore, BtnBuy)
    CCB_SELECTORS(onMore)
    CCB_SELECTOR_AS("onBuy", onMore)

    void onMore() { story += "more"; }
};

struct Panels : testing::Test, Stage {
    Panels() {
        writeLayout(Shop::layoutFile, R"(
            <Shop>
              <Node tag="100" size="400,300">
                <ControlButton name="BtnBuy" handler="onBuy" at="100,50" size="80,40"/>
                <ControlButton name="BtnClose" handler="onClose" at="300,50" size="80,40"/>
                <Label name="Slot1" text="one"/>
                <Label name="Slot2" text="two"/>
                <Node tag="7" at="200,200" anchor="centre" size="100,60" z="3"/>
              </Node>
            </Shop>)");
    }

    LogCapture log;
};

TEST_F(Panels, BindWhatTheyDeclareAndCloseThemselves) {
    Shop* const shop = Shop::create();
    EXPECT_EQ(log.take(), std::vector<std::string>());
    EXPECT_EQ(shop->Slot[2]->text, "two");
    // Only 1 and 2 are declared, yet index 3 must still give a label that can be written to.
    shop->Slot[3]->text = "nowhere";

    // The gold note is heard from creation on, the silver one only on the stage. The first silver
    // post therefore leaves no trace, and story begins with "5silver".
    post("GOLD_NOTE", 5);
    post("SILVER_NOTE");
    scene->addChild(shop);
    post("SILVER_NOTE");
    tapOn(shop->BtnBuy);
    EXPECT_EQ(shop->story, "5silverBtnBuy");

    tapOn(shop->BtnClose);
    post("GOLD_NOTE", 6);
    EXPECT_EQ(shop->story, "5silverBtnBuy");
    EXPECT_TRUE(scene->getChildren().empty());
}

TEST_F(Panels, TakeTheGamesOwnButtonsToo) {
    writeLayout("Test/Ticks.ccbi", R"(
        <Shop>
          <QzToggleButton name="Tick" tag="1" handler="onBuy" picture="public/tick_box.png"
                          mark="public/ticket_green.png" at="100,50"/>
          <QzSelectButton name="Tab" tag="2" handler="onBuy" picture="public/public_btn_menu.png"
                          selectedPicture="public/public_btn_menu_sele.png" at="300,50"/>
        </Shop>)");
    Shop* const shop = scene->addChild(Shop::create("Test/Ticks.ccbi"));
    // The toggle reports both taps, the select button only the one that selects it: hence two
    // Ticks and one Tab.
    for (const int tag : {1, 1, 2, 2}) tapOn(shop->getChildByTag(tag));
    EXPECT_EQ(shop->story, "TickTickTab");
}

TEST_F(Panels, ShowLessWhereTheLayoutLacksSomething) {
    BigShop* const shop = scene->addChild(BigShop::create());
    EXPECT_EQ(log.count("lacks"), 3); // LblMore, BtnBuy as a label, a button for onMore
    shop->LblMore->text = shop->BtnBuy->text;
    tapOn(shop->Shop::BtnBuy);
    EXPECT_EQ(shop->story, "more");
    EXPECT_FALSE(BigShop::create("Test/Missing.ccbi") || CCBDefine::createCCBNode("CCBNotBuiltYet"));
}

TEST_F(Panels, BlockWhatStandsBehindTheirOwnPriority) {
    const auto addButton = [this](int priority, Point position) {
        ControlButton* const button = place(scene, ControlButton::create(), position);
        button->setContentSize({50, 50});
        button->setTouchPriority(priority);
        return button;
    };
    // The panel's priority is -20, so it swallows a tap meant for -16 and leaves one for -21
    // alone.
    const Node* const behind = addButton(-16, {800, 500});
    const Node* const before = addButton(-21, {800, 400});
    Shop* const shop = scene->addChild(Shop::create());
    EXPECT_EQ(tapOn(behind), shop);
    EXPECT_EQ(tapOn(before), before);
}

TEST_F(Panels, NeedOnlyOneStepOfPriorityForAListWithButtons) {
    Shop* const shop = scene->addChild(Shop::create());
    ListBox* const list = place(shop, ListBox::create({200, 200}, shop->getPrority() - 1), {700, 300});
    std::vector<Node*> rows(8);
    // Eight rows of 50 make 400 in a list 200 high, so there is something to scroll.
    for (Node*& row : rows) (row = ControlButton::create())->setContentSize({200, 50});
    list->setCells(rows);

    EXPECT_EQ(tapOn(rows[1]), rows[1]);
    const float before = rows[1]->getWorldBox().y;
    drag({700, 320}, {700, 380});
    EXPECT_GT(rows[1]->getWorldBox().y, before);
}

TEST_F(Panels, PutWidgetsWhereTheirPlaceholdersStood) {
    Shop* const shop = scene->addChild(Shop::create());
    shop->position = {30, 40};
    centre(shop->getChildByTag(100));
    Node* const widget = ColorLayer::create({}, {100, 60});
    ASSERT_TRUE(replacePlaceholder(shop->listPlace, widget));
    // The layout node, 400 by 300, centred on a 960 by 640 screen begins at 280,170, and the
    // placeholder's corner lies at 150,170 in it: 430,340. The shop's own offset of 30,40 must not
    // show.
    EXPECT_EQ(widget->getWorldBox(), (Rect{430, 340, 100, 60}));
    EXPECT_EQ(shop->getChildByTag(100)->getChildByTag(7), widget);
}

} // namespace
