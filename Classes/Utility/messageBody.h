// A line of chat, or a notice, as the three chat stores keep it.
#pragma once

#include <cstdint>
#include <string>

struct messageBody {
    std::uint32_t UserID = 0; // the sender; 0: an empty slot
    std::uint32_t Time = 0;   // the server's
    std::string Nick;
    std::uint32_t Level = 0;
    std::uint32_t UnitID = 0; // 0 the system, 1 to 3 a hero, 100 a team's invitation
    std::uint32_t VipLevel = 0;
    std::uint32_t ChannelID = 0;
    std::uint32_t TargetID = 0; // who receives a private message
    bool IsJson = false;        // whether Msg is a coloured text
    std::string Msg;

    bool operator==(const messageBody&) const = default;
};
