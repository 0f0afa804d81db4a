#include "localserver/Sockets.h"

#include <arpa/inet.h>
#include <fmt/format.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <system_error>
#include <utility>

using namespace std::chrono;

namespace Server {

namespace {

constexpr std::size_t mostQueued = 2 << 20; // a peer that reads nothing is dropped
constexpr int mostCallersARound = 20;       // so that each is heard before others could take his place

bool isPassing(int error) { return error == EAGAIN || error == EINTR; }

sockaddr_in addressOf(int descriptor) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(descriptor, reinterpret_cast<sockaddr*>(&address), &size);
    return address;
}

std::string hostIn(const sockaddr_in& address) {
    char text[INET_ADDRSTRLEN];
    return inet_ntop(AF_INET, &address.sin_addr, text, sizeof text);
}

void turnOn(int descriptor, int level, int option) {
    const int on = 1;
    setsockopt(descriptor, level, option, &on, sizeof on);
}

} // namespace

// Poller

void Poller::watch(int descriptor, short events, std::function<void()> onReady) {
    watched.push_back({descriptor, events, std::move(onReady)});
}

void Poller::wakeAt(Moment moment) { alarm = std::min(alarm.value_or(moment), moment); }

void Poller::wait() {
    std::vector<pollfd> requests;
    for (const Watched& one : watched) requests.push_back({.fd = one.descriptor, .events = one.events});
    const int limit = alarm ? std::max(ceil<milliseconds>(*alarm - steady_clock::now()), 0ms).count() : -1;
    poll(requests.data(), requests.size(), limit);
    for (std::size_t i = 0; i < watched.size(); ++i)
        if (requests[i].revents) watched[i].onReady();
}

// Listener

Listener::Listener(std::string address, u16 port) : address(std::move(address)), boundPort(port) {
    setOpen(true);
}

void Listener::setOpen(bool open) {
    if (open == (descriptor >= 0)) return;
    if (!open) return void(close(std::exchange(descriptor, -1)));

    sockaddr_in own = {.sin_family = AF_INET, .sin_port = htons(boundPort)};
    if (inet_pton(AF_INET, address.c_str(), &own.sin_addr) != 1)
        throw std::runtime_error(fmt::format("'{}' is no IPv4 address", address));

    descriptor = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    turnOn(descriptor, SOL_SOCKET, SO_REUSEADDR);
    if (bind(descriptor, reinterpret_cast<sockaddr*>(&own), sizeof own) || listen(descriptor, SOMAXCONN)) {
        const int error = errno;
        setOpen(false);
        throw std::system_error(
            error, std::generic_category(), fmt::format("cannot listen on {}:{}", address, boundPort));
    }
    boundPort = ntohs(addressOf(descriptor).sin_port);
}

void Listener::watch(Poller& poller, std::function<void(int)> onCaller) {
    poller.watch(descriptor, POLLIN, [this, onCaller] {
        for (int caller = 0; caller < mostCallersARound; ++caller) {
            const int accepted = accept4(descriptor, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
            if (accepted < 0) return;
            onCaller(accepted);
        }
    });
}

// Line

Line::Line(int accepted) : descriptor(accepted) { turnOn(descriptor, IPPROTO_TCP, TCP_NODELAY); }

Line::~Line() { ::close(descriptor); }

std::string Line::ownAddress() const { return hostIn(addressOf(descriptor)); }

void Line::watch(Poller& poller, std::function<void()> onArrival) {
    poller.watch(descriptor, POLLIN, std::move(onArrival));
    if (queue.empty()) return;
    if (queue.front().due > steady_clock::now()) poller.wakeAt(queue.front().due);
    else poller.watch(descriptor, POLLOUT, [this] { flush(); });
}

std::size_t Line::read(std::span<u8> room) {
    const ssize_t count = recv(descriptor, room.data(), room.size(), 0);
    if (count > 0) lastHeard = steady_clock::now();
    if (count > 0) return count;
    if (count == 0 || !isPassing(errno)) close();
    return 0;
}

void Line::write(std::span<const u8> bytes, milliseconds delay) {
    if (!bytes.empty()) enqueue({bytes.begin(), bytes.end()}, delay);
}

void Line::hangUp(milliseconds delay) { enqueue({}, delay); }

void Line::enqueue(std::vector<u8> bytes, milliseconds delay) {
    queuedBytes += bytes.size();
    if (queuedBytes > mostQueued) return close();
    const Moment now = steady_clock::now();
    queue.push_back({(queue.empty() ? now : std::max(now, queue.back().due)) + delay, std::move(bytes)});
}

void Line::endRound(bool isSaved) {
    if (isSaved) flush();
    else if (!queue.empty()) close();
}

void Line::flush() {
    while (!closed && !queue.empty() && queue.front().due <= steady_clock::now()) {
        std::vector<u8>& bytes = queue.front().bytes;
        if (bytes.empty()) return close();

        const ssize_t sent = send(descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (sent < 0) {
            if (!isPassing(errno)) close();
            return;
        }
        queuedBytes -= sent;
        bytes.erase(bytes.begin(), bytes.begin() + sent);
        if (bytes.empty()) queue.pop_front();
    }
}

} // namespace Server
