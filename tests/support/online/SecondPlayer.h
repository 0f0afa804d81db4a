// Another player, as a bare connection to a LocalServer: a process has only one player's state. It has no
// thread; what waits throws after some seconds.
//
//     SecondPlayer mei(server, "Mei");
//     mei.ask(Cmd::chat, {.channel = 1, .text = "Hello"});
//     EXPECT_EQ(mei.next(Cmd::teamEntered).member.nick, "Li");
#pragma once

#include "Network/CSocketUtil.h"
#include "localserver/LocalServer.h"

class SecondPlayer {
public:
    using Received = Server::Request;

    explicit SecondPlayer(u16 gamePort, bool greets = true);                      // only connected
    SecondPlayer(LocalServer& server, const Server::Credentials& credentials);    // logged in
    SecondPlayer(LocalServer& server, const std::string& nick, u32 roleType = 1); // with a new role

    // Answers the result. Without a role in the credentials, one is created of the name and the type.
    u32 logIn(const Server::Credentials& credentials, std::string_view nick = "", u16 roleType = 0);

    // The reply; throws when the request is refused.
    template <class In, class Out>
    Out ask(Command<In, Out> command, const std::type_identity_t<In>& request = {}) {
        send(command, encoded(request));
        return next(command);
    }

    // The error's code; 0 when it is granted.
    template <class In, class Out>
    u32 result(Command<In, Out> command, const std::type_identity_t<In>& request = {}) {
        send(command, encoded(request));
        return receive(command).head.result;
    }

    // The oldest frame of this command that has not been taken, pushed or not.
    template <class In, class Out> Out next(Command<In, Out> command) {
        Out message;
        const Received frame = receive(command);
        if (frame.head.result != 0 || !decode(frame.body, message)) throwUnfit(frame);
        return message;
    }

    Received receive(u16 command);
    bool hasReceived(u16 command); // of all that the server has sent so far
    bool isCutOff();               // waits for it

    // Forgets older frames of the command, so that the next is its reply.
    void send(u16 command, std::span<const u8> body);
    void write(std::span<const u8> bytes);

    u32 userId = 0;
    u32 version;

private:
    void sendAs(u32 sender, u16 command, std::span<const u8> body);
    bool readMore(CSocketUtil::Time limit); // false when nothing has come
    [[noreturn]] static void throwUnfit(const Received& frame);

    CSocketUtil socket;
    FrameCutter cutter;
    std::deque<Received> inbox;
    bool isClosed = false;
};
