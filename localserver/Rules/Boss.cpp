// The great bosses. None is out.
#include "Network/Messages/Boss.h"
#include "localserver/Rules.h"

namespace Server {

namespace {

// An empty reply would send the player to the boss's map.
cli_user_check_world_boss_out checkBoss(World&, Role&, const cli_user_check_world_boss_in& request) {
    return {.boss_kind = request.boss_kind, .ended = request.look_only, .closed = 1};
}

cli_user_get_world_boss_info_out getBoss(World&, Role&, const cli_user_get_world_boss_info_in& request) {
    return {.boss_kind = request.boss_kind};
}

cli_guild_wareve_state_out getGuildBoss(World&, Role&) {
    constexpr u32 timeIsOver = 1;
    return {.state = timeIsOver};
}

const Rules rules = {
    rule(Cmd::checkBoss, checkBoss),
    rule(Cmd::getBoss, getBoss),
    rule(Cmd::getGuildBoss, getGuildBoss),
};

} // namespace

} // namespace Server
