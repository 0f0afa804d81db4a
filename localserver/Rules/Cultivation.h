// What other rules ask of the hero's training, meridians and books.
#pragma once

#include "Network/Messages/Cultivation.h"
#include "localserver/State.h"

namespace Server {

RECORD(NerveRest, (u32, until), (u8, locked))
inline const RoleState<NerveRest> nerveRestOf("nerve_rest");

// How much training may still add. It is counted as an item, but nothing gives or takes it.
u32 potentialOf(const Role& role);

// The meridians' share of the two commands that they have in common with the forge.
cli_user_get_cooldown_out nerveRest(const World& world, const Role& role);
cli_user_clear_cooldown_in endNerveRest(const World& world, Role& role, u32 goldOffered);

void collectBook(Role& role, u32 bookId); // whichever way he has come by it

} // namespace Server
