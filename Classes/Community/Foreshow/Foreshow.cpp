// The previews of what opens later: a picture, a few words, and some of what it brings.

#include "Community/Control/RewardSlots.h"
#include "Controlls/LayoutPanel.h"
#include "ResourcesManager/ItemConfig.h"

namespace {

constexpr u32 g_allPartners[] = {60069, 60101, 60061, wildFragment};

class Foreshow : public LayoutPanel<Foreshow, GrayLayer> {
protected:
    // Each id becomes one unit, in the given order, so {102028, 20001, 2} yields three slots with
    // a count of 1. The span only borrows the ids, and they are copied into `items` before the
    // call ends.
    void show(std::span<const u32> itemIds) {
        touch(Priority::routedPanel, Priority::routedPanel - 1);
        std::vector<item_unit_t> items;
        for (const u32 itemId : itemIds) items.push_back({itemId, 1});
        Rewards->show(items);
    }

private:
    CCB_NODES(RewardSlots, Rewards)
};

struct CCBSportsForeshow : LayoutPanel<CCBSportsForeshow, Foreshow> {
    static constexpr auto layoutFile = "CCBCommunityResource/CCBSportsForeshow.ccbi";
    // The temporary array lives until the end of this statement, which is as long as show() reads
    // it. Don't keep the span for later.
    void loadLayer() override { show(std::array<u32, 3>{6, 1, 0}); }
};

struct CCBUnionForeshow : LayoutPanel<CCBUnionForeshow, Foreshow> {
    static constexpr auto layoutFile = "Union/CCBUnionForeshow.ccbi";
    // The braces make an empty span, so Rewards is handed an empty list and no item is named.
    void loadLayer() override { show({}); }
};

struct CCBDharmaForeshow : LayoutPanel<CCBDharmaForeshow, Foreshow> {
    static constexpr auto layoutFile = "CCBCommunityResource/CCBDharmaForeshow.ccbi";
    void loadLayer() override { show(std::array<u32, 3>{102028, 20001, 2}); }
};

struct CCBGroupForeshow : LayoutPanel<CCBGroupForeshow, Foreshow> {
    static constexpr auto layoutFile = "CCBCommunityResource/CCBGroupForeshow.ccbi";
    void loadLayer() override { show(g_allPartners); }
};

} // namespace

CCB_PANEL(CCBSportsForeshow)
CCB_PANEL(CCBUnionForeshow)
CCB_PANEL(CCBDharmaForeshow)
CCB_PANEL(CCBGroupForeshow)
