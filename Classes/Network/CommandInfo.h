// What can be done with a command when only its id is known. All messages are compiled once, behind this.
#pragma once

#include "Network/Frame.h"

struct MessageInfo {
    std::vector<u8> (*blank)();                        // the bytes of one that is all zero and empty
    bool (*isWhole)(std::span<const u8> body);         // neither too short nor too long
    std::string (*describe)(std::span<const u8> body); // for the log: without its secrets
};

struct CommandInfo {
    u16 id;
    const char* name;
    MessageInfo request;
    MessageInfo reply;
};

std::span<const CommandInfo> allCommands();
const CommandInfo* findCommand(u16 id); // null for an unknown one

// A line of the log: "-> chat {channel: 1, text: "Hello"}", or "<- chat refused with 10127". Who is not the
// game itself is named before it.
void logMessage(MessageInfo CommandInfo::*side, const Frame& message, const std::string& who = {});
