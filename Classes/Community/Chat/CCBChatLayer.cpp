// The chat's first window, with the world and a list of friends beside their conversations. Nothing in the
// game opens it.
#include "Community/Chat/ChatPanel.h"
#include "Community/Control/NoticeCoat.h"
#include "Community/Control/QzTips.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Friend/FriendInfoLayer.h"
#include "Community/Friend/FriendPopups.h"
#include "Community/Friend/PlayerGrid.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "Utility/CommonUtility.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

using LocalLanguage::getLocalString;

namespace {

// What a tap on a name offers.
class RankTip : public QzTips {
public:
    explicit RankTip(u32 userId) : userId(userId) {
        setContentSize({360, 80});
        addButton(
            getLocalString("txt_arena_lock"), 100, Priority::itemTip, {this, &RankTip::onViewPlayerInfo});
        addButton(getLocalString("txt_arena_add_f"), 260, Priority::itemTip, {this, &RankTip::onFriendAdd});
    }

private:
    void onViewPlayerInfo() {
        close();
        showProfile(userId);
    }

    void onFriendAdd() {
        close();
        OnlineManager::sharedManager()->userAddFriendToOnline(
            UserData::sharedInstance()->zoneId, userId, false);
    }

    const u32 userId;
};

class CCBFriendBar : public LayoutPanel<CCBFriendBar, Node> {
public:
    static constexpr auto layoutFile = "Chat/FriendBar.ccbi";

    Callback<> onTap;

    void setFriend(const friend_info_t& player) {
        userId = player.user_id;
        Head->setPicture(headOfRole(player.unit_id));
        LblName->text = fitToShow(player.nick);
        LblLv->text = formatText("Lv.%d", player.level);
    }

private:
    CCB_NODES(Sprite, Head)
    CCB_NODES(Label, LblName, LblLv)
    CCB_SELECTORS(onBar, onView, onDelete)

    void onBar() { onTap(); }
    void onView() { showProfile(userId); }

    void onDelete() {
        const auto remove = [id = userId](Self*) {
            OnlineManager::sharedManager()->userDelFriendToOnline(
                UserData::sharedInstance()->zoneId, id, false);
        };
        const std::string question = LocalLanguage::formatLocalString("CCBFriendBar_tip_1", LblName->text);
        QzMessageBox::create(
            QzMessageBox::okAndCancel, getLocalString("default_ok_text"), question, {this, remove})
            ->showMessageBox();
    }

    u32 userId = 0;
};

// A conversation, by its last line.
class CCBFriendChatBar : public LayoutPanel<CCBFriendChatBar, Node> {
public:
    static constexpr auto layoutFile = "Chat/FriendChatBar.ccbi";

    Callback<> onTap;

    void setContent(const friend_info_t& player, const std::string& lastLine, bool isUnread) {
        Circle->setPicture(headOfRole(player.unit_id));
        LblName->text = fitToShow(player.nick);
        LblChat->text = CommonUtility::getStringByLength(fitToShow(lastLine), 24);
        if (!isUnread) return;

        addNoticeCoat(this, noticeCoatTag, true);
        const float scale = Circle->scaleX;
        Circle->runAction(
            Act::forever(Act::sequence({Act::scaleTo(0.5, 1.2f * scale), Act::scaleTo(0.5, scale)})));
    }

private:
    CCB_NODES(Sprite, Circle)
    CCB_NODES(Label, LblName, LblChat)
    CCB_SELECTORS(onBar)

    void onBar() { onTap(); }
};

// The friends, and beside them the conversations with them.
class CCBFriendLayer : public LayoutPanel<CCBFriendLayer, Node> {
public:
    static constexpr auto layoutFile = "Chat/FriendLayer.ccbi";

    Callback<const friend_info_t&> onPick;

    void show(std::vector<friend_info_t> listed) {
        friends = std::move(listed);
        Friends->fill(friends, [&](const friend_info_t& player) {
            CCBFriendBar* const bar = barFor<CCBFriendBar>(player);
            if (bar) bar->setFriend(player);
            return bar;
        });
        createFriendChatBar();
    }

private:
    CCB_NODES(ListBox, Friends, Talks)
    CCB_OBSERVE("FRIEND_MESSAGE_UPDATE", createFriendChatBar)

    void createFriendChatBar() {
        UserData& user = *UserData::sharedInstance();
        std::vector<friend_info_t> unlisted = friends;
        std::vector<Node*> bars;
        for (auto lines = inOrder(user.friendMessages); !lines.empty(); lines.pop_back()) {
            const auto player =
                std::ranges::find(unlisted, otherPartyOf(lines.back()), &friend_info_t::user_id);
            if (player == unlisted.end()) continue;
            if (CCBFriendChatBar* const bar = barFor<CCBFriendChatBar>(*player)) {
                bar->setContent(*player,
                                lines.back().Msg,
                                std::exchange(user.friendMessageCounts[player->user_id], 0) > 0);
                bars.push_back(bar);
            }
            unlisted.erase(player);
        }
        Talks->setCells(std::move(bars));
    }

    template <class Bar> Bar* barFor(const friend_info_t& player) {
        Bar* const bar = Bar::create();
        if (bar) bar->onTap = {this, [player](CCBFriendLayer* self) { self->onPick(player); }};
        return bar;
    }

    std::vector<friend_info_t> friends;
};

class CCBChatLayer : public LayoutPanel<CCBChatLayer, ChatPanel> {
public:
    static constexpr auto layoutFile = "Chat/ChatLayer.ccbi";

private:
    CCB_NODES(Node, FriendPage, BtnBack)
    CCB_NODES(EditBox, BoxSearch)
    CCB_NODES(Label, LblFriendName)
    CCB_SELECTORS(onSearch, onEmptySearch, onBack)
    CCB_OBSERVE("GET_FRIEND_LIST_NOTE", getFriendList)
    CCB_OBSERVE("REFRESH_FRIEND_LIST_NOTE", refreshFriendList)
    CCB_OBSERVE("DEL_FRIEND_NOTE", refreshFriendList)
    CCB_OBSERVE("GLOBAL_MESSAGE_UPDATE", showLinesSoon)
    CCB_OBSERVE("FRIEND_MESSAGE_UPDATE", showLinesSoon)

    void loadLayer() override {
        friendLayer = FriendPage->addChild(CCBFriendLayer::create());
        if (friendLayer) friendLayer->onPick = {this, &Self::talkTo};
        touch(-20, -30);
        Tabs->onSelect = {this, &Self::onBack};
        Tabs->addTab(worldChannel, "chat_tab_world");
        Tabs->addTab(friendChannel, "chat_tab_friend");
        Tabs->select(worldChannel);
        refreshFriendList();
    }

    void refreshFriendList() {
        OnlineManager::sharedManager()->userGetFriendListToOnline(FriendList::friends);
    }

    void getFriendList(const cli_user_get_friend_list_out* list) {
        if (!list || list->list_kind != FriendList::friends) return;
        if (friendLayer) friendLayer->show(playersIn(*list));
        showFriendApply(this, applicationsIn(*list));
    }

    bool isOnWorldTab() const { return Tabs->getSelected() == int(worldChannel); }

    void talkTo(const friend_info_t& player) {
        partner = player;
        BtnBack->visible = partner.user_id != 0;
        Lines->visible = isOnWorldTab() || partner.user_id != 0;
        FriendPage->visible = !Lines->visible;
        LblFriendName->text = isOnWorldTab() ? getLocalString("txt_world_chat") : fitToShow(partner.nick);
        showLines();
    }

    void onBack() { talkTo({}); }

    void showLines() override {
        const UserData& user = *UserData::sharedInstance();
        const ChatLineActions actions{.onName = {this, &Self::onNameClick}};
        std::vector<Node*> rows;
        for (const messageBody& line : inOrder(isOnWorldTab() ? user.globalMessages : user.friendMessages))
            if (isOnWorldTab() || otherPartyOf(line) == partner.user_id)
                rows.push_back(createPublicLine(line, rowWidth(), actions));
        showRows(std::move(rows));
    }

    void onNameClick(u32 userId, const std::string& nick) {
        if (!isOnWorldTab()) return;
        mention("CCBChatLayer1_tip_11", nick);
        showTip(new RankTip(userId));
    }

    void onSend() override {
        const std::string text = CommonUtility::getStringByLength(CommonUtility::trim(Input->text), 50);
        if (text.empty()) showLocalTip("CCBChatLayer1_tip_6");
        else if (DirtyWordManager::isDirtyWord(text)) showLocalTip("txt_new_has_limited_word_in");
        else if (isOnWorldTab()) send(worldChannel, 0, text);
        else if (partner.user_id != 0) send(friendChannel, partner.user_id, text);
        else showLocalTip("CCBChatLayer1_tip_8");
    }

    void onEmptySearch() { BoxSearch->text.clear(); }

    void onSearch() {
        const std::string nick = CommonUtility::trim(BoxSearch->text);
        if (nick.empty()) showLocalTip("str_input_friend_name");
        else if (nick == UserData::sharedInstance()->nickname) showLocalTip("str_cannot_add_myself_friend");
        else if (DirtyWordManager::isDirtyWord(nick)) showLocalTip("txt_new_has_limited_word");
        else OnlineManager::sharedManager()->userFindUserFromNickToOnline(nick);
    }

    CCBFriendLayer* friendLayer = nullptr;
    friend_info_t partner; // whose conversation is open; else its id is 0
};

} // namespace

CCB_PANEL(CCBChatLayer)
