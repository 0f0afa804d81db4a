// Caravans: sending one's own, robbing those of others, and being robbed.

#include "BattleScene/BattleLayerBase.h"
#include "Community/MenuTag.h"
#include "Community/bodyguard/BodyGuardData.h"
#include "Network/Messages/All.h"
#include "Rules/EscortRules.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"
#include "localserver/Heroes.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"
#include "tests/support/online/SecondPlayer.h"

using namespace std::chrono_literals;

namespace {

using testing::SizeIs;

// Plays the caravan road from both ends: the hero taps in the launched client, while a
// SecondPlayer sends requests straight to the same local server. A caravan travels 600 seconds,
// and no test waits for that. The server's time is moved with advanceTime, the client's with Clock
// and updateTimer, and several tests move just one of them to see how the client copes. The
// caravans in BodyGuardData are the client's list, and the children of the node Road are what is
// drawn of it.
struct EscortStories : LaunchedGame {
    void SetUp() override {
        launch();
        // The residents put caravans on the road before anybody enters; with no other traveller,
        // 12 are shown.
        server.edit(Server::addResidents);
    }

    void openRoad() {
        game.showLayerWithMenuType(MenuTag::escort, ShowSubLayerType::fresh);
        settle();
    }

    void tapAndSettle(const auto& what) {
        player.tap(what);
        settle();
    }

    std::vector<Node*> shownCaravans() const {
        // A copy of the list, so erasing from it leaves the road alone. Hidden caravans remain
        // children of the road and have to be sorted out here. The road must be open.
        std::vector<Node*> caravans = player.find("Road")->getChildren();
        std::erase_if(caravans, [](const Node* caravan) { return !caravan->visible; });
        return caravans;
    }

    // They may hide each other, so no finger is used.
    void lookAtCaravanOf(u32 owner) {
        // The node of a caravan has its owner's user id as tag. Calling touchEnd reaches it even
        // when another one covers it.
        player.find("Road")->getChildByTag<QzBaseTouchSprite>(i32(owner))->touchEnd();
        settle();
    }
};

TEST_F(EscortStories, TheLessonSendsACaravanWhoseSilverComesOnce) {
    enterTownAtLesson(23, {49}, [](Server::Role& role) { role.gold = 100; });
    openRoad();
    EXPECT_THAT(shownCaravans(), SizeIs(12));

    for (const char* button : {"btnBodyguard", "btnRefresh", "btnBegin"}) {
        // The lesson's hand has to point at the button before it is tapped. The button is looked
        // up anew in each round, as it may not exist yet when the waiting begins.
        ASSERT_TRUE(player.waitUntil([&] {
            return std::ranges::any_of(Player::nodes(), [&](Node* node) {
                const auto* const hand = dynamic_cast<ControlTipsEx*>(node);
                return hand && hand->isShown() && hand->getTarget() == player.find(button);
            });
        })) << button;
        tapAndSettle(button);
    }
    // One of five journeys is used, and his own caravan joins the 12.
    EXPECT_TRUE(player.sees("4/5"));
    EXPECT_THAT(shownCaravans(), SizeIs(13));

    const u32 silver = user.getyxb();
    // His own caravan was added last. Its quality decides the reward and is read while it is still
    // in the list.
    const u32 quality = BodyGuardData::sharedInstance()->getHorses().back()->info.quality;
    // The client is moved two seconds further than the server, so it may see the arrival a little
    // early; the claim has to succeed all the same.
    server.advanceTime(598);
    Clock::advance(600);
    BodyGuardData::sharedInstance()->updateTimer(600);
    ASSERT_TRUE(player.wait("Claim"));
    // Arriving pays nothing yet; the silver comes with the claim.
    EXPECT_EQ(user.getyxb(), silver);
    tapAndSettle("Claim");
    EXPECT_EQ(user.getyxb(), silver + EscortRules::loadOf(user.hero->getLV(), quality).silver);
    EXPECT_TRUE(player.find("btnBodyguard"));
    expectAgreement(server);
}

TEST_F(EscortStories, TheChangeThatTheLessonAsksForIsForTheBetter) {
    // The first draw is left to chance, so twenty pupils are tried instead of one. Whoever draws
    // the best at once is passed over, as nothing could be better.
    for (int i = 0; i < 20; ++i) {
        SecondPlayer pupil(server, "Mei" + std::to_string(i));
        const u32 drawn = pupil.ask(Cmd::chooseHorse).quality;
        if (drawn == EscortRules::bestQuality) continue;
        EXPECT_GT(pupil.ask(Cmd::refreshHorse).quality, drawn);
    }
}

TEST_F(EscortStories, TheSixthDrawAndTheBestCostGoldAndARewardWaitsOutARestart) {
    enterTown([](Server::Role& role) { Server::makeVeteran(role); });
    openRoad();
    // The prescribed answer tells the client that five draws are used, so the next one has its
    // price of 2 gold.
    server.reply(Cmd::chooseHorse, {.quality = 1, .refresh_count = 5});
    tapAndSettle("Send a caravan");
    player.tap("Draw again");
    EXPECT_TRUE(player.sees("Draw another caravan for 2 gold?"));
    player.tap("Cancel");

    // Read after the cancelled draw; the best caravan then costs 50 gold.
    const u32 gold = user.getGold();
    player.tap("Call the best");
    tapAndSettle("OK");
    EXPECT_EQ(user.getGold(), gold - 50);
    tapAndSettle("Set out");

    // The journey ends on the server before the new login, so the reward has to come from what the
    // server kept.
    server.advanceTime(600);
    logInAgain();
    openRoad();
    tapAndSettle("Claim");
    tapAndSettle("Reports");
    EXPECT_TRUE(player.seesPartly("Your orange caravan has arrived"));
    expectAgreement(server);
}

TEST_F(EscortStories, ACaravanCanBeRobbedTwice) {
    enterTown([](Server::Role& role) { Server::makeVeteran(role); });
    openRoad();
    // Taken before he sends his own, when the last in the list still belongs to somebody else.
    const u32 owner = BodyGuardData::sharedInstance()->getHorses().back()->info.user_id;
    tapAndSettle("Send a caravan");
    tapAndSettle("Set out");
    SecondPlayer mei(server, "Mei");
    // Mei robs him once beforehand. The mark of this loss has to survive both of his own robberies
    // below.
    mei.ask(Cmd::startInterception, {user.userId});
    mei.ask(Cmd::endInterception, {1, user.userId});

    for (const char* left : {"9/10", "8/10"}) {
        lookAtCaravanOf(owner);
        player.tap("Intercept");
        const auto duel = [&] { return game.getBattleLayer<BattleLayerBase>(); };
        // The layer exists before its fight does. The win can be reported once there is a hero and
        // the world has run a frame.
        ASSERT_TRUE(player.waitUntil(
            [&] { return duel() && duel()->getHero() && duel()->getWorld()->getFrameCount(); }));
        // Moves the client's clock and not the server's, which the check of seconds_left below
        // relies on.
        Clock::advance(60);
        const bool replyIsLost = left[0] == '8';
        // In the second round the answer to the robbery is cut off. After OK the client gets its
        // result nevertheless, and 8/10 shows that the robbery was counted once.
        if (replyIsLost) server.script(Cmd::endInterception, {.delay = 1ms, .cutAfter = 0});
        duel()->getWorld()->onWinNotice();
        if (replyIsLost) {
            ASSERT_TRUE(player.wait("OK", 30));
            player.tap("OK");
        }
        ASSERT_TRUE(player.wait("sprGet"));
        settle();
        tapAndSettle("btnSure");
        ASSERT_TRUE(player.wait(left));
        settle();
        player.step(1);
        EXPECT_TRUE(player.sees("(-1)")) << "of his own";
        // The client's clock ran 60 seconds ahead, which would leave about 540 of the 600. More
        // than 590 means that the time was taken from the server again.
        EXPECT_GT(BodyGuardData::sharedInstance()->getHorses().back()->info.seconds_left, 590u)
            << "the server's clock stands";
        // His own caravan is still on its way, so he cannot send another.
        EXPECT_FALSE(player.find("btnBodyguard"));
    }
    lookAtCaravanOf(owner);
    // Two robberies are the limit for one caravan, so the button to intercept is gone.
    EXPECT_TRUE(player.sees("2/2"));
    EXPECT_FALSE(player.find("btnIntercept"));
    expectAgreement(server);
}

TEST_F(EscortStories, ACaravanThatHasArrivedLeavesTheRoadAtATap) {
    SecondPlayer mei(server, "Mei");
    mei.ask(Cmd::chooseHorse);
    mei.ask(Cmd::startEscort);
    enterTown([](Server::Role& role) { Server::makeVeteran(role); });
    openRoad();
    EXPECT_THAT(shownCaravans(), SizeIs(13));

    lookAtCaravanOf(mei.userId);
    // The server alone moves on. The window is open and still offers the robbery, so it is the
    // answer that tells of the arrival.
    server.advanceTime(600);
    tapAndSettle("Intercept");
    EXPECT_TRUE(player.sees(LocalLanguage::getLocalString("caravan_arrived")));
    EXPECT_FALSE(player.find("btnIntercept"));
    EXPECT_THAT(shownCaravans(), SizeIs(12));
}

TEST_F(EscortStories, WhoeverWinsAfterItsArrivalIsToldWhyHeGetsNothing) {
    SecondPlayer mei(server, "Mei");
    mei.ask(Cmd::chooseHorse);
    mei.ask(Cmd::startEscort);
    enterTown([](Server::Role& role) { Server::makeVeteran(role); });
    openRoad();
    lookAtCaravanOf(mei.userId);
    player.tap("Intercept");
    const auto duel = [&] { return game.getBattleLayer<BattleLayerBase>(); };
    ASSERT_TRUE(
        player.waitUntil([&] { return duel() && duel()->getHero() && duel()->getWorld()->getFrameCount(); }));
    // The caravan arrives during the fight, so the win is reported too late.
    server.advanceTime(600);
    duel()->getWorld()->onWinNotice();
    ASSERT_TRUE(player.wait(LocalLanguage::getLocalString("caravan_arrived"), 30));
    // He is back on the road, with nothing robbed and Mei's caravan gone.
    ASSERT_TRUE(player.wait("btnBodyguard"));
    settle();
    EXPECT_THAT(shownCaravans(), SizeIs(12));
    expectAgreement(server);
}

TEST_F(EscortStories, TheRobbedSeesHisLossHisEnemyAndTheReport) {
    enterTown([](Server::Role& role) { Server::makeVeteran(role); });
    openRoad();
    tapAndSettle("Send a caravan");
    tapAndSettle("Set out");

    SecondPlayer mei(server, "Mei");
    EXPECT_NE(mei.result(Cmd::endInterception, {1, user.userId}), 0u) << "without a start";
    mei.ask(Cmd::startInterception, {user.userId});
    EXPECT_EQ(mei.ask(Cmd::endInterception, {1, user.userId}).amount, 1u);
    // Nothing was tapped: settling is enough for the news of the robbery to reach him.
    settle();
    EXPECT_TRUE(player.sees("(-1)")) << "at once";
    mei.ask(Cmd::chooseHorse);
    mei.ask(Cmd::startEscort);

    tapAndSettle("Refresh");
    player.tap("EnemiesOnly");
    // A stranger's caravan is added while the filter is on and must be hidden from the start. What
    // remains is Mei's, who became an enemy by robbing him.
    BodyGuardData::sharedInstance()->addHorse({.user_id = 5, .quality = 9, .seconds_left = 300});
    ASSERT_THAT(shownCaravans(), SizeIs(1));
    EXPECT_EQ(u32(shownCaravans()[0]->tag), mei.userId);
    tapAndSettle("Reports");
    EXPECT_TRUE(player.seesPartly("Mei stopped your"));

    // escorts counts the journeys that Mei has begun, the one above included. Once a caravan has
    // arrived, the next may not start before its reward is claimed, and a reward is claimed once.
    // The start succeeds in rounds 1 to 4, which makes five journeys, and fails in round 5.
    for (int escorts = 1; escorts <= 5; ++escorts) {
        server.advanceTime(600);
        mei.ask(Cmd::chooseHorse);
        EXPECT_EQ(mei.result(Cmd::startEscort), 10060u);
        mei.ask(Cmd::claimEscortGift);
        EXPECT_NE(mei.result(Cmd::claimEscortGift), 0u);
        EXPECT_EQ(mei.result(Cmd::startEscort) == 0, escorts < 5);
    }
}

TEST_F(EscortStories, TheRoadHasRoomForTwentyOneAndBelongsToOnePlayer) {
    BodyGuardData& road = *BodyGuardData::sharedInstance();
    List<escort_info> caravans;
    // Caravan 1 has 99 seconds left, caravan 30 has 70.
    for (u32 id = 1; id <= 30; ++id) caravans.push_back({.user_id = id, .seconds_left = 100 - id});
    road.setHorse({caravans.begin(), caravans.begin() + 18});
    // The list repeats the 18 that are there already. They are not added twice, and the road stops
    // at 21 although 12 new ones were offered.
    road.increaseHorse(caravans);
    ASSERT_THAT(road.getHorses(), SizeIs(21));
    EXPECT_EQ(road.getHorses()[18]->info.user_id, 21u);

    Clock::advance(80.9);
    road.updateTimer(80.9f);
    // After 80.9 seconds caravan 19, which had 81, is still travelling, while 20 with its 80 has
    // arrived. So 19 remain.
    EXPECT_THAT(road.getHorses(), SizeIs(19));

    user.resetData();
    // The instance is asked for anew instead of through road, as the reset may concern the object
    // itself.
    EXPECT_TRUE(BodyGuardData::sharedInstance()->getHorses().empty());
}

} // namespace
