// What the tutorial gives a new hero to wear. It does not travel: game and server each put it on.
#pragma once

#include "Utility/Records.h"

// With the keys that it has when worn. Empty unless the profession is 1 to 3.
std::vector<package_equipment_t> startingEquipment(u32 profession);
