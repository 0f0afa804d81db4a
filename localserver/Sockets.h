// The server's sockets. Nothing here blocks but the Poller, so one slow peer holds up no other.
#pragma once

#include "Utility/byte_array.h"

#include <chrono>
#include <deque>
#include <functional>
#include <optional>

namespace Server {

using Moment = std::chrono::steady_clock::time_point;

// One round of waiting: for sockets, or until a moment.
class Poller {
public:
    void watch(int descriptor, short events, std::function<void()> onReady);
    void wakeAt(Moment moment);
    void wait(); // then calls those who are ready, in their order

private:
    struct Watched {
        int descriptor;
        short events;
        std::function<void()> onReady;
    };

    std::vector<Watched> watched;
    std::optional<Moment> alarm;
};

class Listener {
public:
    Listener(std::string address, u16 port); // 0: any free one; throws when it cannot listen
    ~Listener() { setOpen(false); }
    Listener(const Listener&) = delete;

    u16 port() const { return boundPort; }
    void setOpen(bool open); // closed, it refuses callers; it opens again on the same port
    void watch(Poller& poller, std::function<void(int accepted)> onCaller);

private:
    const std::string address;
    u16 boundPort;
    int descriptor = -1;
};

// One connection. What is written waits until the round has ended, and keeps its order.
class Line {
public:
    explicit Line(int accepted);
    ~Line();
    Line(const Line&) = delete;

    std::string ownAddress() const; // under which the peer has reached this machine
    Moment getLastHeard() const { return lastHeard; }
    bool isClosed() const { return closed; }
    void close() { closed = true; }

    void watch(Poller& poller, std::function<void()> onArrival);
    std::size_t read(std::span<u8> room); // closes at the connection's end

    void write(std::span<const u8> bytes, std::chrono::milliseconds delay = {}); // after what is queued
    void hangUp(std::chrono::milliseconds delay = {});                           // likewise
    void endRound(bool isSaved); // it leaves; or, where it may not be true any more, the connection ends

private:
    struct Queued {
        Moment due;
        std::vector<u8> bytes; // none: the end
    };

    void enqueue(std::vector<u8> bytes, std::chrono::milliseconds delay);
    void flush();

    const int descriptor;
    Moment lastHeard = std::chrono::steady_clock::now();
    bool closed = false;
    std::deque<Queued> queue;
    std::size_t queuedBytes = 0;
};

// Of more connections than that, the one that has been silent for longest makes way: nobody can use up the
// machine, nor shut others out.
template <class Connections> void makeRoom(Connections&& connections, std::size_t most) {
    std::vector<Line*> open;
    for (auto& one : connections)
        if (!one.line.isClosed()) open.push_back(&one.line);
    if (open.size() > most) (*std::ranges::min_element(open, {}, &Line::getLastHeard))->close();
}

} // namespace Server
