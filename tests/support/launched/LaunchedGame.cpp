#include "tests/support/launched/LaunchedGame.h"

#include "Community/CommunityLayer.h"
#include "engine/device.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/main_thread.h"

#include <future>

using namespace std::chrono_literals;

LaunchedGame::~LaunchedGame() {
    EXPECT_THAT(server.complaints(), testing::IsEmpty());
    Http::shutDown();
}

void LaunchedGame::launch(Size screen) {
    Device::setLaunchOption("server", server.url());
    NetworkManager::shareNetworkManager()->setTimings({.retry = 10ms, .giveUp = 100ms, .poll = 5ms});

    // The game loads the tables anew, and meanwhile the server's thread must not read them.
    std::promise<void> held, loaded;
    const std::jthread holder([&] {
        server.edit([&](Server::World&) {
            held.set_value();
            loaded.get_future().wait();
        });
    });
    held.get_future().wait();

    Director::launch(createApplication(), screen);
    Stage::frames(2);
    loaded.set_value();
}

void LaunchedGame::enterTown(const std::function<void(Server::Role&)>& prepare) {
    const Server::Credentials me = server.addPlayer("Li");
    if (prepare) server.edit(me.userId, prepare);

    user.accountId = me.accountId;
    user.sessionToken = me.token;
    user.zoneId = me.zoneId;
    user.loginRoleId = me.userId;
    NetworkManager::shareNetworkManager()->setOnlineIpAndPort("127.0.0.1", server.gamePort());

    ASSERT_TRUE(
        player.waitUntil([&] { return game.getCommunityLayer() && game.getCommunityLayer()->getHero(); }));
    player.step(0.1);
    server.forgetRequests();
}

void LaunchedGame::settle() {
    constexpr u16 endMark = 9999; // no command: the game only logs it
    const auto giveUp = std::chrono::steady_clock::now() + 60s;
    for (std::size_t answered = -1; answered != server.requests().size();) {
        answered = server.requests().size();
        const LogCapture lines;
        server.send(endMark, {});
        while (lines.count("unkown online cmdid " + std::to_string(endMark)) == 0 || Awaited::any()) {
            ASSERT_LT(std::chrono::steady_clock::now(), giveUp) << "the server's mark does not arrive";
            std::this_thread::sleep_for(1ms);
            Director::frame(0);
        }
    }
}

void LaunchedGame::loseConnection() {
    const ConnectionState& connection = CMDProcessor::sharedInstance()->connection;
    const ConnectionState::Look before = connection.look();
    server.hangUp();
    connection.waitForChange(before, 10s);
    ASSERT_EQ(connection.look().status, ConnectStatus::lost);
}
