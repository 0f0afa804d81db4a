// The friend window: friends, players nearby in level, the black list, and a search by name.
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/RelateTips.h"
#include "Community/Control/TabColumn.h"
#include "Community/Friend/FriendPopups.h"
#include "Community/Friend/PlayerGrid.h"
#include "Community/RoutedPanel.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/PanelHooks.h"
#include "Controlls/QzSelectButton.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "Network/OnlineManager.h"
#include "Tutorial/TutorialManager.h"
#include "Tutorial/TutorialUIDelegate.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/edit_box.h"

using LocalLanguage::getLocalString;

namespace {

// The selected tab steers the window. Its tag is the kind of list that is asked for, the test of
// whether a reply still fits, and the choice of texts and tips.
class CCBFriendFrame : public LayoutPanel<CCBFriendFrame, GrayLayer>,
                       public RoutedPanel,
                       public TutorialUIDelegate {
public:
    static constexpr auto layoutFile = "Friend/FriendFrame.ccbi";

    CCBFriendFrame() : TutorialUIDelegate(1023) {}

    // A route to any other page leaves the selected tab as it is.
    void showPage(Page page) override {
        if (page == Page::nearPlayers) Tabs->select(FriendList::near);
    }

private:
    // The kinds of list have to stay below 100, since refreshFriendList() tells the two sorts of
    // tab apart by that border.
    enum { inviteTab = 100, inviteCodeTab }; // the other tabs go by the kind of their list
    // The two tutorial steps during which getFriendList() opens no requests, so that nothing
    // covers what the tutorial points at. Only `lesson` takes place in this window's own hints.
    static constexpr int openingStep = 18, lesson = 19;

    CCB_NODES(TabColumn, Tabs)
    CCB_NODES(PlayerGrid, Players)
    CCB_NODES(Node, Nobody)
    CCB_NODES(Label, LblNobody, LblCount)
    CCB_NODES(EditBox, BoxSearch)
    CCB_NODES(ControlButton, BtnClose)
    CCB_SELECTORS(onSearch, onEmptySearch, onClose)
    CCB_OBSERVE("GET_FRIEND_LIST_NOTE", getFriendList)
    CCB_OBSERVE("REFRESH_FRIEND_LIST_NOTE", renew)
    CCB_RENEW(refreshFriendList())
    CCB_OBSERVE("DEL_FRIEND_NOTE", renew)
    CCB_OBSERVE("ADD_TO_BLACKLIST_NOTE", addToBlackList)
    CCB_OBSERVE_ON_STAGE("FIND_USER_FROM_NICK_NOTE", findUserFromNick)
    CCB_OBSERVE_ON_STAGE("ADD_FRIEND_NOTE", addFriend)
    CCB_OBSERVE("HAS_DAILY_NOTE", markInviteTab)

    void loadLayer() override {
        touch(-20, -30);
        Players->onPick = {this, &Self::onFriendItemClick};

        Tabs->onSelect = {this, &Self::onOptionSelect};
        Tabs->badge = TabColumn::Badge::fire;
        Tabs->addTab(FriendList::friends, "friend_tab_friends");
        Tabs->addTab(FriendList::near, "friend_tab_near");
        Tabs->addTab(FriendList::black, "friend_tab_black");
        if (Global::isShareEnabled()) {
            Tabs->addTab(inviteTab, "friend_tab_invite");
            if (!UserData::sharedInstance()->inviteCodeUsed) Tabs->addTab(inviteCodeTab, "friend_tab_code");
        }
        markInviteTab();
        // Without sharing there is no invite tab, and getTab() gives null. The window then opens
        // on the friends, even if a bonus is waiting.
        const bool rewardWaits = Tabs->getTab(inviteTab) && UserDataEx::shareInstance()->hasInviteBonus();
        Tabs->select(rewardWaits ? int(inviteTab) : int(FriendList::friends));
    }

    void markInviteTab() { Tabs->setBadge(inviteTab, UserDataEx::shareInstance()->hasInviteBonus()); }

    // The lists

    void onOptionSelect() {
        // The old players go at once, so they don't stand under the new tab while its list is on
        // the way. The count and the note about an empty list stay hidden until showCount() knows
        // the size.
        Players->clear();
        Nobody->visible = LblCount->visible = false;
        if (isOn(FriendList::near)) TutorialManager::getInstance()->trySkipShowStepAndFinish(lesson, 1, true);
        renew();
    }

    // std::cmp_equal compares the true values across signed and unsigned, so a tag of -1 doesn't
    // pass for a huge kind.
    bool isOn(u32 listKind) const { return std::cmp_equal(Tabs->getSelected(), listKind); }

    void refreshFriendList() {
        // The tag itself is sent as the kind of list. The invite tabs, 100 and 101, have no
        // players and ask for nothing.
        if (Tabs->getSelected() < inviteTab)
            OnlineManager::sharedManager()->userGetFriendListToOnline(Tabs->getSelected());
    }

    void getFriendList(const cli_user_get_friend_list_out* list) {
        // A reply can come after the player has moved to another tab. It is dropped then, or
        // friends would appear among the players nearby.
        if (!list || !isOn(list->list_kind)) return;
        Players->show(playersIn(*list), !isOn(FriendList::near));
        showCount();

        const int step = TutorialManager::getInstance()->getCurStep();
        if (step == openingStep || step == lesson) return;
        showFriendApply(this, applicationsIn(*list));
        // The unread requests are cleared only if the friends' tab is selected and the window is
        // on stage. The note goes out after the number is set, so that whoever listens reads 0.
        if (!isOn(FriendList::friends) || !isOnStage()) return; // then he has seen no requests
        UserDataEx::shareInstance()->friendRequests = 0;
        post("FRIEND_REQUEST_NOTE");
    }

    void showCount() {
        // Reads the size of the grid, so the players have to be shown or removed before this is
        // called. The count appears only for friends, and only if there are some.
        Nobody->visible = Players->size() == 0;
        LblNobody->text = getLocalString(isOn(FriendList::friends) ? "friend_none"
                                         : isOn(FriendList::near)  ? "friend_none_near"
                                                                   : "friend_none_black");
        LblCount->visible = isOn(FriendList::friends) && !Nobody->visible;
        LblCount->text =
            LocalLanguage::formatLocalString("str_friend_num", Players->size(), FriendList::mostFriends);
    }

    // Opens the menu for a tapped player. The former tip is removed first, so that two don't lie
    // on each other, and the new one is shown only if setTip() agrees.
    void onFriendItemClick(const friend_info_t& player) {
        panelHooks().removeControlTip();
        if (isOn(FriendList::black)) {
            auto* const tip = BlackListRelateTips::create();
            if (tip->setTip(player.user_id, player.nick.str(), player.level)) showTip(tip);
        } else {
            auto* const tip = FriendRelateTips::create();
            if (tip->setTip(
                    player.user_id, player.nick.str(), player.level, isOn(FriendList::friends), false))
                showTip(tip);
        }
    }

    // Takes the player out of the grid on the spot instead of asking for the whole list again. The
    // count has to follow, because the last one may have gone.
    void addToBlackList(const int* userId) {
        if (!userId) return;
        Players->remove(*userId);
        showCount();
    }

    // The search. Who is found is asked at once.

    void onEmptySearch() { BoxSearch->text.clear(); }

    void onSearch() {
        // Trimmed before the tests, so a name of nothing but blanks counts as empty, and one's own
        // name is recognised with blanks around it. The first test that fails gives the tip, and
        // only a name that passes them all is sent.
        const std::string nick = CommonUtility::trim(BoxSearch->text);
        if (nick.empty()) showLocalTip("str_input_friend_name");
        else if (nick == UserData::sharedInstance()->nickname) showLocalTip("str_cannot_add_myself_friend");
        else if (DirtyWordManager::isDirtyWord(nick)) showLocalTip("str_input_has_dirty_words");
        else if (nick.size() >= sizeof cli_user_find_user_from_nick_in::nick)
            showLocalTip("str_search_nodody");
        else OnlineManager::sharedManager()->userFindUserFromNickToOnline(nick);
    }

    // An id of 0 means that nobody was found. One's own id is tested here as well, since
    // onSearch() could only compare the written names.
    void findUserFromNick(const cli_user_find_user_from_nick_out* found) {
        const UserData& user = *UserData::sharedInstance();
        if (!found || found->user_id == 0) return showLocalTip("str_player_not_found");
        if (found->user_id == user.userId) return showLocalTip("str_cannot_add_myself_friend");
        OnlineManager::sharedManager()->userAddFriendToOnline(user.zoneId, found->user_id, false);
    }

    // A missing flag counts as a friend request, the same as false.
    void addFriend(const bool* toBlackList) {
        showLocalTip(toBlackList && *toBlackList ? "str_already_add_blacklist"
                                                 : "str_succeed_to_send_invitation");
        if (isOn(FriendList::black)) refreshFriendList(); // a request takes him off it
    }

    void onClose() {
        // The lesson is finished before the window leaves its parent, as leaving may destroy it.
        // Nothing should touch the members after that.
        TutorialManager::getInstance()->trySkipStepAndFinish(lesson);
        removeFromParent();
    }

    // The lesson: the near tab, its first player, and out again.
    Node* getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo& pointer) override {
        // Answers the node to point at: in part 1 the near tab, in part 3 the close button, and
        // otherwise the first player.
        if (step != lesson) return nullptr;
        if (subStep == 1) {
            pointer = {.alignment = tipRight, .scale = 0.75f};
            return Tabs->getTab(FriendList::near);
        }
        pointer = {.alignment = tipLeft | tipBelow, .scale = subStep == 2 ? 0.6f : 1};
        if (subStep == 3) return BtnClose;
        // Until the near list has come, or if it is empty, there is no row to point at. The
        // tutorial is then set to its confirm status, and null tells that there is no node.
        if (isOn(FriendList::near) && Players->firstRow()) return Players->firstRow();
        TutorialManager::getInstance()->setNextTutorialStatus(Tutorial_status::confirm);
        return nullptr;
    }
};

} // namespace

CCB_PANEL(CCBFriendFrame)
