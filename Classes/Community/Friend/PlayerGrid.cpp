/*
 * Shows a list of players as rows in two columns and keeps their online state fresh. show() stores
 * the players and builds the rows; if asked to watch, it also polls the server on a timer, and the
 * answers come back as a note that updates the set of offline ids. The rows are not changed one by
 * one: a change of players or of that set rebuilds them all from the stored data.
 */
#include "Community/Friend/PlayerGrid.h"

#include "Controlls/ItemIcons.h"
#include "Controlls/LayoutPanel.h"
#include "LoginLayer/FeatureHooks.h"
#include "Network/OnlineManager.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/sprite.h"
#include "engine/timers.h"

CCB_KIND(PlayerGrid)

namespace {

class CCBFriendItem : public LayoutPanel<CCBFriendItem, Node> {
public:
    static constexpr auto layoutFile = "Friend/FriendItem.ccbi";

    Callback<> onTap;

    void setFriend(const friend_info_t& player, bool isOnline) {
        Head->setPicture(headOfRole(player.unit_id));
        LblName->text = fitToShow(player.nick);
        LblLv->text = formatText("Lv.%d", player.level);
        LblOnline->text = LocalLanguage::getLocalString(isOnline ? "str_online" : "str_offline");
        LblOnline->color = isOnline ? Colors::green : Color{166, 166, 166};
    }

private:
    CCB_NODES(Sprite, Head)
    CCB_NODES(Label, LblName, LblLv, LblOnline)
    CCB_SELECTORS(onBar)

    void onBar() { onTap(); }
};

} // namespace

void PlayerGrid::show(std::vector<friend_info_t> listed, bool watchesStatus) {
    if (!listed.empty()) featureHooks().friendAdd();
    players = std::move(listed);
    // Entries without a user id go before the rows are made, so size() does not count them.
    std::erase_if(players, [](const friend_info_t& player) { return player.user_id == 0; });
    offline.clear();
    arrangeFriendItem();

    // Stopped in either case: a watched list must not get a second timer, and an unwatched one
    // must end the timer of the list before it.
    unschedule(this, &PlayerGrid::updateFriendStatus);
    if (!watchesStatus) return;
    schedule(this, &PlayerGrid::updateFriendStatus, every(60));
    updateFriendStatus();
}

void PlayerGrid::remove(u32 userId) {
    // erase_if returns how many went, so an id that is not listed causes no rebuilding.
    if (std::erase_if(players, [=](const friend_info_t& player) { return player.user_id == userId; }))
        arrangeFriendItem();
}

void PlayerGrid::arrangeFriendItem() {
    if (!rows) {
        rows = addChild(ListBox::create(getContentSize(), getTouchPriority()));
        rows->columns = 2;
    }
    first = nullptr;
    const auto rowOf = [&](const friend_info_t& player) -> Node* {
        CCBFriendItem* const row = CCBFriendItem::create();
        if (!row) return nullptr;
        row->setFriend(player, !offline.contains(player.user_id));
        // The row keeps its own copy of the player, since show() and remove() change the vector
        // that the reference points into.
        row->onTap = {this, [player](PlayerGrid* self) { self->onPick(player); }};
        if (!first) first = row;
        return row;
    };
    rows->fill(players, rowOf);
}

void PlayerGrid::updateFriendStatus() {
    List<u32> ids;
    for (const friend_info_t& player : players) ids.push_back(player.user_id);
    std::ranges::sort(ids);
    if (ids.empty()) return;
    // Named so that it lives until the request below has been made; an unnamed temporary would be
    // gone before it.
    const Unasked poll;
    OnlineManager::sharedManager()->userGetUsersOnlineStatus(ids);
}

void PlayerGrid::getUserStatusCbk(const cli_user_get_user_online_status_out* reply) {
    if (!reply) return;
    // Rebuilding waits for a real change. With 7 offline, a reply that 7 is offline again leaves
    // the rows alone, while one that 7 is online and 9 is not turns the set into 9 and redraws.
    // Ids the reply does not name keep their state.
    const std::set<u32> before = offline;
    for (const auto& [userId, isOnline] : reply->statuses) {
        if (isOnline) offline.erase(userId);
        else offline.insert(userId);
    }
    if (offline != before) arrangeFriendItem();
}
