// What the guild's three tables have in common.
#pragma once

#include "Utility/ConfReader.h"

inline constexpr TableMessages guildTableMessages{
    "GuildSkillConf::loadFromFile xmlParseDoc guild_xxx.xml failded"};
