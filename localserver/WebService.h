// The server's HTTP side: the game's configuration, the notice, and the door to the account service. One
// request a connection.
#pragma once

#include "localserver/AccountService.h"
#include "localserver/Sockets.h"

#include <list>

namespace Server {

class WebService {
public:
    static constexpr const char* accountPath = "/account";
    static constexpr const char* noticePath = "/notice.xml";
    static constexpr std::size_t mostConnections = 100;

    WebService(World& world, const Settings& settings, u16 gamePort);

    void watch(Poller& poller); // and answers what arrives
    void endRound(bool isSaved);

    Listener listener;
    Script<std::string, HttpAnswer> pathScript;
    Script<i64, HttpAnswer> accountScript; // by "cmdid"
    std::vector<HttpRequest> requests;

private:
    struct Connection {
        explicit Connection(int accepted) : line(accepted) {}

        Line line;
        std::string received;
        bool isAnswered = false;
    };

    void receive(Connection& from);
    void answer(Connection& to, const HttpRequest& request);
    HttpAnswer answer(const HttpRequest& request, const std::string& ownHost);
    std::optional<std::string> page(const HttpRequest& request, const std::string& ownHost);

    World& world;
    const bool keepsRecords;
    AccountService accounts;
    std::list<Connection> connections;
};

} // namespace Server
