// Life in a guild, played by taps: among the residents, and with a second player.

#include "Community/CommunityLayer.h"
#include "Community/SubLayerManager.h"
#include "Network/Messages/All.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"
#include "localserver/Heroes.h"
#include "localserver/Rules.h"
#include "localserver/World.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"
#include "tests/support/online/SecondPlayer.h"

namespace {

using Server::Role;
using testing::SizeIs;

void makeRichVeteran(Role& role) {
    Server::makeVeteran(role);
    role.silver = 5'000'000;
    role.gold = 2000;
}

class GuildStory : public LaunchedGame {
protected:
    void SetUp() override {
        LaunchedGame::SetUp();
        server.edit([](Server::World& world) {
            Server::addResidents(world);
            Server::Rules::start(world);
        });
        enterTown(makeRichVeteran);
    }

    void TearDown() override {
        settle();
        expectAgreement(server);
    }

    // One after the other, each when the server has answered the one before.
    void tap(std::initializer_list<const char*> buttons) {
        for (const char* button : buttons) {
            player.tap(button);
            settle();
            player.step(0.5);
            settle();
        }
    }

    void openGuild() {
        if (!player.find("BtnGuild")) tap({"BtnToggle"});
        tap({"BtnGuild"});
    }

    void applyTo(const std::string& guildName) {
        player.fillIn("edit_box_user", guildName);
        tap({"btnSearch", "Apply"});
    }

    // The button with this text in the row that has that one.
    void tapInRow(const std::string& cell, const std::string& button) {
        const Node* const label = player.find(cell);
        ASSERT_TRUE(label) << cell;
        for (Node* node : Player::nodes())
            if (node->isShown() && node->shownText() == button &&
                std::abs(node->getWorldBox().centre().y - label->getWorldBox().centre().y) < 20) {
                player.tap(node);
                return settle();
            }
        FAIL() << "no " << button << " beside " << cell;
    }

    Server::Credentials addRichPlayer(const std::string& name) {
        const Server::Credentials credentials = server.addPlayer(name);
        server.edit(credentials.userId, makeRichVeteran);
        return credentials;
    }

    bool isInTheStreet() { return game.getCommunityLayer()->getMenuNode()->getChildren().empty(); }

    UserDataEx& ex = *UserDataEx::shareInstance();
};

TEST_F(GuildStory, AMemberGivesBuysLearnsAndTakesOverFromAnAbsentLeader) {
    openGuild();
    applyTo("idle bamboo ");
    ASSERT_TRUE(player.sees("Gone for wine. Back soon."));
    EXPECT_FALSE(player.seesPartly("The leader finds you")) << "he is in already";
    EXPECT_FALSE(player.find("btnPublish"));

    tap({"OK", "btnRankList"});
    player.fillIn("unionNameSp", "Idle Bamboo ");
    tap({"searchBtn"});
    EXPECT_TRUE(player.sees("Drunken Liu"));
    EXPECT_FALSE(player.sees("Azure Summit"));

    tap({"BtnClose", "btnDonate", "btnDonateGold"});
    for (u32 given = 1; given <= GuildDonation::aDay; ++given) tap({"btnDonateSilver"});
    EXPECT_THAT(server.requests(Cmd::donateToGuild), SizeIs(GuildDonation::aDay));
    EXPECT_EQ(user.getGold(), 2000 - GuildDonation::gold);
    const u32 earned = ex.contribution;

    tap({"btnClose", "shopSpr", "btnBuy", "btnBuy"});
    EXPECT_THAT(server.requests(Cmd::buyMagicItem), SizeIs(1));
    const u32 afterBuying = ex.contribution;
    EXPECT_LT(afterBuying, earned);

    const auto might = server.role(user.userId).fightPoints();
    tap({"btnClose", "skillSpr", "btnActivate"});
    EXPECT_LT(ex.contribution, afterBuying);
    EXPECT_GT(server.role(user.userId).fightPoints(), might);

    tap({"btnClose", "lobbySpr", "Drunken Liu", "BtnAdd"});
    EXPECT_TRUE(player.sees(LocalLanguage::getLocalString("unionapplylist_3")));
    tap({"Impeach", "OK"});
    EXPECT_TRUE(player.sees("You lead the guild now."));
    tap({"OK"});
    player.fillIn("editNotice", "Sober at last");
    tap({"btnPublish", "OK"});

    const u32 contribution = ex.contribution;
    logInAgain();
    openGuild();
    EXPECT_EQ(ex.guildNotice, "Sober at last");
    EXPECT_EQ(ex.contribution, contribution);
    EXPECT_EQ(ex.donationsToday, GuildDonation::aDay);
    EXPECT_EQ(user.guildPost, GuildPost::leader);
}

TEST_F(GuildStory, AFounderAcceptsAppointsExpelsAndDismisses) {
    const std::string hostile = "$GOLD_ICON$%s%n";
    SecondPlayer other(server, addRichPlayer(hostile));
    openGuild();
    tap({"btnCreate"});
    player.fillIn("edit_box_user", "Idle Bamboo");
    tap({"btnFound"});
    EXPECT_EQ(user.guildId, 0u);
    if (player.find("OK")) tap({"OK"});
    player.fillIn("edit_box_user", "Cranes "); // as phones' keyboards write it
    tap({"btnFound"});
    ASSERT_EQ(user.guildName, "Cranes");

    other.ask(Cmd::applyToGuild, {.guild_id = user.guildId});
    tap({"btnJoin"});
    const std::string shownName = "＄GOLD_ICON＄%s%n";
    tapInRow(shownName, "Accept");
    EXPECT_EQ(other.next(Cmd::guildAnswered).name, "Cranes");
    tap({"Accept", "Refuse", "BtnClose", "btnLog"});
    EXPECT_TRUE(player.seesPartly(shownName));

    tap({"btnClose", "lobbySpr"});
    EXPECT_TRUE(player.seesPartly("3/"));
    tapInRow(shownName, "Appoint");
    tap({"OK"});
    EXPECT_EQ(server.role(other.userId).guild_post, GuildPost::viceLeader);
    tapInRow(shownName, "Expel");
    tap({"OK"});
    EXPECT_TRUE(player.seesPartly("2/"));
    EXPECT_EQ(server.role(other.userId).guild_id, 0u);

    tap({"BtnClose", "btnQuit", "OK"});
    EXPECT_EQ(user.guildId, 0u);
    EXPECT_TRUE(isInTheStreet());

    // Not on the same day again.
    openGuild();
    applyTo("River Lanterns");
    EXPECT_THAT(server.requests(Cmd::applyToGuild), SizeIs(1)); // the other's
}

TEST_F(GuildStory, WhoseGuildIsDismissedWhileHeShopsGetsOneBoxAndTheList) {
    SecondPlayer mei(server, addRichPlayer("Mei"));
    mei.ask(Cmd::createGuild, {.name = "Cranes"});
    openGuild();
    applyTo("Cranes");
    EXPECT_TRUE(player.sees("Applied"));
    EXPECT_TRUE(player.seesPartly("The leader finds you"));
    expectAgreement(server);
    mei.ask(Cmd::answerGuildApplicant, {.user_id = user.userId});
    settle();
    tap({"OK", "shopSpr"});

    server.script(Cmd::flushMagicStore, {.result = 1});
    tap({"btnRefresh"});
    if (player.find("OK")) tap({"OK"});
    tap({"btnRefresh"});
    EXPECT_EQ(user.getGold(), 2000 - guildShopRefreshGold);

    mei.ask(Cmd::dismissGuild);
    settle();
    EXPECT_TRUE(player.sees("Your guild has been disbanded."));
    tap({"OK"});
    EXPECT_FALSE(player.find("OK"));
    EXPECT_TRUE(player.find("btnCreate"));
    tap({"btnClose"});
    EXPECT_TRUE(isInTheStreet());
}

TEST_F(GuildStory, WhoIsLetInWhileHePlaysIsToldAtOnceUnlessHeIsOutAgainBeforeHeHasReadIt) {
    SecondPlayer mei(server, addRichPlayer("Mei"));
    mei.ask(Cmd::createGuild, {.name = "Cranes"});
    OnlineManager::sharedManager()->userApplyToJoinUnionByUnionId({.guild_id = mei.userId});
    settle();
    mei.ask(Cmd::answerGuildApplicant, {.user_id = user.userId});
    settle();
    EXPECT_TRUE(player.sees("Cranes has let you in. You are a member now."));

    mei.ask(Cmd::expelFromGuild, {.user_id = user.userId});
    settle();
    EXPECT_TRUE(player.sees("You are no longer in the guild."));
    tap({"OK"});
    EXPECT_FALSE(player.find("OK"));
}

TEST_F(GuildStory, WhatOthersDecideWhileHeIsAwayHeHearsOnceAtHisReturn) {
    constexpr i64 day = 24 * 3600;
    OnlineManager& online = *OnlineManager::sharedManager();
    SecondPlayer mei(server, addRichPlayer("Mei"));
    const u32 li = user.userId;
    const auto hearsThat = [&](const std::string& news, const std::function<void()>& isDecided) {
        SCOPED_TRACE(news);
        bool isAway = false;
        game.backToLoginLayer();
        EXPECT_TRUE(waitUnasked([&] {
            server.edit([&](Server::World& world) { isAway = !world.online.contains(li); });
            return isAway;
        }));
        isDecided();
        logInAgain();
        EXPECT_TRUE(player.sees(news));
        tap({"OK"});
        logInAgain();
        EXPECT_FALSE(player.find("OK"));
        expectAgreement(server);
    };

    online.userCreateUnionWithName("Cranes");
    settle();
    mei.ask(Cmd::applyToGuild, {.guild_id = user.guildId});
    online.userDealApplyRequestForOtherUser(mei.userId, false);
    settle();
    hearsThat("You were away for too long. Another leads Cranes now.", [&] {
        server.advanceTime(8 * day);
        mei.ask(Cmd::impeachGuildLeader);
    });

    online.userQuitUnion();
    settle();
    server.advanceTime(day);
    for (const auto& [refuse, news] : {std::pair(1u, "Cranes has declined your request to join."),
                                       std::pair(0u, "Cranes has let you in. You are a member now.")}) {
        online.userApplyToJoinUnionByUnionId({.guild_id = mei.userId});
        settle();
        hearsThat(news, [&, refuse = refuse] { mei.ask(Cmd::answerGuildApplicant, {li, refuse}); });
    }

    online.userQuitUnion();
    settle();
    server.advanceTime(day);
    online.userCreateUnionWithName("Herons");
    settle();
    hearsThat("Cranes has let you in. You are a member now.", [&] { // he has disbanded his own elsewhere
        server.edit([&](Server::World& world) {
            world.guilds.remove(li);
            Role& role = world.edit(*world.findRole(li));
            role.guild_id = mei.userId;
            role.guild_name = "Cranes";
            role.guild_post = GuildPost::member;
            role.guild_apply = world.now();
        });
    });
}

} // namespace
