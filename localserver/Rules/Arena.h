// What other rules ask of the arena.
#pragma once

#include "localserver/Rules.h"

namespace Server {

u32 arenaRankOf(const World& world, const Role& role); // from 1; 0 for one who has never come

} // namespace Server
