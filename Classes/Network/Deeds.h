// What a command that has succeeded counts for: the wanted tasks, and the day's activity. Game and server
// both count by this one table. Won missions are not in it, for no reply names the mission.
#pragma once

#include "Utility/byte_array.h"

struct Deed {
    int finishType = 0; // of the wanted tasks that ask for it; 0: none does
    int activity = 0;   // an ActiveDegree; 0: none
    int amount = 1;     // for the activity
};

Deed deedOf(u16 command, std::span<const u8> reply);
