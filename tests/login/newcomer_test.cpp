// A newcomer's first two evenings, played from outside as a person would: the real program, a real server,
// taps.

#include "Utility/LocalLanguage.h"
#include "Utility/Md5.h"
#include "engine/device.h"
#include "engine/files.h"
#include "tests/support/DrivenGame.h"
#include "tests/support/online/OnlineGame.h"

#include <filesystem>

namespace {

// Runs the game as a separate program against a local server and steers it with text commands,
// once in each language. A test calls start(), walks the screens by tapping, typing and waiting
// for tips, and ends by looking for the hero's name in town. A second start() in the same test
// uses the same data folder, so it shows what the game remembered. Leaving the program adds its
// log to one text, which is searched for secrets at the end.
const std::string password = "plum-blossom";

// Searches depth first; kind and text must match on the same node. A node without children yields
// a null value with nothing to iterate, which ends the recursion.
bool contains(const Json::Value& node, const std::string& kind, const std::optional<std::string>& text = {}) {
    if (node["kind"] == kind && (!text || node["text"] == *text)) return true;
    return std::any_of(node["children"].begin(), node["children"].end(), [&](const Json::Value& child) {
        return contains(child, kind, text);
    });
}

struct Newcomer : testing::TestWithParam<const char*> {
    Newcomer() {
        const bool chinese = GetParam() == std::string("zh");
        // Sets the language of the test process itself, so that quoted() looks up the same words
        // the game shows. It has to precede the loading of the strings; the game gets its language
        // through --lang.
        Device::setLanguage(chinese ? Device::Language::chinese : Device::Language::english);
        LocalLanguage::loadLocalString();
        server.setZones({{1, "Five Bells"}, {2, "Cloud Gate"}});
    }

    void TearDown() override {
        // The program must be left first, because only then is its log complete for the search
        // below.
        quit();
        expectNoSecretAnywhere();
        EXPECT_THAT(server.complaints(), testing::IsEmpty());
    }

    void start() {
        // Ends the earlier run before another one opens the same folder; on the first call there
        // is none and nothing happens.
        quit();
        game.emplace(
            "game",
            std::vector<std::string>{"--server", server.url(), "--lang", GetParam(), "--data", folder});
        game->must("wait btn_Screen");
        game->must("step 0.2");
    }

    void quit() {
        if (!game) return;
        // The log has to be fetched while the program still runs to answer. It is appended, so the
        // text covers every run of the test.
        const Json::Value lines = game->must("log")["lines"];
        for (const Json::Value& line : lines) log += line.asString() + "\n";
        game.reset();
    }

    // Targets in quotation marks are found by their text, others by their name, such as BtnOk.
    static std::string quoted(const char* key) { return '"' + LocalLanguage::getLocalString(key) + '"'; }

    // As soon as it is there, and the waiting mark has gone.
    void tap(const std::string& what) {
        game->must("wait " + what);
        // A tap reports what took it. While that is the waiting layer it is repeated, at most ten
        // times with half a second between, so about five seconds in all.
        for (int tries = 0;
             tries < 10 && game->must("tap " + what)["taken"]["kind"] == "QzWaitForConnectLayer";
             ++tries)
            game->must("step 0.5");
        game->must("step 0.2");
    }

    void fillIn(const std::string& box, const std::string& text) {
        game->must("tap " + box);
        game->must("type " + text);
    }

    void read(const char* tipKey) {
        game->must("wait " + quoted(tipKey) + " 30");
        game->must("step 4"); // until it has faded
    }

    void fillInRegistration() {
        tap("btn_Screen");
        tap("BtnRegister");
        fillIn("BoxName", "wanderer");
        fillIn("BoxPassword", password);
        fillIn("BoxAgain", password);
    }

    std::string diceName() {
        tap("BtnDice");
        return game->must("tree BoxName")["text"].asString();
    }

    bool standsInTown(const std::string& name) {
        // The first tree with a map decides: if the name is not on it, the answer is false without
        // further waiting.
        for (int second = 0; second < 10; ++second) {
            game->must("step 1");
            const Json::Value scene = game->must("tree");
            if (contains(scene, "CmtMap")) return contains(scene, "Label", name);
        }
        return false;
    }

    // For all four sends of one command.
    void cut(int command) {
        // With only three, the last repeat would get through and the expected tip would never
        // appear.
        for (int send = 0; send < 4; ++send) server.scriptAccount(command, {.hangsUp = true});
    }

    void expectNoSecretAnywhere() {
        std::vector<std::string> secrets{password, md5Hex(password), "desktop-"};
        for (const Server::HttpRequest& request : server.httpRequests()) {
            // Tokens are known only from what the server received. Empty fields are skipped
            // because an empty text is found in any log.
            for (const char* field : {"passwd", "session", "mytoken"})
                if (!request.field(field).empty()) secrets.push_back(request.field(field));
        }
        // Guards the search itself: an empty log would hold no secret either.
        ASSERT_THAT(log, testing::HasSubstr("send to Online"));
        for (const std::string& secret : secrets) EXPECT_EQ(log.find(secret), log.npos) << secret;

        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            if (!file.is_regular_file()) continue;
            const std::string bytes = *Files::readPath(file.path());
            for (const std::string& secret : {password, md5Hex(password)})
                EXPECT_EQ(bytes.find(secret), bytes.npos) << file;
        }
    }

    LocalServer server{testServerSettings()};
    const std::string folder = Files::writableFolder() + "player";
    std::optional<DrivenGame> game;
    std::string log;
};

TEST_P(Newcomer, MakesAHeroAndIsBackWithTwoTaps) {
    start();
    fillInRegistration();
    tap("BtnRegist");
    tap("\"Five Bells\"");
    tap("BtnEnter");
    tap("btn_role_1");
    const std::string name = diceName();
    tap("BtnCreate");
    ASSERT_TRUE(standsInTown(name));

    start();
    tap("btn_Screen");
    tap("BtnStart");
    EXPECT_TRUE(standsInTown(name));
    // The zone was not chosen again on the second start, so the last login shows that it was
    // remembered.
    EXPECT_EQ(server.requests(Cmd::login).back().zone_id, 1);
    EXPECT_EQ(server.requests(Cmd::login).front().role_type, 1);
}

TEST_P(Newcomer, GetsThereThoughEveryStepFailsOnce) {
    for (int send = 0; send < 4; ++send) server.script("/index.php", {.hangsUp = true});
    start();
    game->must("wait " + quoted("net_fail_retry"));
    tap(quoted("word_ok"));

    fillInRegistration();
    cut(200);
    tap("BtnRegist");
    read("network_error");
    tap("BtnRegist");

    // The creation screen opens although this query fails, which is why the name can be rolled
    // before the zone is asked for again.
    cut(202);
    tap("BtnEnter");
    read("network_error");
    const std::string name = diceName();
    // One hang-up is enough, as a login is not repeated like the account commands.
    server.script(Cmd::login, {.hangsUp = true});
    tap("BtnCreate"); // asks for the zone again first
    game->must("wait " + quoted("not_far_away") + " 30");
    tap(quoted("word_ok"));
    tap("BtnCreate");
    ASSERT_TRUE(standsInTown(name));

    start();
    cut(201);
    tap("btn_Screen");
    read("network_error");
    tap("btn_Screen");

    cut(202);
    tap("BtnStart");
    read("network_error");
    server.script(Cmd::login, {.hangsUp = true});
    tap("BtnStart");
    read("network_error");
    tap("BtnStart");
    EXPECT_TRUE(standsInTown(name));
}

TEST_P(Newcomer, IsToldOfAWrongPassword) {
    server.addAccount("wanderer", password);
    start();
    tap("btn_Screen");
    // The line end moves on to the password box, so the next text is typed without tapping it.
    fillIn("edit_box_user", "wanderer\\n");
    game->must("type plum-");
    tap("BtnBegin");
    read("error_user_password");

    // Typing adds to what is there: "plum-" was kept after the refusal and now becomes the full
    // password.
    fillIn("edit_box_pwd", "blossom");
    tap("BtnBegin");
    tap("BtnEnter");
    const std::string name = diceName();
    tap("BtnCreate");
    EXPECT_TRUE(standsInTown(name));
}

// The prefix is empty, so names read like Newcomer.IsToldOfAWrongPassword/zh.
INSTANTIATE_TEST_SUITE_P(, Newcomer, testing::Values("en", "zh"), [](const auto& one) { return one.param; });

} // namespace
