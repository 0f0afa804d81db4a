// The server's HTTP side: the game's configuration, the notice, and the door to the account service. One
// request a connection.
#pragma once

#include "localserver/AccountService.h"
#include "localserver/Sockets.h"
#include "localserver/Store.h"

#include <list>

namespace Server {

class WebService {
public:
    static constexpr const char* accountPath = "/account";
    static constexpr const char* noticePath = "/notice.xml";
    static constexpr std::size_t mostConnections = 100; // the oldest makes way

    WebService(World& world, Store& store, const Settings& settings, u16 gamePort);

    void watch(Poller& poller);
    void tidy(); // after each round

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
    HttpAnswer answer(const HttpRequest& request, const std::string& ownHost);
    std::optional<std::string> page(const HttpRequest& request, const std::string& ownHost);

    World& world;
    Store& store;
    const bool keepsRecords;
    AccountService accounts;
    std::list<Connection> connections;
};

} // namespace Server
