// Friends and the black list. One asks and the other accepts; then each has the other.
#include "Network/Messages/Friend.h"
#include "Network/ChatLines.h"
#include "Rules/WelfareRules.h"
#include "localserver/Rules/Claims.h"
#include "localserver/Rules/Common.h"
#include "localserver/Rules/Fights.h"

namespace Server {

bool hasRelation(const Role& role, u32 otherId, RelationKind kind) {
    const Relation* const relation = findBy(role.relations, &Relation::user_id, otherId);
    return relation && relation->kind == kind;
}

u32 socialIdOf(const Role& role) { return role.isResident() ? role.user_id : role.account_id; }

namespace {

constexpr std::size_t mostStrangers = 10;

void forget(Role& role, u32 otherId) { eraseBy(role.relations, &Relation::user_id, otherId); }

void relate(Role& role, u32 otherId, RelationKind kind) {
    if (Relation* const known = findBy(role.relations, &Relation::user_id, otherId)) known->kind = kind;
    else role.relations.push_back({otherId, kind});
}

// Friends, blocked players and requests have so many places each.
bool hasRoomFor(const Role& role, RelationKind kind) {
    return std::cmp_less(std::ranges::count(role.relations, kind, &Relation::kind), FriendList::mostFriends);
}

void tell(World& world, const Role& sender, const Role& receiver, FriendSignal signal) {
    world.push(receiver.user_id, Cmd::chat, chatLine(world, sender, signal, receiver.user_id));
}

// Asking takes no place in the asker's list, which may have filled since: then his request lapses.
void befriend(World& world, Role& role, Role& asker) {
    if (!asker.isResident() && !hasRoomFor(asker, befriended)) return forget(role, asker.user_id);
    relate(role, asker.user_id, befriended);
    relate(asker, role.user_id, befriended);
    tell(world, role, asker, friendAccepted);
}

// Whatever there was between them ends, but for the other's black list.
void part(World& world, Role& role, Role& other) {
    forget(role, other.user_id);
    if (hasRelation(other, role.user_id, befriended)) tell(world, role, other, friendRemoved);
    if (!hasRelation(other, role.user_id, blocked)) forget(other, role.user_id);
}

void ask(World& world, Role& role, Role& other) {
    if (hasRelation(role, other.user_id, asking)) return befriend(world, role, other);
    if (other.isResident() && !hasRelation(role, other.user_id, befriended))
        return befriend(world, other, role);
    if (findBy(other.relations, &Relation::user_id, role.user_id)) return;
    if (!hasRoomFor(other, asking)) // the oldest request makes way
        other.relations.erase(std::ranges::find(other.relations, asking, &Relation::kind));
    forget(role, other.user_id);
    relate(other, role.user_id, asking);
    tell(world, role, other, friendRequested);
}

friend_info_t entryFor(const Role& other, u32 relation) {
    return {.relation = relation,
            .user_id = other.user_id,
            .account_id = socialIdOf(other),
            .unit_id = u16(other.role_id),
            .nick = other.nickname,
            .level = other.level(),
            .fight_points = other.fightPoints()};
}

// Players before residents, and of each those nearest in level.
std::vector<const Role*> strangersTo(const World& world, const Role& role) {
    std::vector<const Role*> strangers;
    for (const Role& other : world.roles)
        if (&other != &role && !findBy(role.relations, &Relation::user_id, other.user_id))
            strangers.push_back(&other);
    std::ranges::stable_sort(strangers, {}, [&](const Role* other) {
        return std::pair(other->isResident(), std::abs(i64(other->level()) - role.level()));
    });
    return strangers;
}

// So that his friend window is not empty when he first opens it.
void greetNewcomer(World& world, Role& role) {
    constexpr std::size_t askers = 2;
    for (const Role* other : strangersTo(world, role))
        if (other->isResident() && role.relations.size() < askers) relate(role, other->user_id, asking);
}

void forgetRemoved(World& world, Role& gone) {
    for (const Role& other : world.roles)
        if (findBy(other.relations, &Relation::user_id, gone.user_id))
            forget(world.edit(other), gone.user_id);
}

cli_user_get_friend_list_out
getFriends(World& world, Role& role, const cli_user_get_friend_list_in& request) {
    const u32 list = request.list_kind;
    cli_user_get_friend_list_out reply;
    if (list == FriendList::near || list == FriendList::recommended) {
        for (const Role* other : strangersTo(world, role)) {
            const bool isThere = list != FriendList::near || world.online.contains(other->user_id);
            if (isThere && reply.friends.size() < mostStrangers) reply.friends.push_back(entryFor(*other, 0));
        }
        return reply;
    }
    for (const Relation& relation : role.relations) {
        const bool isListed =
            relation.kind == blocked
                ? list == FriendList::black
                : list == FriendList::friends || (list == FriendList::team && relation.kind == befriended);
        if (!isListed) continue;
        reply.friends.push_back(
            entryFor(required(world.findRole(relation.user_id), Error::unknownPlayer), relation.kind));
    }
    return reply;
}

Role& otherPlayer(World& world, const Role& role, u32 userId) {
    require(userId != role.user_id, Error::notYourself);
    return world.edit(required(world.findRole(userId), Error::unknownPlayer));
}

void addFriend(World& world, Role& role, const cli_user_add_friend_in& request) {
    Role& other = otherPlayer(world, role, request.target_id);
    if (request.list_kind != 0) {
        require(hasRoomFor(role, blocked), Error::tooManyFriends);
        part(world, role, other);
        relate(role, other.user_id, blocked);
    } else {
        require(!hasRelation(role, other.user_id, befriended), Error::alreadyFriends);
        require(hasRoomFor(role, befriended), Error::tooManyFriends);
        ask(world, role, other);
    }
}

void addFriends(World& world, Role& role, const cli_user_add_friend_list_in& request) {
    require(request.players.size() <= mostStrangers, Error::badData);
    for (const add_friend_info_t& player : request.players)
        if (const Role* const other = world.findRole(player.user_id); other && other != &role)
            ask(world, role, world.edit(*other));

    u8& rewarded = role.progress.extension.recommendation_rewards;
    if (const auto bracket = WelfareRules::openFriendBracket(role.level(), rewarded)) {
        setBit(rewarded, *bracket);
        pushGoods(world, role, grantRecipe(world, role, WelfareRules::friendRecipe(*bracket)).items);
    }
}

void answerFriendRequests(World& world, Role& role, const cli_user_deal_friend_reqeust_in& request) {
    require(!request.accept || hasRoomFor(role, befriended), Error::tooManyFriends);
    for (const u32 userId : request.user_ids) {
        const Role* const asker = world.findRole(userId);
        if (!asker || !hasRelation(role, userId, asking)) continue;
        if (request.accept && hasRoomFor(role, befriended)) befriend(world, role, world.edit(*asker));
        else forget(role, userId);
    }
}

void removeFriend(World& world, Role& role, const cli_user_add_friend_in& request) {
    part(world, role, otherPlayer(world, role, request.target_id));
}

cli_user_find_user_from_nick_out
findUser(World& world, Role& role, const cli_user_find_user_from_nick_in& request) {
    const std::string nick = request.nick.str();
    const auto isAlike = [&](const Role& one) { // but for the capitals
        return strcasecmp(one.nickname.str().c_str(), nick.c_str()) == 0;
    };
    const auto isAnother = [&](const Role& one) { return &one != &role && isAlike(one); };
    const Role* found = findBy(world.roles, &Role::nickname, nick);
    if (!found) found = findBy(world.roles, isAnother, true);
    if (!found && isAlike(role)) found = &role;
    if (!found) return {};
    return {.user_id = found->user_id,
            .unit_id = found->role_id,
            .nick = found->nickname,
            .level = found->level()};
}

cli_user_invite_info_out getInviteInfo(World&, Role& role) { return {.invite_id = role.user_id}; }

const Rules friendRules = {
    rule(Cmd::getFriends, getFriends),
    rule(Cmd::addFriend, addFriend),
    rule(Cmd::addFriends, addFriends),
    rule(Cmd::answerFriendRequests, answerFriendRequests),
    rule(Cmd::removeFriend, removeFriend),
    rule(Cmd::findUser, findUser),
    rule(Cmd::getInviteInfo, getInviteInfo),
    at(Occasion::creation, greetNewcomer),
    at(Occasion::removal, forgetRemoved),
};

} // namespace

} // namespace Server
