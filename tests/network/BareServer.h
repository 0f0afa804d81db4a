// The far end of the connection with nothing behind it: the test says every byte. It has no thread; what
// waits gives up after some seconds and fails the test.
#pragma once

#include "Network/CSocketUtil.h"
#include "Network/Commands.h"
#include "Network/Frame.h"

#include <gmock/gmock.h>

class BareServer {
public:
    struct Request {
        cli_proto_head_t head;
        std::vector<u8> body;
    };

    BareServer();
    ~BareServer() { stopListening(); }

    u16 port() const { return listeningPort; }
    bool hasCaller(CSocketUtil::Time limit) const;
    void accept(); // and checks the preamble
    void hangUp() { peer.reset(); }
    bool wasHungUp(); // waits for it, and skips what still arrives
    void stopListening();

    Request receive();
    Request receive(u16 command); // skips others

    template <class In, class Out> In expect(Command<In, Out> command) {
        In request;
        EXPECT_TRUE(decode(receive(command).body, request)) << "request " << command.id;
        return request;
    }

    void write(std::span<const u8> bytes);
    void send(u16 command, std::span<const u8> body = {}, u32 result = 0);

    template <class In, class Out>
    void reply(Command<In, Out> command, const std::type_identity_t<Out>& message) {
        send(command, encoded(message));
    }

private:
    std::vector<u8> read(std::size_t count);

    int listener;
    u16 listeningPort = 0;
    std::unique_ptr<CSocketUtil> peer;
};
