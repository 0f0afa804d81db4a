// The parts that a follower's card is put together from.
#pragma once

#include "ResourcesManager/ItemLists.h"

struct PartnerSynthesisConf_t {
    CONF_FIELDS((i32, ID, required), (Str<63>, Name, required)) // the card's

    std::array<ItemUnit_t, 8> parts{}; // one with a count of 0 is none
};

class PartnerSynthesisConf {
public:
    using Cards = RecordMap<u32, PartnerSynthesisConf_t, OnRepeat::replace>;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const PartnerSynthesisConf_t* getSynthesisConfByID(u32 cardId) const;
    const Cards& getSynthesisMap() const { return cards; }

private:
    Cards cards;
};
