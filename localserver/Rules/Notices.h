// News for one player that must reach him: notices, private lines, a guild's refusal. They are kept until he
// surely has them, and told again at his next login; the game knows which lines it has had.
#pragma once

#include "Network/Messages/Activity.h"
#include "localserver/Rules.h"

namespace Server {

void tellSurely(World& world, Role& role, u16 command, std::vector<u8> body);

// What has happened to him while he did something else. The town shows an icon for each kind until he has
// read it.
enum class Notice : u32 {
    escortRobbed = SysMsg::escortRobbed,
    escortArrived = SysMsg::escortArrived,
    arenaReport = SysMsg::arenaChallenged,
    bossReward = SysMsg::worldBossReward
};

void notify(World& world, Role& role, Notice kind); // one more of it

u32 midnightsBetween(u32 earlier, u32 later); // for the reports that a notice leads to

} // namespace Server
