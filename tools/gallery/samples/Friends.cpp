// Friends, the popups and the profile of another player, invitations, and the chat.

#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/RelateTips.h"
#include "Community/Friend/FriendInfoLayer.h"
#include "Community/Friend/FriendPopups.h"
#include "Community/RoutedPanel.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Network/ChatLines.h"
#include "Network/Messages/Activity.h"
#include "Network/Messages/Town.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "tools/gallery/SampleStage.h"

namespace {

// Fills the friend windows, tips, profile and chat with a small set of invented players. Data
// reaches a panel in one of three ways: as a reply registered before the panel is created, as
// state written straight into UserData, or as arguments to a popup. The ids willow and han tie
// these together, so the person in a chat line is also the one in the friend list and the tips.
constexpr u32 willow = 201, han = 202;

// The order of the names matters, because the ids count up from willow: the first entry gets 201
// and the second 202, which is han.
std::vector<friend_info_t> someFriends(u32 relation = 1) {
    std::vector<friend_info_t> friends;
    for (const char* nick : {"Willow Xi",
                             "Loud Han",
                             "千里独行刀客",
                             "A name that fills all its bytes",
                             "Reed Fang",
                             "Plum Qiao",
                             "Iron Niu"}) {
        // Read before the push, so n is the index of the new entry. For n = 2 that gives user_id
        // 203, unit_id 3 and level 26.
        const u32 n = friends.size();
        friends.push_back({.relation = relation,
                           .user_id = willow + n,
                           .unit_id = u16(n % 3 + 1),
                           .nick = said(nick),
                           .level = 12 + 7 * n});
    }
    return friends;
}

Node* showWithFriends(SampleStage& stage, const char* panel) {
    stage.answer(Cmd::getFriends, {someFriends()});
    // Names two of the seven friends, 202 and 204; the others have no entry in this reply.
    stage.answer(Cmd::getOnlineStatus, {{{han, 0}, {han + 2, 0}}});
    return stage.show(CCBDefine::createCCBNode(panel));
}

// Replaces both message histories in UserData. The chat samples call it before they create their
// window, so the messages are there from the start.
void fillChat() {
    UserData& user = *UserData::sharedInstance();
    // The mission is dereferenced unchecked, so 80101 must exist in the mission table. The same id
    // is repeated in the invitation that carries this text.
    const std::string call = CommonUtility::getJsonMessage(
        LocalLanguage::formatLocalString(
            "ready_challenge", said("Tiger Meng"), GameData::getBattleMission(80101)->name),
        {{152, 245, 255}, Colors::green});
    // Keys and times rise together, from 0 and 1 to 4 and 5. The last entry repeats what
    // someFriends works out for its third friend: id 203, level 26, unit 3. One text holds a bare
    // %s, which would ask for a missing argument if it were ever used as a printf format.
    user.globalMessages = {
        {0, {.UserID = 1, .Time = 1, .Msg = said("Welcome, traveller")}},
        {1,
         {willow,
          2,
          said("Willow Xi"),
          12,
          1,
          3,
          worldChannel,
          0,
          false,
          "Has anybody seen the Spring Bell? It was here a moment ago, and now the river will not thaw and "
          "my boat is stuck."}},
        {2,
         {user.userId, 3, user.nickname, 30, 2, 0, worldChannel, 0, false, "Try the quay. $GOLD_ICON$ %s"}},
        {3, {0, 4, "", 80101, teamInvitation, 0, worldChannel, 7, true, call}},
        {4,
         {han + 1,
          5,
          "千里独行刀客",
          26,
          3,
          12,
          worldChannel,
          0,
          false,
          "青山不改，绿水长流，咱们后会有期！"}},
    };
    // One line in each direction: the sender in the first field and the id after the channel
    // change places between the two.
    user.friendMessages = {
        {0,
         {willow,
          2,
          said("Willow Xi"),
          12,
          1,
          0,
          friendChannel,
          user.userId,
          false,
          "Tea at the ferry tonight?"}},
        {1, {user.userId, 3, user.nickname, 30, 2, 0, friendChannel, willow, false, "If the wolves let me."}},
    };
}

// Tip is named by the caller, while the trailing arguments are deduced and passed on to setTip
// after the id and name. Tip classes can thus take different details: FriendRelateTips gets a
// level and two flags, MapFriendRelateTips nothing more. A list that doesn't fit fails to compile.
template <class Tip> void showRelateTip(auto... player) {
    Tip* const tip = Tip::create();
    tip->setTip(willow, said("Willow Xi"), player...);
    showTip(tip);
}

} // namespace

SAMPLE(CCBFriendFrame) { showWithFriends(stage, "CCBFriendFrame"); }
// Registers no friends and no online status, unlike the sample above.
SAMPLE(CCBFriendFrameAlone) { stage.show(CCBDefine::createCCBNode("CCBFriendFrame")); }
SAMPLE(CCBFriendSelect) { showWithFriends(stage, "CCBFriendSelect"); }
SAMPLE(CCBFriendApply) { showFriendApply(stage.show(Node::create()), someFriends(FriendList::applies)); }
SAMPLE(CCBSearchResult) {
    showSearchResult(stage.show(Node::create()), {willow, 0, 1, said("Willow Xi"), 12});
}

SAMPLE(CCBFriendTip) { showRelateTip<FriendRelateTips>(12, true, false); }
SAMPLE(CCBFriendTip1) {
    Node* const tip = stage.show(CCBDefine::createCCBNode("CCBFriendTip1"));
    // A cast to a reference throws std::bad_cast if the node is not a RelatePanel, where a pointer
    // cast would give null.
    dynamic_cast<RelatePanel&>(*tip).setTip({willow, said("Willow Xi"), 12, true});
}
SAMPLE(CCBWorldTip) { showRelateTip<WorldRelateTips>(false); }
SAMPLE(CCBBlackListTip) { showRelateTip<BlackListRelateTips>(12); }
SAMPLE(CmtFriendRelateTips) { showRelateTip<MapFriendRelateTips>(); }

SAMPLE(FriendInfoLayer) {
    cli_user_get_other_user_out profile = {
        .user_id = willow,
        .nick = said("Willow Xi"),
        .unit_id = 1,
        .vip_level = 3,
        .level = 42,
        .nerve_level = 200,
        .skills = {1001030, 1002028, 1003025, 1004012},
        .title = 50,
        .followers = {
            {1, 60002, 9000, 1, 3}, {2, 60058, 5000, 2, 1}, {3, 60006, 900, 5, 1}, {4, 60009, 0, 0, 1}}};
    for (const u32 piece : {40205, 40605, 40705, 40804, 40904, 41005, 40503})
        profile.equipment.push_back({.item_id = piece, .strengthen_level = 30});
    // showProfile is given just the id, so the profile has to be waiting as a reply before the
    // call.
    stage.answer(Cmd::getOtherUser, profile);
    showProfile(willow);
}

SAMPLE(CCBBonusInvite) {
    stage.answer(Cmd::getEventCount, {DailyEvent::invitations, 0x30001, 0x0133});
    stage.answer(Cmd::getInviteInfo, {100'037, 4});
    centre(stage.show(CCBDefine::createCCBNode("CCBBonusInvite")));
}

SAMPLE(CCBChatLayer1) {
    fillChat();
    showWithFriends(stage, "CCBChatLayer1");
}

SAMPLE(CCBChatLayer1Friends) {
    fillChat();
    // The page is turned on the panel that showWithFriends returns, so the window has to exist
    // first.
    RoutedPanel::turnTo(showWithFriends(stage, "CCBChatLayer1"), RoutedPanel::Page::friendChannel);
}

SAMPLE(MicroChatControl) {
    fillChat();
    UserDataEx::shareInstance()->unreadFriendMessages = 2;
    stage.show(CCBDefine::createCCBNode("MicroChatControl"));
}

SAMPLE(CCBChatLayer) {
    fillChat();
    showWithFriends(stage, "CCBChatLayer");
}
