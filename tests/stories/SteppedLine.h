// The line between the game and its server, in the test's own thread. Requests and replies move only with the
// frames, so no thread's timing has a say in what happens; and the test decides where the line is cut.
#pragma once

#include "Network/CSocketUtil.h"
#include "engine/log.h"
#include "engine/object.h"
#include "localserver/LocalServer.h"
#include "localserver/Sockets.h"

class SteppedLine : public Object {
public:
    // Before the game is launched: then it has its turn before the game's connection, in every frame.
    explicit SteppedLine(LocalServer& server);

    u16 port() const { return listener.port(); }

    // Asked just before the server would get the request. Until it is set, the line does nothing.
    enum class Fate { answered, lostOnItsWay, replyLost }; // the last two end the connection
    std::function<Fate(const Server::Request&)> fateOf;

    int delay = 0;       // of the replies, in frames
    bool isDown = false; // then nobody can connect

    void cut(); // what is on its way is lost
    bool isIdle() const { return replies.empty(); }

private:
    struct Replies {
        int due;
        Server::Bytes frames;
    };

    void carry();
    void exchangeFrames();
    void acceptGame();
    std::vector<Server::Request> takeRequests();
    std::optional<Server::Bytes> serve(const Server::Request& request); // nothing when the server hangs up
    void deliver(Server::Bytes frames);

    LocalServer& server;
    Server::Listener listener{"127.0.0.1", 0};
    std::optional<CSocketUtil> toGame, toServer;
    FrameCutter fromGame, fromServer;
    LogCapture gamesLog; // tells how many requests are on their way
    unsigned connections = 0;
    int frame = 0;
    std::deque<Replies> replies;
};
