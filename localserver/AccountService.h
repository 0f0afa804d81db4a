// Registering, logging in and choosing a zone. Each request proves itself with the MD5 of a template that the
// game and this service share; a login is answered with the token that opens the game server.
#pragma once

#include "Utility/QzString.h"
#include "localserver/Script.h"
#include "localserver/World.h"

namespace Server {

class AccountService {
public:
    AccountService(World& world, u16 gamePort) : world(world), gamePort(gamePort) {}

    QzString answer(const HttpRequest& request, const std::string& ownHost);

private:
    const Account& registerAccount(const HttpRequest& request);
    const Account& logIn(const HttpRequest& request);
    const Account& logInDevice(const HttpRequest& request);
    void selectZone(const HttpRequest& request);
    u32 createRole(const HttpRequest& request);

    QzString welcome(const Account& account, const std::string& ownHost);

    World& world;
    const u16 gamePort;
};

} // namespace Server
