// Packages of rewards: from each of up to four groups, so many items are drawn.
#pragma once

#include "ResourcesManager/ItemLists.h"
#include "engine/random.h"

struct GiftGroup_t {
    static std::vector<itemDrop_t> parseItems(const char* text);

    CONF_FIELDS((i32, select_num, required), (Parsed<parseItems>, items))
};

struct MissionGift_t {
    CONF_FIELDS((u32, ID, required), (i32, cost_gold, required))

    std::array<GiftGroup_t, 4> groups;
};

class GiftItemConf {
public:
    using Gifts = RecordMap<u32, MissionGift_t, OnRepeat::replace>;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const MissionGift_t* getMissionGift(u32 id) const;

    // Draws a reward. Another thread than the main one brings a source of chance of its own.
    std::vector<itemDrop_t> getBattleGift(u32 id, const std::function<i32()>& draw = Random::next) const;

private:
    Gifts gifts;
};
