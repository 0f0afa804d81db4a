// Who stands where, a look at another player, and chat.
#include "Network/Messages/Town.h"
#include "Network/ChatLines.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "localserver/Rules/Common.h"
#include "localserver/Rules/Notices.h"

#include <cmath>

namespace Server {

namespace {

using TownAction::enters, TownAction::leaves, TownAction::moves;

constexpr std::size_t mostShown = 30;
constexpr std::size_t mostAsked = 1000;

// The aura of his robe.
u16 lookOf(const Role& role) {
    constexpr u32 robeSlot = 3;
    const auto* const worn = findBy(role.equipment, &package_equipment_t::key, role.wornKey(robeSlot));
    const item* const robe = worn ? GameData::getItem(worn->item_id) : nullptr;
    // 0 stands for no robe, or for one that the item table does not know.
    return robe ? u16(robe->series) : 0;
}

// Whether one of two would cover the other, or his name.
bool areInEachOthersWay(Point one, Point other) {
    const f32 across = std::abs(one.x - other.x), up = std::abs(one.y - other.y);
    // One box is narrow and tall, the other wide and low: 50 across and 150 up is in the way, 80
    // across and 150 up is not, 80 across and 50 up is again.
    return (across < 60 && up < 165) || (across < 100 && up < 55);
}

// Players stop at the same spots, and each sees himself there. So the others see him at the nearest place
// where he hides nobody, and nobody him: neither they nor the townsfolk, who would take the taps that are
// meant for him.
Point placeBeside(const World& world, const Presence& own) {
    constexpr Point followersWay{-90, -60};
    std::vector<Point> taken = {Point{own.x, own.y} + followersWay};
    if (const CommunitymapConf_t* const town = GameData::getCmdMapConf(own.town))
        for (const i32 id : town->npcIds)
            if (const CommunityNPC_t* const npc = GameData::getNpcConf(id)) taken.push_back(npc->pos);
    // Each player takes up two places: where he sees himself, and where the others see him. His
    // own true place counts too, but not his old shown one, which is about to be replaced. He is
    // told apart by address, so own has to be the entry in world.online itself and not a copy.
    for (const auto& [userId, other] : world.online) {
        if (other.town != own.town) continue;
        taken.push_back({other.x, other.y});
        if (&other != &own) taken.push_back(other.shown);
    }

    // If no place is free, he is shown where he really stands.
    Point nearest{own.x, own.y};
    f32 leastWay = std::numeric_limits<f32>::infinity();
    // The grid has 146 columns and 14 rows, 2044 places in all. Testing the distance first spares
    // the walk through the taken places for those no nearer than the best so far.
    for (f32 x = 300; x <= 1750; x += 10)     // from one gate to the other,
        for (f32 y = 70; y <= 200; y += 10) { // and above the latest line of chat
            const f32 way = std::abs(x - own.x) + std::abs(y - own.y);
            if (way >= leastWay || std::ranges::any_of(taken, [&](Point who) {
                    return areInEachOthersWay({x, y}, who);
                }))
                continue;
            nearest = {x, y};
            leastWay = way;
        }
    return nearest;
}

user_pos_info_t figureOf(const World& world, const Role& role) {
    // The role has to be in world.online, or the lookup throws.
    const Presence& presence = world.online.at(role.user_id);
    const Point place = role.isResident() ? Point{presence.x, presence.y} : presence.shown;
    return {.user_id = role.user_id,
            .unit_id = role.role_id,
            .look = lookOf(role),
            .vip_level = role.vipLevel(),
            .sword_star = role.sword_state == UserData::swordWorn ? role.sword_level : u8(0),
            .extra = role.progress.extension.active_title,
            .nick = role.nickname,
            .x = place.x,
            .y = place.y};
}

std::vector<u32> neighboursOf(const World& world, const Role& role) {
    const u32 town = world.online.at(role.user_id).town;
    std::vector<u32> ids;
    for (const auto& [userId, place] : world.online)
        if (userId != role.user_id && place.town == town) ids.push_back(userId);
    return ids;
}

void tellNeighbours(World& world, const Role& role, u32 action) {
    const u32 town = world.online.at(role.user_id).town;
    for (const u32 userId : neighboursOf(world, role))
        world.push(userId, Cmd::townAction, {town, action, 0, {figureOf(world, role)}});
}

// A step names no town: the player is in the one that he last entered. Either way the reply shows who else
// is.
cli_user_action_out townAction(World& world, Role& role, const cli_user_action_in& request) {
    // enterTown assigns to this same entry, so the reference still holds afterwards, and
    // place.town names the new town when the reply is filled in.
    Presence& place = world.online.at(role.user_id);
    cli_user_action_out reply = {.action = request.action};
    if (request.action == enters) {
        const CommunitymapConf_t& town = required(GameData::getCmdMapConf(request.community), Error::badData);
        // The boss map asks for no level here and leaves map_id at the town before it.
        if (request.community < UserData::worldBossMap) {
            role.requireLevel(town.needLevel);
            role.map_id = request.community;
        }

        role.in_boss_map = request.community == UserData::worldBossMap;

        // Leaving comes first: tellNeighbours looks up his town in world.online, and enterTown
        // overwrites it, after which the old neighbours could no longer be found.
        leaveTown(world, role);
        enterTown(world, role, request.community);
        reply.players.push_back(figureOf(world, role)); // his own figure empties the game's list
    } else {
        // Comparisons with NaN are false, so placeBeside would take such a distance for one
        // shorter than the best.
        require(request.action == moves && std::isfinite(request.x) && std::isfinite(request.y),
                Error::badData);
        place.x = request.x;
        place.y = request.y;
        // The new place is found before the telling, since figureOf sends the shown place to the
        // neighbours.
        place.shown = placeBeside(world, place);
        tellNeighbours(world, role, moves);
    }

    reply.community = place.town;
    // The reply stops at 31 figures: on entering these are his own and up to 30 others, on a step
    // up to 31 others.
    for (const u32 userId : neighboursOf(world, role))
        if (reply.players.size() <= mostShown)
            reply.players.push_back(figureOf(world, *world.findRole(userId)));
    return reply;
}

cli_user_get_user_online_status_out
getOnlineStatus(World& world, Role&, const cli_user_get_user_online_status_in& request) {
    require(request.user_ids.size() <= mostAsked, Error::badData);
    cli_user_get_user_online_status_out reply;
    for (const u32 userId : request.user_ids)
        reply.statuses.push_back({userId, world.online.contains(userId)});
    return reply;
}

cli_user_get_other_user_out getOtherUser(World& world, Role&, const cli_user_get_other_user_in& request) {
    const Role& other = required(world.findRole(request.user_id), Error::unknownPlayer);
    // The guild's skills go out blank for one without a guild, even if his role still holds bits.
    return {.user_id = other.user_id,
            .nick = other.nickname,
            .unit_id = other.role_id,
            .vip_level = other.vipLevel(),
            .level = other.level(),
            .in_force_exp = other.inforce_exp,
            .nerve_level = other.nerve_level,
            .ultimate_skill = other.skill_slot_0,
            .hp = other.trained_hp,
            .base_attrs = {other.trained_out_attack,
                           other.trained_out_defence,
                           other.trained_in_attack,
                           other.trained_in_defence,
                           other.trained_toughness},
            .skills = other.skills,
            .skill_levels = other.passive_levels,
            .slots = other.star_stones,
            .sword_level = other.sword_level,
            .sword_stars = other.sword_value,
            .sword_strengthen = other.sword_strengthen,
            .guild_skill_bits =
                other.guild_id != 0 ? other.guild_skill_bits : decltype(other.guild_skill_bits)(),
            .title = other.progress.extension.active_title,
            .equipment = other.equipment,
            .books = other.books,
            .followers = other.followers};
}

void requireCalm(World& world, const Role& role) {
    constexpr u32 seconds = 10;
    constexpr std::size_t linesMeanwhile = 10;
    std::vector<u32>& times = world.spoken[role.user_id];
    // The window is ten seconds long: a line said at 100 counts up to 109 and is dropped at 110.
    // Times ahead of the clock are dropped as well, or a clock set back would keep him silent.
    std::erase_if(times, [&](u32 time) { return time > world.now() || time + seconds <= world.now(); });
    // The eleventh line within the window is refused before it is noted, so it does not lengthen
    // the wait.
    require(times.size() < linesMeanwhile, Error::tooManyLines);
    times.push_back(world.now());
}

// The reply is the sender's own copy of the line. One who has blocked him gets none, and he is not told.
cli_user_chat_out chat(World& world, Role& role, const cli_user_chat_in& request) {
    require(request.channel >= worldChannel && request.channel <= guildChannel && isFitName(request.text),
            Error::badData);
    if (request.channel == friendChannel) require(world.findRole(request.target_id), Error::unknownPlayer);
    if (request.channel == guildChannel)
        require(role.guild_id != 0 && role.guild_id == request.target_id, Error::notInGuild);
    // This comes after the other checks, so a line that they refuse does not count.
    requireCalm(world, role);

    cli_user_chat_out line =
        chatLine(world, role, request.channel, request.channel == worldChannel ? 0 : request.target_id);
    line.text = request.text;
    for (const Role& listener : world.roles) {
        // The world's line has target 0 and gives each listener the address 0, so the comparison
        // holds for all. A friend's line matches one user, and a guild's line its members.
        const u32 address = line.kind == friendChannel  ? listener.user_id
                            : line.kind == guildChannel ? listener.guild_id
                                                        : 0;
        if (address != line.target_id || &listener == &role || hasRelation(listener, role.user_id, blocked))
            continue;

        if (line.kind == friendChannel) tellSurely(world, world.edit(listener), Cmd::chat, encoded(line));
        else world.push(listener.user_id, Cmd::chat, line);
    }
    return line;
}

const Rules townRules = {
    rule(Cmd::townAction, townAction),
    rule(Cmd::getOnlineStatus, getOnlineStatus),
    rule(Cmd::getOtherUser, getOtherUser),
    rule(Cmd::getRemoteUser, getOtherUser),
    rule(Cmd::chat, chat),
};

} // namespace

void enterTown(World& world, const Role& role, u32 town) {
    // The entry is replaced whole, so his position goes back to its default. It has to stand in
    // world.online before the neighbours are told, because they are found through it.
    Presence& place = world.online[role.user_id] = {.town = town};
    place.shown = placeBeside(world, place);
    tellNeighbours(world, role, enters);
}

// This only tells the others. His entry stays in world.online, so the caller has to replace or
// remove it afterwards.
void leaveTown(World& world, const Role& role) { tellNeighbours(world, role, leaves); }

cli_user_chat_out chatLine(const World& world, const Role& sender, u32 kind, u32 targetId) {
    return {.sender_id = sender.user_id,
            .nick = sender.nickname,
            .level = sender.level(),
            .unit_id = sender.role_id,
            .time = world.now(),
            .vip_level = sender.vipLevel(),
            .kind = kind,
            .target_id = targetId};
}

void announceTo(World& world, const Role& role, std::string_view text) {
    constexpr u32 announcement = 600;
    world.push(role.user_id, Cmd::chat, {.time = world.now(), .kind = announcement, .text = text});
}

} // namespace Server
