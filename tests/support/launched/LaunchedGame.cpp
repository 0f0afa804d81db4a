#include "tests/support/launched/LaunchedGame.h"

#include "Community/CommunityLayer.h"
#include "engine/device.h"
#include "engine/http.h"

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

void LaunchedGame::loseConnection() {
    const ConnectionState& connection = CMDProcessor::sharedInstance()->connection;
    const ConnectionState::Look before = connection.look();
    server.hangUp();
    connection.waitForChange(before, 10s);
    ASSERT_EQ(connection.look().status, ConnectStatus::lost);
}
