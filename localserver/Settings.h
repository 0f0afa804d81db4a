// How a LocalServer is started, and what it tells the game about itself.
#pragma once

#include "Utility/byte_array.h"

#include <optional>

namespace Server {

struct Settings {
    std::string address = "127.0.0.1"; // on which it listens
    u16 httpPort = 0;                  // 0: any free one
    u16 gamePort = 0;
    std::string saveFile;     // none: all is forgotten when it ends
    std::optional<i64> time;  // given, its clock stands there until it is advanced
    u32 seed = 1;             // of prizes and draws; tokens never depend on it
    bool keepsRecords = true; // of requests and complaints, for a test to read
    bool residents = false;   // heroes of its own fill the towns and the rankings
    bool veterans = false;    // a new role is made as the story's end would leave him
};

// One entry of the list from which a player chooses. All zones are doors to the same world; an account has a
// role for each.
struct Zone {
    enum State : u32 { plain, recommended, busy, preselected };

    u32 id = 0;
    std::string name;
    State state = plain;
    std::string host; // empty and 0: this server
    u16 port = 0;
};

// What the game needs to log in.
struct Credentials {
    u32 accountId = 0;
    std::string token;
    u32 zoneId = 0;
    u32 userId = 0; // 0: the account has no role yet
};

} // namespace Server
