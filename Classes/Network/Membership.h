// The player's guild, and his post in it.
#pragma once

#include "Utility/byte_array.h"

// Whatever brings news of his membership calls this: the login, the guild's details, an event. What belongs
// to a guild in which he is no longer goes with it: its lines, its details, his place on its boss's map. An
// id of 0 says that he is in none; then the post tells how he has lost the last one, and the time when.
void setMembership(u32 guildId, std::string guildName, u8 post, u32 leaveTime = 0);

// Whoever has lost his guild by another's deed is told so, once he is in the town.
void tellOfLostGuild();
