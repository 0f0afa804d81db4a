// What the guild's shop and its war ask of the guild.
#pragma once

#include "localserver/Rules.h"
#include "localserver/State.h"

struct GuildLevelConf_t;

namespace Server {

RECORD(GuildStanding,
       (u32, contributed), // in all, to whichever guild
       (u32, war_attacks), // today
       (u32, last_seen))   // when his latest day in the game began
inline const RoleState<GuildStanding> standingOf("guild_standing");

// The player's own, in which he must hold at least this post.
const Guild& guildOf(const World& world, const Role& role, u8 leastPost = GuildPost::member);
std::vector<const Role*> membersOf(const World& world, const Guild& guild);
const GuildLevelConf_t& levelOf(const Guild& guild);

void takeContribution(Role& role, u32 amount); // throws when it is lacking

} // namespace Server
