/*
 * Runs a team room from the reply to joining until the fight starts or the room ends. setContent
 * fixes the mission, the captain and whether the player is he; after that the server's notes
 * change the room. The buttons mostly just send a request, and the panel changes when the matching
 * note arrives. seatMember is the one place that changes the member's seat, so portrait and
 * buttons stay in step with it. Every way out goes through exit(), which tells the owner and
 * removes the panel.
 */
#include "Community/Group/CCBGroupDetail.h"

#include "Community/Control/NoticeTexts.h"
#include "Community/Map/MissionButton.h"
#include "Controlls/CRUtils.h"
#include "Controlls/Placement.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/clock.h"

using LocalLanguage::formatLocalString, LocalLanguage::getLocalString;

CCB_PANEL(CCBGroupDetail)

static void askInRoom(const std::string& question, BaseMessageBox::Answer ok) {
    QzMessageBox::create(QzMessageBox::okAndCancel, getLocalString("default_ok_text"), question, ok)
        ->showMessageBox();
}

void CCBGroupDetail::setContent(const cli_user_join_team_out& room, int priority) {
    // Replaces the priorities from loadLayer with the caller's, keeping the same distance of nine:
    // -60 gives -60 and -69.
    touch(priority, priority - 9);
    missionId = room.mission_id;
    captainId = room.leader_id;
    isCaptain = captainId == UserData::sharedInstance()->userId;
    showMission();

    BtnStart->visible = BtnDismiss->visible = isCaptain;
    BtnLeave->visible = LblWaiting->visible = !isCaptain;
    // Empties the seat before the list is read, so a room with just its captain shows it vacant.
    // isCaptain must be set by now, as the seat's buttons depend on it.
    unseatMember();
    for (const team_member_t& player : room.members) {
        if (player.user_id == captainId) showPortrait(Captain, player);
        else seatMember(player);
    }
    // For a captain an empty seat is real. For anyone else it means the list left him out: if
    // captain 7 is the only one named, player 9 is seated from his own data.
    if (isCaptain || isSeated(member)) return;
    const UserData& user = *UserData::sharedInstance(); // a server need not name him beside the captain
    seatMember({user.userId, u16(user.hero->getLV()), u8(user.hero->roleId), user.nickname});
}

void CCBGroupDetail::showMission() {
    const MissionConf_t* const mission = GameData::getBattleMission(missionId);
    if (!mission) return logLine("A team room is for mission %u, which there is not", missionId);

    LblName->text = LblName1->text = mission->name;
    // Measured before the picture is exchanged, so the new one is fitted into the space the layout
    // gave to the old.
    const Size room = Map->getBoundingBox().size();
    Map->setPicture(MissionButton::countryPicture(*mission));
    shrinkInto(Map, room);
}

void CCBGroupDetail::showPortrait(Node* seat, const team_member_t& player) {
    // A seat is drawn anew each time, and for nobody it is left bare.
    seat->removeAllChildren();
    if (!isSeated(player)) return;

    const Size room = seat->getContentSize();
    // The last two digits choose the picture: 203 and 3 both give bust_3.jpg.
    SpriteFrame* const bust = CRUtils::getJpgImage(formatText("bust/bust_%d.jpg", player.unit_id % 100));
    if (Sprite* figure = place(seat, Sprite::create(bust), room.at(Anchor::bottom), Anchor::bottom))
        shrinkInto(figure, room);

    const std::string title = formatText("%s Lv.%d", fitToShow(player.nick.str()), player.level);
    shrinkInto(addOutlinedLabel(seat, title, 24, {room.width / 2, -22}, Colors::yellow), room);
}

void CCBGroupDetail::seatMember(const team_member_t& player) {
    member = player;
    showPortrait(Member, member);
    Vacant->visible = !isSeated(member);
    // Both buttons are the captain's, and the seat decides which one shows: kicking when it is
    // taken, recruiting when it is empty. Another player sees neither.
    BtnKick->visible = isCaptain && isSeated(member);
    BtnRecruit->visible = isCaptain && !isSeated(member);
}

// The captain's

void CCBGroupDetail::onRecruit() {
    // The child with this tag serves as the timer: while it exists, recruiting is refused with a
    // tip.
    if (getChildByTag(coolDownTag)) showLocalTip("str_retry_enlist");
    else OnlineManager::sharedManager()->userRecruitTeamMember();
}

void CCBGroupDetail::onRecruited() {
    // An empty node that removes itself after five seconds. The wait begins with the server's
    // answer, not with the tap.
    addChild(Node::create(), 0, coolDownTag)->runAction(Act::sequence({Act::delay(5), Act::removeSelf()}));
    showLocalTip("str_already_sent_enlist");

    UserData& user = *UserData::sharedInstance();
    // The player's own call is added to his notices here, made up from local data, as the note is
    // handled without a message.
    user.ex->noticeQueues[1].push_back({.sender_id = user.userId,
                                        .nick = LblName->text,
                                        .level = user.hero->getLV(),
                                        .unit_id = u32(user.hero->roleId),
                                        .time = u32(Clock::now()),
                                        .vip_level = user.getVipLevel(),
                                        .kind = NoticeKind::teamWanted});
}

void CCBGroupDetail::onKick() {
    const auto kick = [userId = member.user_id](Self* self) {
        // The seat may have changed while the question stood. If it was about 12 and 15 sits there
        // at the answer, nobody is kicked.
        if (self->member.user_id == userId) OnlineManager::sharedManager()->userKickOutTeamMember(userId);
    };
    askInRoom(formatLocalString("str_kick_player_confirm", fitToShow(member.nick)), {this, kick});
}

void CCBGroupDetail::onStart() {
    // This asks the server to start. The captain's fight, like the member's, begins in
    // onBattleStarts.
    if (mayFight(FightNeeds::of(missionId))) OnlineManager::sharedManager()->userTeamStartBattle();
}

void CCBGroupDetail::onDismiss() {
    // Leaving and dismissing are the same request; the question is asked only when a member would
    // lose his place.
    if (!isSeated(member)) onLeave();
    else askInRoom(getLocalString("str_dismiss_group_confirm"), {this, &Self::onLeave});
}

void CCBGroupDetail::onLeave() { OnlineManager::sharedManager()->userQuitTeam(); }

// News of the room

void CCBGroupDetail::onEntered(const cli_user_enter_team_noti_out* news) {
    if (news) seatMember(news->member);
}

void CCBGroupDetail::onLeft(const cli_user_leave_team_noti_out* news) {
    if (!news) return;
    const bool isPlayer = news->user_id == UserData::sharedInstance()->userId;
    // Three cases: the player himself was sent away, the captain left and the room is over, or
    // somebody else went and just the seat is emptied.
    if (!isPlayer && news->user_id != captainId) return unseatMember();

    showLocalTip(isPlayer ? "str_kicked_by_leader" : "str_group_dismiss");
    exit();
}

void CCBGroupDetail::onTeamLost() {
    showLocalTip("str_team_lost");
    exit();
}

void CCBGroupDetail::onBattleStarts() {
    // Zero until setContent has run, so an early note starts nothing.
    if (missionId == 0) return;
    // The room ends with its captain's word, whoever could follow him.
    const Callback<> failed{this, &Self::exit};
    const auto begin = [failed](Self* self) { self->fight.send(self->missionId, {}, {}, failed); };
    // Each side fetches the other: with captain 7 and member 9, the captain's device asks for 9
    // and the member's for 7.
    const auto ask = [partnerId = isCaptain ? member.user_id : captainId] {
        return OnlineManager::sharedManager()->userGetPlayerFightInfo(partnerId);
    };
    // If the request cannot even be sent, no reply will come to end the room, so failed is called
    // directly.
    if (!fetchingPartner.send(ask, {this, begin}, failed)) failed();
}

void CCBGroupDetail::exit() {
    // The callback is a member of this panel, so it is called before the panel is removed.
    onGroupDetailExit();
    removeFromParent();
}
