// The whole game in the row's own process, at its title screen, against a local server with its residents.
// The clocks of both stand still until they are moved. Nothing is drawn unless a presenter is set.
#pragma once

#include "host/Driver.h"
#include "localserver/LocalServer.h"

class Launched : public Driver {
public:
    Launched();
    ~Launched();

    void await(const char* what, const std::function<bool()>& condition); // throws after a minute

    LocalServer server;
};
