/*
 * Writes and cuts frames, each a head with the total length followed by a body. Received bytes go
 * into the space that room gives, and next then hands out the whole frames one by one. When it
 * gives none, isBroken tells an impossible length from a frame still incomplete.
 */
#include "Network/Frame.h"

#include "Network/Commands.h"

#include <fmt/format.h>
#include <zlib.h>

std::string gatewayPreamble(std::string_view host, u16 port) {
    return fmt::format("tgw_l7_forward\r\nHost: {}:{}\r\n\r\n", host, port);
}

u32 calc_sum(u32 userId, std::span<const u8> body) {
    if (body.empty()) return 0;
    // Only the user id's low 16 bits count: 0x12345 gives the bytes 0x45 and 0x23.
    const u8 key[] = {u8(userId), u8(userId >> 8)};
    return crc32(crc32(0, key, sizeof key), body.data(), body.size());
}

u32 checkWordFor(u16 cmd, u32 userId, u32 version, std::span<const u8> body) {
    return cmd == Cmd::login || cmd == Cmd::keepAlive ? version : calc_sum(userId, body);
}

void appendFrame(std::vector<u8>& output, cli_proto_head_t head, std::span<const u8> body) {
    head.length = headSize + body.size();
    byte_array_t(&output).write(head);
    output.insert(output.end(), body.begin(), body.end());
}

static bool isPossible(const cli_proto_head_t& head) {
    return head.length >= headSize && head.length <= maxFrameSize;
}

std::optional<Frame> firstFrame(std::span<const u8> bytes) {
    cli_proto_head_t head;
    if (!byte_array_t(bytes).read(head) || !isPossible(head) || head.length > bytes.size()) return {};
    return Frame{head, bytes.subspan(headSize, head.length - headSize)};
}

// Moves the uncut bytes to the front, over frames that next has given out. Their bodies point into
// this buffer, so they must be used before this call.
std::span<u8> FrameCutter::room() {
    std::memmove(buffer.data(), buffer.data() + begin, end - begin);
    end -= begin;
    begin = 0;
    return std::span(buffer).subspan(end);
}

std::optional<Frame> FrameCutter::next() {
    const auto frame = firstFrame(uncut());
    if (frame) begin += frame->head.length;
    return frame;
}

bool FrameCutter::isBroken() const {
    cli_proto_head_t head;
    return byte_array_t(uncut()).read(head) && !isPossible(head);
}
