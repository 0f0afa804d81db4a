// The phone's side calls in, and the channel's kit answers: each from a thread of its own.

#include "Global.h"
#include "LoginLayer/LoginController.h"
#include "LoginLayer/LoginSettings.h"
#include "LoginLayer/NativeEntries.h"
#include "Network/Messages/Payment.h"
#include "Network/Messages/Session.h"
#include "ResourcesManager/ActivityConf.h"
#include "ResourcesManager/GameData.h"
#include "Utility/LocalLanguage.h"
#include "engine/http.h"
#include "platform/PluginChannel.h"
#include "platform/SDKInterface.h"
#include "tests/support/FakeKit.h"
#include "tests/support/launched/LaunchedGame.h"

#include <future>

using LocalLanguage::getLocalString;

namespace {

// Checks calls that reach the game from threads other than its own. The helper runs a call on a
// fresh thread and blocks until it returns, so the test's thread never runs game code at the same
// moment. Requests made this way mostly show their effect only after the player is stepped, while
// questions get their answer directly. The fixture hands over the kit and the phone's data before
// the launch, and the last tests shut the game down and launch it again within one process.
template <class Call> auto fromThePhone(Call call) { return std::async(std::launch::async, call).get(); }

struct PhoneThreads : LaunchedGame {
    void SetUp() override {
        // Kit, token and path are all handed over before launch(), as the first test depends on
        // their surviving it.
        PluginChannel::getInstance()->setKit(&kit);
        fromThePhone([] {
            NativeEntries::setUserToken({.channelId = "phone", .imei = "secret-imei"});
            NativeEntries::setSdPath("/card/");
        });
        launch();
    }

    void startKit() {
        fromThePhone(NativeEntries::sdkInit);
        // The kit is started from the phone's thread, but the tests go on only after a step has
        // let the game take it in.
        player.step(0.1);
    }

    // Static, so that it outlives each fixture: the channel is a singleton and is given only its
    // address.
    static inline FakeKit kit;
    // A member, so it is already listening when SetUp() runs and the launch is captured too.
    const LogCapture log;
};

TEST_F(PhoneThreads, WhatCameBeforeTheLaunchIsKept) {
    EXPECT_EQ(OcProxy::Inst()->getChannelId(), "phone");
    // The phone passes only the folder; the name of the shared picture is added by the game.
    EXPECT_EQ(Global::_android_sd_path, "/card/pramo_share.png");
    enterTown();
    EXPECT_EQ(log.count("secret-imei"), 0);
}

TEST_F(PhoneThreads, TheKitsLoginLeadsToTheZones) {
    startKit();
    // Position 0 means that the kit's address begins with the test server's.
    EXPECT_EQ(kit.credentials.loginServerUrl.find(server.url()), 0u);
    // The login address arrives with a reply, so the kit's login must wait for it.
    ASSERT_TRUE(player.waitUntil([] { return !Global::_login_url.empty(); }));

    ASSERT_TRUE(SDKInterface::getInstance()->sdkLogin());
    kit.answer(UserActionListener::kLoginSuccess, "secret-token");
    ASSERT_TRUE(player.waitUntil([] { return SDKInterface::getInstance()->isLogined(); }));

    const std::vector<ZoneEntry>& zones = LoginController::sharedInstance()->getSverList();
    ASSERT_FALSE(zones.empty());
    EXPECT_EQ(log.count("secret-token"), 0);

    game.doLogout();
    player.step(0.1);
    EXPECT_FALSE(player.find("btn_login_with_id")) << "the kit asks for another account";
}

TEST_F(PhoneThreads, APaymentIsCheckedByTheServerWhoeverReportsIt) {
    startKit();
    enterTown();

    // Bill 7 is reported through the kit's listener and bill 8 through the native entry; both must
    // end in the same check.
    SDKInterface::getInstance()->pay("1", "Gold", "6", 7, "bill-7");
    kit.firstTill.answer(PayResultListener::kPaySuccess, kit.firstTill.products.at(0));
    fromThePhone([] { NativeEntries::onPayOK(8, "bill-8"); });
    EXPECT_THAT(server.requests(), testing::IsEmpty()) << "only the main thread sends";

    // One step sends both, in the order they were reported.
    player.step(0.2);
    const auto checks = server.requests(Cmd::checkBill);
    ASSERT_EQ(checks.size(), 2u);
    EXPECT_EQ(checks[0].bill_id, 7u);
    EXPECT_EQ(checks[1].bill_id, 8u);
}

TEST_F(PhoneThreads, ItsQuestionsAreAnsweredAtOnce) {
    ASSERT_TRUE(player.waitUntil([] { return Global::_begin_time != 0; }));
    // The phone's answers are kept up by the game's own frames, so each change in this test is
    // followed by a step before the question.
    player.step(0.1);
    EXPECT_EQ(fromThePhone(NativeEntries::getServerTime), Global::_begin_time);
    EXPECT_EQ(fromThePhone(NativeEntries::getWorldBossTime), "") << "our boss keeps no hours";
    server.edit([](Server::World&) { // while the server reads no table
        const_cast<ActivityConf_t*>(GameData::getActivityConf(1002))->start_end_time = {{1200, 1230},
                                                                                        {2000, 2030}};
    });
    player.step(0.1);
    // Only the starts are given, joined by a semicolon: 1200 to 1230 and 2000 to 2030 become
    // "1200;2000".
    EXPECT_EQ(fromThePhone(NativeEntries::getWorldBossTime), "1200;2000");

    enterTown();
    EXPECT_EQ(fromThePhone(NativeEntries::getUserZoneId), user.zoneId);
    // The next recovery is due in 300 seconds, or 5 minutes. The expected values fit five points
    // at a time, 20 minutes apart: 5 missing need one recovery, 7 need two (5 + 20 = 25) and 11
    // need three (5 + 40 = 45).
    for (const auto& [missing, minutes] : {std::pair{0, 0}, {5, 5}, {7, 25}, {11, 45}}) {
        user.setEnery(user.getMaxEnery() - missing);
        user.setEneryTime(300);
        player.step(0.1);
        EXPECT_EQ(fromThePhone(NativeEntries::getStaminaRecover), minutes) << missing;
    }
}

TEST_F(PhoneThreads, AChangeOfAccountsTakesASecond) {
    enterTown();
    // Set by hand, so that the last check can see it cleared.
    SDKInterface::getInstance()->setLoginState(true);
    fromThePhone(NativeEntries::changeAccount);
    // 0.9 and 0.2 seconds lie on either side of the full second: still in town after the first, at
    // the login after the second.
    player.step(0.9);
    EXPECT_EQ(game.getSceneType(), SceneType::town);
    player.step(0.2);
    EXPECT_EQ(game.getSceneType(), SceneType::login);
    EXPECT_EQ(user.loginRoleId, -1);
    EXPECT_FALSE(SDKInterface::getInstance()->isLogined()) << "the kit is to ask again";
}

TEST_F(PhoneThreads, TheBackKeyAsksBeforeTheGameEnds) {
    ASSERT_TRUE(player.waitUntil([] { return Global::_begin_time != 0; })); // the waiting mark takes taps
    fromThePhone(NativeEntries::gameExit);
    ASSERT_TRUE(player.wait(getLocalString("exit_info")));
    EXPECT_FALSE(Director::hasEnded());
    player.tap(getLocalString("txt_exit"));
    EXPECT_TRUE(Director::hasEnded());
}

TEST_F(PhoneThreads, ALoginThatTheServicePutOffDoesNotSkipTheNextStartsTitle) {
    server.addPlayer("Li");
    // A remembered account that counts as logged in lets the tap on the title send the login by
    // itself.
    LoginSettings::beginOwnAccount();
    LoginSettings::rememberAccount("Li", "secret");
    LoginSettings::setLoggedIn(true);
    ASSERT_TRUE(player.waitUntil([] { return !Global::_login_url.empty(); }));
    server.scriptAccount(201, {.body = R"({"result": 11900})"});
    player.tap("btn_Screen");
    // The put-off reply must have been taken in before the shutdown, or the next start would have
    // nothing to inherit.
    ASSERT_TRUE(player.waitUntil([] { return !Http::isUnderWay(); }));

    Http::shutDown();
    Director::shutDown();
    launch();
    player.step(1);
    // The tap returns the node it hit, so the title must still be there a second after the launch.
    EXPECT_EQ(player.tap("btn_Screen")->name, "btn_Screen");
}

// A phone keeps the process when the game is left, and starts it again on a new thread.
TEST_F(PhoneThreads, EachPlaysItsOwnLifeOfTheGameIntoTheTown) {
    server.addPlayer("Li");
    LoginSettings::beginOwnAccount();
    LoginSettings::rememberAccount("Li", "secret");
    LoginSettings::setLoggedIn(true);
    // An ASSERT in here leaves only this lambda, not the test. The given way of leaving runs last,
    // just before the phone ends the game.
    const auto playAndLeave = [&](const std::function<void()>& leave) {
        ASSERT_TRUE(player.waitUntil([] { return !Global::_login_url.empty(); }));
        player.step(0.1);
        player.tap("btn_Screen");
        ASSERT_TRUE(player.wait("BtnStart"));
        if (player.find("BtnOk")) player.tap("BtnOk");                 // the notice
        player.tap(player.find("BtnEnter") ? "BtnEnter" : "BtnStart"); // the first time he chooses a zone
        ASSERT_TRUE(player.waitUntil([&] { return game.getCommunityLayer(); }));
        EXPECT_EQ(user.nickname, "Li");
        player.step(1);

        leave();
        fromThePhone([] {
            // The main thread is blocked in fromThePhone, so no frame runs before the shutdown.
            // The posted end is left over and must not end the next life.
            postToMain(Director::end); // so says the channel, whose dialog covered the game
            NativeEntries::finish();
        });
        EXPECT_TRUE(Director::hasEnded());
        Http::shutDown();
        Director::shutDown();
    };
    // The finger is never lifted, so the first life ends in the middle of a touch that the second
    // must not inherit.
    playAndLeave([] { Touches::begin(7, {480, 320}); });
    const auto leaveDuringALogin = [&] {
        loseConnection();
        // Forgets the earlier login, so that the loop below waits for the one that this request
        // sets off.
        server.forgetRequests();
        Awaited::heldBack = true; // so that its reply still lies there at the next start
        OnlineManager::sharedManager()->getUserAttrToOnline();
        while (server.requests(Cmd::login).empty() || Awaited::any()) Director::frame(0);
        // Released again before the game is left, or the next life's replies would be held back
        // too.
        Awaited::heldBack = false;
    };
    const std::function<void()> ways[] = {leaveDuringALogin, Director::enterBackground, Director::pause};
    for (const auto& leave : ways)
        fromThePhone([&] {
            NativeEntries::finish(); // once more, for the life before: Java's activity goes after the game
            // This thread launches and plays the whole life, so it is the main one until the
            // shutdown; the phone's calls come from yet another.
            launch();
            playAndLeave(leave);
        });
}

} // namespace
