// The followers that a player has been given.
#include "Network/Messages/Follower.h"
#include "ResourcesManager/ItemConfig.h"
#include "localserver/Rules.h"

namespace Server {

namespace {

cli_user_follower_get_list_out getFollowers(World&, Role& role) {
    cli_user_follower_get_list_out reply = {.followers = role.followers};
    for (const package_item_t& stack : role.stacks)
        if (itemClassOf(stack.item_id) == ItemClass::card)
            reply.resources.push_back({stack.item_id, stack.count});
    return reply;
}

const Rules rules = {rule(Cmd::getFollowers, getFollowers)};

} // namespace

} // namespace Server
