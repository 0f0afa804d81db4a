// The account service's protocol and the panels in front of it, against the local server, which checks every
// proof.

#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/CCBRegistLayer.h"
#include "LoginLayer/LoginController.h"
#include "LoginLayer/LoginSettings.h"
#include "LoginLayer/NativeEntries.h"
#include "LoginLayer/QzHttpLogin.h"
#include "Network/Messages/Session.h"
#include "Utility/LocalLanguage.h"
#include "engine/device.h"
#include "engine/files.h"
#include "localserver/World.h"
#include "platform/OcProxy.h"
#include "platform/SealedCredentials.h"
#include "tests/support/launched/LaunchedGame.h"

#include <filesystem>

using LocalLanguage::getLocalString;
using testing::IsEmpty;
using testing::MatchesRegex;
using testing::SizeIs;

namespace {

struct Account : LaunchedGame {
    void SetUp() override {
        launch();
        ASSERT_TRUE(player.waitUntil([] { return !Global::_login_url.empty(); }));
        server.forgetRequests();
    }

    std::vector<Server::HttpRequest> sent(int command) {
        auto requests = server.httpRequests();
        std::erase_if(requests, [&](const auto& request) { return request.number("cmdid") != command; });
        return requests;
    }

    static std::string keysOf(const Server::HttpRequest& request) {
        std::string keys;
        for (const auto& [key, value] : request.fields) keys += key + " ";
        return keys.substr(keys.find(request.field("cmdid") == "202" ? "zone_id" : "cmdid"));
    }

    void logInAs(const std::string& name, const std::string& password) {
        player.tap("btn_Screen");
        player.fillIn("edit_box_user", name);
        player.fillIn("edit_box_pwd", password);
        player.tap("BtnBegin");
    }

    LoginController& controller = *LoginController::sharedInstance();
};

TEST_F(Account, RepeatsWhatTheServiceAsksForAndThenLogsInToTheGame) {
    const Server::Credentials me = server.addPlayer("Li");
    for (const int command : {201, 202, 202})
        server.scriptAccount(command, {.body = R"({"result": "11900"})"});

    logInAs("Li", "secret");
    ASSERT_TRUE(player.waitUntil([&] { return !controller.getSverList().empty(); }));
    player.tap(player.find("BtnEnter") ? "BtnEnter" : "BtnStart");
    ASSERT_TRUE(player.waitUntil([&] { return game.getCommunityLayer(); }));

    ASSERT_THAT(sent(201), SizeIs(2));
    EXPECT_EQ(keysOf(sent(201)[0]), "cmdid username passwd time ver ");
    EXPECT_EQ(keysOf(sent(201)[1]), "cmdid username retry passwd time ver ");
    ASSERT_THAT(sent(202), SizeIs(3));
    EXPECT_EQ(keysOf(sent(202)[2]), "zone_id cmdid user_id retry session time ver mytoken ");
    EXPECT_EQ(sent(202)[2].field("retry"), "true");

    ASSERT_THAT(server.requests(Cmd::login), SizeIs(1));
    EXPECT_EQ(server.requests(Cmd::login)[0].role_id, me.userId);
    EXPECT_EQ(user.nickname, "Li");
    EXPECT_THAT(controller.getSverList(), IsEmpty()) << "the login is over";
}

TEST_F(Account, SendsFourTimesAndTellsOnceWhenTheServiceIsDown) {
    server.scriptAccount(201, {.status = 503, .repeats = true});
    logInAs("a&cmdid=200 b", "secret");
    ASSERT_TRUE(player.wait(getLocalString("network_error")));

    EXPECT_EQ(std::ranges::count(player.texts(), getLocalString("network_error")), 1);
    player.step(5);
    ASSERT_THAT(sent(201), SizeIs(4));
    EXPECT_EQ(sent(201)[3].field("username"), "a&cmdid=200 b");
    EXPECT_EQ(player.tap("BtnClose")->name, "BtnClose") << "the waiting mark is gone";
}

TEST_F(Account, ReadsWhateverTheServiceAnswers) {
    const struct {
        std::string body;
        int code;
        std::string updateUrl;
    } cases[] = {
        {"{}", 0},
        {R"(({"result": 0}))", 0},
        {"ok", 10007},
        {"<html></html>", 10007},
        {R"({"result": 1103, "updateurl": "file:///etc/passwd"})", 1103},
        {R"({"result": 10088, "updateurl": "https://example.com/new"})", 10088, "https://example.com/new"},
    };
    for (const auto& [body, code, updateUrl] : cases) {
        EXPECT_EQ(QzHttpBridge::getInstance()->parseRequest({.success = true, .bytes = body}).code, code)
            << body;
        EXPECT_EQ(Global::_update_url, updateUrl) << body;
    }
}

TEST_F(Account, FindsTheLastZoneInAListThatPromisesTooMuch) {
    OcProxy::Inst()->addServerInfo({.name = "Seoul", .zoneId = "8", .zoneState = "1"});
    const struct {
        std::string last;
        int state, expected;
        const char* button;
    } cases[] = {
        {"", 3, -1, "BtnEnter"},
        {R"("last_zone_id": 8,)", 3, 8, "BtnStart"},
        {R"("last_zone_id": 99,)", 3, 9, "BtnStart"},
        {R"("last_zone_id": 99,)", 0, 1, "BtnStart"},
        {R"("user_id": 5,)", 3, -1, "BtnEnter"}, // somebody else
    };
    for (const auto& [last, state, expected, button] : cases) {
        const char* const body = R"({%1$s "Count": 2000000000, "zone_id_0": 7, "zone_state_0": %2$d,
                                     "zone_id_1": "8", "zone_id_2": 9, "zone_state_2": %2$d, "zone_id_4": 11})";
        server.scriptAccount(205, {.body = formatText(body, last, state)});
        controller.setSverList({});
        QzHttpLogin::getInstance()->loginSDK("token");
        ASSERT_TRUE(player.waitUntil([&] { return !controller.getSverList().empty(); }));

        ASSERT_THAT(controller.getSverList(), SizeIs(3));
        EXPECT_EQ(controller.getLastedSver(), expected) << last;
        EXPECT_TRUE(player.find(button)) << last;
    }
    EXPECT_EQ(controller.getSverList()[1].name, "Seoul");
    EXPECT_EQ(controller.getSverList()[1].state, ZoneEntry::busy);
}

TEST_F(Account, ATokenThatHasExpiredLeadsToTheTitle) {
    server.addPlayer("Li");
    Global::_bulletin_url.clear(); // or it would cover the second
    const std::tuple<const char*, int, const char*> cases[] = {
        {"BtnEnter", 1033, "invalid_token"},
        {"BtnStart", 10005, "session_overdate"}, // by now he has a last zone
    };
    for (const auto& [button, code, said] : cases) {
        logInAs("Li", "secret");
        ASSERT_TRUE(player.wait(button));
        server.scriptAccount(202, {.body = formatText(R"({"result": %d})", code)});
        player.tap(button);
        ASSERT_TRUE(player.wait(getLocalString(said)));
        player.step(0.1);
        EXPECT_FALSE(player.find(button));
        LoginSettings::setLoggedIn(false); // so that the next tap asks
    }
}

TEST_F(Account, ADeviceLogsInAgainByItself) {
    const LogCapture log;
    LoginSettings::rememberAccount("somebody", "secret");
    LoginSettings::setLoggedIn(true);
    player.tap("btn_Screen");
    ASSERT_TRUE(player.wait("BtnEnter"));

    EXPECT_THAT(sent(201), IsEmpty());
    EXPECT_EQ(sent(205).at(0).field("username"), Device::description());
    EXPECT_EQ(log.count(Device::description()), 0);
}

TEST_F(Account, APasswordThatIsNotKeptIsAskedFor) {
    server.addAccount("wanderer", "secret");
    LoginSettings::beginOwnAccount();
    LoginSettings::rememberAccount("wanderer", "");
    LoginSettings::setLoggedIn(true);
    logInAs("wanderer", "secret");
    EXPECT_TRUE(player.wait("BtnEnter"));
}

TEST_F(Account, AGuestIsShownAnAccountThatWorks) {
    player.tap("btn_Screen");
    player.tap("BtnBegin2");
    player.tap(getLocalString("word_cancel"));
    player.step(0.5);
    EXPECT_THAT(server.httpRequests(), IsEmpty());

    player.tap("BtnBegin2");
    player.tap(getLocalString("word_ok"));
    ASSERT_TRUE(player.wait("BtnEnter"));
    EXPECT_EQ(keysOf(sent(200).at(0)), "cmdid username passwd email time ver ");
    EXPECT_THAT(LoginSettings::userName(), MatchesRegex("[a-z0-9]{8}[0-9]"));
    EXPECT_THAT(LoginSettings::password(), MatchesRegex("[0-9]{6}"));
    NativeEntries::gameExit();
    ASSERT_TRUE(player.wait(getLocalString("exit_info")));
    player.tap(getLocalString("word_cancel"));
    EXPECT_TRUE(player.sees(LoginSettings::password())) << "it is shown only once";

    player.tap(Point{480, 52});
    EXPECT_FALSE(player.sees(LoginSettings::password()));
    EXPECT_THAT(sent(202), IsEmpty()) << "that tap was the picture's";

    player.tap("BtnBack");
    player.tap("btn_Screen");
    EXPECT_TRUE(player.wait("BtnEnter"));
    EXPECT_THAT(sent(201), SizeIs(1));
}

TEST_F(Account, AWrongTryLeavesTheRememberedAccountAlone) {
    server.addAccount("taken_name", "their-secret");
    LoginSettings::rememberAccount("guest1", "123456");
    const auto remembered = [] { return LoginSettings::userName() + " " + LoginSettings::password(); };

    logInAs("taken_name", "a-guess");
    player.step(2);
    player.tap("BtnRegister");
    player.fillIn("BoxName", "taken_name");
    for (const char* box : {"BoxPassword", "BoxAgain"}) player.fillIn(box, "their-secret"); // by chance
    player.tap("BtnRegist");
    EXPECT_TRUE(player.wait(getLocalString("user_registed")));
    EXPECT_THAT(sent(200), SizeIs(1));
    EXPECT_EQ(remembered(), "guest1 123456");

    player.tap("BtnBack");
    logInAs("taken_name", "their-secret");
    ASSERT_TRUE(player.wait("BtnEnter"));
    EXPECT_EQ(remembered(), "taken_name their-secret");
}

TEST_F(Account, ANameThatMayBeHisSinceAnAnswerThatSaidNothingIsHis) {
    server.addAccount("wanderer", "secret");
    server.scriptAccount(200, {.body = "<html>"});
    server.scriptAccount(200, {.body = R"({"result": 11900})"});
    player.tap("btn_Screen");
    player.tap("BtnRegister");
    player.fillIn("BoxName", "wanderer");
    for (const char* box : {"BoxPassword", "BoxAgain"}) player.fillIn(box, "secret");
    player.tap("BtnRegist");
    player.step(2);
    player.tap("BtnRegist");
    EXPECT_TRUE(player.wait("BtnEnter"));
}

TEST_F(Account, ThePlayerCanAlwaysReachAnotherAccount) {
    server.addAccount("wanderer", "new-secret");
    LoginSettings::beginOwnAccount();
    LoginSettings::rememberAccount("wanderer", "old-secret");
    LoginSettings::setLoggedIn(true);
    EXPECT_FALSE(player.find("btn_login_with_id"));
    player.tap("btn_Screen");
    ASSERT_TRUE(player.wait("btn_login_with_id"));

    player.tap("btn_login_with_id");
    player.fillIn("edit_box_pwd", "new-secret");
    player.tap("BtnBegin");
    ASSERT_TRUE(player.wait("BtnEnter"));
    player.tap("BtnBack"); // to the start panel
    player.tap("BtnBack"); // to a new title screen, above the first
    player.tap("btn_login_with_id");
    EXPECT_TRUE(player.sees("wanderer"));
    EXPECT_EQ(player.find("BtnBegin2")->getParent()->getParent()->getParent(), controller.getCurrentLayer());

    player.tap("BtnClose");
    player.tap("btn_Screen");
    EXPECT_TRUE(player.wait("BtnStart")) << "a plain tap still logs the remembered account in";
    EXPECT_THAT(sent(201), SizeIs(3));

    game.doLogout();
    player.step(0.1);
    EXPECT_TRUE(player.find("btn_login_with_id"));
}

struct Configuration : LaunchedGame {
    void SetUp() override {}
};

TEST_F(Configuration, ThatCannotBeReadIsAskedForAgain) {
    for (const char* body : {"<html>",
                             R"({"success": false, "time": 5})",
                             R"({"success": true})",
                             R"({"success": true, "time": 5, "login_url": {"cnt": 0}})"}) // maintenance
        server.script("/index.php", {.body = body});
    launch();
    ASSERT_TRUE(player.wait(getLocalString("net_fail_retry")));
    EXPECT_THAT(server.httpRequests(), SizeIs(4));

    player.tap(getLocalString("word_ok"));
    ASSERT_TRUE(player.waitUntil([] { return !Global::_login_url.empty(); }));
    game.enterLoginLayer(true);
    player.step(1);
    EXPECT_THAT(server.httpRequests(), SizeIs(5)) << "once it has come, it is not fetched again";
}

TEST_F(Configuration, ThatDoesNotComeKeepsNobodyFromQuitting) {
    server.script("/index.php", {.hangsUp = true, .repeats = true});
    launch();
    const std::string& question = getLocalString("exit_info");
    const auto askedByEscape = [&] {
        player.strike(SDL_SCANCODE_ESCAPE);
        Stage::frames(3);
        return player.sees(question);
    };
    ASSERT_TRUE(QzTopLayer::getInstance()->getChildByTag(QzTopLayer::waitingTag));
    EXPECT_TRUE(askedByEscape());
    player.tap(getLocalString("word_cancel"));
    EXPECT_FALSE(player.sees(question));

    ASSERT_TRUE(player.wait(getLocalString("net_fail_retry")));
    const std::size_t asked = server.httpRequests().size();
    EXPECT_TRUE(askedByEscape());
    player.strike(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(player.sees(getLocalString("net_fail_retry")));
    EXPECT_THAT(server.httpRequests(), SizeIs(asked)) << "only its button tries again";
    EXPECT_TRUE(askedByEscape());
    player.tap(getLocalString("txt_exit"));
    EXPECT_TRUE(Director::hasEnded());
}

TEST(Registration, NamesTheFirstRuleThatIsBroken) {
    const struct {
        const char *name, *password, *again, *fault;
    } cases[] = {
        {"abc_12", "123456", "123456", nullptr},
        {"Li.Bai_12345", "123456789012", "123456789012", nullptr},
        {"", "", "", "password_error"},
        {"", "123456", "", "enter_email_password"},
        {"", "123456", "123456", "enter_email"},
        {"abc_12", "", "123456", "enter_password"},
        {"abc_12", "12345", "12345", "password_error"},
        {"abc_12", "1234567890123", "1234567890123", "password_error"},
        {"abcde", "123456", "123457", "password_different"},
        {"abcde", "123456", "123456", "username_illegal_length"},
        {"li@example", "123456", "123456", "username_illegal"},
        {"独孤求败大侠", "独孤求败大侠", "独孤求败大侠", "username_illegal"},
        {"abc_12\n", "123456", "123456", "username_illegal"},
    };
    for (const auto& [name, password, again, fault] : cases)
        EXPECT_STREQ(CCBRegistLayer::findFault(name, password, again), fault) << name << " " << password;
}

TEST(SealedCredentials, OpenOnlyForTheirOwnerAndUnaltered) {
    const std::string folder = Files::writableFolder(), path = folder + SealedCredentials::fileName;
    const std::string secret = "plum \"blossom\"\n\\梅";
    const auto read = [&](const char* owner) { return SealedCredentials(folder, owner).get("Password"); };

    SealedCredentials(folder, "machine:1000").set("Password", secret);
    const std::string first = *Files::readPath(path);
    EXPECT_EQ(read("machine:1000"), secret);
    EXPECT_EQ(read("machine:1001"), "");
    EXPECT_EQ(first.find("plum"), first.npos);
    using std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(path).permissions(), perms::owner_read | perms::owner_write);

    SealedCredentials(folder, "machine:1000").set("Password", secret);
    EXPECT_NE(Files::readPath(path), first) << "no key is used twice";

    for (std::size_t i = 0; i < first.size(); i += 7) {
        std::string altered = first;
        altered[i] ^= 1;
        for (const std::string& bytes : {altered, first.substr(0, i)}) {
            Files::writeSafely(path, bytes);
            EXPECT_EQ(read("machine:1000"), "") << i;
        }
    }

    Files::writeSafely(path, first);
    SealedCredentials(folder, "machine:1001").set("Password", "another");
    EXPECT_EQ(Files::readPath(path + ".damaged-1"), first);
}

} // namespace
