// The player's guild, and his post in it.
#pragma once

#include "Utility/byte_array.h"

// Whatever brings news of his membership calls this: the login, the guild's details, an event. What belongs
// to a guild in which he is no longer goes with it: its lines, its details, his place on its boss's map. An
// id of 0 says that he is in none; then the post tells how he has lost the last one, and the time when.
void setMembership(u32 guildId, std::string guildName, u8 post, u32 leaveTime = 0);

// The same from the login, after which he also hears who has let him in or taken his place meanwhile.
void renewMembership(u32 guildId, std::string guildName, u8 post, u32 leaveTime);

// What others have decided about it he is told once, as soon as he is in the town.
void addGuildNews(const std::string& line);
void tellGuildNews();
