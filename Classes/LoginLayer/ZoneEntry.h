// One game server, as the account service lists it, with the player's role on it.
#pragma once

#include <cstdint>
#include <string>

struct ZoneEntry {
    enum State {
        plain,
        recommended,
        busy,
        preselected
    }; // the last is recommended too, and a newcomer's pick

    std::int32_t id = 0;
    std::string name;
    std::string ip;
    std::uint16_t port = 0;
    std::int32_t state = plain;

    std::int32_t roleUid = 0;
    std::int32_t roleType = 0;
    std::int32_t roleLevel = 0;

    bool hasRole() const { return roleUid != 0; }
};
