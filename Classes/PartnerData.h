// A role that goes with the hero. Its attributes count for no fight points.
#pragma once

#include "RoleData.h"

class PartnerData : public RoleData {
public:
    static PartnerData* create() { return new PartnerData; }

    void addExp(u64 amount) override;
    int getFightPoint() override;
};
