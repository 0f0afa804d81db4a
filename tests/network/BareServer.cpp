/*
 * Listens on a loopback port and talks to one client in plain blocking steps. accept() has to come
 * first, since it makes the peer through which everything is read and written. A request is read
 * as a head of fixed size and then the body whose length the head gives; send() builds a frame the
 * other way round and hands it to write().
 */
#include "tests/network/BareServer.h"

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

using namespace std::chrono_literals;

static constexpr auto patience = 10s;

BareServer::BareServer() : listener(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address = {.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    auto* const generic = reinterpret_cast<sockaddr*>(&address);
    // Room for one caller only: a second one hangs until the first is accepted.
    if (bind(listener, generic, size) || listen(listener, 0) || getsockname(listener, generic, &size))
        throw std::runtime_error("cannot listen");
    // The address was bound with port 0, which lets the system choose a free one; getsockname()
    // has put it into address.
    listeningPort = ntohs(address.sin_port);
}

void BareServer::stopListening() {
    if (listener >= 0) close(std::exchange(listener, -1));
}

bool BareServer::hasCaller(CSocketUtil::Time limit) const {
    pollfd request = {.fd = listener, .events = POLLIN};
    // An error of poll() counts as no caller, like a time that runs out.
    return poll(&request, 1, limit.count()) > 0;
}

void BareServer::accept() {
    if (!hasCaller(patience)) throw std::runtime_error("nobody connects");
    peer = std::make_unique<CSocketUtil>(::accept(listener, nullptr, nullptr));
    const std::string expected = "tgw_l7_forward\r\nHost: 127.0.0.1:" + std::to_string(port()) + "\r\n\r\n";
    const std::vector<u8> preamble = read(expected.size());
    EXPECT_EQ(std::string(preamble.begin(), preamble.end()), expected);
}

bool BareServer::wasHungUp() {
    u8 skipped[256];
    // Bytes that still arrive are thrown away until the socket is no longer open. Silence for the
    // whole patience means that the client has kept the line.
    while (peer->DataArrival(patience))
        if (peer->ReadSocket(skipped).outcome != CSocketUtil::Reading::open) return true;
    return false;
}

std::vector<u8> BareServer::read(std::size_t count) {
    std::vector<u8> bytes(count);
    // A socket may give fewer bytes than asked for, so the rest of the room is filled in further
    // rounds. A count of 0 waits for nothing.
    for (std::span<u8> room = bytes; !room.empty();) {
        if (!peer->DataArrival(patience)) throw std::runtime_error("nothing arrives");
        const auto reading = peer->ReadSocket(room);
        if (reading.outcome != reading.open) throw std::runtime_error("the client has hung up");
        room = room.subspan(reading.count);
    }
    return bytes;
}

BareServer::Request BareServer::receive() {
    Request request;
    decode(read(headSize), request.head);
    // The length in the head includes the head itself, so a request without a body has nothing
    // more to read.
    request.body = read(request.head.length - headSize);
    return request;
}

BareServer::Request BareServer::receive(u16 command) {
    // Ends by the exception of read() if the command does not come.
    while (true)
        if (Request request = receive(); request.head.cmd == command) return request;
}

void BareServer::write(std::span<const u8> bytes) { EXPECT_TRUE(peer->SendSocket(bytes, patience)); }

void BareServer::send(u16 command, std::span<const u8> body, u32 result) {
    std::vector<u8> frame;
    appendFrame(frame, {.cmd = command, .result = result}, body);
    write(frame);
}
