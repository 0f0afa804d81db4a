// Rooms for missions that two fight together. The room's panel keeps its state; nothing of it is kept here.
#include "Global.h"
#include "Network/ChatLines.h"
#include "Network/Messages/Arena.h"
#include "Network/Messages/Team.h"
#include "Network/Replies.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "UserDataEx.h"
#include "Utility/CommonUtility.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"

// Requests

int OnlineManager::userGetTeamList(u32 missionId) {
    return sendDataToOnline(Cmd::getTeams, {.mission_id = missionId});
}

int OnlineManager::userCreateTeam(u32 missionId) {
    return sendDataToOnline(Cmd::createTeam, {.mission_id = missionId});
}

// The answer to the one who recruits is a bare signal; the call itself arrives as teamRecruits and
// becomes a chat line in userRecruitTeamMemberNotiCbk.
int OnlineManager::userRecruitTeamMember() { return sendDataToOnline(Cmd::recruit); }

int OnlineManager::userKickOutTeamMember(u32 userId) {
    return sendDataToOnline(Cmd::kickTeamMember, {.user_id = userId});
}

int OnlineManager::userJoinTeam(u32 teamId, u32 missionId) {
    return sendDataToOnline(Cmd::joinTeam, {.team_id = teamId, .mission_id = missionId});
}

int OnlineManager::userQuitTeam() { return sendDataToOnline(Cmd::quitTeam); }

// Nothing happens on the reply to this; the battle begins with teamBattleStarts, which the table
// below turns into a note.
int OnlineManager::userTeamStartBattle() { return sendDataToOnline(Cmd::startTeamBattle); }

int OnlineManager::userGetPlayerFightInfo(u32 userId) {
    return sendDataToOnline(Cmd::getFightInfo, {.user_id = userId});
}

int OnlineManager::getInviteTeamFriendList() { return sendDataToOnline(Cmd::getTeamFriends); }

// Replies

// A call has only 16 bits for the mission, and the ids of those for teams need 17.
static const MissionConf_t* missionCalled(u16 cutId) {
    // The cut bit is put back first: 4465 gives 0x10000 + 4465 = 70001. If no team mission has
    // that id, the id is taken as it came, so a mission below 65536 is found too. The result is
    // null if that one is unknown as well.
    const MissionConf_t* const whole = GameData::getBattleMission(0x10000 + cutId);
    return whole && whole->missionType == MissionKind::team ? whole : GameData::getBattleMission(cutId);
}

// Turns a call for team mates into a line of the world chat that holds what userJoinTeam asks for:
// the team in TargetID and the mission in Level.
static void userRecruitTeamMemberNotiCbk(const cli_user_recruit_team_member_noti_out& call) {
    constexpr Color leaderColour = {152, 245, 255};
    const MissionConf_t* mission = missionCalled(call.mission_id);
    // An unknown mission leaves its name blank rather than dropping the call.
    const std::string text = LocalLanguage::formatLocalString(
        "ready_challenge", fitToShow(call.nick), mission ? mission->name.c_str() : "");

    // As every other line's, by which they are sorted. Before the first keep-alive only the title's is known.
    const u32 told = UserDataEx::shareInstance()->serverTime;
    // Level keeps the 16-bit id as it came: for mission 70001 that is 4465.
    addWorldLine({.Time = told != 0 ? told : u32(Global::_begin_time),
                  .Level = call.mission_id,
                  .UnitID = teamInvitation,
                  .TargetID = call.team_id,
                  .IsJson = true,
                  .Msg = CommonUtility::getJsonMessage(text, {leaderColour, Colors::green})});
}

// Only the recruiting call has a handler of its own; the other replies just become notes, apart
// from the ignored one. The last four commands are sent by no method above: they bring news, not
// answers.
static const Replies teamReplies = {
    posted(Cmd::getTeams, "GET_TEAM_LIST", checked),
    posted(Cmd::createTeam, "CREATE_TEAM", checked),
    signalled(Cmd::recruit, "RECRUIT_TEAM_MEMBER"),
    posted(Cmd::kickTeamMember, "KICK_OUT_TEAM_MEMBER", checked),
    posted(Cmd::joinTeam, "JOIN_TEAM", checked),
    signalled(Cmd::quitTeam, "QUIT_TEAM"),
    ignored(Cmd::startTeamBattle), // both players are told by teamBattleStarts
    posted(Cmd::getFightInfo, "GET_PLAYER_FIGHT_INFO", checked),
    posted(Cmd::getTeamFriends, "GET_INVITEDTEAM_NOTE"),

    posted(Cmd::teamEntered, "ENTER_TEAM_NOTI", checked),
    posted(Cmd::teamLeft, "LEAVE_TEAM_NOTI", checked),
    handled(Cmd::teamRecruits, userRecruitTeamMemberNotiCbk, checked),
    signalled(Cmd::teamBattleStarts, "TEAM_BATTLE_START_NOTI"),
};
