// A page with the best ten and the prizes for the first places. Nothing can be claimed on it.
#pragma once

#include "Community/Control/RewardSlots.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Messages/Shared.h"

class CCBRankingItem : public LayoutPanel<CCBRankingItem, Node> {
public:
    static constexpr auto layoutFile = "BonusNew/RankingItem.ccbi";

    enum kRankingItemType { byFightPoints, byLevel };
    void setContent(kRankingItemType kind, const std::vector<rank_info_t>& ranks);

private:
    CCB_NODES(Label, LblType0, LblRank)
    CCB_NODES(Node, Lines)
    CCB_NUMBERED(RewardSlots, Prize, 1, 3)
};
