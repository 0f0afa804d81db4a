/*
 * Drives the game's side of a login against a server that the test plays by hand. Replies are
 * queued or sent, delivered, and then compared with the user's state, the requests that went out
 * and the notes that were heard. Connecting comes first, then the reply to the login, then the
 * extended one that leads into the town. The same path is followed through a lost connection, an
 * interrupted battle and a change of day.
 */
#include "Network/Messages/Session.h"
#include "ResourcesManager/GameData.h"
#include "TimerManager.h"
#include "Utility/CommonUtility.h"
#include "engine/clock.h"
#include "platform/OcProxy.h"
#include "tests/network/BareConnection.h"

using testing::ElementsAre;
using testing::IsEmpty;

class Session : public BareConnection {
protected:
    static constexpr u32 zone = 3, account = 900, roleUid = 70001;

    Session() {
        EXPECT_TRUE(GameData::loadAllConf());
        user.zoneId = zone;
        user.accountId = account;
        // Logs in by itself after connecting, but only with a role that is already known. In a
        // fresh test there is none, so the first login is left to the test. The hooks have to be
        // set before connect().
        hooks.connectOnlineSuccess = [this] {
            if (user.loginRoleId >= 1) online.userLoginToOnline(user.zoneId, user.loginRoleId, 0, "");
        };
        hooks.loginToOnlineSucc = [this] { ++townEntries; };
        connect();
    }

    // Queues both replies, the plain one first, and lets the game take them in. Tests change
    // player and extension beforehand, as the replies are made from them here.
    void logIn() {
        server.reply(Cmd::login, player);
        server.reply(Cmd::loginEx, extension);
        deliver();
    }

    cli_user_login_out player = {.user_id = roleUid, .nickname = "Mei", .role_id = 2, .map_id = 1};
    cli_user_login_ex_out extension;
    int townEntries = 0;
};

TEST_F(Session, TheLoginNamesTheAccountAndKeepsItsSecretsFromTheLog) {
    // The 32 hex digits stand for the bytes 0 to 15. Their mixed case checks that both kinds of
    // letter are read.
    user.sessionToken = "000102030405060708090a0B0c0D0e0F";
    OcProxy::Inst()->setUserToken(
        {.channelId = "store", .imei = "hidden", .mac = "hidden", .accessToken = "hidden"});
    online.setVersion(123);
    online.userLoginToOnline(zone, 0, 2, "Mei");

    const auto [head, body] = server.receive();
    EXPECT_EQ(head.user_id, account);
    // In a login the check word carries the version instead of a sum.
    EXPECT_EQ(head.check_word, 123);

    const u32 now = Clock::now();
    cli_user_login_in expected = {.login_time = now,
                                  .session = {now},
                                  .zone_id = zone,
                                  .role_type = 2,
                                  .nickname = "Mei",
                                  .channel_id = "store",
                                  .access_token = "hidden",
                                  .mac = "hidden",
                                  .imei = "hidden"};
    for (u8 byte = 0; byte < 16; ++byte) expected.session.token[byte] = byte;
    EXPECT_EQ(body, encoded(expected));
    EXPECT_EQ(log.count("Mei"), 1);
    // The nickname may appear in the log once, but none of the four device and account secrets
    // may.
    EXPECT_EQ(log.count("hidden"), 0);
}

TEST_F(Session, ALoginEndsInTheTownWithWhatThePlayerHas) {
    constexpr u32 weapon = 40001;
    // One line is saved for each store. Only the global one may come back, because the player's
    // reply names no guild.
    for (const char* store : {"Global", "Union"})
        CommonUtility::saveMessage(store, zone, roleUid, 4, {.UserID = 5, .Msg = "Hello"});
    player.gold = 120;
    player.silver = 3400;
    player.trained_hp = 50;
    // A skill and its level share one number: 2002003 is skill 2002 at level 3.
    player.skills = {2001001, 2002003};
    player.star_stones[1] = {{.star_key = 8, .item_id = 110005}};
    player.equipment = {{.key = 2001, .item_id = weapon, .strengthen_level = 4}};
    extension.tasks = {{.task_id = 1, .task_type = 1, .state = 1, .goal = 1}};
    extension.last_main_task = 700;
    // The progress of 7 lies beyond the goal of 5 and is expected to be cut down to 5.
    extension.wanted[0] = {.task_id = 9, .progress = 7, .goal = 5};
    extension.pair = {6, 2};
    extension.extension.double_exp_timer = 60;
    extension.extension.chaos_prize_state = 1;
    logIn();

    EXPECT_EQ(townEntries, 1);
    EXPECT_EQ(user.nickname, "Mei");
    EXPECT_EQ(user.getGold(), 120);
    EXPECT_EQ(user.getyxb(), 3400);
    EXPECT_EQ(user.getCurCommunityID(), 1);
    EXPECT_EQ(user.hero->trainAttribute.hp, 50);
    EXPECT_EQ(user.hero->getSKillLv(2002), 3);
    EXPECT_EQ(user.hero->starStones[1].item_id, 110005);
    EXPECT_EQ(user.hero->equipment.at(1), player.equipment[0]);
    EXPECT_EQ(user.globalMessages.at(4).Msg, "Hello");
    EXPECT_THAT(user.unionMessages, IsEmpty()); // he is in no guild
    EXPECT_EQ(user.ex->getCurTask(), 1);
    EXPECT_EQ(user.ex->lastMainTask, 0);
    EXPECT_EQ(user.ex->wantedTasks.at(9).progress, 5);
    EXPECT_EQ(user.ex->hammerCount, 2);
    EXPECT_EQ(user.ex->chaosPrize, 1);
    EXPECT_EQ(TimerManager::getInstance()->getDoubleExpTimer(), 60);

    // These requests follow the login in this order, now under the role's id and no longer the
    // account's. All but a keep-alive get a refusal, which must not stop the next keep-alive about
    // 30 seconds later.
    for (const u16 command : {659, 505, 501, 955}) {
        const cli_proto_head_t head = server.receive().head;
        EXPECT_EQ(head.cmd, command);
        EXPECT_EQ(head.user_id, roleUid);
        if (command != Cmd::keepAlive) server.send(command, {}, 1);
    }
    deliver();
    Stage::seconds(30.1);
    server.receive(Cmd::keepAlive);
}

TEST_F(Session, ANewRoleIsLoggedInAgainAfterALostConnection) {
    online.userLoginToOnline(zone, 0, 2, "Mei");
    logIn();
    server.hangUp();
    waitFor(ConnectStatus::lost);

    // No role was known at the first login. Asking for the attributes opens the connection again,
    // and the hook then logs in with the id that the first reply brought.
    online.getUserAttrToOnline();
    accept();
    EXPECT_EQ(server.expect(Cmd::login).role_id, roleUid);
}

TEST_F(Session, AnInterruptedBattleGoesOnInPlaceOfEnteringTheTown) {
    const Ref<Heard> heard = Heard::of({"BATTLERECONNECT_NOTE"});
    hooks.battle = [] { return BattleStatus{.disconnected = true}; };
    logIn();
    EXPECT_EQ(heard->take().size(), 1);
    EXPECT_EQ(townEntries, 0);

    // Once the result has arrived there is nothing left to go on with, so the same login leads to
    // the town and sends no note.
    hooks.battle = [] { return BattleStatus{.resultReceived = true, .disconnected = true}; };
    logIn();
    EXPECT_THAT(heard->take(), IsEmpty());
    EXPECT_EQ(townEntries, 1);
}

TEST_F(Session, ANewDayIsFetchedOnceAndLeavesThePlayerWhereHeIs) {
    const u32 midnight = Clock::midnight(), before = midnight - 60;
    extension.today = before;
    logIn();
    const Ref<Heard> heard = Heard::of({"RENEW_NOTE", "KEEP_ALIVE_NOTE"});
    const auto beats = [&](u32 time) {
        server.reply(Cmd::keepAlive, {time});
        deliver();
    };
    // The first beat still belongs to the old day and the second to the new one, so one request
    // for the extended login must result.
    beats(before + 30);
    beats(midnight + 5000); // he has slept past it
    EXPECT_THAT(heard->take(), ElementsAre("KEEP_ALIVE_NOTE", "KEEP_ALIVE_NOTE"));
    user.ex->unreadFriendMessages = 3;
    server.expect(Cmd::loginEx);

    server.reply(Cmd::loginEx, {.today = midnight + 5000, .last_login_date = 20260602});
    deliver();
    // Another beat on the new day brings no second renewal, since the reply has moved the
    // remembered day forward.
    beats(midnight + 5030);
    EXPECT_THAT(heard->take(), ElementsAre("RENEW_NOTE", "KEEP_ALIVE_NOTE"));
    EXPECT_EQ(user.ex->lastLoginDate, 20260602);
    EXPECT_EQ(user.ex->unreadFriendMessages, 3) << "of lines that have reached him the server knows nothing";
    EXPECT_EQ(townEntries, 1);
}

TEST_F(Session, GoldThatTheServerNoLongerCountsWasSpent) {
    user.setGold(100);
    server.reply(Cmd::getAttributes, {.silver = 5, .gold = 70, .energy = 9});
    deliver();
    // The fall from 100 to 70 is booked as 30 spent.
    EXPECT_EQ(user.getGold(), 70);
    EXPECT_EQ(user.getCostGold(), 30);
    EXPECT_EQ(user.getEnery(), 9);

    // This amount does not fit into a signed 32-bit number. A rise is no spending, so the 30
    // stays.
    server.reply(Cmd::getAttributes, {.gold = 3'000'000'000});
    deliver();
    EXPECT_EQ(user.getGold(), 3'000'000'000);
    EXPECT_EQ(user.getCostGold(), 30);
}
