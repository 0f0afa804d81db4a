// The follower who fights beside the player, and in town keeps a few steps behind him.
#pragma once

#include "Community/CmtLayer/CmtWalker.h"

class CmtPartner : public CmtWalker {
public:
    static CmtPartner* create(unsigned cardId, Point position); // null for a card that has no figure

    void updatePartner(Point heroPosition, float seconds);

private:
    using CmtWalker::CmtWalker;
};
