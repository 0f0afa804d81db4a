/*
 * Lets partners announce gained experience and keeps their fight points at zero.
 */
#include "PartnerData.h"

#include "GameHooks.h"

void PartnerData::addExp(u64 amount) {
    RoleData::addExp(amount);
    if (amount != 0) gameHooks().partnerExpChange();
}

int PartnerData::getFightPoint() {
    // Called only for its effect on the attributes.
    refreshBaseAttr();
    return 0;
}
