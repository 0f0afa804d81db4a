// Rooms in which two players meet for a mission. They are not saved: a room ends when its leader goes.
#include "Network/Messages/Team.h"
#include "Network/Messages/Arena.h"
#include "ResourcesManager/GameData.h"
#include "localserver/Rules/Common.h"

namespace Server {

namespace {

Team* teamOf(World& world, u32 userId) {
    Team* const led = findBy(world.teams, &Team::leaderId, userId);
    return led ? led : findBy(world.teams, &Team::memberId, userId);
}

Team& teamLedBy(World& world, const Role& role) {
    Team& team = required(teamOf(world, role.user_id), Error::notInTeam);
    require(team.leaderId == role.user_id, Error::notCaptain);
    return team;
}

void requireFit(World& world, const Role& role, u32 missionId) {
    const MissionConf_t& mission = required(GameData::getBattleMission(missionId), Error::badData);
    require(mission.missionType == MissionKind::team, Error::badData);
    role.requireLevel(mission.enterLevel);
    require(!teamOf(world, role.user_id), Error::alreadyInTeam);
}

team_member_t memberFor(const Role& role) {
    return {role.user_id, u16(role.level()), u8(role.role_id), role.nickname};
}

cli_user_get_team_list_out getTeams(World& world, Role&, const cli_user_get_team_list_in& request) {
    cli_user_get_team_list_out reply;
    for (const Team& team : world.teams)
        if (team.missionId == request.mission_id)
            reply.teams.push_back({.team_id = team.id,
                                   .mission_id = u16(team.missionId),
                                   .member_count = u8(team.memberId ? 2 : 1),
                                   .leader_id = team.leaderId,
                                   .leader_nick = world.findRole(team.leaderId)->nickname});
    return reply;
}

cli_user_create_team_out createTeam(World& world, Role& role, const cli_user_create_team_in& request) {
    requireFit(world, role, request.mission_id);
    do ++world.lastTeamId;
    while (world.lastTeamId == 0 || findBy(world.teams, &Team::id, world.lastTeamId));
    world.teams.push_back(
        {.id = world.lastTeamId, .missionId = request.mission_id, .leaderId = role.user_id});
    return {world.lastTeamId};
}

void recruit(World& world, Role& role) {
    const Team& team = teamLedBy(world, role);
    for (const auto& [userId, place] : world.online)
        world.push(userId, Cmd::teamRecruits, {team.id, u16(team.missionId), role.user_id, role.nickname});
}

// Lists and recruiting lines have only 16 bits for the mission, and the game hands back what it got.
cli_user_join_team_out joinTeam(World& world, Role& role, const cli_user_join_team_in& request) {
    Team& team = required(findBy(world.teams, &Team::id, request.team_id), Error::unknownTeam);
    require(u16(team.missionId) == u16(request.mission_id), Error::unknownTeam);
    requireFit(world, role, team.missionId);
    require(team.memberId == 0, Error::teamFull);

    team.memberId = role.user_id;
    world.push(team.leaderId, Cmd::teamEntered, {memberFor(role)});
    return {
        team.id, team.missionId, team.leaderId, {memberFor(*world.findRole(team.leaderId)), memberFor(role)}};
}

cli_user_kick_out_team_member_out
kickTeamMember(World& world, Role& role, const cli_user_kick_out_team_member_in& request) {
    Team& team = teamLedBy(world, role);
    require(team.memberId != 0 && team.memberId == request.user_id, Error::notTeamMember);
    team.memberId = 0;
    world.push(request.user_id, Cmd::teamLeft, {request.user_id});
    return {request.user_id};
}

void quitTeam(World& world, Role& role) { leaveTeam(world, role.user_id); }

// From here on each fights on his own device, beside a copy of the other.
void startTeamBattle(World& world, Role& role) {
    const Team team = teamLedBy(world, role);
    require(team.memberId != 0, Error::notTeamMember);
    for (const u32 userId : {team.leaderId, team.memberId}) world.push(userId, Cmd::teamBattleStarts, {});
    eraseBy(world.teams, &Team::id, team.id);
}

cli_user_start_arena_battle_out
getFightInfo(World& world, Role&, const cli_user_get_player_fight_info_in& request) {
    return fighterOf(required(world.findRole(request.user_id), Error::unknownPlayer));
}

const Rules rules = {
    rule(Cmd::getTeams, getTeams),
    rule(Cmd::createTeam, createTeam),
    rule(Cmd::recruit, recruit),
    rule(Cmd::joinTeam, joinTeam),
    rule(Cmd::kickTeamMember, kickTeamMember),
    rule(Cmd::quitTeam, quitTeam),
    rule(Cmd::startTeamBattle, startTeamBattle),
    rule(Cmd::getFightInfo, getFightInfo),
};

} // namespace

void leaveTeam(World& world, u32 userId) {
    Team* const team = teamOf(world, userId);
    if (!team) return;
    const bool isLeader = team->leaderId == userId;
    world.push(isLeader ? team->memberId : team->leaderId, Cmd::teamLeft, {userId});
    if (isLeader) eraseBy(world.teams, &Team::id, team->id);
    else team->memberId = 0;
}

cli_user_start_arena_battle_out fighterOf(const Role& role) {
    const UnitBaseConf unit = role.unit();
    return {.user_id = role.user_id,
            .unit_id = role.role_id,
            .nick = role.nickname,
            .level = unit.level,
            .hp = u32(unit.maxHP),
            .battle_attrs = {unit.outAttack,
                             unit.outDef,
                             unit.inAttack,
                             unit.inDef,
                             unit.crit,
                             unit.toughness,
                             unit.recoverHP,
                             unit.reduceHurt,
                             unit.addHurt},
            .skills = role.skills,
            .followers = role.followers,
            .flag = role.progress.extension.active_title,
            .value_c = role.fightPoints()};
}

} // namespace Server
