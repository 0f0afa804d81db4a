// The whole game in the test's own process, launched as its host does it, against a local server. The test
// begins at the login scene, and fails when the game breaks the protocol.
#pragma once

#include "LoginLayer/GameManager.h"
#include "UserData.h"
#include "localserver/LocalServer.h"
#include "localserver/Role.h"
#include "tests/support/Player.h"
#include "tests/support/online/OnlineGame.h"

class LaunchedGame : public testing::Test {
protected:
    void SetUp() override { launch(); } // a test that prepares something first overrides it
    ~LaunchedGame() override;

    void launch(Size screen = {960, 640});

    // Past the login's panels, into the town: as "Li", a new hero of type 1, whom `prepare` may give what the
    // test needs. The story, the welcome, the day's sign-in and all lessons lie behind him. The requests of
    // the login are forgotten.
    using Prepare = std::function<void(Server::Role&)>;
    void enterTown(const Prepare& prepare = {});

    // The same, but he has just handed in that main task and not yet seen these steps of the tutorial.
    void enterTownAtLesson(int finishedTask, const std::vector<int>& steps, const Prepare& prepare = {});

    void logIn(const Prepare& prepare = {}); // with all of that still before him; until the town stands
    void logInAgain();                       // as after a restart of the game
    void logInAgainToSignIn();               // the same, but the daily sign-in is left open

    // Until the game has had the replies to its requests, to those that they led to, and all that was pushed.
    void settle();

    // For what follows no request, as a push or the end of a line: however long a thread takes for it.
    bool waitUnasked(const std::function<bool()>& condition);

    void loseConnection(); // the server hangs up, and the game's network thread has noticed
    void comeBack();       // as with the next tap
    void loseTheLine();    // both
    void passMidnight();   // with the game open

    LocalServer server{testServerSettings()};
    Player player;
    GameManager& game = *GameManager::sharedInstance();
    UserData& user = *UserData::sharedInstance();

    void connect(); // the first step of each login: who he is, and where the server

private:
    void arrive();
    void closeSignIn();

    Server::Credentials me;
};
