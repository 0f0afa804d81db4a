/*
 * Checks how the platform layer carries calls between the game, the Java host, a plug-in kit and
 * the analytics sink. The Platform fixture replaces the hooks into the game with functions that
 * note their effect in done, and ChannelThreads adds a FakeKit whose answers the tests give by
 * hand. What the kit answers is posted and reaches the game when afterFrame runs the posted work;
 * looking at done before that shows what happened immediately. The order of the noted texts is
 * part of what is checked.
 */
#include "Global.h"
#include "engine/director.h"
#include "engine/main_thread.h"
#include "engine/node.h"
#include "engine/settings.h"
#include "platform/CredentialStore.h"
#include "platform/DesktopHost.h"
#include "platform/OcProxy.h"
#include "platform/PlatformHooks.h"
#include "platform/PluginChannel.h"
#include "platform/SDKInterface.h"
#include "platform/TDInterface.h"
#include "platform/ThirdPlatform.h"
#include "tests/support/FakeKit.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using Texts = std::vector<std::string>;

namespace {

// Notes what the platform does to the game.
struct Platform : testing::Test {
    // The hooks capture this fixture and append to done, so its contents show both which hooks ran
    // and in what order.
    Platform() {
        const auto noting = [this](const char* what) { return [=, this] { done.push_back(what); }; };
        PlatformHooks& hooks = platformHooks();
        hooks.showWaiting = noting("wait");
        hooks.removeWaiting = noting("end waiting");
        hooks.doLogout = noting("logout");
        hooks.returnToLogin = noting("to login");
        hooks.endGame = noting("end");
        hooks.showTip = [this](const std::string& text) { done.push_back(text); };
        hooks.loginWithToken = [this](const std::string& token) { done.push_back("login " + token); };
        hooks.checkBill = [this](int id, const std::string& number) {
            done.push_back("check " + std::to_string(id) + " " + number);
        };
        // The balance of 4,000,000,000 exceeds a signed 32-bit integer and has to reach the kit's
        // product unharmed.
        hooks.role = [] { return RoleSummary{7, "Lin", 12, 3, 4'000'000'000, 1700, 5, "East"}; };
    }

    // Runs what has been posted, then takes the notes and leaves done empty, so the next call
    // reports only newer effects.
    Texts afterFrame() {
        runPostedWork();
        return std::exchange(done, {});
    }

    Texts done;
    SDKInterface* const sdk = SDKInterface::getInstance();
    OcProxy* const proxy = OcProxy::Inst();
};

struct ChannelThreads : Platform {
    // The credentials hook and the kit have to be in place before init, which loads the kit with
    // them. The game hooks are already set by then, because the base class is constructed first.
    ChannelThreads() {
        platformHooks().kitCredentials = [] { return KitCredentials{.appKey = "key"}; };
        PluginChannel::getInstance()->setKit(&kit);
        sdk->init();
    }

    FakeKit kit;
};

} // namespace

TEST_F(Platform, JavaIsCalledByNameAndSignature) {
    proxy->setUserGameInfo(7, "Lin", "East", 12, 3, 50, "");
    // A value of 2 to the power of 40 needs the J, a 64-bit long, at the end of the expected
    // signature.
    proxy->sendPlayerInfo(7, "Lin", 12, 5, "East", 3, 1LL << 40);
    // An empty address reaches Java as null, while the empty last text of setUserGameInfo above is
    // passed on as "".
    proxy->nativeOpenBulletin("", 1, 2, 3, 4);
    ThirdPlatform::getInstance()->onMemError();
    proxy->exitApp();
    EXPECT_EQ(ThirdPlatform::getAppVersion(), "1.0.0");

    const JavaValue null;
    EXPECT_THAT(
        DesktopHost::getInstance()->calls,
        ElementsAre(JavaCall{"setUserGameInfo",
                             "(ILjava/lang/String;Ljava/lang/String;IIILjava/lang/String;)V",
                             {7, "Lin", "East", 12, 3, 50, ""}},
                    JavaCall{"sendPlayerInfo",
                             "(ILjava/lang/String;IILjava/lang/String;IJ)V",
                             {7, "Lin", 12, 5, "East", 3, std::int64_t{1} << 40}},
                    JavaCall{"onOpenBulletin", "(Ljava/lang/String;FFFF)V", {null, 1.f, 2.f, 3.f, 4.f}},
                    JavaCall{"onNativeCommand", "(ILjava/lang/String;)I", {200, null}},
                    JavaCall{"exitApp", "(Z)V", {false}},
                    JavaCall{"onGetAppVersion", "()Ljava/lang/String;"}));
    // Both notes are there without a call of afterFrame, so the game is ended directly and not
    // through posted work.
    EXPECT_THAT(done, ElementsAre("end", "end"));
}

TEST_F(Platform, MissingJavaMethodsAnswerNothing) {
    struct : JavaHost {
        // An empty optional says that the method does not exist. The proxy turns it into an empty
        // text or 0, so callers need no check of their own.
        std::optional<JavaValue> call(const JavaCall&) override { return std::nullopt; }
    } bare;
    proxy->setHost(&bare);
    EXPECT_EQ(proxy->getAppName(), "");
    EXPECT_EQ(proxy->notifyToJava(1, "text"), 0);
}

TEST_F(Platform, WhatThePhoneHandsInOutlastsLaunchAndStaysOutOfTheLog) {
    const LogCapture log;
    proxy->setUserToken({"phone", "secret imei", "secret mac", "secret id", "secret token"});
    proxy->addServerInfo({.name = "first", .zoneId = "3"});
    proxy->addServerInfo({.name = "second", .zoneId = "3"});
    // Starting the game must not reset what the phone handed in before. Only after an empty token
    // is set does the channel fall back to "1000".
    Global::initGlobalParams(1136, 640);

    EXPECT_EQ(proxy->getChannelId(), "phone");
    // Two servers share zone 3 and the one added first is found; an unknown zone gives null.
    EXPECT_EQ(proxy->getKServerInfoByZoneId("3")->name, "first");
    EXPECT_EQ(proxy->getKServerInfoByZoneId("4"), nullptr);
    EXPECT_EQ(log.count("secret"), 0);

    proxy->setUserToken({});
    Global::initGlobalParams(1136, 640);
    EXPECT_EQ(proxy->getChannelId(), "1000");
    EXPECT_EQ(Global::_role_right_clip_pos_x, 1056);
    EXPECT_EQ(Global::_str_chinese_numerral[0], "0"); // no texts are loaded
}

TEST_F(Platform, TheDesktopLeavesAccountsToTheGameAndPaysAtOnce) {
    sdk->init();
    // False tells the game that no kit takes over and that it has to handle the step itself.
    EXPECT_FALSE(sdk->sdkLogin());
    EXPECT_FALSE(sdk->sdkLogout());
    EXPECT_FALSE(sdk->sdkExit());
    sdk->pay("1", "60 gold", "6", 9, "B9");
    EXPECT_THAT(afterFrame(), ElementsAre("check 9 B9"));
}

TEST_F(Platform, ALoginFromJavaNeedsTheAccountService) {
    ThirdPlatform* platform = ThirdPlatform::getInstance();
    // The account service is not known yet, so this token is dropped and is not used later either.
    // Message 1 ends the waiting in every case, but logs in only with a token and a known service.
    // Message 2 has no effect.
    platform->handleJavaMsg(1, "early");
    platformHooks().knowsAccountService = [] { return true; };
    platform->handleJavaMsg(1, std::nullopt);
    platform->handleJavaMsg(1, "token");
    platform->handleJavaMsg(2, "token");
    platform->handleJavaMsg(3, std::nullopt);
    EXPECT_THAT(done, ElementsAre("end waiting", "end waiting", "end waiting", "login token", "to login"));
}

TEST_F(Platform, TheBulletinOpensOnceInTheMiddleOfTheScreen) {
    platformHooks().createBulletin = [] {
        Node* panel = Node::create();
        panel->setContentSize({400, 200});
        return panel;
    };
    platformHooks().loadBulletin = [&](Node*, const std::string& url, bool) { done.push_back(url); };
    const Ref<Node> parent = Node::create();
    // The parent is moved away from the origin, so the panel is centred only if its position is
    // worked out in screen coordinates.
    parent->position = {100, 50};

    Node* bulletin = ThirdPlatform::getInstance()->onShowBulletin(parent, "news", false);
    EXPECT_EQ(bulletin->getWorldBox().centre(), Director::designSize().centre());
    // With a bulletin already open, the same node comes back and "other" is not loaded, but the
    // waiting sign is still removed.
    EXPECT_EQ(ThirdPlatform::getInstance()->onShowBulletin(parent, "other", false), bulletin);
    EXPECT_THAT(done, ElementsAre("end waiting", "news", "end waiting"));
}

TEST_F(Platform, AGuestReadsNameAndPassword) {
    Settings::setText("UserName", "guest77");
    CredentialStore::getInstance()->set(CredentialStore::passwordName, "hunter");
    platformHooks().showUntilTouched = [&](Node* picture) {
        // The last child of the picture holds the text lines. Labels appear as their keys because
        // no texts are loaded, with the stored name and password between them.
        for (Node* line : picture->getChildren().back()->getChildren()) done.push_back(line->shownText());
    };
    proxy->saveAccoutAndPwdPhoto();
    EXPECT_THAT(done,
                ElementsAre("guest_account_name",
                            "guest77",
                            "guest_account_password",
                            "hunter",
                            "guest_account_advice",
                            "guest_account_go_on"));
}

TEST_F(Platform, AnalyticsAboutAnAccountWaitForOne) {
    struct : AnalyticsSink {
        void report(const AnalyticsEvent& event) override { events.push_back(event); }
        std::vector<AnalyticsEvent> events;
    } sink;
    TDInterface* analytics = TDInterface::getInstance();
    analytics->onBegin("before there is a sink");
    analytics->setSink(&sink);
    // No account is set yet, so this level is dropped and not sent later. After setAccount, the
    // level event carries the account "7" with it. The event before there was a sink is lost as
    // well.
    analytics->setLevel(1);
    analytics->setAccount("7");
    analytics->setLevel(2);
    EXPECT_THAT(sink.events,
                ElementsAre(AnalyticsEvent{"setAccount", {"7"}}, AnalyticsEvent{"setLevel", {"7", 2}}));
}

TEST_F(ChannelThreads, ALoginReachesTheGameOnTheMainThreadAndNotTheLog) {
    const LogCapture log;
    EXPECT_EQ(kit.credentials.appKey, "key");
    EXPECT_EQ(proxy->getChannelId(), "AnySdk@42");
    kit.answer(0);
    EXPECT_TRUE(PluginChannel::getInstance()->isInitialised());

    EXPECT_TRUE(sdk->sdkLogin());
    kit.answer(2, "secret");
    // The waiting sign appears at once, during sdkLogin. The kit's answer is only posted, so the
    // token has not reached the game yet.
    EXPECT_THAT(done, ElementsAre("wait"));
    EXPECT_THAT(afterFrame(), ElementsAre("wait", "sdk_login_success", "login secret", "end waiting"));
    EXPECT_EQ(sdk->getToken(), "secret");
    EXPECT_EQ(log.count("secret"), 0);

    sdk->setLoginState(true);
    // When already logged in, sdkLogin still reports success but does not ask the kit again:
    // "login" appears once in its calls.
    EXPECT_TRUE(sdk->sdkLogin());
    EXPECT_THAT(kit.calls, ElementsAre("login", "showToolBar"));
}

TEST_F(ChannelThreads, EachAnswerHasItsEffect) {
    const struct {
        std::vector<int> codes;
        Texts effects;
        bool staysLoggedIn;
    } cases[] = {
        {{1, 12}, {"end"}, true},
        {{3, 4, 5, 6}, {"end waiting", "sdk_login_failure"}, false},
        {{7, 15, 16}, {"logout"}, false},
        {{8}, {"end waiting"}, false},
        {{9, 99, -1}, {}, true},
    };
    for (const auto& [codes, effects, staysLoggedIn] : cases) {
        for (int code : codes) {
            // The state is set anew before each code, so that a code which ends the login is seen
            // to do so and does not depend on the one before.
            sdk->setLoginState(true);
            kit.answer(code);
            EXPECT_EQ(afterFrame(), effects) << code;
            EXPECT_EQ(sdk->isLogined(), staysLoggedIn) << code;
        }
    }
}

TEST_F(ChannelThreads, SwitchingAccountsLogsInAgainOnce) {
    // Without a login there is nothing to leave, so the kit is not called.
    sdk->changeAccount();
    EXPECT_THAT(kit.calls, IsEmpty());

    sdk->setLoginState(true);
    sdk->changeAccount();
    // The first logout answer completes the switch and starts the new login, which shows the
    // waiting sign. The second finds no switch pending and is an ordinary logout.
    kit.answer(7);
    kit.answer(7);
    EXPECT_THAT(afterFrame(), ElementsAre("logout", "wait", "logout"));
    EXPECT_THAT(kit.calls, ElementsAre("logout", "login"));
}

TEST_F(ChannelThreads, TheExitDialogOpensOnceAFrame) {
    EXPECT_TRUE(sdk->sdkExit());
    // The second request within the same frame reports success but does not reach the kit; after a
    // frame, the dialog can be opened again.
    EXPECT_TRUE(sdk->sdkExit());
    afterFrame();
    EXPECT_TRUE(sdk->sdkExit());
    // When the kit lacks a function, the answer is false and the game has to act itself. These
    // attempts add nothing to the kit's calls.
    kit.unsupported = {"exit", "logout"};
    EXPECT_FALSE(sdk->sdkExit());
    EXPECT_FALSE(sdk->sdkLogout());
    EXPECT_THAT(kit.calls, ElementsAre("exit", "exit"));
}

TEST_F(ChannelThreads, OnlyAKnownBillThatWasPaidIsChecked) {
    // Channel "388" leads to the second till, and a channel that no till goes by falls back to the
    // first.
    sdk->payChannel = "388";
    sdk->pay("1", "60 gold", "6", 9, "B9");
    sdk->payChannel = "unknown";
    sdk->pay("2", "300 gold", "30", 10, "B10");
    ASSERT_EQ(kit.firstTill.products.size(), 1u);
    const KitFields product{{"Product_Id", "1"},
                            {"Product_Name", "60 gold"},
                            {"Product_Price", "6"},
                            {"Product_Count", "1"},
                            {"Role_Id", "7"},
                            {"Role_Name", "Lin"},
                            {"Role_Grade", "12"},
                            {"Role_Balance", "4000000000"},
                            {"Server_Id", "5"},
                            {"Server_Name", "East"},
                            {"EXT", "B9"}};
    EXPECT_THAT(kit.secondTill.products, ElementsAre(product));

    // Code 2 means that this bill was not paid. The next two report success, but for a bill never
    // started here and for no bill at all, so they are ignored.
    kit.firstTill.answer(2, kit.firstTill.products[0]);
    kit.firstTill.answer(0, {{"EXT", "B11"}});
    kit.firstTill.answer(0, {});
    kit.secondTill.answer(0, product);
    EXPECT_THAT(done, IsEmpty());
    // The 9 is not among the product's fields. It is found again through the bill number B9, which
    // pay had noted together with it.
    EXPECT_THAT(afterFrame(), ElementsAre("check 9 B9"));
}

TEST_F(ChannelThreads, AnAnswerThatOutlivesTheChannelIsDropped) {
    kit.answer(12);
    // The answer is posted before the purge and runs after it. Code 12 would otherwise end the
    // game, so the posted work has to notice that its channel is gone.
    SDKInterface::purge();
    EXPECT_THAT(afterFrame(), IsEmpty());
    EXPECT_THAT(kit.calls, ElementsAre("destroy"));
    EXPECT_FALSE(kit.loaded);
}
