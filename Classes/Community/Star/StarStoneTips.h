// The tips of star stones. What each shows and offers is in CCBStarStoneTips.cpp.
#pragma once

#include "Community/Control/QzTips.h"

struct item;

// Two stones cannot be worn, and are known by their names: dust is only starlight, and a shard is saved up
// for the exchange.
bool isStarDust(const item& stone);
bool isStarShard(const item& stone);

// Where a role can wear a stone of the bag.
struct StarSeat {
    enum State { notOffered, found, allTaken, allLocked };

    State state = notOffered;
    int place = 0; // of the one that was found
};

// Of a stone that is worn.
class StarStoneUpgradeTips : public QzTips {
public:
    static StarStoneUpgradeTips* create() { return new StarStoneUpgradeTips; }

    void setStone(const star_ston_info_t& stone, bool bagFull);
};

// Of one in the star bag.
class StarStoneConvertTips : public QzTips {
public:
    static StarStoneConvertTips* create() { return new StarStoneConvertTips; }

    void setStone(const star_ston_info_t& stone, StarSeat seat, Node* icon);
};
