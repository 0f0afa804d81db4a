/*
 * Lists a profession's first equipment from a fixed table, each piece at strengthen level 1.
 */
#include "Rules/StartingEquipment.h"

std::vector<package_equipment_t> startingEquipment(u32 profession) {
    static constexpr u32 itemsBySlot[][8] = {
        {40201, 40601, 40701, 40801, 40901, 41001, 0, 40501},
        {40001, 40601, 40701, 40801, 40901, 41001, 0, 40301},
        {40101, 40601, 40701, 40801, 40901, 41001, 0, 40401},
    };
    if (profession < 1 || profession > std::size(itemsBySlot)) return {};

    std::vector<package_equipment_t> pieces;
    u32 key = profession * 1000;
    for (const u32 itemId : itemsBySlot[profession - 1]) {
        // Counts empty slots too, so a key always tells the slot: the eighth piece of profession 1
        // has 1008.
        ++key;
        if (itemId != 0) pieces.push_back({.key = key, .item_id = itemId, .strengthen_level = 1});
    }
    return pieces;
}
