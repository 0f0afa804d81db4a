// A team room: a captain, a seat for one member, and their mission. The server keeps the room, and tells both
// when the captain starts; then each fights on his own device.
//
//     if (auto* room = addChild(CCBGroupDetail::create())) room->setContent(joinReply, getPrority() - 10);
#pragma once

#include "Community/Mission/FightStart.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Commands.h"
#include "Network/Messages/Team.h"
#include "engine/control_button.h"

class CCBGroupDetail : public LayoutPanel<CCBGroupDetail, GrayLayer> {
public:
    static constexpr auto layoutFile = "Group/GroupDetail.ccbi";

    Callback<> onGroupDetailExit; // when it closes because the player is no longer in the room

    // The player is the captain if the room names him as that. Until this is called, it starts no fight.
    void setContent(const cli_user_join_team_out& room, int priority);

private:
    static constexpr int coolDownTag = 2010;

    CCB_NODES(Label, LblName, LblName1, LblWaiting)
    CCB_NODES(Sprite, Map)
    CCB_NODES(Node, Captain, Member, Vacant)
    CCB_NODES(ControlButton, BtnKick, BtnDismiss, BtnStart, BtnLeave, BtnRecruit)
    CCB_SELECTORS(onRecruit, onKick, onStart, onDismiss, onLeave, onClose)
    CCB_OBSERVE("RECRUIT_TEAM_MEMBER", onRecruited)
    CCB_OBSERVE("ENTER_TEAM_NOTI", onEntered)
    CCB_OBSERVE("KICK_OUT_TEAM_MEMBER", unseatMember)
    CCB_OBSERVE("LEAVE_TEAM_NOTI", onLeft)
    CCB_OBSERVE("NEW_LINE_NOTE", onTeamLost)
    CCB_OBSERVE("QUIT_TEAM", exit)
    CCB_OBSERVE("TEAM_BATTLE_START_NOTI", onBattleStarts)

    void loadLayer() override { touch(-30, -39); }
    void showMission();
    static void showPortrait(Node* seat, const team_member_t& player);
    static bool isSeated(const team_member_t& player) { return player.user_id != 0; }
    void seatMember(const team_member_t& player);
    void unseatMember() { seatMember({}); }

    // The captain's
    void onRecruit();
    void onRecruited();
    void onKick();
    void onStart();
    void onDismiss();

    void onLeave();
    void onClose() { isCaptain ? onDismiss() : onLeave(); }

    // News of the room
    void onEntered(const cli_user_enter_team_noti_out* news);
    void onLeft(const cli_user_leave_team_noti_out* news);
    void onTeamLost();
    void onBattleStarts();
    void exit();

    u32 missionId = 0, captainId = 0;
    team_member_t member;
    bool isCaptain = false;

    PendingRequest fetchingPartner{Cmd::getFightInfo, "GET_PLAYER_FIGHT_INFO"};
    FightStart fight{this};
};
