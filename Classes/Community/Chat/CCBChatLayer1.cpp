// The chat window: the world, the guild and private lines, each under its tab. It shows nothing until the
// list of friends has come, for that brings their names and what they wrote while the player was away.
#include "Community/Chat/ChatCommand.h"
#include "Community/Chat/ChatPanel.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/RelateTips.h"
#include "Community/Friend/FriendPopups.h"
#include "Community/Friend/RelatePopups.h"
#include "Community/Group/CCBGroupDetail.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/QzSelectButton.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/FeatureHooks.h"
#include "Network/Messages/Team.h"
#include "Network/OnlineManager.h"
#include "Utility/CommonUtility.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::getLocalString;

namespace {

// A line with two of the phrases that pedlars use is a strike. With the fourth, the player is silent for as
// long as the program runs.
bool isSilencedAfter(const std::string& text) {
    constexpr int phrases = 6, mostStrikes = 3;
    static int strikes = 0;

    int found = 0;
    for (int number = 0; number < phrases; ++number) {
        const std::string phrase = getLocalString(formatText("CCBChatLayer1_tip_%d", number));
        found += !phrase.empty() && text.find(phrase) != text.npos;
    }
    strikes += found >= 2;
    return strikes > mostStrikes;
}

class CCBChatLayer1 : public LayoutPanel<CCBChatLayer1, ChatPanel>, public RoutedPanel {
public:
    static constexpr auto layoutFile = "Chat/ChatLayer1.ccbi";

    void showPage(Page page) override {
        if (page == Page::friendChannel) showFriendTag();
    }

private:
    enum Tab : int { allTab, worldTab, friendTab, guildTab };

    CCB_NODES(Label, LblWorldChat, LblFriendName)
    CCB_NODES(Node, FriendRow)
    CCB_SELECTORS(onFriendSelect)
    CCB_OBSERVE("GET_FRIEND_LIST_NOTE", getFriendList)
    CCB_OBSERVE("REFRESH_FRIEND_LIST_NOTE", renew)
    CCB_RENEW(refreshFriendList())
    CCB_OBSERVE("DEL_FRIEND_NOTE", renew)
    CCB_OBSERVE("ADD_TO_BLACKLIST_NOTE", renew)
    CCB_OBSERVE("GLOBAL_MESSAGE_UPDATE", worldMessageUpdate)
    CCB_OBSERVE("FRIEND_MESSAGE_UPDATE", friendMessageUpdate)
    CCB_OBSERVE("UNION_MESSAGE_UPDATE", unionMessageUpdate)
    CCB_OBSERVE(ChatRequest::withFriend, chatWithFriend)
    CCB_OBSERVE(ChatRequest::mention, cmtMapFriendMessageCb)
    CCB_OBSERVE("JOIN_TEAM", joinTeamSucc)
    CCB_OBSERVE("UNOIN_APPLY_NOTIFY", unionApplyResults)

    void loadLayer() override {
        touch(-30, -40);
        Tabs->onSelect = {this, &Self::onOptionSelect};
        Tabs->addTab(allTab, "chat_tab_all");
        Tabs->addTab(worldTab, "chat_tab_world");
        Tabs->addTab(friendTab, "chat_tab_friend");
        Tabs->addTab(guildTab, "chat_tab_guild");
    }

    // Friends

    void refreshFriendList() {
        OnlineManager::sharedManager()->userGetFriendListToOnline(FriendList::friends);
    }

    void getFriendList(const cli_user_get_friend_list_out* list) {
        if (!list || list->list_kind != FriendList::friends) return;
        friendNames.clear();
        for (const friend_info_t& entry : playersIn(*list)) {
            featureHooks().friendAdd();
            if (entry.user_id != 0) friendNames[entry.user_id] = entry.nick.str();
        }
        if (shownTab == TabColumn::none) Tabs->select(firstTab);
        else if (shownTab == friendTab) showLinesSoon();
    }

    // The other channels need no friends.
    void onRefused(const Refusal* refusal) override {
        ChatPanel::onRefused(refusal);
        if (refusal && refusal->command == Cmd::getFriends && shownTab == TabColumn::none)
            Tabs->select(firstTab);
    }

    void showFriendTag() {
        if (shownTab == TabColumn::none) firstTab = friendTab;
        else Tabs->select(friendTab);
    }

    void chatWithFriend(const TouchedPlayer* player) {
        if (!player) return;
        showFriendTag();
        setFriend(player->userId, player->name);
    }

    // To whoever has no friends the list only offers to find some.
    void onFriendSelect() {
        if (friendNames.empty() && SubLayerManager::isLocked(MenuTag::friends))
            return onFriendSelectFriendAdd(); // which says what opens it
        showFriendSelect(
            this,
            {this,
             [](Self* self, const friend_info_t& one) { self->setFriend(one.user_id, one.nick.str()); }},
            {this, &Self::onFriendSelectFriendAdd});
    }

    void setFriend(u32 userId, const std::string& nick) {
        selectedFriend = userId;
        LblFriendName->text = fitToShow(nick);
        UserData::sharedInstance()->addressees[userId] = nick;
    }

    void onFriendSelectFriendAdd() {
        turnTo(SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::friends, ShowSubLayerType::fresh),
               Page::nearPlayers);
    }

    // Tabs and lines

    void onOptionSelect(int tab) {
        if (tab == guildTab && UserData::sharedInstance()->guildId == 0) {
            if (shownTab == TabColumn::none) Tabs->selectNone();
            else Tabs->select(shownTab);
            if (SubLayerManager::isLocked(MenuTag::guild)) return goUnion(); // which says what opens it
            return ask(QzMessageBox::okAndCancel, "txt_union_chat_join", {this, &Self::goUnion});
        }
        shownTab = tab;
        FriendRow->visible = tab == friendTab;
        LblWorldChat->visible = tab != friendTab;
        LblWorldChat->text = getLocalString(tab == guildTab ? "txt_union_chat" : "txt_world_chat");
        markFriendTab();
        showLines();
    }

    // While a whisper waits that he has not been shown.
    void markFriendTab() {
        Tabs->setBadge(friendTab,
                       shownTab != friendTab && UserDataEx::shareInstance()->unreadFriendMessages != 0);
    }

    void worldMessageUpdate() {
        if (shownTab == allTab || shownTab == worldTab) showLinesSoon();
    }

    void friendMessageUpdate() {
        if (shownTab == friendTab) showLinesSoon();
        else markFriendTab();
    }

    void unionMessageUpdate() {
        if (shownTab == allTab || shownTab == guildTab) showLinesSoon();
    }

    void showLines() override {
        const UserData& user = *UserData::sharedInstance();
        const ChatLineActions actions{{this, &Self::onNameClick}, {this, &Self::onEnterClick}};
        std::vector<Node*> rows;
        if (shownTab == friendTab) {
            post("MESSAGE_RESET_NUM_NOTE"); // he reads them now, however he leaves
            for (const messageBody& line : inOrder(user.friendMessages)) {
                const auto known = friendNames.find(otherPartyOf(line));
                const std::string& name = known == friendNames.end() ? line.Nick : known->second;
                rows.push_back(createFriendLine(line, name, rowWidth(), actions));
            }
        } else {
            const auto lines = shownTab == allTab     ? inOrder(user.globalMessages, user.unionMessages)
                               : shownTab == worldTab ? inOrder(user.globalMessages)
                                                      : inOrder(user.unionMessages);
            for (const messageBody& line : lines)
                if (shownTab != worldTab || !isSystemLine(line))
                    rows.push_back(createPublicLine(line, rowWidth(), actions));
        }
        showRows(std::move(rows));
    }

    void onNameClick(u32 userId, const std::string& nick) {
        const bool isFriend = friendNames.contains(userId);
        if (shownTab != friendTab) mention("CCBChatLayer1_tip_11", nick);
        if (isFriend || shownTab == friendTab) {
            if (auto* const tip = FriendRelateTips::create(); tip->setTip(userId, nick, 0, isFriend, true))
                showTip(tip);
        } else {
            if (auto* const tip = WorldRelateTips::create(); tip->setTip(userId, nick, false)) showTip(tip);
        }
    }

    // A passer-by is spoken to where everybody reads it, also while a whisper waits.
    void cmtMapFriendMessageCb(const std::string* nick) {
        if (shownTab == TabColumn::none) firstTab = allTab;
        if (nick) mention("CCBChatLayer1_tip_22", *nick);
    }

    // Writing. A line shows when the server has sent it back.

    void onSend() override {
        const std::string text = CommonUtility::trim(Input->text);
        if (text.empty()) return showLocalTip("CCBChatLayer1_tip_6");
        if (runChatCommand(text)) return;
        if (isSilencedAfter(text) || DirtyWordManager::isDirtyWord(text))
            return showLocalTip("CCBChatLayer1_tip_7");

        switch (shownTab) {
        case allTab:
        case worldTab:
            return send(worldChannel, 0, text);
        case guildTab:
            return send(guildChannel, UserData::sharedInstance()->guildId, text);
        case friendTab:
            if (selectedFriend == 0) return showLocalTip("CCBChatLayer1_tip_8");
            return send(friendChannel, selectedFriend, text);
        default:
            Input->text.clear();
        }
    }

    // Teams and the guild

    void onEnterClick(const messageBody& invitation) {
        if (mayFight({.room = true})) // the captain may start at once
            OnlineManager::sharedManager()->userJoinTeam(invitation.TargetID, invitation.Level);
    }

    void joinTeamSucc(const cli_user_join_team_out* team) {
        if (!team || team->members.empty()) return;
        if (auto* const room = addChild(CCBGroupDetail::create())) room->setContent(*team, getPrority() - 20);
    }

    void unionApplyResults() {
        const UserData& user = *UserData::sharedInstance();
        if (user.guildId != 0 || shownTab != guildTab) return;
        user.ex->guildNews.clear(); // he hears it here
        ask(QzMessageBox::okOnly, "txt_union_chat_kicked", {this, &Self::goChatAll});
    }

    void goChatAll() {
        Input->text.clear(); // it was not meant for the world
        Tabs->select(allTab);
    }
    void goUnion() {
        SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::guild, ShowSubLayerType::fresh);
    }

    static void ask(QzMessageBox::Kind kind, const char* key, BaseMessageBox::Answer ok) {
        QzMessageBox::create(kind, "", getLocalString(key), std::move(ok))->showMessageBox();
    }

    std::map<u32, std::string> friendNames; // by user id
    u32 selectedFriend = 0;
    int shownTab = TabColumn::none;
    int firstTab = allTab;
};

} // namespace

CCB_PANEL(CCBChatLayer1)
