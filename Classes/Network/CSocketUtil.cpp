/*
 * The socket itself never blocks; waiting is done in poll(), through waitFor(). ConnectTo() and
 * SendSocket() turn their limit into a deadline, so that repeated waits do not add up beyond it. A
 * receiver calls DataArrival() first and then ReadSocket(), which returns at once either way.
 */
#include "Network/CSocketUtil.h"

#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <memory>

#ifndef SOCK_CLOEXEC // Apple's systems have none; the game starts no programs that could inherit a socket
#define SOCK_CLOEXEC 0
#endif

using namespace std::chrono;

// Rounds up, so 0.4 ms left counts as 1 ms: the callers neither give up early nor spin on waits of
// 0.
static CSocketUtil::Time timeUntil(steady_clock::time_point deadline) {
    return ceil<milliseconds>(deadline - steady_clock::now());
}

static bool isPassing(int error) { return error == EAGAIN || error == EINTR; }

CSocketUtil::CSocketUtil() : CSocketUtil(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {}

CSocketUtil::CSocketUtil(int accepted) : descriptor(accepted) {
    fcntl(descriptor, F_SETFL, O_NONBLOCK);
    const int on = 1; // requests are small, and the player waits for each
    setsockopt(descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

CSocketUtil::~CSocketUtil() {
    if (descriptor >= 0) close(descriptor);
}

bool CSocketUtil::ConnectTo(const std::string& host,
                            std::uint16_t port,
                            Time limit,
                            const std::function<bool()>& wanted) {
    const addrinfo hints = {.ai_family = AF_INET, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) != 0) return false;
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> address(found, freeaddrinfo);

    if (connect(descriptor, address->ai_addr, address->ai_addrlen) == 0) return true;
    if (errno != EINPROGRESS) return false;

    const auto deadline = steady_clock::now() + limit;
    // Waits in slices of at most 50 ms, so wanted() is asked about 20 times a second. The clamp
    // also keeps out negative values, with which poll() would wait without end.
    while (!waitFor(POLLOUT, std::clamp(timeUntil(deadline), 0ms, 50ms)))
        if (timeUntil(deadline) <= 0ms || !wanted()) return false;

    // poll() also wakes when the attempt has failed; only SO_ERROR tells the two apart.
    int error = 0;
    socklen_t size = sizeof error;
    return getsockopt(descriptor, SOL_SOCKET, SO_ERROR, &error, &size) == 0 && error == 0;
}

bool CSocketUtil::SendSocket(std::span<const std::uint8_t> bytes, Time limit) {
    const auto deadline = steady_clock::now() + limit;
    while (!bytes.empty()) {
        const ssize_t sent = send(descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (sent >= 0) {
            bytes = bytes.subspan(sent);
            continue;
        }
        if (!isPassing(errno)) return false;
        const Time left = timeUntil(deadline);
        if (left <= 0ms) return false;
        waitFor(POLLOUT, left);
    }
    return true;
}

bool CSocketUtil::DataArrival(Time limit) { return waitFor(POLLIN, limit); }

// An open reading with a count of 0 means nothing has come yet. The room must not be empty, or
// recv() answers 0 and that reads as closed.
CSocketUtil::Reading CSocketUtil::ReadSocket(std::span<std::uint8_t> room) {
    const ssize_t count = recv(descriptor, room.data(), room.size(), 0);
    if (count > 0) return {Reading::open, std::size_t(count)};
    if (count == 0) return {Reading::closed};
    return {isPassing(errno) ? Reading::open : Reading::failed};
}

bool CSocketUtil::waitFor(short event, Time limit) {
    pollfd request = {.fd = descriptor, .events = event};
    return poll(&request, 1, limit.count()) > 0;
}
