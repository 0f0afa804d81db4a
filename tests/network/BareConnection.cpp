/*
 * Points the game at the bare server, takes its call, and uses an end mark to wait until
 * everything sent has been handled.
 */
#include "tests/network/BareConnection.h"

void BareConnection::connect() {
    NetworkManager::shareNetworkManager()->setOnlineIpAndPort("127.0.0.1", server.port());
    accept();
}

void BareConnection::accept() {
    server.accept();
    waitFor(ConnectStatus::connected);
}

void BareConnection::deliver() {
    waitForMark([&] { server.send(endMark); });
}
