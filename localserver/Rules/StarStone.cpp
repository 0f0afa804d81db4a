// The star stones that a player has been given.
#include "Network/Messages/StarStone.h"
#include "Utility/CostFormulas.h"
#include "localserver/Rules.h"

namespace Server {

namespace {

cli_user_get_star_list_out getStars(World&, Role& role) {
    return {.astrologer = 1, .shards = role.count(LIB_FORMULA::starShards), .stones = role.spare_stars};
}

const Rules rules = {rule(Cmd::getStars, getStars)};

} // namespace

} // namespace Server
