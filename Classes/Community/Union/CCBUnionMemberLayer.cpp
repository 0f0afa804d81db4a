// The guild's members. Here the leader appoints and expels, and a leader who stays away is impeached.
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/RelateTips.h"
#include "Community/Union/GuildWindow.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString, LocalLanguage::getLocalString;

namespace {

// Renewing asks for the guild's details, and their arrival asks for the members. The order
// matters, because the rows and the count use the details: whether impeachment is open, and the
// experience. Appointing and expelling change the kept list once they are confirmed and draw it
// again, without a request.
class CCBUnionMemberLayer : public LayoutPanel<CCBUnionMemberLayer, GuildWindow> {
public:
    static constexpr auto layoutFile = "Union/CCBUnionMemberLayer.ccbi";

private:
    CCB_NODES(Node, Headers)
    CCB_NODES(ListBox, Rows)
    CCB_NODES(Label, memberNumT)
    CCB_SELECTORS(onTanheInfo)
    CCB_OBSERVE_ON_STAGE("GET_UNION_DETAIL_OK", askForMembers)
    CCB_OBSERVE("GET_GUILD_GET_MEMBER_LIST_NOTE", takeMembers)
    CCB_OBSERVE_ON_STAGE("ADD_FRIEND_NOTE", onFriendResult)
    CCB_RENEW(online.userGetUnionDetailInfoWithUnionId())

    void onGuildEvent(const cli_guild_event_noti_out& event) override;
    void askForMembers() { online.userGetMembersInfoList(); }
    void takeMembers(const cli_guild_get_member_list_out* list);
    void showMembers();
    Node* createRow(const guild_member_t& member);
    void showPopup(const guild_member_t& member);
    void onFriendResult(const bool* blackListed) { GuildViews::showFriendResult(blackListed); }

    void confirm(const std::string& question, Callback<Node*> ok);
    void onManage(const guild_member_t& member);
    void assign(u32 userId, u8 post);
    void expel(u32 userId);

    void onTanheInfo();
    void impeach();
    void checkImpeachment();
    void takeOver();

    const UserData& user = *UserData::sharedInstance();
    OnlineManager& online = *OnlineManager::sharedManager();
    // A copy that belongs to this window. It is sorted, altered and shortened here between two
    // lists from the server.
    std::vector<guild_member_t> members;
    PendingRequest assigning{Cmd::assignGuildPost, "UNION_GUILD_ASSIGN_POSITION_OK"};
    PendingRequest expelling{Cmd::expelFromGuild, "UNION_GUILD_EXPEL_MEMBER_OK"};
    // The first of two steps: its reply starts the second, checking, which fetches the details
    // that tell the outcome.
    PendingRequest impeaching{Cmd::impeachGuildLeader, "GET_UNION_DETAIL_OK_CBK"};
    PendingRequest checking{Cmd::getGuild, "GET_UNION_DETAIL_OK"};
};

// After the other events their handler asks for the details, and those bring the members.
void CCBUnionMemberLayer::onGuildEvent(const cli_guild_event_noti_out& event) {
    // These three bring no new details by themselves, so the list is asked for directly.
    if (event.kind == GuildEvent::expelled || event.kind == GuildEvent::appointed ||
        event.kind == GuildEvent::demoted)
        askForMembers();
}

void CCBUnionMemberLayer::takeMembers(const cli_guild_get_member_list_out* list) {
    if (!list) return;
    members.assign(list->members.begin(), list->members.end());
    showMembers();
}

void CCBUnionMemberLayer::showMembers() {
    // A higher post has a higher number, so the leader comes first, then the officers, then the
    // rest. The sort is stable, so equals keep their places, and since it runs at each drawing, a
    // newly appointed officer moves up at once.
    std::ranges::stable_sort(members, std::greater(), &guild_member_t::post);
    // The experience goes in along with the number of members, which is why the details should be
    // there before the list.
    memberNumT->text = GuildViews::membersText(members.size(), user.ex->guild.exp);
    Rows->fill(members, [this](const guild_member_t& member) { return createRow(member); });
}

Node* CCBUnionMemberLayer::createRow(const guild_member_t& member) {
    // Any post other than leader or officer is worded as that of a plain member.
    const char* const postKey = member.post == GuildPost::leader       ? "union_position_1"
                                : member.post == GuildPost::viceLeader ? "union_position_2"
                                                                       : "union_position_3";
    // The last argument is true for the player's own row.
    Node* const row = GuildViews::createRow(Headers,
                                            {member.nick.str(),
                                             std::to_string(member.level),
                                             getLocalString(postKey),
                                             std::to_string(member.fight_points),
                                             std::to_string(member.contribution)},
                                            {this, [member](Self* self) { self->showPopup(member); }},
                                            member.user_id == user.userId);

    const bool leads = user.guildPost == GuildPost::leader;
    // At most one of the two branches applies to a row. Others see a button on the leader's row,
    // if impeachment is open. The leader sees two on each lower row and none on his own.
    if (member.post == GuildPost::leader && !leads && user.ex->guild.impeachment_open) {
        GuildViews::addRowButton(
            row, "union_impeach", 0, {this, [](Self* self) {
                                          self->confirm(
                                              formatLocalString("str_union_Impeach", guildImpeachmentGold),
                                              {self, &Self::impeach});
                                      }});
    } else if (member.post < GuildPost::leader && leads) {
        GuildViews::addRowButton(row,
                                 member.post == GuildPost::member ? "union_manager_tip2"
                                                                  : "union_manager_tip3",
                                 1,
                                 {this, [member](Self* self) { self->onManage(member); }});
        // The member is copied through both callbacks, down to the bare id in the last one, since
        // the list may be another by the time the question is answered.
        GuildViews::addRowButton(row,
                                 "union_manager_tip1",
                                 0,
                                 {this,
                                  [member](Self* self) {
                                      self->confirm(
                                          formatLocalString("union_manager_tip7", fitToShow(member.nick)),
                                          {self, [id = member.user_id](Self* self) { self->expel(id); }});
                                  }})
            ->makeSecondChoice();
    }
    return row;
}

void CCBUnionMemberLayer::showPopup(const guild_member_t& member) {
    // A press on his own row does nothing.
    if (member.user_id == user.userId) return;
    FriendRelateTips* const tip = FriendRelateTips::create();
    if (tip->setTip(member.user_id, member.nick.str(), member.level, false, false)) showTip(tip);
}

// What the leader does

void CCBUnionMemberLayer::confirm(const std::string& question, Callback<Node*> ok) {
    QzTopLayer::getInstance()->showOKCancelMsgBox(question, Align::centre, {}, {}, {}, std::move(ok));
}

void CCBUnionMemberLayer::onManage(const guild_member_t& member) {
    // One button serves both ways: it makes a plain member an officer, and an officer a plain
    // member again.
    const bool appoints = member.post == GuildPost::member;
    // Counted in the list as it stands here. With a limit of 2 and two officers, a third is turned
    // down before any question is asked. Demoting is not limited. The cast keeps the comparison
    // signed, as the count is.
    if (appoints &&
        std::ranges::count(members, GuildPost::viceLeader, &guild_member_t::post) >= i64(mostGuildOfficers))
        return GuildViews::inform("union_manager_tip4");
    // Settled before the question and handed on by value, so what is confirmed is what is sent.
    const u8 post = appoints ? GuildPost::viceLeader : GuildPost::member;
    confirm(formatLocalString(appoints ? "union_manager_tip5" : "union_manager_tip6", fitToShow(member.nick)),
            {this, [id = member.user_id, post](Self* self) { self->assign(id, post); }});
}

void CCBUnionMemberLayer::assign(u32 userId, u8 post) {
    assigning.send([&] { return online.userAssignNewPositionForOthers(userId, post); },
                   {this, [=](Self* self) {
                        // The new post is entered once the server has confirmed it. If the member
                        // has left the list by then, the loop finds nobody and changes nothing.
                        for (guild_member_t& member : self->members)
                            if (member.user_id == userId) member.post = post;
                        self->showMembers();
                    }});
}

void CCBUnionMemberLayer::expel(u32 userId) {
    expelling.send([&] { return online.userExpelUnionMemberWithUserId(userId); },
                   {this, [=](Self* self) {
                        // Goes by id, as a place in the list could have shifted while the reply
                        // was on its way.
                        std::erase_if(self->members,
                                      [=](const guild_member_t& member) { return member.user_id == userId; });
                        self->showMembers();
                    }});
}

// Impeaching. Its reply does not tell how it has ended; the guild's details do.

void CCBUnionMemberLayer::onTanheInfo() {
    // This merely explains impeachment and names its price. It starts nothing.
    QzTopLayer::getInstance()->showOKMsgBox(formatLocalString("str_union_Impeach_tip3", guildImpeachmentGold),
                                            Align::left);
}

void CCBUnionMemberLayer::impeach() {
    // The price is checked after the player has confirmed, just before sending, so it is his gold
    // at that moment that counts.
    if (!checkPrice({ItemId::gold, guildImpeachmentGold}, "str_lack_gold_confirm")) return;
    impeaching.send([&] { return online.userGuildImpeachLeader(); }, {this, &Self::checkImpeachment});
}

void CCBUnionMemberLayer::checkImpeachment() {
    // Requests the details once more. Their arrival also runs askForMembers(), so the list is
    // renewed whatever the outcome.
    checking.send([&] { return online.userGetUnionDetailInfoWithUnionId(); }, {this, &Self::takeOver});
}

void CCBUnionMemberLayer::takeOver() {
    // If he has not become leader, nothing is said here.
    if (user.guildPost != GuildPost::leader) return;
    // Confirming the message closes this window.
    QzTopLayer::getInstance()->showOKMsgBox(
        getLocalString("str_union_Impeach_tip2"), Align::centre, {}, {}, {this, &Node::removeFromParent});
}

} // namespace

CCB_PANEL(CCBUnionMemberLayer)
