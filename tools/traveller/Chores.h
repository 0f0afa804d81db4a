// What the traveller can do for his hero between two fights, with what he has. The game shows him the same by
// its arrows and prices. Each answers nothing when there is nothing to do.
#pragma once

#include "Community/Control/PanelOpening.h"
#include "Utility/Records.h"

#include <optional>

namespace Chores {

std::optional<u32> pieceToWear();      // its item id
std::optional<u32> bundleToOpen();     // likewise
std::optional<int> skillToRaise();     // the lowest; from 1 to 4
std::optional<int> slotToUpgrade();    // the first
std::optional<int> slotToStrengthen(); // that of the weakest piece
std::optional<u32> teaToServe();       // to the fighter; its item id

const follower_info_t* fighter(); // the follower who fights beside him, or null
kUIMenuTag nextPanel();           // in which one of them waits, or none

// What keeps the plainest piece from its next grade: its slot, and which of the materials, from 1.
struct Lack {
    int slot, material;
};
std::optional<Lack> lack();

} // namespace Chores
