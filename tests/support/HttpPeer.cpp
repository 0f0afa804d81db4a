/*
 * A small HTTP server on the loopback address that gives scripted answers. One thread takes
 * connections in turn: it reads a whole request, records it, picks the answer for its path, sends
 * it and closes or holds the connection. The test's thread adds answers and reads the requests
 * meanwhile, so scripts and received are touched under guard. Every wait also watches endSignal,
 * which lets the destructor stop the thread at any point.
 */
#include "tests/support/HttpPeer.h"

#include <fmt/format.h>

#include <cstring>
#include <sstream>
#include <system_error>

#include <arpa/inet.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

std::string bytesOf(const HttpPeer::Answer& answer) {
    // Status 0 sends nothing at all, and the connection is then just closed or held.
    if (answer.status == 0) return {};
    // The length announced is that of the full body even when it is cut: 10 bytes with cutAfter 4
    // announce 10 and send 4. Extra headers must bring their own line ends.
    return fmt::format("HTTP/1.1 {} Scripted\r\nContent-Length: {}\r\nConnection: close\r\n{}\r\n{}",
                       answer.status,
                       answer.body.size(),
                       answer.headers,
                       answer.body.substr(0, answer.cutAfter.value_or(answer.body.size())));
}

std::size_t contentLength(const std::string& headers) {
    // The leading newline ties the name to the start of a line. Without such a header the length
    // is 0.
    constexpr std::string_view name = "\ncontent-length:";
    const char* line = strcasestr(headers.c_str(), name.data());
    return line ? std::strtoul(line + name.size(), nullptr, 10) : 0;
}

} // namespace

HttpPeer::HttpPeer()
    : listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)), endSignal(eventfd(0, EFD_CLOEXEC)) {
    // The port is left at 0, so the system picks a free one, and getsockname reads it back.
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    auto* const anyAddress = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    if (bind(listener, anyAddress, size) || listen(listener, SOMAXCONN) ||
        getsockname(listener, anyAddress, &size)) {
        throw std::system_error(errno, std::generic_category(), "HttpPeer");
    }
    port = ntohs(address.sin_port);
    server = std::thread(&HttpPeer::serve, this);
}

HttpPeer::~HttpPeer() {
    // Nobody reads this value, so the signal stays up for all later waits. The thread is joined
    // before the descriptors it uses are closed.
    eventfd_write(endSignal, 1);
    server.join();
    close(listener);
    close(endSignal);
}

std::string HttpPeer::url(const std::string& target) const {
    return fmt::format("http://127.0.0.1:{}{}", port, target);
}

void HttpPeer::answer(const std::string& path, Answer answer) {
    const std::scoped_lock lock(guard);
    scripts[path].push_back(std::move(answer));
}

std::vector<HttpPeer::Request> HttpPeer::requests() const {
    const std::scoped_lock lock(guard);
    return received;
}

void HttpPeer::serve() {
    std::vector<int> hanging;
    while (waitFor(listener, POLLIN)) {
        const int connection = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
        if (connection < 0) continue;
        const auto request = readRequest(connection);
        const Answer answer = request ? takeAnswer(*request) : Answer{.status = 0};

        const std::string bytes = bytesOf(answer);
        for (std::string_view rest = bytes; !rest.empty() && waitFor(connection, POLLOUT);) {
            const auto sent = send(connection, rest.data(), rest.size(), MSG_NOSIGNAL);
            if (sent < 0) break;
            rest.remove_prefix(sent);
        }
        // A held connection stays open until the server ends, so the client sees neither more
        // bytes nor a close.
        if (answer.hangs) hanging.push_back(connection);
        else close(connection);
    }
    for (int connection : hanging) close(connection);
}

std::optional<HttpPeer::Request> HttpPeer::readRequest(int connection) const {
    std::string bytes;
    const auto readMore = [&] {
        char block[4096];
        const auto size = waitFor(connection, POLLIN) ? read(connection, block, sizeof block) : 0;
        if (size > 0) bytes.append(block, size);
        return size > 0;
    };

    constexpr std::string_view emptyLine = "\r\n\r\n";
    while (bytes.find(emptyLine) == bytes.npos) {
        if (!readMore()) return std::nullopt;
    }
    const std::size_t bodyStart = bytes.find(emptyLine) + emptyLine.size();

    Request request{.headers = bytes.substr(0, bodyStart)};
    std::istringstream(request.headers) >> request.method >> request.target;
    while (bytes.size() < bodyStart + contentLength(request.headers)) {
        if (!readMore()) return std::nullopt;
    }
    request.body = bytes.substr(bodyStart);
    return request;
}

HttpPeer::Answer HttpPeer::takeAnswer(const Request& request) {
    const std::scoped_lock lock(guard);
    received.push_back(request);
    // The query is no part of the key: "/a?x=1" uses the script of "/a".
    auto& script = scripts[request.target.substr(0, request.target.find('?'))];
    if (script.empty()) return {.status = 404, .body = "Not found"};
    Answer answer = script.front();
    // The last answer stays and repeats: with A and B scripted, three requests get A, B, B.
    if (script.size() > 1) script.pop_front();
    return answer;
}

bool HttpPeer::waitFor(int socket, short event) const {
    pollfd watched[] = {{.fd = endSignal, .events = POLLIN}, {.fd = socket, .events = event}};
    while (poll(watched, std::size(watched), -1) < 0 && errno == EINTR) {
    }
    // Only the end signal makes this false, even if the socket is ready too. An error on the
    // socket counts as ready and shows in the read or send that follows.
    return watched[0].revents == 0;
}
