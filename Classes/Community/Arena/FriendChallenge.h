// Taking a friend by surprise: the two face each other for a moment, and then their duel begins.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "Global.h"
#include "Network/Commands.h"
#include "Utility/byte_array.h"
#include "engine/label.h"
#include "engine/sprite.h"

// Those of the ranking, the strongest first.
std::vector<QQFriendInfo_t>& rankedFriends();

class CCBQQFriendChallengeFrame : public LayoutPanel<CCBQQFriendChallengeFrame, GrayLayer> {
public:
    static constexpr auto layoutFile = "rank/QQFriendChallenge.ccbi";

    static void open(Node* over, const QQFriendInfo_t& opponent);

private:
    CCB_NODES(Label, myOwnNameLbl, QQFriendNameLbl)
    CCB_NODES(Sprite, myIcon, myIconBg, FriendIcon, FriendIconBg)
    CCB_OBSERVE("USER_START_FRIEND_FIGHT_NOTE", beginDuel)
    CCB_OBSERVE("REFUSED_NOTE", onRefused)

    void loadLayer() override;
    void ask();
    void beginDuel(const Payload& news);
    void onRefused(const Refusal* refusal);

    u32 friendId = 0;
};
