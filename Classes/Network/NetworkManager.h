// The connection to the game server. Its thread connects whenever the status asks for it, and hands the
// frames that arrive to CMDProcessor; requests are written by the main thread, which alone calls these
// functions.
#pragma once

#include "Network/ConnectionState.h"
#include "Utility/byte_array.h"
#include "engine/main_thread.h"

#include <memory>

class CMDProcessor;
class CSocketUtil;

// By the machine's clock, which no test can step: so tests shorten them.
struct NetworkTimings {
    std::chrono::milliseconds connect{15'000}; // for one attempt
    std::chrono::milliseconds retry{3'000};    // between two
    std::chrono::milliseconds giveUp{15'000};  // for all of them
    std::chrono::milliseconds poll{200};       // between two looks at the status while nothing arrives
    std::chrono::milliseconds send{3'000};     // for room to write a request
};

class NetworkManager {
public:
    static NetworkManager* shareNetworkManager(); // starts the thread, which lives as long as the process

    void setOnlineIpAndPort(std::string_view host, u16 port); // and connects, anew if it is connected
    void setTimings(const NetworkTimings& timings);

    bool isOnlineConnected() const;
    bool isNetConnected() const { return true; } // the device is not asked: connecting will tell
    void kicked();

    // Answers the bytes sent, or 0. Without a connection it asks for one, unless the player is out.
    int sendData(u32 version, u16 cmd, std::span<const u8> body, u32 userId);

private:
    struct Route {
        std::string host;
        u16 port = 0;
        NetworkTimings timings;
    };

    NetworkManager();

    Route currentRoute() const;
    void setSocket(std::shared_ptr<CSocketUtil> open);

    // The thread.
    [[noreturn]] void run();
    void connectToOnline(const ConnectionState::Look& wish);
    void receive(CSocketUtil& open);
    void noteEnd();
    void disConnect();

    CMDProcessor& processor;
    ConnectionState& state;

    mutable std::mutex guard; // of these two
    Route route;
    std::shared_ptr<CSocketUtil> socket; // shared, so that it cannot close under a send

    std::vector<u8> outgoing; // kept, so that a request allocates nothing
    Awaited connecting;
};
