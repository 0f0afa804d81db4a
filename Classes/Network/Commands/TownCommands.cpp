// The other players in the town: where they walk, whether they are on line, and a look at one of them.
#include "Network/Messages/Town.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "UserData.h"

// Requests

int OnlineManager::userActionToOnline(float x, float y, u32 action, u32 community) {
    return sendDataToOnline(Cmd::townAction, {.action = action, .community = community, .x = x, .y = y});
}

int OnlineManager::userGetUsersOnlineStatus(const List<u32>& userIds) {
    return sendDataToOnline(Cmd::getOnlineStatus, {.user_ids = userIds});
}

int OnlineManager::userGetOtherUser(u32 userId) {
    return sendDataToOnline(Cmd::getOtherUser, {.user_id = userId});
}

int OnlineManager::userGetOtherUserInOtherServer(u32 userId) {
    return sendDataToOnline(Cmd::getRemoteUser, {.user_id = userId});
}

int OnlineManager::userHidePlayer(bool hidden) {
    return sendDataToOnline(Cmd::hidePlayers, {.hidden = hidden});
}

// Replies

static void userActionToOnlineCbk(const cli_user_action_out& reply) {
    // News of a town that the player has left may still be on its way.
    if (reply.community == UserData::sharedInstance()->getCurCommunityID()) {
        networkHooks().setPlayersCommunity(reply.community);
        for (const user_pos_info_t& player : reply.players) {
            if (player.unit_id != 0) networkHooks().setplayer(reply.action, player);
            else logLine("%s : %s", __func__, "Server data error!");
        }
    }
    post("POST_USER_CNT_NOTE");
}

static const Replies townReplies = {
    handled(Cmd::townAction, userActionToOnlineCbk, checked),
    posted(Cmd::getOnlineStatus, "GET_USERS_STATUS_NOTE"),
    posted(Cmd::getOtherUser, "GET_OTHER_USER_NOTE"),
    posted(Cmd::getRemoteUser, "GET_OTHER_USER_NOTE"),
    ignored(Cmd::hidePlayers),
};
