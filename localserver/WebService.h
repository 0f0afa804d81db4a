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
    static constexpr std::size_t mostConnections = 100;

    WebService(World& world, Store& store, const Settings& settings, u16 gamePort);

    void watch(Poller& poller);
    void answerNext(); // one request a round, so that many hold up no player
    void tidy();       // after each round

    Listener listener;
    Script<std::string, HttpAnswer> pathScript;
    Script<i64, HttpAnswer> accountScript; // by "cmdid"
    std::vector<HttpRequest> requests;

private:
    struct Connection {
        explicit Connection(int accepted) : line(accepted) {}

        Line line;
        std::string received;
        std::optional<HttpRequest> request; // once it is whole
        bool isAnswered = false;

        bool isWaiting() const { return request && !isAnswered; }
    };

    void receive(Connection& from);
    void answer(Connection& to);
    HttpAnswer answer(const HttpRequest& request, const std::string& ownHost);
    std::optional<std::string> page(const HttpRequest& request, const std::string& ownHost);

    World& world;
    Store& store;
    const bool keepsRecords;
    AccountService accounts;
    std::list<Connection> connections;
};

} // namespace Server
