// A player of zone 3 who is connected, and a server that says only what the test tells it to.
#pragma once

#include "Network/Messages/Shared.h"
#include "ResourcesManager/GameData.h"
#include "tests/network/BareConnection.h"
#include "tests/support/online/Payloads.h"

class ConnectedPlayer : public BareConnection {
protected:
    static constexpr u32 zone = 3, me = 70001, other = 70002, guild = 55;

    ConnectedPlayer() {
        EXPECT_TRUE(GameData::loadAllConf());
        user.zoneId = zone;
        user.userId = me;
        user.nickname = "Mei";
        user.hero->roleId = 2;
        connect();
    }

    template <class In, class Out>
    void arrives(Command<In, Out> command, const std::type_identity_t<Out>& message = {}) {
        server.reply(command, message);
        deliver();
    }

    // The commands that the game has sent and the test has not yet looked at.
    std::vector<u16> sentCommands() {
        online.heartbeat(); // marks the end
        std::vector<u16> commands;
        for (u16 command; (command = server.receive().head.cmd) != Cmd::keepAlive;)
            commands.push_back(command);
        return commands;
    }

    UserDataEx& ex = *user.ex;
};
