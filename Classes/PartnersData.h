// A list of partners apart from the player's own. No screen uses it.
#pragma once

#include "PartnerData.h"

struct PartnersData {
    static PartnersData* sharedInstance() {
        static auto* const instance = new PartnersData;
        return instance;
    }

    std::vector<Ref<PartnerData>> partners;
};
