// The other players of the town, as the server has reported them. It outlives the map, which shows them.
#pragma once

#include "Utility/byte_array.h"
#include "engine/geometry.h"
#include "engine/notifications.h"
#include "engine/object.h"

#include <map>
#include <string>

struct Refusal;
struct user_pos_info_t;

struct OtherCmtHeroInfo {
    std::string nickname;
    int vipLevel = 0;
    u32 unitId = 0;
    int equipLook = 0;
    int swordLevel = 0;
    Point position; // {0, 0}: not known yet
};

class CmtPlayersData : public Object {
public:
    static constexpr std::size_t capacity = 30; // more are ignored until some leave

    static CmtPlayersData* sharedInstance();

    std::map<u32, OtherCmtHeroInfo> players; // by user id

    void setCommunity(u32 id); // another one than before empties the list

    void setplayer(int action, const user_pos_info_t& player);

private:
    void store(const user_pos_info_t& player);
    void forget() { players.clear(); }
    void onRefused(const Refusal* refusal);
    void enterAgain();

    u32 communityId = 0;
    Observer newLine{"NEW_LINE_NOTE", this, &CmtPlayersData::forget}; // those who are there follow
    Observer refusals{"REFUSED_NOTE", this, &CmtPlayersData::onRefused};
};
