/*
 * Checks what the overlay shows above the screens, such as tips, rewards and revealed cards, and
 * the helpers that draw items, counts and buttons. Both groups use one fixture: a sample stage, a
 * player who taps and moves the clock, and a Counter node that callbacks are tied to. Many checks
 * read the shown texts, so counts are chosen to be unlike each other and to identify their item.
 * Animated parts are checked at set moments, which makes the order and length of the steps part of
 * each test.
 */
#include "Community/Control/BagItemButton.h"
#include "Community/Control/ItemInfoControl.h"
#include "Community/Control/PressedButton.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "tests/support/Player.h"
#include "tools/gallery/SampleStage.h"

using namespace CommonUtility;

namespace {

constexpr u32 noSuchItem = 19999, noIcon = 100101, card = 60005;

struct Counter : Node {
    Callback<Node*> counts() {
        // The callback passes a Node, which this lambda leaves out, as only the number of calls
        // matters.
        return {this, [](Counter* self) { ++self->calls; }};
    }
    int calls = 0;
};

struct Overlay : testing::Test {
    bool isEmpty() const { return overlay->getChildren().empty(); }

    SampleStage stage;
    Player player;
    QzTopLayer* const overlay = QzTopLayer::getInstance();
    Counter* const counter = stage.show(new Counter);
};
using ItemControls = Overlay;

TEST_F(Overlay, TipsGoByThemselves) {
    overlay->ShowTip("Plain");
    overlay->ShowTip("In $colour", {Colors::red}, Colors::white);
    overlay->ShowSimpleTip({"One", "Two"}, Colors::green);
    // At 1.4 s all the tips are still up; at 2.1 s they must have removed themselves.
    player.step(1.4);
    for (const char* text : {"Plain", "In colour", "One", "Two"}) EXPECT_TRUE(player.sees(text));
    player.step(0.7);
    EXPECT_TRUE(isEmpty());
}

TEST_F(Overlay, RewardsAppearInTurnAndFlyToTheBag) {
    overlay->ShowRewards(QzTopLayer::Items{{ItemId::gold, 11}, {noIcon, 5}, {noSuchItem, 22}, {card, 33}});
    // The entry of 5 is left out and takes no turn, so the other three follow at even distances.
    // The unknown item is shown all the same.
    EXPECT_FALSE(player.sees("X5"));
    // Holding a reference keeps the icon alive after the overlay drops it, so that its last
    // position can be read.
    const Ref<Node> first = player.find("X11")->getParent();
    player.step(0.15);
    // Each round lasts 0.5 s, the distance between two rewards. The first is still unseen at 0.35
    // s and full at 0.65 s, the second at 0.85 s and 1.15 s.
    for (const char* count : {"X11", "X22", "X33"}) {
        player.step(0.2);
        EXPECT_EQ(player.find(count)->opacity, 0) << count;
        player.step(0.3);
        EXPECT_EQ(player.find(count)->opacity, 255) << count;
    }
    player.step(1.5);
    EXPECT_NEAR((first->position - Point{870, 60}).length(), 0, 0.1);
    EXPECT_TRUE(isEmpty());

    overlay->ShowRecipeRewards(987654); // no such recipe
    EXPECT_TRUE(isEmpty());
}

TEST_F(Overlay, ALongRewardShowsEightKindsAndHandsOverAll) {
    // These entries are added ahead of the loop's, and one kind occurs twice.
    QzTopLayer::Items items{{ItemId::silver, 100}, {card, 777}, {noSuchItem, 1}};
    for (u32 id = 0; id <= ItemId::starExp; ++id) items.push_back({id, 10 + id});
    overlay->ShowAwardLayer(items, false);
    player.step(0.3);
    // Entries of one kind are added up: 100 + 10 + 0 gives X110. The eight kinds shown are ids 0
    // to 7, so X17 is the last, and the card must wait although it was listed earlier.
    EXPECT_TRUE(player.sees("X110"));
    EXPECT_TRUE(player.sees("X17"));
    EXPECT_FALSE(player.sees("X18"));

    player.tap("Claim");
    // Claiming hands over the kinds that had no room in the window, the card's 777 among them.
    EXPECT_TRUE(player.sees("X777"));
    player.step(10);
    EXPECT_TRUE(isEmpty());
}

TEST_F(Overlay, ARevealedCardClosesOnlyOnceItHasLanded) {
    overlay->popCardLayer(card, counter->counts());
    // The early tap lands on the reveal, which takes it without closing.
    EXPECT_EQ(player.tap(Point{50, 50})->kind, "CardReveal");
    player.step(0.6);
    player.tap(Point{50, 50});
    EXPECT_EQ(counter->calls, 1);
    EXPECT_TRUE(isEmpty());

    overlay->popCardLayer(noSuchItem);
    // For an unknown item there is nothing to wait for: one tap at once leaves the overlay empty.
    player.tap(Point{50, 50});
    EXPECT_TRUE(isEmpty());
}

TEST_F(ItemControls, EveryItemHasItsPictures) {
    LogCapture log;
    for (const auto& [id, record] : GameData::getItemConfig()->getItemMap()) {
        EXPECT_TRUE(createItemSprite(id, 2, -30, {.withEffect = true, .withName = true, .withFrame = true}))
            << id;
        EXPECT_TRUE(createItemSprite(id, 2, -30, {.foreFrame = true})) << id;
        if (record.itemClass() != ItemClass::card) continue;
        EXPECT_TRUE(createFollowerHeadIcon({.item_id = id}, -30, true)) << id;
        // A card has a large picture exactly when it names a partner, so a null result is right
        // for the others.
        EXPECT_EQ(createFollowerCardIcon(id, 1, 1, false) != nullptr, record.partnerID != 0) << id;
    }
    // The log is read before the unknown item is tried, so that nothing logged for that one counts
    // here.
    EXPECT_EQ(log.take(), std::vector<std::string>{});
    EXPECT_FALSE(createItemSprite(noSuchItem, 1, -30));
}

TEST_F(ItemControls, AnIconShowsWhatItsItemIs) {
    const u32 fragment = GameData::getItem(card)->chip_id;
    EXPECT_TRUE(getItemIcon(card).starts_with("cardicon_"));
    // A fragment borrows the icon of its card but is not taken for the card itself.
    EXPECT_EQ(getItemIcon(fragment), getItemIcon(card));
    EXPECT_EQ(getPartnerCard(fragment), "");
    EXPECT_EQ(getPartnerResourceId(ItemId::gold), -1);

    const auto textsOf = [](u32 id, int count) {
        std::string texts;
        // Each child adds a semicolon even without a text, so a lone semicolon stands for a
        // picture and an empty result for no child at all.
        for (const Node* part : createItemSprite(id, count, -30)->getChildren())
            texts += part->shownText() + ";";
        return texts;
    };
    EXPECT_EQ(textsOf(ItemId::gold, 1), "");
    EXPECT_EQ(textsOf(ItemId::gold, 150'000), "X150K;");
    EXPECT_EQ(textsOf(20703, 1), "Lv.3;");
    EXPECT_EQ(textsOf(fragment, 1), ";"); // its flag
    EXPECT_EQ(textsOf(102000, 1), "");
}

TEST_F(ItemControls, ABagButtonShowsACountOfOneOnlyWhereItHadOne) {
    BagItemButton* const button = stage.show(BagItemButton::create("item_20703.png", -30));
    // The order matters: a count of 1 shows no number at first, but once -1 has brought up the
    // count, the next 1 shows as X1.
    const std::pair<int, std::vector<std::string>> steps[] = {
        {1, {"Lv.3"}}, {-1, {"∞", "Lv.3"}}, {1, {"X1", "Lv.3"}}};
    for (const auto& [count, texts] : steps) {
        button->setItemNum(count, 20703);
        EXPECT_EQ(player.texts(), texts);
    }
}

TEST_F(ItemControls, ASelectedTabDoesNotCallAgain) {
    auto* const tab =
        PressedButton::create("public/public_btn_menu.png", "public/public_btn_menu_sele.png", -30, false);
    place(stage.scene, tab, {200, 200})->onTouchEnd = counter->counts();
    player.tap(tab);
    // The first tap selected the tab, so this one is not reported until setSelected(false) frees
    // it again.
    player.tap(tab);
    EXPECT_TRUE(tab->getSelected());
    EXPECT_EQ(counter->calls, 1);
    tab->setSelected(false);
    player.tap(tab);
    EXPECT_EQ(counter->calls, 2);
}

TEST_F(ItemControls, CurrenciesBlinkTheWayTheyChange) {
    const Ref<ItemInfoControl> bar = stage.show(ItemInfoControl::create());
    bar->loadView({ItemId::gold, ItemId::power}, -20, true);
    UserData* const user = UserData::sharedInstance();
    const auto numberOf = [&](int id) {
        // Each currency's entry has the item id as its tag, with the number as a child inside.
        return bar->getChildByTag(id)->getChildByTag<Label>(ItemInfoControl::countTag);
    };
    const Label* const gold = numberOf(ItemId::gold);

    user->addGold(40);
    EXPECT_EQ(gold->color, Colors::green);
    EXPECT_EQ(numberOf(ItemId::power)->color, Colors::white);
    player.step(0.2);
    user->addGold(-800);
    // The loss comes while the green blink may still run, and its red must replace it.
    EXPECT_EQ(gold->color, Colors::red);
    player.step(1.1);
    EXPECT_EQ(gold->color, Colors::white);
    // The sample user starts with 860: 860 + 40 - 800 = 100.
    EXPECT_TRUE(player.sees("100"));

    // The reference keeps the bar alive off the stage. Gold that changes meanwhile must show when
    // the bar returns.
    bar->detach(Cleanup::no);
    user->addGold(1);
    stage.show(&*bar);
    EXPECT_EQ(gold->text, "101");
}

TEST_F(ItemControls, AGreyedButtonAnswersThroughItsSubstitute) {
    Node* const panel = stage.show(Node::create());
    ControlButton* const button =
        place(panel, ControlButton::create("Go", "public/public_btn_red.png"), {200, 200});
    const auto enable = [&](bool on) {
        setButtonEnableState(button, on, "public/public_btn_gray.png", 20, counter->counts());
    };
    enable(false);
    enable(false);
    // The panel holds the button and one substitute; greying it a second time adds no other.
    EXPECT_EQ(panel->getChildren().size(), 2u);
    player.tap("Go");
    // The count stays at 1 after this, as the callback belongs to the substitute and not to the
    // button.
    enable(true);
    player.tap("Go");
    EXPECT_EQ(counter->calls, 1);

    enable(false);
    // Hiding the button must hide the substitute too, since both carry the caption.
    setButtonVisible(button, false);
    EXPECT_FALSE(player.sees("Go"));

    setBtnState(button, true);
    setBtnState(button, false);
    createButtonEffect(button, button->getBounds());
    createButtonEffect(button, button->getBounds());
    // Repeated calls do not pile up effects: four calls leave two children.
    EXPECT_EQ(button->getChildren().size(), 2u); // one flame of each kind
}

} // namespace
