// What has happened to a player while he did something else. The town shows an icon for each kind, which the
// game keeps until he has read it; here it waits until he can be told.
#pragma once

#include "Network/Messages/Activity.h"
#include "localserver/Rules.h"

namespace Server {

enum class Notice : u32 {
    escortRobbed = SysMsg::escortRobbed,
    escortArrived = SysMsg::escortArrived,
    arenaChallenged = SysMsg::arenaChallenged
};

void notify(World& world, Role& role, Notice kind); // counts one more of it, and tells him if he is there
void withdrawNotice(Role& role, Notice kind);

u32 daysBetween(u32 earlier, u32 later); // midnights, for the reports that a notice leads to

} // namespace Server
