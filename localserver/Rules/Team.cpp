// Missions for two: with the copy of a friend, which costs a red heart, or in a room where two players meet.
// Rooms are not saved: one ends when its leader goes.
#include "Network/Messages/Team.h"
#include "Network/Messages/Arena.h"
#include "Network/Messages/Battle.h"
#include "Network/Messages/Friend.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TutorialConfig.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "Rules/MissionRules.h"
#include "localserver/Rules/Common.h"
#include "localserver/Rules/Fights.h"
#include "localserver/State.h"

namespace Server {

namespace {

// Friends

constexpr u32 dailyHearts = 3, heartsPerPurchase = 10;

// Emptied by renewHelp, which limits a friend to one help a day.
RECORD(Help, (List<u32>, friends_today)) // by their user ids

const RoleState<Help> helpOf("team_help");

void renewHelp(World&, Role& role) {
    // Tops up to three but never lowers: 1 becomes 3, while 12 with bought hearts stays 12.
    role.red_hearts = std::max(role.red_hearts, dailyHearts);
    helpOf(role) = {};
}

cli_user_buy_red_heart_out buyRedHearts(World&, Role& role, const cli_user_buy_red_heart_in& request) {
    // The game's price must equal the server's, so from here on request.amount is the true cost.
    require(request.amount == MissionRules::redHeartsPrice, Error::wrongPrice);
    role.take(ItemId::gold, request.amount);
    role.red_hearts += heartsPerPurchase;
    return {.gold_cost = request.amount, .red_hearts = role.red_hearts};
}

cli_get_invite_team_friend_list_out getTeamFriends(World& world, Role& role) {
    cli_get_invite_team_friend_list_out reply = {.user_ids = helpOf(role).friends_today};
    // Helpers whose role isn't found are skipped, so account_ids can be shorter than user_ids and
    // the two may not match by position.
    for (const u32 userId : reply.user_ids)
        if (const Role* helper = world.findRole(userId)) reply.account_ids.push_back(socialIdOf(*helper));
    return reply;
}

// Rooms

RECORD(Summons, (u32, mission_id)) // that his room has started, and he has not yet; 0 for none

const RoleState<Summons> summonsOf("team_summons");

// requireFit keeps a player to one room, so the order of the two searches doesn't matter for him.
// Don't ask for user 0: an empty place is memberId 0 and would match.
Team* teamOf(World& world, u32 userId) {
    Team* const led = findBy(world.teams, &Team::leaderId, userId);
    return led ? led : findBy(world.teams, &Team::memberId, userId);
}

Team& teamLedBy(World& world, const Role& role) {
    Team& team = required(teamOf(world, role.user_id), Error::notInTeam);
    require(team.leaderId == role.user_id, Error::notCaptain);
    return team;
}

// What creating and joining have in common: a team mission, the level to enter it, and no other
// room.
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
    // Full rooms are listed too, with a count of 2. The leader's role is used unchecked, so a room
    // must not outlive it.
    for (const Team& team : world.teams)
        if (team.missionId == request.mission_id)
            reply.teams.push_back({.team_id = team.id,
                                   .mission_id = u16(team.missionId),
                                   .member_count = u8(team.memberId ? 2 : 1),
                                   .leader_id = team.leaderId,
                                   .leader_nick = world.findRole(team.leaderId)->nickname});
    return reply;
}

Team& openRoom(World& world, u32 missionId, u32 leaderId) {
    // Skips 0 and ids still in use, which matters once the counter has wrapped round.
    do ++world.lastTeamId;
    while (world.lastTeamId == 0 || findBy(world.teams, &Team::id, world.lastTeamId));

    return world.teams.emplace_back(
        Team{.id = world.lastTeamId, .missionId = missionId, .leaderId = leaderId});
}

cli_user_create_team_out createTeam(World& world, Role& role, const cli_user_create_team_in& request) {
    requireFit(world, role, request.mission_id);
    return {openRoom(world, request.mission_id, role.user_id).id};
}

// Who has blocked the leader does not hear him.
void call(World& world, const Team& team, u32 userId) {
    // Both roles are used unchecked: userId must belong to a known role, as the online players and
    // a role logging in do.
    const Role& leader = *world.findRole(team.leaderId);
    if (!hasRelation(*world.findRole(userId), leader.user_id, blocked))
        world.push(
            userId, Cmd::teamRecruits, {team.id, u16(team.missionId), leader.user_id, leader.nickname});
}

void recruit(World& world, Role& role) {
    const Team& team = teamLedBy(world, role);
    // Level and other rooms are not looked at here; joinTeam refuses those who don't fit.
    for (const auto& [userId, place] : world.online) call(world, team, userId);
}

// Lists and recruiting lines have only 16 bits for the mission, and the game hands back what it got.
cli_user_join_team_out joinTeam(World& world, Role& role, const cli_user_join_team_in& request) {
    Team& team = required(findBy(world.teams, &Team::id, request.team_id), Error::unknownTeam);
    // Compares the low 16 bits only: 80101 becomes 14565, so either number from the game finds the
    // room.
    require(u16(team.missionId) == u16(request.mission_id), Error::unknownTeam);
    // Uses the room's own mission number, as the one in the request may be cut short.
    requireFit(world, role, team.missionId);
    require(team.memberId == 0, Error::teamFull);

    team.memberId = role.user_id;
    // letResidentStart counts its waiting time from here.
    team.joined = world.now();
    world.push(team.leaderId, Cmd::teamEntered, {memberFor(role)});
    return {
        team.id, team.missionId, team.leaderId, {memberFor(*world.findRole(team.leaderId)), memberFor(role)}};
}

cli_user_kick_out_team_member_out
kickTeamMember(World& world, Role& role, const cli_user_kick_out_team_member_in& request) {
    Team& team = teamLedBy(world, role);
    // The test for 0 keeps a request for user 0 from matching an empty place.
    require(team.memberId != 0 && team.memberId == request.user_id, Error::notTeamMember);
    team.memberId = 0;
    world.push(request.user_id, Cmd::teamLeft, {request.user_id});
    return {request.user_id};
}

void quitTeam(World& world, Role& role) { leaveTeam(world, role.user_id); }

// From here on each fights on his own device.
void startBattleOf(World& world, const Role& leader) {
    // A copy, so the ids remain at hand when the room itself is erased at the end.
    const Team team = teamLedBy(world, leader);
    require(team.memberId != 0, Error::notTeamMember);
    for (const u32 userId : {team.leaderId, team.memberId}) {
        // This lets each of the two into the mission without a helper's copy; enlistFriend uses it
        // up.
        summonsOf(world.roles.edit(userId)) = {team.missionId};
        world.push(userId, Cmd::teamBattleStarts, {});
    }
    // With the room gone both may open or join another; only the summons still ties them to this
    // fight.
    eraseBy(world.teams, &Team::id, team.id);
}

void startTeamBattle(World& world, Role& role) { startBattleOf(world, role); }

cli_user_start_arena_battle_out
getFightInfo(World& world, Role&, const cli_user_get_player_fight_info_in& request) {
    return fighterOf(required(world.findRole(request.user_id), Error::unknownPlayer));
}

// The residents' room

// The first of them who is old enough keeps one open. Null in a world without residents.
const Role* residentCaptain(World& world) {
    constexpr u32 captainsLevel = 40, firstTeamMission = 80101;
    const auto isFit = [](const Role& role) { return role.isResident() && role.level() >= captainsLevel; };
    const Role* const captain = findBy(world.roles, isFit, true);
    // Opened only if he is in no room, so when a captain is returned teamOf finds one for him.
    // callNewcomer relies on that.
    if (captain && !teamOf(world, captain->user_id)) openRoom(world, firstTeamMission, captain->user_id);
    return captain;
}

void callNewcomer(World& world, Role& role) {
    const TutorialConfig_t* const opening =
        GameData::pTutorialConfig->getTutorialConfByFuncID(Function::teamMissions);
    // Without an entry, or with one that names no task, the newcomer is called right away.
    if (opening && opening->task_id != 0 && !contains(role.tasks_done, u32(opening->task_id))) return;

    if (const Role* captain = residentCaptain(world))
        call(world, *teamOf(world, captain->user_id), role.user_id);
}

const Rules teamRules = {
    rule(Cmd::buyRedHearts, buyRedHearts),
    rule(Cmd::getTeamFriends, getTeamFriends),
    at(Occasion::newDay, renewHelp),
    at(Occasion::login, callNewcomer),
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

// Checks whether a mission may start, alone or with a friend's copy. The heart and the friend's
// one help are not used up here but in thankFriend.
void enlistFriend(Role& role, const MissionConf_t& mission, const cli_user_battle_start_in& request) {
    if (request.team_mode == 0) {
        // The summons is cleared as it is read, so it admits to one fight; a solo start of a team
        // mission without one is refused. Other missions pass freely.
        if (mission.missionType == MissionKind::team)
            require(std::exchange(summonsOf(role).mission_id, 0) == mission.ID, Error::notInTeam);
        return;
    }
    require(mission.missionType == MissionKind::team, Error::badData);
    require(hasRelation(role, request.friend_id, befriended), Error::unknownPlayer);

    require(!contains(helpOf(role).friends_today, request.friend_id), Error::limitReached);
    require(role.red_hearts > 0, Error::heartsLacking);
}

void thankFriend(Role& role) {
    // Clearing the id makes a second call do nothing, so one fight costs one heart.
    const u32 helper = std::exchange(role.fight.friend_id, 0);
    if (helper == 0) return;
    // Relies on enlistFriend having seen at least one heart; the count has no floor of its own.
    --role.red_hearts;
    helpOf(role).friends_today.push_back(helper);
}

// He leaves his member a moment to look round.
bool letResidentStart(World& world) {
    constexpr u32 patience = 5; // seconds
    // Only rooms led by a resident qualify; players start theirs themselves.
    const auto isJoined = [&](const Team& team) {
        return team.memberId != 0 && world.findRole(team.leaderId)->isResident();
    };
    const Team* const team = findBy(world.teams, isJoined, true);
    // True while a member is still waiting, false when no such room exists. For one who joined at
    // 100 it is true up to 104, and at 105 the battle starts.
    if (!team || world.now() < team->joined + patience) return team;

    // Noted down before startBattleOf erases the room. The new one keeps the id, so earlier
    // recruiting lines still lead to it, and its place is free.
    const Team reopened = {.id = team->id, .missionId = team->missionId, .leaderId = team->leaderId};
    startBattleOf(world, *world.findRole(team->leaderId));
    world.teams.push_back(reopened);
    // One room is started per call; a further waiting one is found by the next.
    return false;
}

void leaveTeam(World& world, u32 userId) {
    Team* const team = teamOf(world, userId);
    // Leaving without a room is no error, so this may be called for anyone.
    if (!team) return;
    const bool isLeader = team->leaderId == userId;
    // Sent first, because the erase below ends the room that team points to.
    world.push(isLeader ? team->memberId : team->leaderId, Cmd::teamLeft, {userId});
    // A leader takes the room with him, while a member only frees his place.
    if (isLeader) eraseBy(world.teams, &Team::id, team->id);
    else team->memberId = 0;
}

cli_user_start_arena_battle_out fighterOf(const Role& role) {
    // Worked out once, so level, hit points and attributes in the reply come from the same state
    // of the role.
    const UnitBaseConf unit = role.unit();
    // The values in battle_attrs go by position, not by name; a change of order here would
    // silently swap attributes for the game.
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
            .title = role.progress.extension.active_title,
            .fight_points = role.fightPoints()};
}

} // namespace Server
