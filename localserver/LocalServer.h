// The account service and the game server on one machine: a practice partner for a player, and the peer of
// the tests. It runs on a thread of its own for as long as it lives, and reads the game's tables: they are
// loaded before it starts, and not again while it runs.
//
// Any thread may call it. A call is done when it returns, and comes after all that the server had received by
// then.
#pragma once

#include "Network/Commands.h"
#include "localserver/Script.h"
#include "localserver/Settings.h"

#include <functional>
#include <memory>

namespace Server {
class World;
struct Role;
} // namespace Server

class LocalServer {
public:
    static constexpr u32 everybody = 0; // in place of a user id: every connection

    explicit LocalServer(
        const Server::Settings& settings = {}); // throws when a port or the save file will not do
    ~LocalServer();

    u16 httpPort() const;
    u16 gamePort() const;
    std::string url() const; // "http://127.0.0.1:port", as Deployment::setHosts() takes it

    bool end(); // whether all is saved: it is before each reply leaves, and after each call

    // The world. What these change, a game learns only when it next asks.

    void setZones(std::vector<Server::Zone> zones);
    Server::Credentials addAccount(const std::string& name, const std::string& password = "secret");
    Server::Credentials addPlayer(const std::string& nick, u32 roleType = 1); // an account with a role
    void advanceTime(i64 seconds);

    // The work is done on the server's thread; see World.h and Role.h.
    void edit(const std::function<void(Server::World&)>& work);
    void edit(u32 userId, const std::function<void(Server::Role&)>& work);
    Server::Role role(u32 userId); // a copy

    // Scripts; see Script.h. Each answer serves one request, in the order in which they were given.

    void script(u16 command, Server::Answer answer);
    void script(const std::string& path, Server::HttpAnswer answer);
    void scriptAccount(int cmdid, Server::HttpAnswer answer);

    template <class In, class Out>
    void reply(Command<In, Out> command, const std::type_identity_t<Out>& message) {
        script(command, {.body = encoded(message)});
    }

    // Unasked.

    void send(u16 command, Server::Answer frame, u32 userId = everybody);

    template <class In, class Out>
    void push(Command<In, Out> command, const std::type_identity_t<Out>& message, u32 userId = everybody) {
        send(command, {.body = encoded(message)}, userId);
    }

    void hangUp(u32 userId = everybody);
    void refuseConnections(bool refusing = true); // to the game's port
    void dropNextCaller();                        // there: he is accepted, and at once cut off

    // What has arrived, in order.

    std::vector<Server::Request> requests();
    std::vector<Server::HttpRequest> httpRequests();
    std::vector<std::string> complaints(); // about peers that broke the protocol
    void forgetRequests();                 // all three

    template <class In, class Out> std::vector<In> requests(Command<In, Out> command) {
        std::vector<In> found;
        for (const Server::Request& request : requests())
            if (request.head.cmd == command) decode(request.body, found.emplace_back());
        return found;
    }

private:
    class Running;
    const std::unique_ptr<Running> running;
};
