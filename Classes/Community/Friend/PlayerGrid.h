// Players two abreast, each with his head, his level and whether he is on line.
//
//     <PlayerGrid name="Players" at="10,10" size="608,420"/>
#pragma once

#include "Community/Control/ListBox.h"
#include "Network/Messages/Town.h"
#include "engine/notifications.h"

#include <set>

class PlayerGrid : public ButtonHolder {
public:
    static PlayerGrid* create() { return new PlayerGrid; }

    Callback<const friend_info_t&> onPick;

    // All count as on line; with `watchesStatus` the server is asked, now and every minute.
    void show(std::vector<friend_info_t> listed, bool watchesStatus);
    void clear() { show({}, false); }
    void remove(u32 userId);

    std::size_t size() const { return players.size(); }
    Node* firstRow() const { return first; }

private:
    void arrangeFriendItem();
    void updateFriendStatus();
    void getUserStatusCbk(const cli_user_get_user_online_status_out* reply);

    std::vector<friend_info_t> players;
    std::set<u32> offline;
    ListBox* rows = nullptr;
    Weak<Node> first;
    Observer statuses{"GET_USERS_STATUS_NOTE", this, &PlayerGrid::getUserStatusCbk};
};
