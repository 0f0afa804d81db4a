// A test of the game's side of the protocol, whoever its server is. In place of the top overlay it has a list
// of what that was asked to show.
#pragma once

#include "Network/CMDProcessor.h"
#include "Network/NetworkHooks.h"
#include "Network/NetworkManager.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "engine/notifications.h"
#include "tests/support/Stage.h"

#include <gmock/gmock.h>

std::string commandName(u16 command);                    // or its number
void PrintTo(const Refusal& refusal, std::ostream* out); // for GoogleTest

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

class GameClient : public testing::Test {
protected:
    static constexpr u16 endMark = 9999;

    GameClient();

    // Real time and frames pass, in which the game's time stands. Throws when it takes too long.
    void waitUntil(const std::function<bool()>& done);
    void waitFor(ConnectStatus status);

    // Frames keep their order, so one that nobody knows marks the end of those sent before it. Also ends with
    // the connection.
    void waitForMark(const std::function<void()>& sendMark);

    ConnectStatus status() const { return CMDProcessor::sharedInstance()->getConnectStatus(); }

    LogCapture log;
    OnlineManager& online = *OnlineManager::sharedManager();
    UserData& user = *UserData::sharedInstance();
    NetworkHooks& hooks = networkHooks();
    const Ref<Heard> refused = Heard::of({"REFUSED_NOTE"});

    bool waitingShown = false;
    std::vector<std::string> tips;
    std::vector<MessageBox> boxes;
};
