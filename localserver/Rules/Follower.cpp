// The followers that a player has been given.
#include "Network/Messages/Follower.h"
#include "ResourcesManager/ItemConfig.h"
#include "localserver/Rules/Common.h"

namespace Server {

namespace {

cli_user_follower_get_list_out followersOf(const Role& role) {
    cli_user_follower_get_list_out reply = {.followers = role.followers};
    for (const package_item_t& stack : role.stacks)
        if (itemClassOf(stack.item_id) == ItemClass::card)
            reply.resources.push_back({stack.item_id, stack.count});
    return reply;
}

cli_user_follower_get_list_out getFollowers(World&, Role& role) { return followersOf(role); }

const Rules rules = {rule(Cmd::getFollowers, getFollowers)};

} // namespace

void pushFollowers(World& world, const Role& role) {
    world.push(role.user_id, Cmd::getFollowers, followersOf(role));
}

} // namespace Server
