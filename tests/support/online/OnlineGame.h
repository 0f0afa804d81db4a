// The game's own connection and player state against a LocalServer, with the tables loaded and frames stepped
// by hand. The test fails when the game breaks the protocol.
//
//     TEST_F(OnlineGame, Buys) {
//         logIn([](Server::Role& role) { role.silver = 900; });
//         online.userBuyItemToOnline(10001, 1);
//         settle();
//         EXPECT_EQ(user.getyxb(), kept().silver);
#pragma once

#include "localserver/LocalServer.h"
#include "localserver/Role.h"
#include "tests/support/online/GameClient.h"

// Loads the tables, unless they are; the server's clock stands where the test's does.
Server::Settings testServerSettings();

class OnlineGame : public GameClient {
protected:
    OnlineGame();
    ~OnlineGame() override;

    // As "Li", a new hero of type 1, whom `prepare` may give what the test needs. The requests of the login
    // are forgotten.
    void logIn(const std::function<void(Server::Role&)>& prepare = {});

    void connectAs(
        const Server::Credentials& credentials); // logs in, now and after each loss, if they name a role

    // Until the game has had the replies to its requests, to those that they led to, and all that was pushed.
    void settle();

    Server::Role kept() { return server.role(user.userId); } // the server's idea of the player

    LocalServer server{testServerSettings()};
    Server::Credentials me;
    int loginsCompleted = 0;
};
