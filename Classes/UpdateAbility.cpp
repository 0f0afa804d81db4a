/*
 * Sends each entry whose id belongs to no item class to applyReward(), or to applyCost() when
 * subtracting, and passes over the entries that are real items.
 */
#include "UpdateAbility.h"

#include "ResourcesManager/ItemConfig.h"
#include "Reward.h"
#include "engine/notifications.h"

bool UpdateAbility::Analyze(u32 id, u32 amount, bool subtract) {
    return subtract ? applyCost(id, amount) : applyReward(id, amount);
}

void UpdateAbility::Update(const std::vector<item_unit_t>& items, bool subtract) {
    bool changed = false;
    for (const item_unit_t& entry : items) {
        if (itemClassOf(entry.item_id) == ItemClass::none)
            changed = Analyze(entry.item_id, entry.count, subtract);
    }
    if (changed) post("SETUSERATTR_NOTE");
}
