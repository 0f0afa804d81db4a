// A TCP socket over IPv4 that blocks only for as long as it is told, and closes when it goes. One thread may
// send while another receives.
#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <span>
#include <string>

class CSocketUtil {
public:
    using Time = std::chrono::milliseconds;

    CSocketUtil();
    explicit CSocketUtil(int accepted); // takes the descriptor over
    ~CSocketUtil();
    CSocketUtil(const CSocketUtil&) = delete;

    // Asks now and then whether it is still wanted.
    bool
    ConnectTo(const std::string& host, std::uint16_t port, Time limit, const std::function<bool()>& wanted);

    // All of it, or the connection is of no more use.
    bool SendSocket(std::span<const std::uint8_t> bytes, Time limit);

    struct Reading {
        enum Outcome { open, closed, failed } outcome;
        std::size_t count = 0;
    };
    bool DataArrival(Time limit); // or the connection's end
    Reading ReadSocket(std::span<std::uint8_t> room);

private:
    bool waitFor(short event, Time limit);

    const int descriptor;
};
