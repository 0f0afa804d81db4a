// A role that goes with the hero. Its attributes count for no fight points.
#pragma once

#include "RoleData.h"

class PartnerData : public RoleData {
public:
    static PartnerData* create() { return new PartnerData; }

    void addExp(u64 amount) override;
    int getFightPoint() override;
};

// A list of partners apart from the player's own. Nothing in the game uses it today.
struct PartnersData {
    static PartnersData* sharedInstance() {
        static auto* const instance = new PartnersData;
        return instance;
    }

    std::vector<Ref<PartnerData>> partners;
};
