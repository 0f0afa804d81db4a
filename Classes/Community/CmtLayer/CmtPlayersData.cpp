/*
 * Keeps the list of other players up to date from the town actions reported for them, and asks to
 * enter the town again when the server was too busy. The player's own entry empties the list and
 * his own moves are passed over, so he is not stored among the others. The list is also emptied by
 * a change of town or of line. The notices are heard only once sharedInstance has been called, as
 * that creates the object.
 */
#include "Community/CmtLayer/CmtPlayersData.h"

#include "Network/DealErrorCode.h"
#include "Network/Messages/Town.h"
#include "Network/NetworkManager.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "engine/timers.h"

#include <cmath>

CmtPlayersData* CmtPlayersData::sharedInstance() {
    static auto* const instance = forever(new CmtPlayersData);
    return instance;
}

void CmtPlayersData::setCommunity(u32 id) {
    // Setting the same town again keeps the players already known.
    if (std::exchange(communityId, id) != id) players.clear();
}

void CmtPlayersData::setplayer(int action, const user_pos_info_t& player) {
    UserData* const user = UserData::sharedInstance();
    switch (action) {
    case TownAction::logsIn:
        ++user->bossPlayerCount;
        [[fallthrough]];
    case TownAction::enters:
        if (player.user_id == user->userId) return players.clear(); // those who are there follow
        ++user->bossPlayerCount;
        return store(player);
    case TownAction::logsOut:
    case TownAction::leaves:
        players.erase(player.user_id);
        return;
    case TownAction::moves:
    case TownAction::jumps:
        if (player.user_id != user->userId) store(player);
        return;
    }
}

void CmtPlayersData::store(const user_pos_info_t& player) {
    // A full list still takes news of those in it; only newcomers are turned away.
    if (players.size() >= capacity && !players.contains(player.user_id)) return;
    // Drops infinite or NaN coordinates before they can reach any reckoning of ways and distances.
    // For a player already known, the last good record stays.
    if (!std::isfinite(player.x) || !std::isfinite(player.y)) return;

    players[player.user_id] = {.nickname = player.nick.str(),
                               .vipLevel = int(player.vip_level),
                               .unitId = player.unit_id,
                               .equipLook = player.look,
                               .swordLevel = player.sword_star,
                               .position = {player.x, player.y}};
}

// For a busy server he is still in the town before, and nobody would appear in this one.
void CmtPlayersData::onRefused(const Refusal* refusal) {
    if (refusal && *refusal == Refusal{Cmd::townAction, DealErrorCode::busy})
        scheduleFree(this, &CmtPlayersData::enterAgain, after(3));
}

void CmtPlayersData::enterAgain() {
    // A list that has filled meanwhile shows that the entry is no longer needed. If this attempt
    // is refused as busy too, onRefused plans the next one.
    if (players.empty() && NetworkManager::shareNetworkManager()->isOnlineConnected())
        OnlineManager::sharedManager()->userActionToOnline(
            0, 0, TownAction::enters, UserData::sharedInstance()->getCurCommunityID());
}
