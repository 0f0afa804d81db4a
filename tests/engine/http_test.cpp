#include "engine/http.h"
#include "engine/main_thread.h"
#include "tests/support/HttpPeer.h"
#include "tests/support/Player.h"
#include "tests/support/Sandbox.h"

using namespace std::string_literals;

namespace {

struct HttpThreads : testing::Test {
    HttpResponse fetch(HttpRequest request) {
        HttpResponse result;
        request.always = [&](const HttpResponse& response) { result = response; };
        Http::send(request);
        finish();
        return result;
    }
    void finish() {
        ASSERT_TRUE(player.waitUntil([] { return !Awaited::any(); }, 20));
    }

    HttpPeer peer;
    Player player;
};

TEST_F(HttpThreads, GetsAndPostsAnyBytes) {
    peer.answer("/echo", {.body = "a\0b"s});
    const HttpResponse response =
        fetch({.url = peer.url("/echo?q=" + Http::percentEncoded("a~ &李\0"s)), .tag = "mine"});
    EXPECT_TRUE(response.success);
    EXPECT_EQ(response.bytes, "a\0b"s);
    EXPECT_EQ(response.request.tag, "mine");
    fetch({.url = peer.url("/echo"), .body = "x\0y"s});
    fetch({.url = peer.url("/echo"), .body = ""});

    const auto requests = peer.requests();
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_EQ(requests[0].method + ' ' + requests[0].target, "GET /echo?q=a~%20%26%E6%9D%8E%00");
    EXPECT_EQ(requests[1].method + ' ' + requests[1].body, "POST x\0y"s);
    EXPECT_EQ(requests[2].method, "POST");
}

TEST_F(HttpThreads, OnlyAWholeGoodAnswerOverHttpIsASuccess) {
    const std::string file = "file://" + writeFile("secret", "private");
    peer.answer("/good", {.status = 201});
    peer.answer("/moved", {.status = 302, .headers = "Location: /good\r\n"});
    peer.answer("/circle", {.status = 302, .headers = "Location: /circle\r\n"});
    peer.answer("/astray", {.status = 302, .headers = "Location: " + file + "\r\n"});
    peer.answer("/cut", {.body = "0123456789", .cutAfter = 4});
    peer.answer("/huge", {.body = std::string((4 << 20) + 1, 'x')});
    peer.answer("/mute", {.status = 0});
    peer.answer("/silent", {.status = 0, .hangs = true});

    EXPECT_TRUE(fetch({peer.url("/moved")}).success);
    std::vector<std::string> failing{file, "", "http://127.0.0.1:1/"};
    for (const char* path : {"/unknown", "/circle", "/astray", "/cut", "/huge", "/mute", "/silent"})
        failing.push_back(peer.url(path));
    for (const std::string& url : failing) {
        const HttpResponse response = fetch({url});
        EXPECT_FALSE(response.success) << url;
        EXPECT_NE(response.error, "") << url;
        EXPECT_NE(response.bytes, "private") << url;
    }
}

// Tries again after a failure; after a success it closes, and goes on to use itself.
struct Download : Node {
    explicit Download(std::vector<int>& statuses) : statuses(statuses) {}

    void completed(const HttpResponse& response) {
        if (response.success) getParent()->removeFromParent();
        else Http::send(response.request);
        statuses.push_back(response.status);
    }

    std::vector<int>& statuses;
};

TEST_F(HttpThreads, ACompletionMaySendAgainAndCloseItsPanelAndThenNoneComes) {
    std::vector<int> statuses;
    Download* const download = player.show(Node::create())->addChild(new Download(statuses));
    const HttpRequest request{.url = peer.url("/"), .completion = {download, &Download::completed}};
    peer.answer("/", {.status = 503});
    peer.answer("/", {.status = 200});
    Http::send(request);
    finish();
    Http::send(request);
    finish();
    EXPECT_EQ(statuses, (std::vector{503, 200}));
    EXPECT_EQ(peer.requests().size(), 3u);
}

TEST_F(HttpThreads, ShuttingDownGivesUpWhatIsUnderWay) {
    peer.answer("/", {.status = 0, .hangs = true});
    Http::send({.url = peer.url("/"), .always = [](const HttpResponse&) { ADD_FAILURE(); }});
    EXPECT_TRUE(Awaited::any());
    Http::shutDown();
    EXPECT_FALSE(Awaited::any());
    player.step(0.1);
}

} // namespace
