// The arena and the rankings. Nobody is on their ladders.
#include "Network/Messages/Arena.h"
#include "localserver/Rules.h"

namespace Server {

namespace {

// The game takes the player's prestige from this reply.
cli_user_get_arena_info_out getArena(World&, Role& role) { return {.prestige = role.prestige}; }

cli_user_rank_info_out getRanking(World&, Role&, const cli_user_rank_info_in& request) {
    return {.value_a = request.rank_kind};
}

const Rules rules = {
    rule(Cmd::getArena, getArena),
    rule(Cmd::getRanking, getRanking),
};

} // namespace

} // namespace Server
