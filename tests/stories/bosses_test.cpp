// The world's boss, and the guild war from its cities to its rewards.

#include "BattleScene/BattleLayer.h"
#include "Community/CmtLayer/CmtMap.h"
#include "Community/CommunityLayer.h"
#include "Community/MenuTag.h"
#include "Global.h"
#include "Network/Messages/All.h"
#include "Rules/BossRules.h"
#include "engine/clock.h"
#include "engine/director.h"
#include "engine/settings.h"
#include "localserver/Heroes.h"
#include "localserver/World.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"
#include "tests/support/online/SecondPlayer.h"

namespace {

// Both count seconds of the server's time. A start sent before fireLine has passed is refused, and
// advancing by wholeRound is enough to end a round still under way.
constexpr u32 fireLine = 10, wholeRound = 600;

// The game's time and the server's are moved separately: player.step runs the game,
// server.advanceTime the server. A test that needs both to agree on a wait has to move both.
struct Bosses : LaunchedGame {
    static OnlineManager& online() { return *OnlineManager::sharedManager(); }
    // Null while no community layer stands, for instance between scenes. Ask for it anew after
    // each change of place, since the map is replaced.
    CmtMap* map() { return game.getCommunityLayer() ? game.getCommunityLayer()->getMap() : nullptr; }

    // The place can be right before its map exists, so both are waited for. A failed ASSERT here
    // leaves only this helper; a caller that must stop as well wraps the call in
    // ASSERT_NO_FATAL_FAILURE.
    void arriveAt(u32 place) {
        ASSERT_TRUE(player.waitUntil([&] { return user.getCurCommunityID() == place && map(); }));
        player.step(0.1);
        settle();
    }

    void tapAndSettle(const std::string& what) {
        ASSERT_TRUE(player.wait(what, 30));
        player.step(0.4);
        player.tap(what);
        settle();
    }

    // On the server, and the map hears of it.
    void pass(u32 seconds, u32 kind = BossKind::world) {
        // The time moves first, so that the answer asked for next already describes the later
        // moment.
        server.advanceTime(seconds);
        online().userGetWorldBossInfo(kind);
        settle();
    }

    void enterWorldBoss() {
        // The server refuses the boss to a hero of too low a level, so he has to be a veteran
        // before he goes there.
        enterTown(Server::makeVeteran);
        game.showLayerWithMenuType(MenuTag::worldBoss, ShowSubLayerType::fresh);
        settle();
        arriveAt(UserData::worldBossMap);
    }

    // A hero as strong as the player takes a quarter of its life with each full fight.
    void fellTheBoss(SecondPlayer& slayer, u32 kind = BossKind::world) {
        // The starting 1 only lets the loop begin; afterwards life is what the server says is
        // left. From full life it takes four fights. The wait is also added after the last blow,
        // so the server's clock ends four waits later. The slayer must have sent checkBoss, and
        // the fire line must have passed, or the start is refused.
        for (u32 life = 1; life != 0; server.advanceTime(BossRules::freeReviveSeconds)) {
            slayer.ask(Cmd::startBossBattle, {kind, 0, 1});
            // The claimed harm is far too high on purpose: the server cuts it down to what one
            // fight may take.
            life = slayer.ask(Cmd::endBossBattle, {kind, UINT32_MAX}).hp_left;
        }
        settle();
    }

    Server::Credentials addVeteran(const std::string& name) {
        const Server::Credentials credentials = server.addPlayer(name);
        server.edit(credentials.userId, Server::makeVeteran);
        return credentials;
    }
};

TEST_F(Bosses, AQuickResultIsFollowedByTheWaitWhichGoldShortens) {
    ASSERT_NO_FATAL_FAILURE(enterWorldBoss());
    // Until the fire line falls it holds the hero back at 1200; ten seconds later he may walk
    // further.
    EXPECT_EQ(map()->getWalkLimit(), 1200);
    pass(fireLine);
    EXPECT_GT(map()->getWalkLimit(), 1300);

    const u32 gold = user.getGold();
    map()->onCallNpcID(9901);
    ASSERT_TRUE(player.wait("Quick", 30));
    player.strike(SDL_SCANCODE_ESCAPE);
    settle();
    EXPECT_FALSE(player.sees("Quick"));
    EXPECT_TRUE(server.requests(Cmd::startBossBattle).empty()) << "Escape neither fights nor strikes";

    map()->onCallNpcID(9901);
    tapAndSettle("Quick");
    EXPECT_TRUE(player.seesPartly("(5.00%)"));

    ASSERT_TRUE(player.wait("BtnRevive"));
    player.step(5.5);
    server.advanceTime(BossRules::paidReviveSeconds);
    player.tap("BtnRevive"); // the question is not asked again
    // The paid revival sends the second attack by itself, with no new tap on Quick.
    ASSERT_TRUE(player.waitUntil([&] { return server.requests(Cmd::startBossBattle).size() == 2; }, 30));
    settle();
    EXPECT_EQ(user.getGold(), gold - BossRules::reviveGold);

    ASSERT_TRUE(player.wait("BtnRevive"));
    Director::enterBackground();
    // Both clocks pass the whole free wait while the game is in the background. If only the game's
    // moved, the server would still refuse the attack that follows the return.
    Clock::advance(BossRules::freeReviveSeconds);
    server.advanceTime(BossRules::freeReviveSeconds);
    Director::enterForeground();
    ASSERT_TRUE(player.waitUntil([&] { return server.requests(Cmd::startBossBattle).size() == 3; }, 5));
    settle();
    // Three quick results of 5% each make 15%.
    EXPECT_TRUE(player.seesPartly("(15.00%)"));
    EXPECT_EQ(user.getGold(), gold - BossRules::reviveGold) << "this wait has run out";
    expectAgreement(server);
}

TEST_F(Bosses, HeCannotLeaveWhileABusyServerHasYetToCountHisBlow) {
    ASSERT_NO_FATAL_FAILURE(enterWorldBoss());
    pass(fireLine);
    // Three starts are answered with a refusal, so the fourth is the first one the server really
    // handles. That is why the loop below runs until four have been sent.
    for (int refusal = 0; refusal < 3; ++refusal) server.script(Cmd::startBossBattle, {.result = 10024});
    map()->onCallNpcID(9901);
    tapAndSettle("Quick");
    const std::size_t polls = server.requests(Cmd::getBoss).size();
    while (server.requests(Cmd::startBossBattle).size() < 4) {
        // Each tap must land on the waiting layer, which shows that nothing beneath it can be
        // reached between the attempts.
        ASSERT_EQ(player.tap(Point{480, 320})->kind, "QzWaitForConnectLayer");
        player.step(0.5);
        settle();
    }
    // The boss was still being asked about while the attack was held up.
    EXPECT_GT(server.requests(Cmd::getBoss).size(), polls);
    EXPECT_TRUE(player.seesPartly("(5.00%)"));
    EXPECT_NE(player.tap(Point{480, 320})->kind, "QzWaitForConnectLayer");
}

TEST_F(Bosses, TheLastBlowOfAFullFightBringsTheResultAndAPrize) {
    ASSERT_NO_FATAL_FAILURE(enterWorldBoss());
    pass(fireLine);
    for (int fight = 0; fight < 4; ++fight) { // these leave it a thousandth of its life
        online().userWorldBossBTLStart(0, true, BossKind::world);
        settle();
        // Each fight takes 999/4000 of full life, just under a quarter. With 4,000,000 that is
        // 999,000 a time, 3,996,000 after four, and 4,000 remain for the last blow.
        online().userWorldBossBTLOver(user.ex->bossUnit.maxHP * 999 / 4000, BossKind::world);
        settle();
        // Also needed after the fourth fight, or the hero would still be waiting when the real one
        // is to begin.
        server.advanceTime(BossRules::freeReviveSeconds);
    }
    const u32 boxes = user.ex->giftBoxes;

    map()->onCallNpcID(9901);
    tapAndSettle("Fight");
    ASSERT_TRUE(player.wait("BtnAutoFight"));
    player.step(1);
    player.tap("BtnAutoFight");
    ASSERT_TRUE(player.waitUntil([&] { return !game.getBattleLayer(); }, 80));
    arriveAt(UserData::worldBossMap);

    tapAndSettle("OK");
    // With the boss dead there is no next attack to wait for.
    EXPECT_FALSE(player.find("BtnRevive"));
    EXPECT_TRUE(player.seesPartly("(100.00%)"));
    EXPECT_EQ(user.ex->giftBoxes, boxes + 1);
    tapAndSettle("btn_know");
    arriveAt(user.curMapId);
    expectAgreement(server);
}

TEST_F(Bosses, WhoeverStillFightsItIsToldOfItsEndAndHisBlowsCount) {
    ASSERT_NO_FATAL_FAILURE(enterWorldBoss());
    SecondPlayer mei(server, addVeteran("Mei"));
    // She has to enter before she may attack; fellTheBoss does not do it for her.
    mei.ask(Cmd::checkBoss, {BossKind::world});
    pass(fireLine);
    const u32 boxes = user.ex->giftBoxes;

    map()->onCallNpcID(9901);
    tapAndSettle("Fight");
    ASSERT_TRUE(player.wait("BtnAutoFight"));
    player.step(1);
    player.tap("BtnAutoFight");
    const BattleMapUnits* const world = game.getBattleLayer<BattleLayer>()->getWorld();
    // He must have struck at least once before the boss falls, or he would have no harm to be
    // ranked by.
    ASSERT_TRUE(player.waitUntil([&] { return world->getBossHurHp() > 0; }, 30));

    fellTheBoss(mei);
    // Read after the end, so that it includes blows that landed while Mei was still fighting. The
    // battle's world must therefore outlive the boss.
    const i64 harm = world->getBossHurHp();
    EXPECT_EQ(player.find("lbl_killer_name")->shownText(), "Mei");
    EXPECT_TRUE(player.seesPartly(std::to_string(harm) + " ("));
    // Mei's full fights outweigh his few blows. He comes second and still gets his one box.
    EXPECT_EQ(player.find("lbl_my_hurt_rank")->shownText(), "2");
    EXPECT_EQ(user.ex->giftBoxes, boxes + 1);
    tapAndSettle("btn_know");
    arriveAt(user.curMapId);
    expectAgreement(server);
}

TEST_F(Bosses, ItsEndLeavesNothingBehindOnTheMapNorOnItsPage) {
    ASSERT_NO_FATAL_FAILURE(enterWorldBoss());
    SecondPlayer mei(server, addVeteran("Mei"));
    mei.ask(Cmd::checkBoss, {BossKind::world});
    pass(fireLine);

    // Only an attack on the boss is followed by the wait, and whoever comes back meanwhile waits on.
    game.replaceScene(SceneType::town, true);
    arriveAt(UserData::worldBossMap);
    EXPECT_FALSE(player.find("BtnRevive"));
    map()->onCallNpcID(9901);
    tapAndSettle("Quick");
    ASSERT_TRUE(player.wait("BtnRevive"));
    tapAndSettle("BtnLeave");
    arriveAt(user.curMapId);
    game.showLayerWithMenuType(MenuTag::worldBoss, ShowSubLayerType::fresh);
    settle();
    arriveAt(UserData::worldBossMap);
    EXPECT_TRUE(player.find("BtnRevive"));
    user.noWarningFlags.clear(); // that he has taken the quick result
    server.advanceTime(BossRules::freeReviveSeconds);
    // With the flag cleared, the end of the wait puts the question again instead of attacking at
    // once, so it stands open when the boss falls.
    ASSERT_TRUE(player.wait("Quick", 40));

    fellTheBoss(mei);
    EXPECT_FALSE(player.find("Quick"));
    tapAndSettle("OK");
    EXPECT_TRUE(player.seesPartly("(5.00%)"));
    tapAndSettle("btn_know");
    arriveAt(user.curMapId);
    EXPECT_EQ(user.ex->giftBoxes, server.role(user.userId).progress.sealed_extra);

    // His page still calls him to the fight, when it has begun and ended without him.
    server.advanceTime(300);
    Global::_activity_tab_index = 1;
    game.showLayerWithMenuType(MenuTag::activities, ShowSubLayerType::fresh);
    settle();
    // Mei enters the new round while the fire line still stands, then fells the boss before he
    // looks at his page.
    mei.ask(Cmd::checkBoss, {BossKind::world});
    server.advanceTime(fireLine);
    fellTheBoss(mei);
    tapAndSettle("To the fight");
    EXPECT_TRUE(player.sees("Wait until it comes again."));
    EXPECT_TRUE(player.sees("It is over"));
    // The rest after a round lasts 300 seconds; the next tap finds the boss back and the label
    // turns again.
    server.advanceTime(300);
    tapAndSettle("It is over");
    EXPECT_TRUE(player.sees("To the fight"));
    expectAgreement(server);
}

TEST_F(Bosses, ALostLineLeadsBackToItAsLongAsItStands) {
    ASSERT_NO_FATAL_FAILURE(enterWorldBoss());
    pass(fireLine);
    online().userWorldBossBTLStart(0, false, BossKind::world);
    settle();
    // Loses the line and reconnects, expecting to arrive at the given place. For any place but the
    // boss's map, the round is first left to run out, so that there is nothing to go back to.
    const auto comeBackTo = [this](u32 place) {
        loseConnection();
        if (place != UserData::worldBossMap) server.advanceTime(wholeRound + fireLine);
        // The reference keeps the old map alive. Without it a new map might be given the same
        // address, and the comparison below would never see a change.
        const Ref<CmtMap> before = map();
        online().onReconnectOnline();
        ASSERT_TRUE(player.waitUntil([&] { return map() && map() != before; }));
        arriveAt(place);
        // The server has to place him where the game does.
        server.edit([&](Server::World& world) { EXPECT_EQ(world.online.at(user.userId).town, place); });
    };
    comeBackTo(UserData::worldBossMap);
    logInAgainToSignIn();
    arriveAt(UserData::worldBossMap);
    comeBackTo(user.curMapId);
    EXPECT_EQ(Settings::getInt(user.settingsKey("msg_type_4")), 1) << "an icon tells him that it is over";
    expectAgreement(server);
}

TEST_F(Bosses, TheResidentsTakeHalfItsLifeAndThenItRests) {
    server.edit(Server::addResidents);
    SecondPlayer mei(server, "Mei");
    // The fields left out are zero, which asks for a quick result; the 1 in the third asks for a
    // full fight.
    const cli_user_world_boss_btl_start_in quick = {BossKind::world}, inFull = {BossKind::world, 0, 1};
    // The refusals are met one after another, and each obstacle is removed before the next is
    // tried: level, entry, fire line, a battle not begun, the wait.
    EXPECT_NE(mei.result(Cmd::checkBoss, {BossKind::world}), 0u) << "her level is too low";
    server.edit(mei.userId, Server::makeVeteran);
    EXPECT_NE(mei.result(Cmd::startBossBattle, quick), 0u) << "she has not entered";
    mei.ask(Cmd::checkBoss, {BossKind::world});
    EXPECT_NE(mei.result(Cmd::startBossBattle, quick), 0u) << "the fire line stands";

    server.advanceTime(fireLine);
    EXPECT_NE(mei.result(Cmd::endBossBattle, {BossKind::world, 1}), 0u) << "no battle has begun";
    const u32 life = mei.ask(Cmd::startBossBattle, inFull).hp_left;
    // One fight is capped at a quarter, however much is claimed.
    EXPECT_EQ(mei.ask(Cmd::endBossBattle, {BossKind::world, UINT32_MAX}).harm, life / 4);
    server.advanceTime(BossRules::freeReviveSeconds - 1);
    EXPECT_NE(mei.result(Cmd::startBossBattle, quick), 0u) << "she has not got up yet";

    server.advanceTime(wholeRound);
    // The residents' half and Mei's quarter leave a quarter: of 1,000,000 about 250,000. The 40
    // allows for small differences.
    EXPECT_NEAR(mei.ask(Cmd::getBoss, {BossKind::world}).hp, life / 4, 40);
    EXPECT_EQ(mei.next(Cmd::bossOver).own_rank, 1u);
    EXPECT_EQ(mei.result(Cmd::startBossBattle, quick), 10063u) << "a moment late";
    EXPECT_EQ(mei.ask(Cmd::checkBoss, {BossKind::world}).closed, 2u);
    server.advanceTime(300);
    EXPECT_EQ(mei.ask(Cmd::checkBoss, {BossKind::world}).closed, 0u);
}

TEST_F(Bosses, WonCitiesCallTheGuildsBossWhoseRewardsAreClaimedOnce) {
    enterTown(Server::makeVeteran);
    server.edit([&](Server::World& world) {
        world.guilds.add(user.userId, {.id = user.userId, .name = "Cranes"});
        Server::Role& role = world.roles.edit(user.userId);
        // The game's own copy is set along with the server's, so that both know the same guild.
        role.guild_id = user.guildId = user.userId;
        role.guild_name = "Cranes";
        role.guild_post = GuildPost::leader;
    });
    const auto openWar = [&] {
        online().userUnionBossStateAndRank();
        settle();
    };

    game.showLayerWithMenuType(MenuTag::mainTasks, ShowSubLayerType::fresh);
    game.removeAllSubLayersAndResetHero(); // as a lesson of the town does
    tapAndSettle("btnUnionWar");
    tapAndSettle("btnClose");
    EXPECT_THAT(game.getCommunityLayer()->getMenuNode()->getChildren(), testing::IsEmpty());

    openWar();
    tapAndSettle("btnLevelthree");
    tapAndSettle("btnAttack");
    ASSERT_TRUE(player.wait("BtnAutoFight"));
    // The victory is declared rather than fought out. The server's guild is edited only once the
    // result has come back, since the progress is read there.
    game.getBattleLayer<BattleLayer>()->getWorld()->onWinNotice();
    ASSERT_TRUE(player.waitUntil([&] { return game.getBattleLayer()->status.resultReceived; }, 30));
    server.edit([&](Server::World& world) {
        Server::Guild& guild = world.guilds.edit(user.guildId);
        // Checks the 50 that one won city brings and raises it to 100 in the same step, so that
        // the boss can be called without a second battle.
        EXPECT_EQ(std::exchange(guild.war_progress, 100), 50u);
    });
    game.enterCommunity();
    arriveAt(user.curMapId);

    game.showLayerWithMenuType(MenuTag::guildWarField, ShowSubLayerType::fresh);
    settle();
    tapAndSettle("btnAttack");
    tapAndSettle("btnCrusade");
    arriveAt(UserData::guildBossMap);
    pass(fireLine, BossKind::guild);
    map()->onCallNpcID(10001);
    tapAndSettle("Quick");
    ASSERT_TRUE(player.wait("BtnRevive"));
    tapAndSettle("BtnLeave");
    arriveAt(user.curMapId);

    // The window of the fight gives way to that of the rewards.
    server.advanceTime(wholeRound);
    game.showLayerWithMenuType(MenuTag::guildWarPage2, ShowSubLayerType::fresh);
    settle();
    const u32 gold = user.getGold();
    tapAndSettle("Claim");
    tapAndSettle("Claim");
    // Two rewards were waiting, 200 and 150, so each tap claims a different one and the gold grows
    // by 350.
    EXPECT_EQ(user.getGold(), gold + 200 + 150);
    // Asks for a reward again without going through the window; the gold must stay as it was.
    online().userGetPlatformBonusToOnline(PlatformBonusType::guildBoss, BossRules::ofGuild);
    settle();
    expectAgreement(server);
    EXPECT_EQ(user.getGold(), gold + 200 + 150);

    // A day later the progress of the war starts from nothing.
    server.advanceTime(24 * 3600);
    openWar();
    EXPECT_TRUE(player.sees("0%"));
}

} // namespace
