// Exchange recipes: what is given and what is received. Most rewards and trades are one.
#pragma once

#include "ResourcesManager/ItemLists.h"

// One outcome of a recipe that draws lots, and the draws that choose it.
struct RandItemUint_t {
    CONF_FIELDS((u32, item_id, required, "ID"),
                (u32, count),
                (f32, randStart, required),
                (f32, randEnd, required))
};

struct SwapItem_t {
    static constexpr u8 fixedOutputs = 1, randomOutputs = 2;

    CONF_FIELDS((u32, ID, required),
                (u8, swapType, fixedOutputs),
                (u8, showItemType, 1),
                (u8, cliReq),
                (i32, mulSet),
                (i32, dateStart),
                (i32, dateEnd),
                (i32, limitType),
                (i32, limitCount),
                (i32, level)) // in the VIP shop, the price in gold

    std::vector<ItemUnit_t> itemsIn;
    std::vector<ItemUnit_t> itemsOut;         // with fixedOutputs
    std::vector<RandItemUint_t> randItemsOut; // with randomOutputs
};

class SwapItemConfig {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const SwapItem_t* getSwapItem(u32 id) const;
    const RecordMap<u32, SwapItem_t>& getSwapMap() const { return recipes; }

private:
    RecordMap<u32, SwapItem_t> recipes;
};
