/*
 * Joins the game's client to a server in the same test. The constructor answers the game's hooks
 * with real requests, connectAs() fills in the player and waits for the connection, and settle()
 * then lets the exchange run dry. The destructor fails the test if the server has complaints.
 */
#include "tests/support/online/OnlineGame.h"

#include "GameHooks.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "engine/clock.h"

Server::Settings testServerSettings() {
    if (!GameData::getItemConfig()) {
        EXPECT_TRUE(GameData::loadAllConf());
    }
    return {.time = Clock::now()};
}

OnlineGame::OnlineGame() {
    hooks.connectOnlineSuccess = [this] {
        if (user.loginRoleId >= 1) online.userLoginToOnline(user.zoneId, user.loginRoleId, 0, "");
    };
    hooks.loginToOnlineSucc = [this] { ++loginsCompleted; };
    gameHooks().requestBag = [this] { online.sendDataToOnline(Cmd::getPackage); };
    gameHooks().requestTaskList = [this] { online.sendDataToOnline(Cmd::getTasks); };
    gameHooks().requestEnergyRecovery = [this] { return online.sendDataToOnline(Cmd::recoverEnergy) > 0; };
}

OnlineGame::~OnlineGame() { EXPECT_THAT(server.complaints(), testing::IsEmpty()); }

void OnlineGame::logIn(const std::function<void(Server::Role&)>& prepare) {
    const Server::Credentials player = server.addPlayer("Li");
    if (prepare) server.edit(player.userId, prepare);
    connectAs(player);
    server.forgetRequests();
}

void OnlineGame::connectAs(const Server::Credentials& credentials) {
    me = credentials;
    // All of this is set before the wait, because the connection hook reads the zone and role from
    // here to log in.
    user.accountId = me.accountId;
    user.sessionToken = me.token;
    user.zoneId = me.zoneId;
    user.loginRoleId = me.userId;
    NetworkManager::shareNetworkManager()->setOnlineIpAndPort("127.0.0.1", server.gamePort());
    waitFor(ConnectStatus::connected);
    settle();
}

// Replies can cause new requests, so one mark is not enough. With 1 request before the mark and 3
// after it, another round runs; 3 and 3 end it.
void OnlineGame::settle() {
    std::size_t answered;
    do {
        answered = server.requests().size();
        waitForMark([&] { server.send(endMark, {}); });
    } while (server.requests().size() > answered);
}
