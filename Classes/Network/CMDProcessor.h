// Where the network thread and the main thread meet. Every frame it logs in after a connect, hands what has
// arrived to OnlineManager, and turns a request that has waited too long into a lost connection. One that the
// server was too busy for is sent again, a few times, before anybody hears of it.
#pragma once

#include "Network/ConnectionState.h"
#include "Network/Frame.h"
#include "engine/main_thread.h"
#include "engine/object.h"

#include <any>

class CMDProcessor : public Object {
public:
    static constexpr int timeOutSeconds = 15;

    static CMDProcessor* sharedInstance(); // first called on the main thread

    // Any thread.
    ConnectionState connection;
    ConnectStatus getConnectStatus() const { return connection.look().status; }
    void setConnectStatus(ConnectStatus status) { connection.set(status); }

    // The network thread. Waits while the main thread is more than a frame's worth of bytes behind.
    void setListBuffer(const Frame& frame);

    // The main thread.
    // It now waits for its reply.
    void sendCommandSUCCWithSequenceId(u16 cmd, std::span<const u8> body, std::any context);

    // None does any more, and each is refused. What has arrived is dropped, for its player has left.
    void recieveAllCommandSUCCCosKickoffOrBackToLogin();

private:
    struct TimeOutFlag {
        u16 cmd;
        unsigned connection; // on which it was sent
        std::string body;    // most are so short that it allocates nothing
        std::any context;
        int waited = 0;   // seconds; below 0 until it is sent again
        int refusals = 0; // as busy
        bool isAskedFor = isPlayerAsking();

        bool isSent() const { return waited >= 0; }
    };

    CMDProcessor();

    void bufUpdate(float seconds);
    void dispatchStaged();
    void receiveCmd(const Frame& frame);
    std::vector<TimeOutFlag>::iterator oldestSent(u16 cmd);
    bool putOff(u16 cmd);
    std::any recieveCommandWithSUCCWithSequenceId(u16 cmd);
    void checkTimeout(float seconds);
    void sendDue();
    void refuseOldest(std::size_t count);
    static bool isPlayerAsking(); // or else the game asks by itself, and no mark shows
    bool isPlayerWaiting() const { return std::ranges::any_of(waiting, &TimeOutFlag::isAskedFor); }
    bool isReplyOnItsWay();

    std::mutex stagingGuard;
    std::condition_variable drained;
    std::vector<u8> staged;        // frames, back to back
    std::vector<u8> current;       // those being dispatched; the two change places
    std::span<const u8> unhandled; // the rest of these

    std::vector<TimeOutFlag> waiting; // the oldest first
    unsigned lastEnded = 0;           // the connection whose end has taken the waiting mark away
    float sinceLastCheck = 0;
    Awaited replies;
};
