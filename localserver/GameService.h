// The game's side of the server: the connections, the checks on all that arrives, and who is logged in where.
// A peer that breaks the protocol gets no error but a complaint in the log, and is cut off.
#pragma once

#include "localserver/Script.h"
#include "localserver/Sockets.h"
#include "localserver/World.h"

#include <list>

namespace Server {

class GameService {
public:
    static constexpr std::size_t mostPlayers = 300, mostCallers = 100; // these are not logged in

    GameService(World& world, const Settings& settings);

    void watch(Poller& poller);

    // One request of each connection: who sends thousands holds nobody else up. True while more are waiting.
    bool answerNext();
    void endRound(bool isSaved); // answers and pushes leave, closed connections go

    // To one player, or for 0 to every connection.
    void send(u32 userId, u16 command, const Answer& frame);

    Listener listener;
    Script<u16, Answer> script;
    bool dropsNextCaller = false;
    std::vector<Request> requests;
    std::vector<std::string> complaints;

private:
    struct Connection {
        explicit Connection(int accepted) : line(accepted) {}

        Line line;
        std::string preamble;
        bool isGreeted = false;
        FrameCutter cutter;
        Bytes heldBack; // to be joined with the next frame
        u32 userId = 0; // 0: not logged in
        u32 version = 0;
        bool isKicked = false;
    };

    void accept(int descriptor);
    void receive(Connection& from);
    void answerNext(Connection& from);
    void readPreamble(Connection& from);
    const char* faultOf(const Connection& from, const Frame& request) const; // null: none
    void complain(Connection& about, const std::string& fault);

    void answer(Connection& to, const Frame& request);
    Bytes applyRules(Connection& to, const Frame& request);
    Bytes logIn(Connection& to, const Frame& request);
    void logOut(Connection& connection);

    void write(Connection& to, u16 command, const Answer& frame);
    void deliverPushes();

    World& world;
    const bool keepsRecords;
    bool isResidentAwaited = false; // he starts his team unasked
    std::list<Connection> connections;
};

} // namespace Server
