// What the server says in words, in the language that it was started with: assets/config/practice.xml.
#pragma once

#include "Utility/ConfReader.h"

namespace Server {

struct NoticeLine {
    CONF_FIELDS((Str<255>, text, required))
};

struct GiftTitle {
    CONF_FIELDS((Str<31>, ID, required), (Str<31>, title, required))
};

struct Resident {
    CONF_FIELDS((Str<31>, name, required),
                (u32, hero, required),
                (u32, level, required),
                (u32, town, required))
};

struct Charter {
    CONF_FIELDS((Str<31>, name, required),
                (u32, leader, required), // the resident's place, from 1 on
                (i32, level, required),
                (Str<269>, bulletin, required))
};

struct Words {
    CONF_FIELDS((Str<31>, zone, required),
                (Str<15>, support, required), // what stands under the two ways to reach the makers
                (Str<15>, supportToo, required),
                (Str<127>, guildApplicants, required),
                (Str<127>, guildBoss, required),
                (Elements<NoticeLine>, notice, required, "NOTICE"),
                (Elements<GiftTitle>, gifts, required, "GIFT"),
                (Elements<Resident>, residents, required, "RESIDENT"),
                (Elements<Charter>, guilds, required, "GUILD"))
};

} // namespace Server
