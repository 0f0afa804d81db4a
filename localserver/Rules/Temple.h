// What the battle's and the rankings' rules ask of the temple.
#pragma once

#include "Network/Messages/Shared.h"
#include "localserver/Rules.h"

namespace Server {

void requireLifeInTemple(const Role& role);
void fallInTemple(Role& role);
u32 reviveInTemple(Role& role); // takes the gold, and answers how much

List<rank_info_t> templeRanking(const World& world); // by the week's waves

} // namespace Server
