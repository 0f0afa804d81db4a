// A test of the game's side of the protocol: a BareServer to talk to, and in place of the top overlay a list
// of what it was asked to show.
#pragma once

#include "Network/CMDProcessor.h"
#include "Network/NetworkHooks.h"
#include "Network/NetworkManager.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "engine/notifications.h"
#include "tests/network/BareServer.h"
#include "tests/support/Stage.h"

// Writes down these notifications as they are posted.
class Heard : public Object {
public:
    static Ref<Heard> of(std::initializer_list<const char*> names);

    std::vector<std::string> take() { return std::exchange(names, {}); }
    std::vector<Refusal> refusals; // of "REFUSED_NOTE"

private:
    std::vector<std::string> names;
    std::vector<std::unique_ptr<Observer>> observers;
};

class BareConnection : public testing::Test {
protected:
    BareConnection();

    void connect();
    void accept(); // a connection that the game makes by itself

    void
    waitUntil(const std::function<bool()>& done); // real time and frames, in which the game's time stands
    void waitFor(ConnectStatus status);
    void deliver(); // all that the server has sent so far

    ConnectStatus status() const { return CMDProcessor::sharedInstance()->getConnectStatus(); }

    LogCapture log;
    BareServer server;
    OnlineManager& online = *OnlineManager::sharedManager();
    UserData& user = *UserData::sharedInstance();
    NetworkHooks& hooks = networkHooks();
    const Ref<Heard> refused = Heard::of({"REFUSED_NOTE"});

    bool waitingShown = false;
    std::vector<std::string> tips;
    std::vector<MessageBox> boxes;
};
