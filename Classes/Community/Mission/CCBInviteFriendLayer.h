// The choice of a friend for a team mission. A copy of him fights beside the hero; that costs a red heart,
// and each friend helps once a day.
#pragma once

#include "Community/Control/ListBox.h"
#include "Community/Mission/FightStart.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzGroup.h"
#include "Network/Commands.h"
#include "Network/Messages/Friend.h"
#include "Network/Messages/Team.h"
#include "engine/control_button.h"

void offerRedHearts(); // for gold

class CCBInviteFriendLayer : public LayoutPanel<CCBInviteFriendLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "SelectMissionResources/CCBInviteFriendLayer.ccbi";

    u32 getMissionId() const { return missionId; }
    void setMissionId(u32 id) { missionId = id; }

private:
    class Row;

    CCB_NODES(Label, lblName, lblHeart)
    CCB_NODES(ListBox, Friends)
    CCB_NODES(ControlButton, btnStart)
    CCB_SELECTORS(onStartFight, onHeart, onClose)
    CCB_OBSERVE("SETUSERATTR_NOTE", showHearts)
    CCB_OBSERVE("GET_INVITEDTEAM_NOTE", onInvitedList)
    CCB_OBSERVE("GET_FRIEND_LIST_NOTE", onFriendList)
    CCB_OBSERVE("GET_USER_MAX_FIGHT_ROLE_NOTE", onStrongestRole)
    CCB_OBSERVE("REFUSED_NOTE", onRefused)
    CCB_RENEW(ask())

    void loadLayer() override;
    void ask();
    void showHearts();

    void onInvitedList(const cli_get_invite_team_friend_list_out* reply);
    void onFriendList(const cli_user_get_friend_list_out* reply);
    void onStrongestRole(const cli_get_max_fight_role_out* reply);
    void showFriends();
    void onFindFriends();
    void onSelect();
    Row* chosenRow() const; // null for none

    void onStartFight();
    void onFighter(const Payload& news);
    void onGranted();
    void onFight();
    void onRefused(const Refusal* refusal);

    void onHeart();
    void onClose();

    u32 missionId = 0;
    cli_get_invite_team_friend_list_out invited;
    std::vector<friend_info_t> friends;
    std::size_t renewed = 0; // of those, how many onStrongestRole() has had
    Ref<QzGroup> choices;
    bool idle = true; // until the server has granted the fight

    PendingRequest fetchingFighter{Cmd::getFightInfo, "GET_PLAYER_FIGHT_INFO"};
    FightStart fight{this};
};
