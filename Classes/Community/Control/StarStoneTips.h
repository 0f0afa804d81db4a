// The tips of star stones. Each is a panel of the star window, which is known here only by name; setStone()
// answers false when there is no such panel.
#pragma once

#include "Community/Control/QzTips.h"

struct item;

// Two stones cannot be worn, and are known by their names: dust is only starlight, and a shard is saved up
// for the exchange.
bool isStarDust(const item& stone);
bool isStarShard(const item& stone);

// "CCBStarStoneUpgradeTips", and "CCBStarStoneUpgradeTips1" for a stone at its top level.
struct StarStoneUpgradePanel {
    virtual ~StarStoneUpgradePanel() = default;
    virtual void
    setItem(const item& stone, u32 stoneKey, int level, int seat, bool bagFull, int priority) = 0;
};

// "CCBStarStoneConvertTips", and "CCBStarStoneConvertTips1" for star dust.
struct StarStoneConvertPanel {
    virtual ~StarStoneConvertPanel() = default;
    virtual void setItem(const item& stone,
                         u32 stoneKey,
                         int level,
                         int freeSeat,
                         bool canWear,
                         int seatOfSameKind,
                         int priority) = 0;
};

// Of a stone that is worn.
class StarStoneUpgradeTips : public QzTips {
public:
    static StarStoneUpgradeTips* create() { return new StarStoneUpgradeTips; }

    bool setStone(const item& stone, u32 stoneKey, int level, int seat, bool bagFull);
};

// Of one in the star bag.
class StarStoneConvertTips : public QzTips {
public:
    static StarStoneConvertTips* create() { return new StarStoneConvertTips; }

    bool setStone(const item& stone,
                  u32 stoneKey,
                  int level,
                  int freeSeat,
                  bool canWear,
                  int seatOfSameKind,
                  Node* icon);
};
