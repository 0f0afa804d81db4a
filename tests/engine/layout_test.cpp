#include "engine/edit_box.h"
#include "engine/layout.h"
#include "engine/random.h"
#include "tests/support/Layouts.h"

#include <gtest/gtest.h>

namespace {

constexpr auto sample = R"(
    <Shop>
      <Node name="body" tag="100" at="50%,50%" anchor="centre" size="400,200">
        <Label name="title" text="@shop" at="50%,100%-20" color="#102030" outline="2100%" z="-1"/>
        <ControlButton name="buy" handler="onBuy" text="Buy" size="100,40" priority="-40" enabled="false"/>
        <EditBox tag="7" size="100,40" password="true" maxLength="12"/>
        <Stars count="3" text="***"/>
      </Node>
    </Shop>)";

struct Owner : LayoutOwner {
    void offerMember(const std::string& name, Node*) override { story += name + " "; }
    void offerHandler(const std::string& name, Node* button) override {
        story += name + ":" + button->name + " ";
    }
    void layoutLoaded() override { story += "loaded"; }

    std::string story;
};

struct Layout : testing::Test {
    Layout() {
        Layouts::setTextLookUp([](const std::string& key) { return "the " + key; });
        Layouts::addKind("Stars", [](LayoutProperties& from) {
            Label* const stars = Label::create();
            stars->tag = from.get<int>("count");
            return stars;
        });
    }

    LogCapture log;
};

TEST_F(Layout, BuildsItsNodesAndThenOffersThem) {
    writeLayout("Shop/Shop.ccbi", sample);
    Node* const root = Node::create();
    root->setContentSize({960, 640});
    Owner owner;
    ASSERT_EQ(Layouts::load("Shop/Shop", root, &owner), root);
    EXPECT_EQ(owner.story, "body title buy onBuy:buy loaded");
    EXPECT_EQ(log.take(), std::vector<std::string>());

    Node* const body = root->getChildByTag(100);
    const auto* const title = dynamic_cast<Label*>(body->getChildren()[0]);
    EXPECT_EQ(title->text, "the shop");
    EXPECT_EQ(title->color, (Color{0x10, 0x20, 0x30}));
    EXPECT_EQ(title->outline.width, 10) << "more would take the time of many frames";
    EXPECT_EQ(body->toWorld(title->position), (Point{480, 400}));
    EXPECT_EQ(body->getChildren()[1]->getTouchPriority(), -40);
    EXPECT_TRUE(body->getChildByTag<EditBox>(7)->password);
    EXPECT_EQ(body->getChildByTag<Label>(3)->text, "***");
}

TEST_F(Layout, SaysWhatItDoesNotUnderstandAndBuildsTheRest) {
    writeLayout("Odd.ccbi", R"(<Node at="1" colour="#000000" tag="5"><Dragon/><Node scale="nan"/></Node>)");
    const Node* const root = Layouts::load("Odd.ccbi");
    EXPECT_EQ(root->tag, 5);
    EXPECT_EQ(root->getChildren().size(), 1u);
    EXPECT_EQ(log.count("Odd.ccbi"), 4);
}

TEST_F(Layout, ThatIsMissingCutOrChangedIsOneLogLineAndNull) {
    const LayoutNode layout = *LayoutNode::fromXml(sample);
    const std::string whole = layout.pack();
    EXPECT_EQ(LayoutNode::unpack(whole), layout);
    for (std::size_t at = 0; at < whole.size(); ++at) {
        std::string changed = whole;
        changed[at] ^= 1 + Random::below(255);
        EXPECT_FALSE(LayoutNode::unpack(changed) || LayoutNode::unpack(whole.substr(0, at))) << at;
    }

    writeFile("Cut.ccbi", whole.substr(0, 100));
    EXPECT_FALSE(Layouts::load("Cut.ccbi") || Layouts::load("Missing.ccbi"));
    EXPECT_EQ(log.take().size(), 2u);
}

} // namespace
