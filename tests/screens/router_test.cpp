/*
 * Opens panels by menu tag through the router and follows what comes of it: the tag shown, the
 * tags on the way back, and what the opened panel has been told. A test closes a panel by removing
 * it from its parent, upon which the router may show the one before it. The way of opening decides
 * about the past: as a rule fresh forgets it, replace swaps the last entry, and push adds one.
 * Further tests cover locked and unknown tags, touch priority, tutorial steps, routes that depend
 * on the player, menu dots and the pop-up menu.
 */
#include "Community/CmtLayer/MenuBadges.h"
#include "Community/Control/ItemInfoControl.h"
#include "Community/MenuTag.h"
#include "Controlls/GoldGuideMessageBox.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/ItemConfig.h"
#include "TimerManager.h"
#include "UserData.h"
#include "engine/actions.h"
#include "tests/screens/RoutedTown.h"

#include <gmock/gmock.h>

namespace {

using namespace MenuTag;
using enum ShowSubLayerType;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;

struct Router : testing::Test, RoutedTown {};

TEST_F(Router, AReplacedPanelIsNotOnTheWayBack) {
    open(worldMap, fresh);
    open(missions);
    // The way back goes from worldMap, missions to worldMap, hardMissions and again to worldMap,
    // missions, so the replaced panel does not come up on closing.
    open(hardMissions, replace);
    open(missions, replace);
    EXPECT_THAT(wayBack(), ElementsAre(worldMap, missions));
    shown()->removeFromParent();
    EXPECT_EQ(shownTag(), worldMap);
}

TEST_F(Router, LeadsBackToThePanelsAsTheyWereLeft) {
    const Weak<Node> first = open(rankings, fresh);
    const Weak<Node> forge = open(smithy);
    // An endless action marks this very panel: if it still runs after recharge closes, forge was
    // kept and neither rebuilt nor stopped.
    forge->runAction(Act::forever(Act::rotateBy(1, 90)));
    open(recharge);
    EXPECT_THAT(wayBack(), ElementsAre(rankings, smithy, recharge));

    shown()->removeFromParent();
    stage.step(0);
    ASSERT_EQ(shown(), forge);
    EXPECT_TRUE(forge->hasActions());
    EXPECT_EQ(open(smithy), forge) << "is not replaced by a second one";
    EXPECT_THAT(wayBack(), ElementsAre(rankings, smithy));

    shown()->removeFromParent();
    stage.step(0);
    EXPECT_FALSE(forge);
    EXPECT_EQ(shown(), first);

    shown()->removeFromParent();
    EXPECT_EQ(shownTag(), none);
    EXPECT_THAT(wayBack(), IsEmpty());
}

TEST_F(Router, KeepsTheWayBack) {
    const struct {
        const char* story;
        std::vector<std::pair<kUIMenuTag, ShowSubLayerType>> openings;
        // Opening a tag that is already on the way cuts off what came after it: arena, skills,
        // tower and skills again leave arena, skills. onlineBonus is not entered, so a fresh one
        // leaves the way empty, and a pushed one leaves arena, skills although closing it shows
        // neither.
        std::vector<int> wayBack;
        int shownAfterClosing;
    } cases[] = {
        {"a fresh start", {{arena, fresh}, {skills, push}, {tower, fresh}}, {tower}, none},
        {"what is shown already", {{arena, fresh}, {skills, push}, {skills, fresh}}, {arena, skills}, arena},
        {"a circle", {{arena, fresh}, {skills, push}, {tower, push}, {skills, push}}, {arena, skills}, arena},
        {"never pushed", {{arena, fresh}, {onlineBonus, fresh}}, {}, none},
        {"not on the way", {{arena, fresh}, {skills, push}, {onlineBonus, push}}, {arena, skills}, none},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.story);
        // The cases share one router, so each starts from an emptied one.
        router.removeAllSubLayers();
        for (const auto& [tag, type] : one.openings) open(tag, type);
        EXPECT_EQ(wayBack(), one.wayBack);
        shown()->removeFromParent();
        EXPECT_EQ(shownTag(), one.shownAfterClosing);
    }
}

TEST_F(Router, ALockedTagChangesNothingAndSaysWhy) {
    const Node* const before = open(arena, fresh);
    // The refusal for tower must have a text of its own, that for cheat falls back on the default.
    locked = {{tower, 1020}, {cheat, 987654}};

    EXPECT_EQ(open(tower, fresh), before);
    EXPECT_THAT(
        player.texts(),
        testing::AllOf(testing::SizeIs(1), testing::Each(testing::Ne(text("tip_default_cannot_open")))));
    EXPECT_EQ(open(cheat, fresh), before);
    EXPECT_TRUE(player.sees(text("tip_default_cannot_open")));
    EXPECT_EQ(router.getCurTag(), arena);
    EXPECT_THAT(wayBack(), ElementsAre(arena));
}

TEST_F(Router, ATagWithoutAPanelOnlyClosesWhatIsShown) {
    open(arena, fresh);
    // No panel belongs to 258, yet it becomes the current tag and arena the previous one. The way
    // back stays as it was, because nothing was entered.
    EXPECT_EQ(router.showSubLayerByTag(kUIMenuTag(258), fresh), nullptr);
    EXPECT_EQ(shownTag(), none);
    EXPECT_EQ(router.getPrevTag(), arena);
    EXPECT_THAT(wayBack(), ElementsAre(arena));

    panelHooks().menuNode = []() -> Node* { return nullptr; };
    EXPECT_EQ(router.showSubLayerByTag(skills, fresh), nullptr) << "outside the town";
    // Without a menu node nothing is opened, and the current tag remains that of the call before.
    EXPECT_EQ(router.getCurTag(), 258);
}

TEST_F(Router, PlacesAPanelWhereItTakesTheTouches) {
    for (const kUIMenuTag tag : {rankings, uniqueKungFu}) {
        StandInPanel* const panel = open(tag);
        EXPECT_EQ(panel->routedAs, tag);
        EXPECT_EQ(panel->getWorldBox().centre(), (Point{480, 320}));
        EXPECT_EQ(panel->getPrority(), -20);
        // Even a tap in the corner of the screen has to reach the panel, so that nothing behind it
        // reacts.
        EXPECT_EQ(player.tap(Point{5, 5}).value().tag, tag);
    }

    struct Choosy : StandInPanel {
        static Choosy* create() {
            auto* const panel = new Choosy;
            // A priority chosen while the panel is created must survive the routing, which
            // otherwise gives -20.
            panel->setPrority(-30);
            return panel;
        }
    };
    const_cast<PanelKind&>(panels().at("CCBRankLayer")) = panelKindOf<Choosy>();
    EXPECT_EQ(open(rankings)->getPrority(), -30);
}

TEST_F(Router, EndsTheTutorialStepThatAskedForThePanel) {
    int current = 0;
    std::string ended;
    const auto ending = [&](const char* how) {
        // how has to be copied, since it is gone when the outer lambda returns. current and ended
        // stay references, so the hooks, set once, follow the step of each case.
        return [&, how](int step) {
            if (step == current) ended += how;
            return step == current;
        };
    };
    panelHooks().closeStep = ending("closed");
    panelHooks().closeShownStep = ending("closed while shown");
    panelHooks().confirmShownStep = ending("confirmed");

    // Step 76 ends with activities but not with welfare, so the tag counts as well as the step.
    // Only a closed step is passed on to the panel; a confirmed one leaves stepClosed at 0.
    const struct {
        kUIMenuTag tag;
        int current;
        const char* ended;
        int told;
    } cases[] = {
        {activities, 76, "closed", 76},
        {welfare, 76, "", 0},
        {worldMap, 9, "closed while shown", 9},
        {smithy, 52, "confirmed", 0},
    };
    for (const auto& one : cases) {
        current = one.current;
        ended.clear();
        EXPECT_EQ(open(one.tag)->stepClosed, one.told) << one.tag;
        EXPECT_EQ(ended, one.ended) << one.tag;
    }
}

TEST_F(Router, SomeRoutesDependOnThePlayer) {
    UserData& user = *UserData::sharedInstance();
    user.swordState = 2;
    EXPECT_STREQ(findMenuRoute(guild)->panelClass, "CCBUnionApplyListLayer");
    EXPECT_STREQ(findMenuRoute(flySword)->panelClass, "CCBFlySwordGet");
    EXPECT_EQ(open(chat)->page, std::nullopt);

    // Another panel has to come between, because opening the tag that is shown gives back the old
    // panel and its page.
    open(arena);
    user.guildId = 7;
    user.swordState = 3;
    user.ex->unreadFriendMessages = 1;
    EXPECT_STREQ(findMenuRoute(guild)->panelClass, "CCBUnionMainUILayer");
    EXPECT_STREQ(findMenuRoute(flySword)->panelClass, "CCBFlySwordUpgrade");
    EXPECT_EQ(open(chat)->page, RoutedPanel::Page::friendChannel);
}

TEST_F(Router, OnlyTheMenusBehindWhichSomethingWaitsHaveADot) {
    // Goes through the tags in rising order, so the list compared below must be in that order too.
    const auto marked = [] {
        std::vector<int> tags;
        for (int tag = none; tag <= activityWindowTab1; ++tag)
            if (hasMenuDot(kUIMenuTag(tag))) tags.push_back(tag);
        return tags;
    };
    EXPECT_THAT(marked(),
                ElementsAre(functions, // a hero who has claimed nothing, and looked at nothing
                            welfare,
                            sealedWindow,
                            loginStreak,
                            fairy,
                            sealedWindowAlias,
                            welfareActivity4,
                            arenaPreview,
                            guildPreview,
                            dharmaPreview,
                            teamPreview,
                            uniqueKungFuPreview,
                            secondActivityPreview));

    TimerManager::getInstance()->setHasHarvest(true);
    UserDataEx::shareInstance()->invite = 1 << 16;
    EXPECT_THAT(marked(), IsSupersetOf({farm, eventBoard}));
    EXPECT_THAT(marked(), Not(Contains(friends))) << "the reward for an invitation lies among the events";
}

TEST_F(Router, ThePopUpOffersWhatIsOpenAndComesBack) {
    int tipsRemoved = 0;
    panelHooks().removeControlTip = [&] { ++tipsRemoved; };
    locked = {{fairy, 2005}};
    const auto icon = [&](int tag) {
        return stage.menuNode->getChildByTag(functions)->getChildren().front()->getChildByTag(tag);
    };

    open(functions, fresh);
    stage.step(0.4);
    EXPECT_EQ(icon(fairy), nullptr);
    player.tap(icon(tower));
    EXPECT_EQ(shownTag(), tower);
    EXPECT_THAT(wayBack(), ElementsAre(functions, tower));

    shown()->removeFromParent();
    EXPECT_EQ(shownTag(), functions);
    // The tap beside the menu both closes it and goes on to what lies below, unlike a tap beside a
    // routed panel.
    EXPECT_NE(player.tap(Point{900, 600}).value().tag, functions) << "what lies below has it";
    EXPECT_EQ(shownTag(), none);
    EXPECT_EQ(tipsRemoved, 2) << "by the icon, and by closing";
}

TEST_F(Router, TheWaysToMoreGoldLeadToTheirPanels) {
    StandInPanel* const shop = open(npcShop);
    shop->setPrority(-50);
    ItemInfoControl* const bar = place(shop, ItemInfoControl::create(), {0, 300});
    bar->loadView({ItemId::gold}, shop->getPrority(), true);
    const Node* const plus = bar->getChildByTag(ItemId::gold)->getChildByTag(ItemId::gold);

    GoldGuideMessageBox::showGetGuideLayer("Poor");
    player.tap(plus);
    // The box lies over the shop, so plus works only after it has been cancelled.
    EXPECT_EQ(shownTag(), npcShop) << "not through a box";
    player.tap(text("word_cancel"));
    player.tap(plus);
    EXPECT_EQ(shownTag(), recharge);

    GoldGuideMessageBox::showGetGuideLayer("No VIP", true);
    player.tap(text("word_recharge"));
    ASSERT_EQ(shownTag(), activityWindow);
    EXPECT_EQ(shown()->tab, 2);
}

} // namespace
