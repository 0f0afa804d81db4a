// How messages lie on the connection, for both of its ends. The client opens with the gateway's preamble;
// after that each side sends frames: a header of 18 bytes and a body.
#pragma once

#include "Utility/byte_array.h"

#include <optional>

RECORD(cli_proto_head_t,
       (u32, length), // of the whole frame
       (u16, cmd),
       (u32, user_id),    // for the login, the account's id
       (u32, check_word), // of a request: checkWordFor()
       (u32, result))     // of a reply: an error code, whose text is then the body, if there is one

inline constexpr u32 headSize = 18;
inline constexpr u32 maxFrameSize = 262143;

struct Frame {
    cli_proto_head_t head;
    std::span<const u8> body;
};

std::string gatewayPreamble(std::string_view host, u16 port); // ends with an empty line

// CRC-32 over the two low bytes of the user id and the body; 0 for an empty body.
u32 calc_sum(u32 userId, std::span<const u8> body);

// The client's version for the login and the keep-alive, else the sum.
u32 checkWordFor(u16 cmd, u32 userId, u32 version, std::span<const u8> body);

// Works out the header's length itself.
void appendFrame(std::vector<u8>& output, cli_proto_head_t head, std::span<const u8> body);

// The frame with which these bytes begin, if all of it is there.
std::optional<Frame> firstFrame(std::span<const u8> bytes);

// Cuts what arrives into frames, however it was split on the way:
//
//     cutter.received(read(socket, cutter.room()));
//     while (const auto frame = cutter.next()) ...
class FrameCutter {
public:
    std::span<u8> room(); // never empty once next() has run dry; the frames so far end here
    void received(std::size_t count) { end += count; }

    std::optional<Frame> next();
    bool isBroken() const; // the next frame has an impossible length: nothing behind it can be trusted
    bool hasMore() const { return isBroken() || firstFrame(uncut()); }

private:
    std::span<const u8> uncut() const { return {buffer.data() + begin, end - begin}; }

    std::vector<u8> buffer = std::vector<u8>(maxFrameSize + 1);
    std::size_t begin = 0;
    std::size_t end = 0;
};
