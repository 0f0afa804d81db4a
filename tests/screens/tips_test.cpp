/*
 * Opens tips for items, equipment, skills and star stones and checks their texts, their buttons
 * and where those buttons lead. Tips hang in the overlay, QzTopLayer, so a null tipsLayer() tells
 * that none is open, and tests that open several clear or close the old one in between. The
 * offline tests run on RoutedTown or a sample stage, and some put small classes in place of named
 * panels to see what these are handed. The TipsOnline tests log in, let requests settle, and
 * compare the client's bag with what the server keeps.
 */
#include "Community/Control/EquipTips.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/RelateTips.h"
#include "Community/Control/SkillTips.h"
#include "Community/Control/SlotButtons.h"
#include "Community/Control/SmithyPanel.h"
#include "Community/Control/StuffTips.h"
#include "Community/MenuTag.h"
#include "Community/Star/StarStoneTips.h"
#include "Controlls/CountMessageBox.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/PartnerSkillConf.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/CostFormulas.h"
#include "engine/device.h"
#include "tests/screens/RoutedTown.h"
#include "tests/support/online/OnlineGame.h"

using LocalLanguage::formatLocalString;
using testing::ElementsAre;

namespace {

constexpr u32 purse = 10002, bun = 10003, chest = 10091, smithsGift = 10202, ruby = 20701;
// Near a corner of the screen, where no tip reaches, so that a tap here closes the open one.
constexpr Point outside{20, 20};

UserData& me() { return *UserData::sharedInstance(); }
Node* overlay() { return QzTopLayer::getInstance(); }
QzTipsLayer* tipsLayer() { return overlay()->getChildByTag<QzTipsLayer>(QzTipsLayer::layerTag); }

// Puts a factory for Panel in the table under name, so code that asks for that name gets the
// test's class, and the string passed to the factory is ignored. Panel must be a Node and have a
// default constructor. The table is handed out as const, hence the cast.
template <class Panel> void standsInFor(const char* name) {
    const_cast<std::map<std::string, PanelKind>&>(panels())[name] = {
        "", [](const std::string&) -> Node* { return new Panel; }, nullptr};
}

StuffTips* openFromBag(const package_item_t& stack) {
    StuffTips* const tip = StuffTips::create();
    tip->setStuffInfo(me().hero, stack, nullptr);
    showTip(tip);
    return tip;
}

// Fills the tip but does not show it, so that a caller can show one alone or give two to showTip()
// together.
EquipTips* equipTip(const package_equipment_t& piece, EquipTips::Mode mode) {
    EquipTips* const tip = EquipTips::create();
    tip->setEquipInfo(me().hero, piece, mode, nullptr, true, true);
    return tip;
}

// From left to right.
std::vector<std::string> captionsOf(const Node* tip) {
    std::vector<std::string> captions;
    for (const Node* child : tip->getChildren()) {
        if (dynamic_cast<const QzBaseButton*>(child) && !child->shownText().empty())
            captions.push_back(child->shownText());
    }
    return captions;
}

// The tip is on the screen, its texts are inside it, and none runs into another.
void expectTidy(const Node* tip) {
    EXPECT_LE(tip->getContentSize().height, 640);
    std::vector<Rect> taken;
    for (const Node* child : tip->getChildren()) {
        if (!dynamic_cast<const Label*>(child)) continue;
        const Rect box = child->getBoundingBox();
        // Takes 4 from the box above and below, because lines may stand closer than their boxes
        // allow: a box 30 high counts as 22. Only an overlap within that is reported.
        const Rect letters{box.x, box.y + 4, box.width, box.height - 8};
        EXPECT_NE(child->shownText(), "");
        EXPECT_LE(box.right(), tip->getContentSize().width - 15) << child->shownText();
        EXPECT_LE(box.top(), tip->getContentSize().height - 15) << child->shownText();
        for (const Rect& other : taken) EXPECT_FALSE(letters.intersects(other)) << child->shownText();
        taken.push_back(letters);
    }
}

struct Tips : testing::Test, RoutedTown {};
struct TipsInLanguage : testing::TestWithParam<Device::Language> {};

TEST_P(TipsInLanguage, EveryItemGivesOneTidyPopupWhichATouchOutsideCloses) {
    Device::setLanguage(GetParam());
    SampleStage stage;
    Node* const icon = stage.show(Node::create());
    // Walks the whole item table, so an item added later is covered too. Exactly one popup may
    // open for each, of a kind that depends on the item: partner resources get the follower popup,
    // for books only the number is checked, and the rest get an ordinary tip without captioned
    // buttons.
    for (const auto& [id, record] : GameData::getItemConfig()->getItemMap()) {
        SCOPED_TRACE(id);
        QzTips::showItemTip(id, QzTips::ownPrice, 2, icon, true);
        ASSERT_EQ(overlay()->getChildren().size(), 1u);
        if (CommonUtility::getPartnerResourceId(id) > 0) { // a follower's card or fragment
            EXPECT_TRUE(dynamic_cast<FollowerInfoPopup*>(overlay()->getChildren().front()));
        } else if (record.itemClass() != ItemClass::book) {
            ASSERT_TRUE(tipsLayer());
            EXPECT_TRUE(icon->getChildByTag(QzTips::highlightTag));
            EXPECT_THAT(captionsOf(tipsLayer()->getTip()), ElementsAre());
            expectTidy(tipsLayer()->getTip());
        }

        Stage::tapAt(outside);
        stage.step(0);
        ASSERT_TRUE(overlay()->getChildren().empty());
        ASSERT_TRUE(icon->getChildren().empty());
    }
    // The table has no such id, so nothing opens at all.
    QzTips::showItemTip(19999, 500, 0, icon, true);
    EXPECT_TRUE(overlay()->getChildren().empty());
}

INSTANTIATE_TEST_SUITE_P(,
                         TipsInLanguage,
                         testing::Values(Device::Language::english, Device::Language::chinese));

TEST_F(Tips, ATapOnAnIconOpensOneEvenIfTheIconStandsBeforeTips) {
    // With -140 the icon gets the touch ahead of the open tip. Its second tap must then close the
    // tip instead of opening another.
    Node* const icon = place(stage.scene, CommonUtility::createItemSprite(bun, 3, -140), {100, 100});
    player.tap(icon);
    EXPECT_TRUE(player.sees("Quantity: 3"));
    player.tap(icon);
    EXPECT_FALSE(tipsLayer());
}

TEST_F(Tips, TheOpenersPriceReplacesOrHidesTheItemsOwn) {
    const auto show = [&](u32 id, int price) {
        overlay()->removeAllChildren();
        QzTips::showItemTip(id, price, 0, nullptr, true);
        expectTidy(tipsLayer()->getTip());
    };
    show(10001, 2500);
    EXPECT_TRUE(player.sees("Price: 2500 silver"));
    EXPECT_TRUE(player.sees("Quantity: 5"));
    show(10104, 2500); // which no shop sells
    EXPECT_FALSE(player.seesPartly("Quantity"));
    for (const u32 id : {10001, 40001}) {
        show(id, QzTips::noPrice);
        EXPECT_FALSE(player.seesPartly("Price"));
    }
}

TEST_F(Tips, ASlotTellsHowManyHeHoldsAndWhatOneBringsWhereHeCanSellIt) {
    constexpr u32 whetstone = 21001, pattern = 30004, ironShard = 21101;
    // Held and sold are independent: the pattern is held but brings nothing, the wild fragment is
    // neither held nor sold. The slot needs one of each, yet the tip names the number in the bag.
    const struct {
        u32 id, held;
        bool isSold;
    } cases[] = {{whetstone, 200, true},
                 {ruby, 6, true},
                 {pattern, 3, false},
                 {ironShard, 5, false},
                 {wildFragment, 0, false}};
    me().swordState = UserData::swordWorn;
    auto* const slot = place(stage.scene, MaterialButton::create(), {300, 300});
    for (const auto& [id, held, isSold] : cases) {
        SCOPED_TRACE(id);
        me().setBagStuff({{1, id, held}});
        slot->setNeed({id, 1});
        player.tap(slot);
        EXPECT_EQ(bool(player.seesPartly("Quantity")), held > 0);
        EXPECT_TRUE(held == 0 || player.sees(formatText("Quantity: %d", held)));
        EXPECT_EQ(bool(player.seesPartly("Sells for")), isSold);
        EXPECT_FALSE(player.seesPartly("Price"));
        EXPECT_TRUE(id != ruby || player.find("Level: 1")->color == Colors::white);
        Stage::tapAt(outside);
    }
}

TEST_F(Tips, CardsFragmentsAndBooksOpenTheirOwnPanels) {
    // Static, because the member functions of a local class can't use the test's automatic
    // variables.
    static int shown;
    struct Card : Node, FollowerInfoPopup {
        void setItem(int itemId, int) override { shown = itemId; }
    };
    struct Book : Node, BookTip {
        void showBook(Node*, u32 itemId) override { shown = itemId; }
    };
    standsInFor<Card>("CCBShowFollowInfo");
    standsInFor<Book>("UniqueKungFuTip");

    // The second number is the id the panel should be handed, 0 if an ordinary tip opens instead.
    // 102002 is turned into 60005, while the other two that open a panel pass on their own id.
    for (const auto& [id, expected] :
         {std::pair{60006, 60006}, {102002, 60005}, {70001, 70001}, {69002, 0}, {102000, 0}, {101000, 0}}) {
        overlay()->removeAllChildren();
        shown = 0;
        QzTips::showItemTip(id, 0, 0, nullptr, true);
        EXPECT_EQ(shown, expected) << id;
        EXPECT_EQ(tipsLayer() != nullptr, expected == 0) << id;
    }
}

TEST_F(Tips, TheBagsButtonsLeadWhereTheItemIsUsed) {
    using enum RoutedPanel::Page;
    // Captions are compared in order. Where tapped is empty only they are checked; otherwise the
    // tap must close the tip and open panel at page, and an empty page means the panel was told
    // none.
    const struct {
        u32 id;
        std::vector<std::string> captions;
        std::string tapped = {};
        kUIMenuTag panel = MenuTag::none;
        std::optional<RoutedPanel::Page> page = {};
    } cases[] = {
        {10001, {"Sell"}},
        {10107, {"Use"}},
        {10060, {"Sell", "Fuse"}},
        {10062, {"Sell"}},
        {10004, {"Sell", "Use"}, "Use", MenuTag::eventBoard, prayer},
        {10005, {"Sell", "Use"}, "Use", MenuTag::followerDraws},
        {10082, {"Sell", "Use"}, "Use", MenuTag::smithy, combine},
        {20001, {"Sell", "Use"}, "Use", MenuTag::smithy, refine},
        {21001, {"Sell", "Fuse"}, "Fuse", MenuTag::smithy, combine},
        {ruby, {"Sell", "Set it"}, "Set it", MenuTag::smithy, socket},
        {30004, {"Extract", "Use"}, "Use", MenuTag::smithy, upgrade},
        {30626, {"Extract"}},
        {21101, {"Upgrade", "Fuse"}, "Upgrade", MenuTag::flySword, upgrade},
        {21103, {"Sell", "Upgrade"}, "Upgrade", MenuTag::flySword, upgrade},
    };
    me().swordState = UserData::swordWorn;
    me().ex->lastMainTask = 1000;
    for (const auto& one : cases) {
        SCOPED_TRACE(one.id);
        overlay()->removeAllChildren();
        EXPECT_EQ(captionsOf(openFromBag({1, one.id, 1})), one.captions);
        if (one.tapped.empty()) continue;
        player.tap(one.tapped);
        EXPECT_FALSE(tipsLayer());
        // Stops here if the wrong panel or none was opened, since the next line reads from the
        // panel shown.
        ASSERT_EQ(shownTag(), one.panel);
        EXPECT_EQ(shown()->page, one.page);
    }
}

TEST_F(Tips, AGemStaysWhileSocketingIsLocked) {
    // Without experience the hero is too low for socketing: the tap opens no panel, and the tip
    // may not close as it does elsewhere.
    me().hero->setExp(0);
    openFromBag({1, ruby, 1});
    player.tap("Set it");
    EXPECT_TRUE(tipsLayer());
    EXPECT_EQ(shownTag(), 0);
}

TEST_F(Tips, AChestOpensOverTheBagAlsoWithoutAKey) {
    static std::vector<u32> content;
    // Records what the popup is given, in the order key, item, boxes held, keys held. The 0
    // expected at the end is the missing wooden key, which turns the Needs line light red without
    // stopping the popup.
    struct Box : Node, BoxOpenPopup {
        void setContent(u32 key, u32 id, u32 boxes, u32 keys) override { content = {key, id, boxes, keys}; }
    };
    standsInFor<Box>("CCBBoxOpen");
    me().setBagItems({{7, chest, 4}});
    const Node* const bag = open(MenuTag::bag);

    openFromBag({7, chest, 4});
    EXPECT_EQ(player.find("Needs: Wooden Key")->color, Colors::lightRed);
    player.tap("Use");
    EXPECT_THAT(content, ElementsAre(7, chest, 4, 0));
    EXPECT_EQ(bag->getChildren().size(), 1u);
    EXPECT_FALSE(tipsLayer());
}

TEST_F(Tips, TwoPiecesStandSideBySideWithTheirDifference) {
    const package_equipment_t worn = me().hero->equipment.at(1),
                              spare{.item_id = 40001, .strengthen_level = 1};
    // The pieces change places: first the stronger worn one is piece, then the spare. The
    // difference is shown without a sign, and the arrow tells whether piece is up or down against
    // other, which stands 10 to its left.
    for (const bool better : {true, false}) {
        overlay()->removeAllChildren();
        EquipTips* const piece = equipTip(better ? worn : spare, EquipTips::inBag);
        EquipTips* const other = equipTip(better ? spare : worn, EquipTips::noButtons);
        showTip(piece, other);
        EXPECT_FLOAT_EQ(piece->getWorldBox().x - other->getWorldBox().right(), 10);
        EXPECT_FLOAT_EQ(piece->getWorldBox().top(), other->getWorldBox().top());
        const int difference = std::abs(piece->getFightPoint() - other->getFightPoint());
        EXPECT_TRUE(player.sees(formatText(better ? "(%d↑)" : "(%d↓)", difference)));
        expectTidy(piece);
    }
}

TEST_F(Tips, AWornPieceLeadsToItsPlaceInTheSmithy) {
    static std::pair<int, int> selected;
    struct Smithy : StandInPanel, SmithyPanel {
        void setSelect(int roleId, int slot) override { selected = {roleId, slot}; }
        void setDiamondEquipmentType(std::array<i32, 2>) override {}
        void openExtractLayer(u32) override {}
    };
    standsInFor<Smithy>("CCBEquipmentTitleLayer");
    showTip(equipTip(me().hero->equipment.at(3), EquipTips::wornUnload));
    player.tap("Strengthen");
    EXPECT_EQ(selected, std::pair(2, 3));
    EXPECT_FALSE(tipsLayer());
}

TEST_F(Tips, ASkillTipIsFilledAgainAndTellsPartnersFromHeroes) {
    SkillTips* const tip = SkillTips::create();
    showTip(tip);
    tip->setSkill(1002, 1, SkillTips::ofPartner);
    // 1002 is both a partner and a hero's skill, so the last argument decides which table gives
    // the text; for a partner the id leads to the skill through skillID.
    EXPECT_TRUE(player.sees(GameData::getPartnerSkillConf(GameData::getPartnerConf(1002)->skillID)->name));
    const std::size_t texts = player.texts().size();

    tip->setSkill(1002, 5, SkillTips::ofHero);
    EXPECT_TRUE(player.sees(GameData::getSkillConf(1002)->name));
    EXPECT_TRUE(player.sees("Lv.5"));
    EXPECT_TRUE(player.sees(GameData::getSkillConf(1002, 5)->desc));
    EXPECT_TRUE(player.sees(GameData::getSkillConf(1002, 6)->desc));
    // Had the first filling left its labels behind, there would be more texts now.
    EXPECT_EQ(player.texts().size(), texts);

    // Other numbers pick a follower: 2 gives followers[1], and 99 only has to be survived, as no
    // check follows it.
    tip->setSkill(1002, 1, 2);
    EXPECT_TRUE(player.sees(GameData::getItem(me().ex->followers[1].item_id)->item_name));
    tip->setSkill(1002, 1, 99);

    for (const auto& [whose, top] : {std::pair(SkillTips::ofHero, SkillConf::maxLevel),
                                     {SkillTips::ofPartner, LIB_FORMULA::topFollowerSkill}}) {
        tip->setSkill(1002, int(top), whose);
        EXPECT_TRUE(player.sees("This skill is at its highest level."));
    }
}

TEST_F(Tips, AStarStoneOffersWhatCanBeDoneWithIt) {
    constexpr u32 stone = 110001, dust = 110098;
    // 23 can still be raised, 24 is the top, where the button is left out.
    for (const u32 level : {23u, 24u}) {
        auto* const tip = StarStoneUpgradeTips::create();
        tip->setStone({1, stone, 2001, level}, false);
        showTip(tip);
        EXPECT_EQ(player.find("BtnUpgrade") != nullptr, level == 23);
        tip->close();
    }
    // Seats that are all locked still leave the button in place; it is missing when no seat is
    // offered or when the item is dust.
    for (const auto& [itemId, seat, wearable] : {std::tuple{stone, StarSeat::allLocked, true},
                                                 {stone, StarSeat::notOffered, false},
                                                 {dust, StarSeat::allLocked, false}}) {
        auto* const tip = StarStoneConvertTips::create();
        tip->setStone({1, itemId, 0, 1}, {seat}, nullptr);
        showTip(tip);
        EXPECT_EQ(player.find("BtnWear") != nullptr, wearable);
        tip->close();
    }
}

struct HostedPanel : Node, RelatePanel {
    HostedPanel() { setContentSize({300, 200}); }
    // Carries isFriend in its own tag, so finding the panel under 5 also proves that the value
    // arrived.
    void setTip(const TouchedPlayer& touched) override { tag = touched.isFriend ? 5 : -5; }
};

TEST_F(Tips, AHostedPanelIsCentred) {
    standsInFor<HostedPanel>("CCBWorldTip");
    auto* const tip = WorldRelateTips::create();
    ASSERT_TRUE(tip->setTip(5, "Mei", true));
    showTip(tip);
    EXPECT_EQ(tip->getChildByTag(5)->getWorldBox().centre(), Director::designSize().centre());
}

// Against the server

struct TipsOnline : OnlineGame {
    // The items are given to the server's role at login; the request for the package then brings
    // them to the client's bag, once it has settled.
    void logInWith(const List<item_unit_t>& items) {
        logIn([&](Server::Role& role) { role.give(items); });
        online.userGetPackageToOnline();
        settle();
    }

    StuffTips* openStack(u32 itemId) { return openFromBag(user.getFirstItem(itemId).value()); }

    void tapAndSettle(const std::string& what) {
        player.tap(what);
        settle();
    }

    SampleStage stage;
    Player player;
};

TEST_F(TipsOnline, UsingAsksHowManyAndClosesWithTheReward) {
    logInWith({{purse, 5}});
    const u32 silver = user.getyxb();
    openStack(purse);
    player.tap("Use");
    // The question is the last child, on top of the tip. Casting to a reference throws if
    // something else lies there, so the test ends instead of going on with a null pointer.
    dynamic_cast<CountMessageBox&>(*overlay()->getChildren().back()).setBuyCount(3);
    tapAndSettle("OK");

    EXPECT_FALSE(tipsLayer());
    EXPECT_EQ(kept().count(purse), 2u);
    EXPECT_EQ(user.getItemCount(purse), 2u);
    EXPECT_GT(user.getyxb(), silver);
    EXPECT_EQ(user.getyxb(), kept().silver);
}

TEST_F(TipsOnline, NothingIsUsedWithoutRoomOrAppetite) {
    // Gifts are opened one by one; here the bulk item holds what a gift does, two things that take a cell.
    auto& recipe = const_cast<SwapItem_t&>(*GameData::getSwapItem(GameData::getItem(purse)->effect));
    // Each purse now gives two things that take a cell, so five need 10. With 9 cells free the use
    // is refused as a whole, and all five stay.
    recipe.itemsOut = GameData::getSwapItem(GameData::getItem(smithsGift)->effect)->itemsOut;
    logInWith({{purse, 5}, {bun, 2}});
    user.bagCapacity = user.bagUsed + 9;
    openStack(purse);
    player.tap("Use");
    dynamic_cast<CountMessageBox&>(*overlay()->getChildren().back()).setBuyCount(5);
    tapAndSettle("OK");
    EXPECT_TRUE(player.sees(formatLocalString("stufftip_5", 10, 9)));
    EXPECT_EQ(kept().count(purse), 5u);

    ASSERT_TRUE(tipsLayer());
    Stage::tapAt(outside);
    // Energy at 200 leaves no appetite: the bun is refused before it is spent.
    user.setEnery(200);
    openStack(bun);
    tapAndSettle("Use");
    EXPECT_TRUE(player.sees(LocalLanguage::getLocalString("stufftip_3")));
    EXPECT_EQ(kept().count(bun), 2u);
}

TEST_F(TipsOnline, AQuestionThatOutlivesItsTipOnlyCloses) {
    logInWith({{purse, 5}, {smithsGift, 2}});
    openStack(purse);
    player.tap("Use");
    // Sent past the open question: the reply to this other item closes the purse's tip, while the
    // box waits on. Its OK must then use nothing, so 5 purses are left.
    online.userUseItem(user.getFirstItem(smithsGift)->key, smithsGift, 1);
    settle();
    ASSERT_FALSE(tipsLayer());
    player.step(0.1);
    tapAndSettle("OK");
    EXPECT_EQ(kept().count(purse), 5u);
}

TEST_F(TipsOnline, AGiftIsOpenedAndWhatItHeldIsSold) {
    constexpr u32 whetstone = 21001;
    logInWith({{smithsGift, 2}});
    const u32 stones = user.getItemCount(whetstone), silver = user.getyxb();
    openStack(smithsGift);
    tapAndSettle("Use");
    EXPECT_EQ(user.getItemCount(smithsGift), 1u);
    ASSERT_EQ(user.getItemCount(whetstone), stones + 20);

    overlay()->removeAllChildren();
    // The test supplies the sale itself: the tip hands over its stack, and the whole count is sold
    // at once. The gift added 20 stones to those already there, so the income is (stones + 20)
    // times the selling price.
    openStack(whetstone)->sellAction = {overlay(), [](Node*, const package_item_t& stack) {
                                            OnlineManager::sharedManager()->userSellItemToOnline(
                                                stack.key, stack.item_id, stack.count);
                                        }};
    tapAndSettle("Sell");
    EXPECT_FALSE(tipsLayer());
    EXPECT_EQ(kept().count(whetstone), 0u);
    EXPECT_EQ(user.getyxb(), silver + (stones + 20) * GameData::getItem(whetstone)->price_sell);
}

TEST_F(TipsOnline, APieceIsWornFromItsLevelOnAndTakenOffAgain) {
    constexpr u32 hat = 40601, fineHat = 40605;
    constexpr int hatSlot = 2;
    logInWith({{hat, 1}, {fineHat, 1}});
    const auto openPiece = [&](u32 itemId) {
        for (const auto& [key, piece] : user.bagEquips) {
            if (piece.item_id == itemId) showTip(equipTip(piece, EquipTips::inBag));
        }
    };
    openPiece(fineHat);
    tapAndSettle("Wear");
    EXPECT_TRUE(player.sees(LocalLanguage::getLocalString("equiptip_1")));
    // The refused piece leaves its tip open. The tap outside is taken by the tips layer and closes
    // it, which clears the way for the next piece.
    EXPECT_EQ(Stage::tapAt(outside)->tag, QzTipsLayer::layerTag);

    openPiece(hat);
    tapAndSettle("Wear");
    ASSERT_TRUE(user.hero->hasEquipItem(hatSlot));
    showTip(equipTip(user.hero->equipment.at(hatSlot), EquipTips::wornUnload));
    tapAndSettle("Take off");
    EXPECT_FALSE(user.hero->hasEquipItem(hatSlot));
    EXPECT_EQ(kept().count(hat), 1u);
}

} // namespace
