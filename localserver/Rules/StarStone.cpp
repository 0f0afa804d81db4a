// The star stones that a player has been given.
#include "Network/Messages/StarStone.h"
#include "localserver/Rules.h"

namespace Server {

namespace {

cli_user_get_star_list_out getStars(World&, Role& role) {
    return {.astrologer = 1, .value_a = u32(role.spare_stars.size()), .stones = role.spare_stars};
}

const Rules rules = {rule(Cmd::getStars, getStars)};

} // namespace

} // namespace Server
