// The hub's dice, the temple, the money tree and the fairy.

#include "BattleScene/BattleLayer.h"
#include "BattleScene/HeroSprite.h"
#include "Community/CommunityLayer.h"
#include "Community/MenuTag.h"
#include "Network/Messages/Raid.h"
#include "Network/Messages/Villa.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/VipConf.h"
#include "localserver/Heroes.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

namespace {

// Adds to a launched game the opening of a layer by its tag, a tap that waits for its effects, and
// the passing of a day. Answers are queued on the server before the tap that asks for them, then
// the screen and the user are held against the requests that the server has recorded.
struct PastimeStory : LaunchedGame {
    void open(kUIMenuTag tag) {
        ASSERT_TRUE(game.showLayerWithMenuType(tag, ShowSubLayerType::fresh));
        settle();
    }

    void tapAndSettle(const std::string& what) {
        player.tap(what);
        settle();
    }

    void beginNextDay() {
        // Time moves before the login, since the login is what tells the client of the new day.
        server.advanceTime(24 * 3600);
        logInAgain();
    }
};

TEST_F(PastimeStory, ThreeThrowsADayBringEnergyAndARefusalCalmsTheBox) {
    enterTown(Server::makeVeteran);
    tapAndSettle("BtnActivities");
    // Queued without repeats, so it meets the first throw alone and the later ones get the
    // server's own answer.
    server.script(Cmd::throwDice, {.result = 10068, .text = "Not now"});
    tapAndSettle("btnLottery");
    if (player.sees("OK")) player.tap("OK");
    EXPECT_FALSE(player.find("spriteDiceBox")->hasActions());

    const u32 energy = user.getEnery();
    for (int turn = 0; turn < 4; ++turn) {
        tapAndSettle("btnLottery");
        player.step(2.5);
    }
    EXPECT_TRUE(player.sees("0/3"));
    // Five taps, four requests: the refused throw and the three of the day. The fifth tap finds
    // 0/3 and asks nothing.
    EXPECT_EQ(server.requests(Cmd::throwDice).size(), 4u);
    EXPECT_GE(user.getEnery(), energy + 30);
    expectAgreement(server);

    beginNextDay();
    open(MenuTag::activities);
    EXPECT_TRUE(player.sees("3/3"));
}

TEST_F(PastimeStory, ARunThroughTheTempleGoesOnAfterAReviveAndItsPrizesAreClaimedInARow) {
    enterTown(Server::makeVeteran);
    open(MenuTag::activities);
    player.tap("The Temple");
    tapAndSettle("btnGo");
    tapAndSettle("btnFight");

    // Looked up at each use, because there is no battle layer until the fight has been loaded.
    const auto battle = [&] { return game.getBattleLayer<BattleLayerBase>(); };
    ASSERT_TRUE(player.waitUntil(
        [&] { return battle() && battle()->getHero() && battle()->getWorld()->getFrameCount() > 0; }));
    // Bounded, so that a hint which does not go away ends in a failed wait below and not in an
    // endless loop.
    for (int taps = 0; taps < 10 && battle()->getWorld()->getisStop(); ++taps)
        player.tap(Point{480, 400}); // the hint
    player.tap("BtnAutoFight");
    // Two finished waves are what the two prizes at the end are claimed for.
    ASSERT_TRUE(player.waitUntil([&] { return server.requests(Cmd::endTempleWave).size() == 2; }, 120));
    // A wave may just have ended. His death has to fall into a running one.
    ASSERT_TRUE(player.waitUntil(
        [&] { return !battle()->getWorld()->isOver() && !battle()->getWorld()->getisStop(); }));

    // Taken before the first death, so that the revive is the only price in the difference.
    const u32 gold = user.getGold();
    const u64 exp = user.hero->getExp();
    // The first death is paid off and the run goes on; the second one ends it. The world is told
    // to look at once whether the fight is decided.
    for (const char* choice : {"btnRelife", "btnRetrun"}) {
        battle()->getHero()->putToDeath();
        battle()->getWorld()->checkWin(*battle()->getHero());
        ASSERT_TRUE(player.wait(choice));
        tapAndSettle(choice);
        player.step(0.2);
    }

    ASSERT_TRUE(player.wait("Claim all")); // the rewards open by themselves
    settle();
    EXPECT_GT(user.hero->getExp(), exp) << "for the foes that he has slain";
    EXPECT_EQ(user.getGold(), gold - 10);
    tapAndSettle("Claim all");
    const auto claims = server.requests(Cmd::getTemplePrize);
    // One tap sends a request for each wave, in order, so the last one names prize 2.
    ASSERT_EQ(claims.size(), 2u);
    EXPECT_EQ(claims.back().prize_id, 2u);
    expectAgreement(server);

    player.tap("btnClose");
    EXPECT_TRUE(player.sees("Revives left: 9 of 10"));
    player.tap("btnFight");
    // The first revive cost 10 gold, the second of the day costs 20.
    EXPECT_TRUE(player.sees("You have fallen. Revive for 20 gold?"));
}

TEST_F(PastimeStory, TheTempleKnowsNothingOfHisRunUntilTheServerTellsIt) {
    enterTown(Server::makeVeteran);
    // The line is cut before the temple opens, so its state cannot have come when he taps.
    loseConnection();
    game.showLayerWithMenuType(MenuTag::temple, ShowSubLayerType::fresh);
    player.tap("btnFight");
    EXPECT_FALSE(player.seesPartly("You have fallen"));
    comeBack();
    tapAndSettle("btnFight");
    EXPECT_TRUE(player.waitUntil([&] { return game.getBattleLayer<BattleLayerBase>() != nullptr; }));
}

TEST_F(PastimeStory, TheTempleOffersItsRewardsAfterAnyFightButNotAfterARefusedOne) {
    enterTown(Server::makeVeteran);
    server.reply(Cmd::getTemple, {.state_date = user.ex->lastLoginDate, .wave = 3, .hp_ratio = 10000});
    open(MenuTag::temple);
    server.script(Cmd::battleStart, {.result = 10029});
    // Queued only after the opening has used up wave 3. The refused start makes the temple ask
    // again, and the 4 on the label proves it.
    server.reply(Cmd::getTemple, {.state_date = user.ex->lastLoginDate, .wave = 4, .hp_ratio = 10000});
    tapAndSettle("btnFight");
    EXPECT_EQ(player.find<Label>("lblCurrentTurn")->text, "4") << "what is true now";
    EXPECT_FALSE(player.sees("Claim all"));

    // The state is the same wave 4 as before; what differs is that he now comes out of a battle.
    game.exitBattleLayer();
    player.step(1);
    server.reply(Cmd::getTemple, {.state_date = user.ex->lastLoginDate, .wave = 4, .hp_ratio = 10000});
    open(MenuTag::temple);
    EXPECT_TRUE(player.sees("Claim all"));
}

TEST_F(PastimeStory, TheTreeIsShakenUpToItsLimitAndTheFairyIsBackTheNextDay) {
    enterTownAtLesson(8, {});
    const u32 silver = user.getyxb();
    open(MenuTag::moneyTree);
    // Counts down to 0 inclusive, one shake more than the limit: with a limit of 2 he taps three
    // times, and the last tap brings the VIP offer.
    for (int shake = GameData::getVipFunction(0, vipMoneyTreeShakes); shake >= 0; --shake)
        tapAndSettle("BtnShake");
    EXPECT_GT(user.getyxb(), silver);
    EXPECT_TRUE(player.sees("See VIP"));
    player.tap("Cancel");

    open(MenuTag::fairy);
    tapAndSettle("BtnVisit");
    player.tap("btnGet");
    tapAndSettle("BtnVisit");
    EXPECT_TRUE(player.sees("You have bowed to her today."));
    expectAgreement(server);

    beginNextDay();
    EXPECT_FALSE(user.ex->hasWorshipFairy());
    EXPECT_EQ(user.ex->moneyTree[0], 0);
}

} // namespace
