/*
 * Speaks the protocol over a plain socket, with no state of the game behind it. Requests go out
 * through sendAs(), which frames them; readMore() cuts what arrives into frames and puts them into
 * one inbox, from which receive() takes the oldest of a command. Nothing is read in between:
 * frames reach the inbox only while a call sends or waits.
 */
#include "tests/support/online/SecondPlayer.h"

#include "Network/CommandInfo.h"
#include "Network/Messages/Session.h"
#include "Utility/CommonUtility.h"
#include "Utility/ConfigTXT.h"
#include "localserver/Lists.h"
#include "tests/support/Sandbox.h"
#include "tests/support/online/GameClient.h"

#include <fmt/format.h>

using namespace std::chrono_literals;

static constexpr auto patience = 10s;

static u16 commandOf(const SecondPlayer::Received& frame) { return frame.head.cmd; }

SecondPlayer::SecondPlayer(u16 gamePort, bool greets)
    : version(ConfigTXT::getInstance()->readInt("Version_Android")) {
    if (!socket.ConnectTo("127.0.0.1", gamePort, patience, [] { return true; }))
        throw std::runtime_error("cannot connect");
    const std::string preamble = gatewayPreamble("127.0.0.1", gamePort);
    if (greets) write(Server::Bytes(preamble.begin(), preamble.end()));
}

SecondPlayer::SecondPlayer(LocalServer& server, const Server::Credentials& credentials)
    : SecondPlayer(server.gamePort()) {
    if (const int error = logIn(credentials))
        throw std::runtime_error(testing::PrintToString(Refusal{Cmd::login, error}) + testLines());
}

// The server makes the role first, so the credentials already name one and the login needs no
// nickname.
SecondPlayer::SecondPlayer(LocalServer& server, const std::string& nick, u32 roleType)
    : SecondPlayer(server, server.addPlayer(nick, roleType)) {}

// The login's two replies stay, for next() to take.
u32 SecondPlayer::logIn(const Server::Credentials& credentials, std::string_view nick, u16 roleType) {
    cli_user_login_in request = {.zone_id = credentials.zoneId,
                                 .role_id = credentials.userId,
                                 .role_type = roleType,
                                 .nickname = nick};
    const std::string token = hex2str(credentials.token);
    // The token travels as hex digits, two for each byte, and is cut off at the size of the field.
    std::copy_n(
        token.begin(), std::min(token.size(), request.session.token.size()), request.session.token.begin());
    // The account stands as the sender, since the user's number is known only from the reply.
    sendAs(credentials.accountId, Cmd::login, encoded(request));

    const Received reply = receive(Cmd::login);
    if (reply.head.result != 0) return reply.head.result;
    userId = reply.head.user_id;
    // Waiting by command makes the order of arrival unimportant; both go back into the inbox,
    // where next() can find them. After a refusal nothing is put back and userId stays as it was.
    inbox.push_back(receive(Cmd::loginEx));
    inbox.push_back(reply);
    return 0;
}

SecondPlayer::Received SecondPlayer::receive(u16 command) {
    while (true) {
        if (const auto found = std::ranges::find(inbox, command, commandOf); found != inbox.end()) {
            Received frame = std::move(*found);
            inbox.erase(found);
            return frame;
        }
        if (!readMore(patience))
            throw std::runtime_error("no " + commandName(command) + " arrives" + testLines());
    }
}

bool SecondPlayer::hasReceived(u16 command) {
    // The reply to this request comes behind all that was sent before it, so by then those frames
    // are in the inbox. The frame that is found stays there.
    ask(Cmd::keepAlive);
    return Server::findBy(inbox, commandOf, command);
}

// Reading on until nothing comes can mean a closed connection or mere silence for the whole
// patience; isClosed tells the two apart.
bool SecondPlayer::isCutOff() {
    while (readMore(patience)) {
    }
    return isClosed;
}

void SecondPlayer::send(u16 command, std::span<const u8> body) { sendAs(userId, command, body); }

void SecondPlayer::sendAs(u32 sender, u16 command, std::span<const u8> body) {
    // First takes in what has already arrived, without waiting, so that old pushes of this command
    // are dropped too. Otherwise receive() would take such a push for the reply. Frames of other
    // commands stay.
    while (readMore(0ms)) {
    }
    Server::eraseBy(inbox, commandOf, command);

    logMessage(&CommandInfo::request, {{.cmd = command}, body}, std::to_string(sender) + " ");
    Server::Bytes frame;
    appendFrame(
        frame,
        {.cmd = command, .user_id = sender, .check_word = checkWordFor(command, sender, version, body)},
        body);
    write(frame);
}

void SecondPlayer::write(std::span<const u8> bytes) {
    if (!socket.SendSocket(bytes, patience)) throw std::runtime_error("cannot send");
}

bool SecondPlayer::readMore(CSocketUtil::Time limit) {
    if (isClosed || !socket.DataArrival(limit)) return false;
    const CSocketUtil::Reading reading = socket.ReadSocket(cutter.room());
    cutter.received(reading.count);
    // One read may bring several frames or only part of one, so this goes on until no whole frame
    // is left.
    while (const auto frame = cutter.next()) {
        logMessage(&CommandInfo::reply, *frame, std::to_string(userId) + " ");
        inbox.push_back({frame->head, {frame->body.begin(), frame->body.end()}});
    }
    isClosed = reading.outcome != reading.open;
    return !isClosed;
}

// A result of 0 means that the body could not be decoded, so its size is told instead of an error.
void SecondPlayer::throwUnfit(const Received& frame) {
    const u16 command = frame.head.cmd;
    const int error = frame.head.result;
    const std::string why = error ? testing::PrintToString(Refusal{command, error})
                                  : fmt::format("{} has {} bytes", commandName(command), frame.body.size());
    throw std::runtime_error(why + testLines());
}
