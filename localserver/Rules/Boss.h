// The great bosses, and what the battle and the guild ask of the guild war.
#pragma once

#include "ResourcesManager/UnitBaseConf.h"
#include "localserver/Rules.h"

namespace Server {

UnitBaseConf bossFor(const Role& caller); // a match for the hero who calls it; only its attributes

void beginCityAttack(World& world, Role& role, u32 missionId); // one of the day's, however it ends
void winCity(World& world, Role& role, u32 missionId);

void handOverWar(World& world, u32 guildId, u32 newGuildId); // a guild's id changes with its leader

} // namespace Server
