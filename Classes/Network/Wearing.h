// Moves a piece between the bag and a role, as the server has done: equipment (package_equipment_t) and books
// (package_book_t) alike. The piece gets a new key on the way; a worn one's key modulo 1000 is its slot.
//
// Where the server names a piece that the game does not know, nothing is moved and the bag is fetched anew.
#pragma once

#include "Utility/Records.h"

class RoleData;

namespace Wearing {

enum Mode : u32 { off, on, buyAndOn };

struct KeyChange {
    u32 from, to;
};

template <class Piece> void takeOff(RoleData& role, KeyChange worn);

// `displaced` has a zero in it when the slot was empty.
template <class Piece> void putOn(RoleData& role, KeyChange fromBag, KeyChange displaced);

} // namespace Wearing
