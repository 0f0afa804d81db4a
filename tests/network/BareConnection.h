// The game's side of the protocol with a BareServer to talk to, for tests that say every byte and when it
// comes.
#pragma once

#include "tests/network/BareServer.h"
#include "tests/support/online/GameClient.h"

class BareConnection : public GameClient {
protected:
    void connect();
    void accept();  // a connection that the game makes by itself
    void deliver(); // all that the server has sent so far

    BareServer server;
};
