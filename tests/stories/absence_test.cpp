// What happens to a player while he does not look: he is written to, promoted and expelled. After his next
// tap everything on show is the server's.

#include "BattleScene/BattleEntry.h"
#include "BattleScene/BattleLayer.h"
#include "BattleScene/HeroSprite.h"
#include "Community/CmtLayer/CmtMap.h"
#include "Community/CommunityLayer.h"
#include "Community/MenuTag.h"
#include "Network/ChatLines.h"
#include "Network/Messages/All.h"
#include "Network/OnlineManager.h"
#include "Rules/BossRules.h"
#include "engine/edit_box.h"
#include "localserver/Heroes.h"
#include "localserver/World.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"
#include "tests/support/online/SecondPlayer.h"

namespace {

// The four situations in which the player misses the news: a cut connection, a mission, the boss's
// map and a fight with the boss. The value steers a whole run: go() brings him there, comeBack()
// ends the stay in the way that fits, and nameOf() uses it as an index, so its names must keep
// this order.
enum Place { deadLine, fight, bossMap, bossFight };

// In the guild that Mei leads, and her friend.
struct Absence : LaunchedGame {
    // The order matters: Mei must be logged in before she can ask for anything, and the guild must
    // exist before her secret goes to its channel. The friendship and the secret are what the
    // tests later build on.
    void SetUp() override {
        LaunchedGame::SetUp();
        enterTown(Server::makeVeteran);
        const Server::Credentials credentials = addRichPlayer("Mei");
        // Kept as a function because go() has to log her in again after a lost connection. The
        // credentials are captured by value, since they outlive this scope; emplace() destroys the
        // old session before it builds the new one.
        meiComes = [this, credentials] { mei.emplace(server, credentials); };
        meiComes();
        mei->ask(Cmd::addFriend, {.target_id = user.userId});
        online().userDealFriendRequestToOnline(mei->userId, true);
        joinGuildOf(*mei, "Cranes");
        mei->ask(Cmd::chat, {guildChannel, mei->userId, "Our secret"});
        settle();
    }

    static OnlineManager& online() { return *OnlineManager::sharedManager(); }

    Server::Credentials addRichPlayer(const std::string& name) {
        const Server::Credentials credentials = server.addPlayer(name);
        server.edit(credentials.userId, [](Server::Role& role) {
            Server::makeVeteran(role);
            role.silver = 5'000'000;
            role.gold = 2000;
        });
        return credentials;
    }

    // The guild is addressed by its leader's user id. Each settle() lets one step arrive before
    // the next relies on it: an application must be with the server before she can answer it.
    void joinGuildOf(SecondPlayer& leader, const std::string& name) {
        leader.ask(Cmd::createGuild, {.name = name});
        online().userApplyToJoinUnionByUnionId({.guild_id = leader.userId});
        settle();
        leader.ask(Cmd::answerGuildApplicant, {.user_id = user.userId});
        settle();
        tap("OK");
    }

    // A failed ASSERT leaves just this function; the failure is recorded, but the caller goes on.
    void tap(const std::string& what) {
        ASSERT_TRUE(player.wait(what, 30));
        player.step(0.5);
        player.tap(what);
        settle();
    }

    // On a dead line the tap connects again, and the panel comes with the new town.
    void openFromBar(const std::string& button) {
        if (!player.find(button)) player.tap("BtnToggle");
        player.step(0.5);
        player.tap(button);
        waitForTown();
    }

    void waitForTown() {
        ASSERT_TRUE(player.waitUntil(
            [&] {
                // The connection, the town and its head block come about at different times, so
                // all three are asked for. The layer is checked before it is used, as it can be
                // null during a change of scene.
                return NetworkManager::shareNetworkManager()->isOnlineConnected() &&
                       game.getCommunityLayer() && game.getCommunityLayer()->getHeadBlock();
            },
            60));
        player.step(0.5);
        settle();
    }

    // bossFight takes the whole way of bossMap and goes on from there, hence the shared else
    // branch and the two later conditions.
    void go(Place place) {
        if (place == deadLine) {
            loseConnection(); // which is everybody's
            return meiComes();
        }
        if (place == fight) {
            game.showLayerWithMenuType(MenuTag::missions, ShowSubLayerType::fresh);
            settle();
            tap("startBtn");
        } else {
            server.edit([this](Server::World& world) { world.guilds.edit(user.guildId).war_progress = 100; });
            game.showLayerWithMenuType(MenuTag::guildWarPage2, ShowSubLayerType::fresh);
            settle();
            tap("btnCrusade");
            ASSERT_TRUE(player.wait("LblPlayers", 30));
            settle();
        }
        if (place == bossFight) {
            server.advanceTime(BossRules::freeReviveSeconds); // the fire line falls sooner
            online().userGetWorldBossInfo(BossKind::guild);
            settle();
            game.getCommunityLayer()->getMap()->onCallNpcID(10001);
            tap("Fight");
        }
        if (place != bossMap) {
            ASSERT_TRUE(player.wait("BtnAutoFight", 30));
            player.step(1);
            while (battle().getWorld()->getisStop()) player.tap(Point{480, 400}); // past the hints
        }
    }

    // Dereferences without a check, so it may be called only while a battle layer is up.
    BattleLayer& battle() const { return *game.getBattleLayer<BattleLayer>(); }

    // A mission is left through the pause and a fight with the boss by the hero's death. The
    // boss's map needs no step of its own before the wait, as it already belongs to the town's
    // layer.
    void comeBack(Place place) {
        if (place == deadLine) return; // with his next tap
        if (place == fight) {
            player.tap("BtnPause");
            player.tap("Leave");
        }
        if (place == bossFight) {
            battle().getHero()->putToDeath();
            battle().getWorld()->checkWin(*battle().getHero());
        }
        const auto isBack = [&] { return game.getCommunityLayer() && game.getCommunityLayer()->getMap(); };
        ASSERT_TRUE(player.waitUntil(isBack, 60));
        player.step(0.5);
        settle();
        if (player.find("BtnLeave")) player.tap("BtnLeave");
        waitForTown();
    }

    // Only text below the node "Lines" counts. The climb through the parents overwrites `node`, so
    // its text is examined first; the climb ends at "Lines" or at null, and null means that the
    // text stood elsewhere. Without any "Lines" the answer is false.
    bool isInChat(const std::string& part) const {
        const Node* const lines = player.find("Lines");
        return std::ranges::any_of(Player::nodes(), [&](const Node* node) {
            const bool hasIt = node->shownText().find(part) != std::string::npos;
            while (node && node != lines) node = node->getParent();
            return hasIt && node;
        });
    }

    std::function<void()> meiComes;
    std::optional<SecondPlayer> mei;
};

struct WhileAway : Absence, testing::WithParamInterface<Place> {};

TEST_P(WhileAway, HeIsWrittenToPromotedAndExpelledAndSeesItOnceHeIsBack) {
    go(GetParam());
    mei->ask(Cmd::chat, {friendChannel, user.userId, "Where are you?"});
    mei->ask(Cmd::assignGuildPost, {user.userId, GuildPost::viceLeader});
    comeBack(GetParam());
    openFromBar("BtnGuild");
    EXPECT_TRUE(player.find("btnJoin"));
    expectAgreement(server);
    tap("btnClose");
    // Mei's question is the one unread line; neither the secret sent during SetUp() nor the
    // promotion adds to it.
    EXPECT_EQ(player.find<Label>("LblUnread")->text, "1");

    go(GetParam());
    mei->ask(Cmd::expelFromGuild, {user.userId});
    if (GetParam() == bossMap) online().userGetWorldBossInfo(BossKind::guild); // he does not know it yet
    comeBack(GetParam());
    // He must get the message about the expulsion and not the general refusal that a request for
    // the guild's boss could bring. On a dead line the news can come only with the new login,
    // which openFromBar() causes; so there this runs after it.
    const auto hearOfIt = [this] {
        EXPECT_TRUE(player.sees("You are no longer in the guild."));
        EXPECT_FALSE(player.sees("You are not in a guild."));
        tap("OK");
    };
    if (GetParam() != deadLine) hearOfIt(); // else with his next tap
    openFromBar("BtnGuild");
    if (GetParam() == deadLine) hearOfIt();
    EXPECT_TRUE(player.find("btnCreate"));
    expectAgreement(server);

    // He may join another on the next day.
    server.advanceTime(24 * 3600);
    SecondPlayer bo(server, addRichPlayer("Bo"));
    joinGuildOf(bo, "Tigers");
    game.showLayerWithMenuType(MenuTag::chat, ShowSubLayerType::fresh);
    settle();
    tap("Guild");
    EXPECT_TRUE(isInChat("has joined the guild"));
    // What the game has kept of the first guild's chat must not turn up in that of the second.
    EXPECT_FALSE(isInChat("Our secret") || isInChat("has been expelled"));
    expectAgreement(server);
}

// The test runner wants names that are unique and made of letters, digits and underscores.
std::string nameOf(const testing::TestParamInfo<Place>& place) {
    return std::vector{"OnADeadLine", "InAFight", "OnTheBossesMap", "FightingTheBoss"}[place.param];
}

INSTANTIATE_TEST_SUITE_P(, WhileAway, testing::Values(deadLine, fight, bossMap, bossFight), nameOf);

TEST_F(Absence, WhoIsExpelledInTheGuildsChatHearsItOnceAndWritesNothingToTheWorld) {
    game.showLayerWithMenuType(MenuTag::chat, ShowSubLayerType::fresh);
    settle();
    tap("Guild");
    // A draft for the guild is in the box when the channel is taken from him. If it stayed, his
    // next tap on the send button could carry it to other readers.
    player.find<EditBox>("Input")->text = "Between us";
    mei->ask(Cmd::expelFromGuild, {user.userId});
    settle();
    tap("OK");
    EXPECT_FALSE(player.find("OK"));
    EXPECT_EQ(player.find<EditBox>("Input")->text, "");
}

TEST_F(Absence, WhatHeWritesOnADeadLineStaysInItsBoxAndReachesOnlyWhomItIsFor) {
    game.showLayerWithMenuType(MenuTag::chat, ShowSubLayerType::fresh);
    settle();
    for (const char* const button : {"Friends", "BtnFriendSelect", "Mei"}) tap(button);

    loseConnection();
    meiComes();
    player.find<EditBox>("Input")->text = "Only for you";
    player.tap("BtnSend");
    // Lets the game act on the tap; otherwise waitForTown() could be content with the state before
    // it.
    player.step(0.1);
    waitForTown();
    ASSERT_TRUE(player.wait("Input"));
    EXPECT_EQ(player.find<EditBox>("Input")->text, "Only for you");

    // The first tap only brought the connection back, so it takes a second one to send the text,
    // and the box is emptied only now.
    tap("BtnSend");
    EXPECT_EQ(mei->next(Cmd::chat).text, "Only for you");
    EXPECT_EQ(player.find<EditBox>("Input")->text, "");
    expectAgreement(server);
}

} // namespace
