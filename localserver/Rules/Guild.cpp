// Founding, joining, running and leaving a guild.
#include "ResourcesManager/GameData.h"
#include "localserver/Rules.h"

namespace Server {

namespace {

using namespace GuildPost;
using namespace GuildEvent;

enum LogKind : u8 { logJoined = 2, logLeft = 3 };

constexpr u32 mostOfficers = 2;
constexpr std::size_t mostListed = 100, mostLogged = 50;
constexpr u8 memberEvents = 1; // a category of the log, and the number by which it is asked for

std::vector<Role*> membersOf(World& world, const Guild& guild) {
    std::vector<Role*> members;
    for (Role& role : world.roles)
        if (role.guild_id == guild.id) members.push_back(&role);
    return members;
}

// The player's own guild, in which he must hold at least this post.
Guild& guildOf(World& world, const Role& role, u8 least = member) {
    Guild& guild = required(findBy(world.guilds, &Guild::id, role.guild_id), Error::notInGuild);
    require(role.guild_post >= least, least == leader ? Error::notLeader : Error::notOfficer);
    return guild;
}

Role& fellowOf(World& world, const Role& role, u32 userId) {
    Role& fellow = required(world.findRole(userId), Error::unknownMember);
    require(fellow.guild_id == role.guild_id, Error::unknownMember);
    require(&fellow != &role, Error::notYourself);
    return fellow;
}

void requireFreeName(World& world, std::string_view name) {
    require(isFitName(name), Error::badNick);
    require(!findBy(world.guilds, &Guild::name, name), Error::guildNameTaken);
}

void requireRoom(World& world, const Guild& guild) {
    const auto& levels = GameData::pGuildLevelConf;
    const GuildLevelConf_t* const level =
        levels->getGuildLevelConfData(levels->GetGuildLevelFromTribute(guild.exp));
    require(level && std::ssize(membersOf(world, guild)) < level->member_num, Error::guildFull);
}

guild_simpl_t summaryOf(World& world, const Guild& guild) {
    return {.guild_id = guild.id,
            .name = guild.name,
            .leader_nick = required(world.findRole(guild.id), Error::unknownGuild).nickname,
            .exp = guild.exp,
            .member_count = u8(membersOf(world, guild).size())};
}

guild_member_t entryFor(const Role& role) {
    return {.user_id = role.user_id,
            .post = role.guild_post,
            .value_a = u8(role.role_id),
            .level = u16(role.level()),
            .nick = role.nickname,
            .value_b = role.guild_contribution,
            .value_c = role.fightPoints()};
}

// One who leaves or dismisses learns of it from his reply.
void announce(World& world, const Guild& guild, u32 event, const Role& actor, const Role& target) {
    for (const Role* listener : membersOf(world, guild))
        if (listener != &actor || (event != left && event != dismissed))
            world.push(listener->user_id,
                       Cmd::guildEvent,
                       {event,
                        world.now(),
                        guild.id,
                        target.user_id,
                        guild.name,
                        0,
                        actor.nickname,
                        target.nickname});
}

void note(World& world, Guild& guild, const Role& role, LogKind kind) {
    appendAtMost(guild.log, {role.user_id, role.nickname, memberEvents, kind, 0, world.now()}, mostLogged);
}

void enrol(World& world, Guild& guild, Role& role, u8 post) {
    role.guild_id = guild.id;
    role.guild_name = guild.name;
    role.guild_post = post;
    for (Guild& any : world.guilds) std::erase(any.applicants, role.user_id);
    note(world, guild, role, logJoined);
}

void release(World& world, Guild& guild, Role& role) {
    role.guild_id = 0;
    role.guild_name = {};
    role.guild_post = member;
    role.guild_apply = world.now();
    note(world, guild, role, logLeft);
}

// Looking for one

cli_guild_get_list_out listOf(World& world, const std::function<bool(const Guild&)>& isListed) {
    cli_guild_get_list_out reply;
    for (const Guild& guild : world.guilds)
        if (isListed(guild)) reply.guilds.push_back(summaryOf(world, guild));
    std::ranges::stable_sort(reply.guilds, std::greater(), &guild_simpl_t::exp);
    reply.guilds.resize(std::min(reply.guilds.size(), mostListed));
    return reply;
}

cli_guild_get_list_out getGuildRanking(World& world, Role&) {
    return listOf(world, [](const Guild&) { return true; });
}

// Those at which his application is open.
cli_guild_get_list_out getOpenGuilds(World& world, Role& role) {
    return listOf(world, [&](const Guild& guild) { return contains(guild.applicants, role.user_id); });
}

cli_guild_get_list_out searchGuild(World& world, Role&, const cli_guild_search_by_name_in& request) {
    return listOf(
        world, [&](const Guild& guild) { return guild.name.view().find(request.name) != std::string::npos; });
}

cli_guild_create_out createGuild(World& world, Role& role, const cli_guild_search_by_name_in& request) {
    require(role.guild_id == 0, Error::alreadyInGuild);
    requireFreeName(world, request.name);
    role.take(ItemId::gold, guildFoundingGold);
    role.take(ItemId::silver, guildFoundingSilver);

    enrol(world, world.guilds.emplace_back(Guild{.id = role.user_id, .name = request.name}), role, leader);
    return {role.guild_id};
}

void applyToGuild(World& world, Role& role, const cli_guild_request_join_in& request) {
    require(role.guild_id == 0, Error::alreadyInGuild);
    require(role.guild_apply == 0 || dateOf(role.guild_apply) != dateOf(world.now()), Error::justLeftGuild);
    Guild& guild = required(findBy(world.guilds, &Guild::id, request.guild_id), Error::unknownGuild);
    require(!contains(guild.applicants, role.user_id), Error::alreadyApplied);
    requireRoom(world, guild);
    appendAtMost(guild.applicants, role.user_id, mostListed);
}

// Running it

cli_guild_get_requests_out getGuildApplicants(World& world, Role& role) {
    cli_guild_get_requests_out reply;
    for (const u32 userId : guildOf(world, role).applicants)
        reply.applicants.push_back(entryFor(required(world.findRole(userId), Error::unknownApplicant)));
    return reply;
}

void answerGuildApplicant(World& world, Role& role, const cli_guild_deal_request_in& request) {
    Guild& guild = guildOf(world, role, viceLeader);
    require(contains(guild.applicants, request.user_id), Error::unknownApplicant);
    Role& applicant = required(world.findRole(request.user_id), Error::unknownApplicant);
    if (!request.refuse) requireRoom(world, guild);

    std::erase(guild.applicants, applicant.user_id);
    world.push(applicant.user_id, Cmd::guildAnswered, {request.refuse != 0, guild.id, guild.name});
    if (request.refuse) return;
    enrol(world, guild, applicant, member);
    announce(world, guild, joined, role, applicant);
}

void assignGuildPost(World& world, Role& role, const cli_guild_assign_position_in& request) {
    const Guild& guild = guildOf(world, role, leader);
    Role& fellow = fellowOf(world, role, request.user_id);
    require(request.post <= viceLeader, Error::badData);
    if (fellow.guild_post == request.post) return;
    const u32 officers = std::ranges::count(membersOf(world, guild), viceLeader, &Role::guild_post);
    require(request.post == member || officers < mostOfficers, Error::tooManyOfficers);

    fellow.guild_post = request.post;
    announce(world, guild, request.post == viceLeader ? appointed : demoted, role, fellow);
}

void expelFromGuild(World& world, Role& role, const cli_guild_expel_member_in& request) {
    Guild& guild = guildOf(world, role, viceLeader);
    Role& fellow = fellowOf(world, role, request.user_id);
    require(fellow.guild_post < role.guild_post, Error::notLeader);
    announce(world, guild, expelled, role, fellow);
    release(world, guild, fellow);
}

void dismissGuild(World& world, Role& role) {
    Guild& guild = guildOf(world, role, leader);
    announce(world, guild, dismissed, role, role);
    for (Role* fellow : membersOf(world, guild)) release(world, guild, *fellow);
    eraseBy(world.guilds, &Guild::id, guild.id);
}

void quitGuild(World& world, Role& role) {
    Guild& guild = guildOf(world, role);
    require(role.guild_post != leader, Error::badData);
    announce(world, guild, left, role, role);
    release(world, guild, role);
}

void setGuildBulletin(World& world, Role& role, const cli_guild_set_bulletin_in& request) {
    guildOf(world, role, viceLeader).bulletin = request.bulletin;
}

void renameGuild(World& world, Role& role, const cli_user_change_nick_in& request) {
    constexpr u32 guildNameCard = 10301;
    Guild& guild = guildOf(world, role, leader);
    requireFreeName(world, request.nickname);
    role.take(guildNameCard, 1);
    guild.name = request.nickname;
    for (Role* fellow : membersOf(world, guild)) fellow->guild_name = guild.name;
}

// Its hall

cli_guild_get_detail_out getGuild(World& world, Role& role) {
    const Guild& guild = guildOf(world, role);
    return {{.guild = summaryOf(world, guild),
             .bulletin = guild.bulletin,
             .value_e = role.guild_post,
             .contribution = role.guild_contribution}};
}

cli_guild_get_member_list_out getGuildMembers(World& world, Role& role) {
    cli_guild_get_member_list_out reply;
    for (const Role* fellow : membersOf(world, guildOf(world, role)))
        reply.members.push_back(entryFor(*fellow));
    return reply;
}

cli_guild_get_log_list_out getGuildLog(World& world, Role& role, const cli_guild_get_log_list_in& request) {
    cli_guild_get_log_list_out reply = {.value_a = request.log_kind};
    for (const guild_log_t& entry : guildOf(world, role).log)
        if ((entry.category == memberEvents) == (request.log_kind == memberEvents))
            reply.entries.push_back(entry);
    return reply;
}

const Rules rules = {
    rule(Cmd::getGuildRanking, getGuildRanking),
    rule(Cmd::getOpenGuilds, getOpenGuilds),
    rule(Cmd::searchGuild, searchGuild),
    rule(Cmd::createGuild, createGuild),
    rule(Cmd::applyToGuild, applyToGuild),
    rule(Cmd::getGuildApplicants, getGuildApplicants),
    rule(Cmd::answerGuildApplicant, answerGuildApplicant),
    rule(Cmd::assignGuildPost, assignGuildPost),
    rule(Cmd::expelFromGuild, expelFromGuild),
    rule(Cmd::dismissGuild, dismissGuild),
    rule(Cmd::quitGuild, quitGuild),
    rule(Cmd::setGuildBulletin, setGuildBulletin),
    rule(Cmd::renameGuild, renameGuild),
    rule(Cmd::getGuild, getGuild),
    rule(Cmd::getGuildMembers, getGuildMembers),
    rule(Cmd::getGuildLog, getGuildLog),
};

} // namespace

} // namespace Server
