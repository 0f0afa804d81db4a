#include "Community/CmtLayer/CmtPlayersData.h"

#include "Network/Messages/Town.h"
#include "UserData.h"

CmtPlayersData* CmtPlayersData::sharedInstance() {
    static auto* const instance = forever(new CmtPlayersData);
    return instance;
}

void CmtPlayersData::setCommunity(u32 id) {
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
    if (players.size() >= capacity && !players.contains(player.user_id)) return;
    if (!std::isfinite(player.x) || !std::isfinite(player.y)) return;

    players[player.user_id] = {.nickname = player.nick.str(),
                               .vipLevel = int(player.vip_level),
                               .unitId = player.unit_id,
                               .equipLook = player.look,
                               .swordLevel = player.sword_star,
                               .position = {player.x, player.y}};
}
