// The event board and its games.

#include "Community/Control/ClaimButton.h"
#include "Community/Control/CurrencyLabel.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/TabColumn.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Network/Messages/Activity.h"
#include "Network/Messages/Bonus.h"
#include "Rules/EventRules.h"
#include "TimerManager.h"
#include "localserver/Heroes.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

namespace {

// Opens the event board at one event, taps there, and compares purse, bag and labels with what the
// server holds. The rewards are claimed with the command claimBonus, so the number of such
// requests tells whether a tap was sent or stopped by the client. Some tests prescribe an answer
// or change the role on the server directly, to reach states that depend on chance or on the day.
// The comparison of both sides is called within the tests, at the points where they ought to
// agree.
struct EventStory : LaunchedGame {
    void enter(const std::function<void(Server::Role&)>& prepare = {}) {
        // prepare runs after makeVeteran and so has the last word. It may be left out, and calling
        // an empty std::function would throw, hence the test.
        enterTown([&](Server::Role& role) {
            Server::makeVeteran(role);
            if (prepare) prepare(role);
        });
    }

    void open(u32 kind) {
        Node* const board = game.showLayerWithMenuType(MenuTag::eventBoard, ShowSubLayerType::fresh);
        // The cast to a reference throws if the window is no RoutedPanel, so a wrong window ends
        // the test here.
        dynamic_cast<RoutedPanel&>(*board).selectActivity(int(kind));
        settle();
    }

    void tapAndSettle(const std::string& what) {
        player.tap(what);
        settle();
    }

    // The first of the rows.
    template <class T = Node> T* first(const std::string& name) {
        // The search ends at the first shown node of that name. If it is of another type than T,
        // the result is null and later ones are not tried.
        for (Node* node : player.nodes())
            if (node->name == name && node->isShown()) return dynamic_cast<T*>(node);
        return nullptr;
    }

    // Counts from the start of the test, so loops compare with a number taken before.
    std::size_t claimsSent() { return server.requests(Cmd::claimBonus).size(); }
};

TEST_F(EventStory, EachListGivesItsFirstLineOnceAndBothSidesAgree) {
    enter([](Server::Role& role) {
        // Gold bought, gold spent and the open prize give the lists below a first line that can be
        // claimed.
        role.buy_gold = 200;
        role.cost_gold = 70;
        role.progress.extension.chaos_prize_state = EventRules::claimable;
    });
    open(EventKind::overview);
    EXPECT_TRUE(player.sees("God of Wealth"));

    using namespace EventKind;
    for (const u32 kind : {feedback, rechargeTotal, consumeTotal, loginDays, limitedPurchase, troubleHero}) {
        SCOPED_TRACE(kind);
        open(kind);
        const std::size_t before = claimsSent();
        ClaimButton* const button = first<ClaimButton>("BtnGet");
        ASSERT_TRUE(button && button->getState() == ClaimState::claimable);
        // The point is kept because the button may change with the first tap. The second tap hits
        // the same place before the answer has come, and still one claim is sent.
        const Point where = button->getWorldBox().centre();
        player.tap(where), player.tap(where);
        settle();
        ASSERT_EQ(claimsSent(), before + 1);
        expectAgreement(server);

        // The claim is then repeated past the buttons, with the same id and with 0 and 99, which
        // must bring nothing.
        const auto [type, id] = server.requests(Cmd::claimBonus).back();
        for (const u32 again : {id, 0u, 99u})
            OnlineManager::sharedManager()->userGetPlatformBonusToOnline(type, again);
        // Read after the requests were sent but before their answers are settled, so a wrong
        // payment would show as a difference.
        const u32 silver = user.getyxb(), gold = user.getGold();
        settle();
        EXPECT_EQ(std::pair(user.getyxb(), user.getGold()), std::pair(silver, gold));
        expectAgreement(server);
        if (player.find("btnGet")) player.tap("btnGet");
        while (player.find("OK") || player.sees("OK")) player.tap("OK");
    }
}

TEST_F(EventStory, ATradeTakesItsPriceOnceAndStopsAtItsLimit) {
    enter();
    open(EventKind::giftExchange);
    const u32 silver = user.getyxb(), lanterns = user.getItemCount(10401);
    // The place is kept, since the button may look different at the limit. Of four taps three are
    // sent, at 2000 silver and 2 lanterns each.
    const Point button = first("BtnGet")->getWorldBox().centre();
    for (int tap = 0; tap < 4; ++tap) player.tap(button), settle();
    EXPECT_EQ(claimsSent(), 3u);
    EXPECT_EQ(user.getyxb(), silver - 3 * 2000);
    EXPECT_EQ(user.getItemCount(10401), lanterns - 3 * 2);
    expectAgreement(server);
}

TEST_F(EventStory, PrayersTakeSlipsWhereTheySufficeAndElseGold) {
    enter([](Server::Role& role) {
        role.buy_gold = 50000;
        // Tops the slips up to 17, whatever the veteran has already.
        role.give(EventRules::prayerSlip, 17 - role.count(EventRules::prayerSlip));
    });
    open(EventKind::prayer);
    EXPECT_TRUE(player.sees("No prayers yet"));
    tapAndSettle("btnPray10");
    EXPECT_FALSE(player.sees("No prayers yet"));
    // Ten prayers take 9 slips, 17 - 9, and no gold. The 8 that are left do not suffice for
    // another ten, so the next time he is asked and 180 gold are spent.
    EXPECT_EQ(user.getItemCount(EventRules::prayerSlip), 8u);
    EXPECT_EQ(server.role(user.userId).cost_gold, 0u);
    player.tap("btnGet");

    player.tap("btnPray10");
    tapAndSettle("OK");
    EXPECT_EQ(server.role(user.userId).cost_gold, 180u);
    expectAgreement(server);
    player.tap("btnGet");

    open(EventKind::prayer);
    // This prayer is refused, so the list can be filled only by what was prayed before this visit.
    server.script(Cmd::claimBonus, {.result = 10029});
    tapAndSettle("btnPray");
    EXPECT_FALSE(player.sees("No prayers yet")) << "although the list begins anew with each visit";
    if (player.sees("OK")) player.tap("OK");
    // With a fixed prize it is known where the light has to stop: at Slot4, once its run is over.
    server.reply(Cmd::claimBonus,
                 {.bonus_type = PlatformBonusType::goldPackage, .bonus_id = 33, .items = {{21104, 15}}});
    tapAndSettle("btnPray");
    player.step(8);
    EXPECT_EQ(player.find("Highlight")->position, player.find("Slot4")->position);
    EXPECT_TRUE(player.find("btnPray")->acceptsInput());
}

TEST_F(EventStory, TheBowlShakesThreeTimesAndTheWealthBagOpensOnce) {
    enter([](Server::Role& role) { role.cost_gold = 300; });
    open(EventKind::treasureBowl);
    for (int shake = 0; shake < 3; ++shake) {
        const u32 gold = user.getGold();
        tapAndSettle("BtnShake");
        EXPECT_GT(user.getGold(), gold);
        // The purse already holds the gain while the label shows the old sum. Six seconds later
        // the counting is over and both are the same.
        EXPECT_EQ(player.find("labGold")->shownText(), std::to_string(gold)) << "the counter tells it first";
        player.step(6);
        EXPECT_EQ(player.find("labGold")->shownText(), std::to_string(user.getGold()));
    }
    tapAndSettle("Back tomorrow");
    // The tap on the button for tomorrow sent nothing.
    EXPECT_EQ(claimsSent(), 3u);

    open(EventKind::godOfWealth);
    const u32 gold = user.getGold();
    tapAndSettle("btnWeathBag");
    tapAndSettle("btnWeathBag");
    // Of 300 gold spent the bag returns 30, and the second tap gets nothing. With the three shakes
    // that makes four claims.
    EXPECT_EQ(user.getGold(), gold + 30);
    EXPECT_EQ(claimsSent(), 4u);
    expectAgreement(server);

    // With 1200 spent in the end, a bag reckoned anew would show 120.
    server.edit(user.userId, [](Server::Role& role) { role.cost_gold += 900; });
    open(EventKind::godOfWealth);
    EXPECT_EQ(player.find("TopGold")->shownText(), "30") << "what was paid";
    EXPECT_TRUE(player.sees("Opened"));
}

TEST_F(EventStory, WhatHeBuysWhileTheBowlIsShakenShowsAtOnce) {
    enter();
    const u32 gold = user.getGold();
    open(EventKind::treasureBowl);
    for (const char* const button : {"BtnShake", "btnAddGold", "btnBuyGold1"}) tapAndSettle(button);
    // At least 60, because the shake adds a gain of its own to the gold he buys.
    ASSERT_TRUE(player.waitUntil([&] { return user.getGold() >= gold + 60; }));
    std::vector<std::string> purses;
    // Labels of the whole tree are collected, so a second purse left behind or an old sum would
    // make the list differ.
    for (Node* node : player.nodes())
        if (dynamic_cast<CurrencyLabel*>(node)) purses.push_back(node->shownText());
    EXPECT_THAT(purses, testing::ElementsAre(std::to_string(user.getGold())));
}

TEST_F(EventStory, AShakeOfTheBowlIsListedOnceThoughHeLooksAwayMeanwhile) {
    enter();
    open(EventKind::treasureBowl);
    for (const char* const button : {"BtnShake", "btnAddGold", "btnClose"}) tapAndSettle(button);
    player.step(7);
    // One shake makes one entry of three parts; listed twice it would have six.
    EXPECT_EQ(player.find("Log")->getChildren().size(), 3u) << "his name, and the gold in and out";
}

TEST_F(EventStory, TheWealthBagsTabBurnsOnItsLastDayUntilItIsOpened) {
    enter([](Server::Role& role) { role.cost_gold = 5; });
    const auto burns = [&] {
        constexpr int badgeTag = 2048;
        // Looked up with each call, because the board may have been built anew since the last one.
        const auto* const tabs = player.find<TabColumn>("Tabs");
        return tabs->getTab(EventKind::godOfWealth)->getChildByTag(badgeTag)->visible;
    };
    open(EventKind::overview);
    EXPECT_FALSE(burns()) << "what he spends tomorrow belongs into it too";
    passMidnight();
    EXPECT_TRUE(burns());
    open(EventKind::godOfWealth);
    tapAndSettle("btnWeathBag");
    EXPECT_FALSE(burns());
    // The last day ends and a new bag begins, so the notice of the opened one must go.
    passMidnight();
    EXPECT_FALSE(player.sees("Opened")) << "the next bag";

    open(EventKind::overview);
    // Six more midnights bring the new bag from its first to its seventh and last day. Nothing was
    // spent meanwhile, so its tab stays dark.
    for (int day = 2; day <= 7; ++day) passMidnight();
    EXPECT_FALSE(burns()) << "with nothing in it";
    // The shop lies over the board while the gold is spent on the server. Closing it uncovers the
    // board, which then has to learn of the spending.
    Node* const mall = game.showLayerWithMenuType(MenuTag::mallItems, ShowSubLayerType::push);
    server.edit(user.userId, [](Server::Role& role) { role.cost_gold += 5; });
    mall->removeFromParent();
    settle();
    EXPECT_TRUE(burns());
}

TEST_F(EventStory, TheInvitationLeadsToTheEventOfSharingWhereThereIsOne) {
    enter();
    open(EventKind::invitation);
    EXPECT_TRUE(player.find("BtnCopy"));
    EXPECT_FALSE(player.find("BtnInvite"));
    player.tap("BtnClose");

    // Without an event of sharing there was just the button to copy; this list of heads contains
    // one.
    server.reply(Cmd::getBulletinHeads,
                 {{{.bulletin_id = EventKind::invitation}, {.bulletin_id = EventKind::share}}});
    open(EventKind::invitation);
    // Prescribed after the board has settled, so that it is left for the request which the tap on
    // BtnInvite sends.
    server.reply(Cmd::getBulletin, {{{.bulletin_id = EventKind::share}}});
    tapAndSettle("BtnInvite");
    EXPECT_TRUE(player.find("btnWeixin"));
}

TEST_F(EventStory, TheFirstHourOfDoubleExperienceRunsAndTheSecondIsClaimed) {
    enter();
    // The first hour runs from the start without a tap. The claim adds 3600 seconds to it, and the
    // 30 allow for the time that passes in the test.
    EXPECT_NEAR(TimerManager::getInstance()->getDoubleExpTimer(), 3600, 30);
    game.showLayerWithMenuType(MenuTag::eventBoardTab9, ShowSubLayerType::fresh);
    settle();
    tapAndSettle("BtnGo2");
    EXPECT_NEAR(TimerManager::getInstance()->getDoubleExpTimer(), 7200, 30);
}

} // namespace
