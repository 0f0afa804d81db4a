// Where the connection stands. The main thread says what it wants, the network thread what has happened; each
// change names what it starts from, so that neither undoes the other's.
#pragma once

#include <chrono>
#include <condition_variable>
#include <initializer_list>
#include <mutex>

enum class ENUM_PERFUNC_TYPE {
    connectWanted,
    loggedOut, // becomes `lost` once the socket is closed
    connected,
    justConnected, // becomes `connected` once the login is sent; `connectFailed` if it ends before
    connectFailed, // becomes `lost`, with a dialog
    lost,          // the next request connects again
    kicked,        // stays until the player asks
};
using ConnectStatus = ENUM_PERFUNC_TYPE;

constexpr bool isConnected(ConnectStatus status) {
    return status == ConnectStatus::connected || status == ConnectStatus::justConnected;
}

class ConnectionState {
public:
    // Two looks are equal only if nothing was set between them, not even the same status again.
    struct Look {
        ConnectStatus status = ConnectStatus::connected;
        unsigned changes = 0;
        unsigned connections = 0; // made so far

        bool operator==(const Look&) const = default;
    };

    Look look() const;
    void set(ConnectStatus status);

    // Each answers whether it has made the change.
    bool change(std::initializer_list<ConnectStatus> from, ConnectStatus to);
    bool changeSince(const Look& seen, ConnectStatus to);

    void waitForChange(const Look& seen) const;
    void waitForChange(const Look& seen, std::chrono::milliseconds limit) const;

private:
    void store(ConnectStatus status);

    mutable std::mutex guard;
    mutable std::condition_variable changed;
    Look current;
};
