// The great bosses. None is out.
#include "Network/Messages/Boss.h"
#include "localserver/Rules.h"

namespace Server {

namespace {

// An empty reply would send the player to the boss's map.
cli_user_check_world_boss_out checkBoss(World&, Role&, const cli_user_check_world_boss_in& request) {
    return {.boss_kind = request.boss_kind, .ended = request.look_only, .closed = 1};
}

const Rules rules = {rule(Cmd::checkBoss, checkBoss)};

} // namespace

} // namespace Server
