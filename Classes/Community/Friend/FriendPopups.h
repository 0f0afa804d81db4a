// The small panels that the friend window and the chat put before themselves.
#pragma once

#include "Network/Messages/Friend.h"
#include "engine/node.h"

// Those who ask to be the player's friend. It shows, renews or, for none, takes away the owner's popup. Each
// decision ends in "REFRESH_FRIEND_LIST_NOTE".
void showFriendApply(Node* owner, const std::vector<friend_info_t>& applications);

// The picker of a friend. Without friends it offers to look for some.
void showFriendSelect(Node* owner, Callback<const friend_info_t&> onPick, Callback<> onFindFriends);

// The card of a player who was searched for, in place of an earlier one; or a tip that there is nobody.
void showSearchResult(Node* owner, const cli_user_find_user_from_nick_out& found);

// The two parts of a list of friends.
std::vector<friend_info_t> applicationsIn(const cli_user_get_friend_list_out& list);
std::vector<friend_info_t> playersIn(const cli_user_get_friend_list_out& list);
