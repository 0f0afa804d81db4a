// The temple. It keeps no record of the waves.
#include "Network/Messages/Raid.h"
#include "localserver/Rules.h"

namespace Server {

namespace {

// Its window asks again for as long as the state is not today's, and takes a hero without life for fallen.
cli_user_get_temple_activity_info_out getTemple(World& world, Role&) {
    constexpr u32 fullLife = 10000;
    return {.state_date = dateOf(world.now()), .hp_ratio = fullLife};
}

const Rules rules = {rule(Cmd::getTemple, getTemple)};

} // namespace

} // namespace Server
