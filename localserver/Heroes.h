// The heroes that the server makes by itself, each about as strong as the story leaves a player of his level.
#pragma once

#include "Utility/byte_array.h"

namespace Server {

class World;
struct Role;

// Adds those that the world lacks, and puts all of them on line, each in his town. They are ordinary roles
// without an account, and stand in World::roles from the lowest level to the highest.
void addResidents(World& world);
const Role* residentAt(const World& world, std::size_t place); // null when there are not so many

// Gives a new role the level, and what the long road leaves a traveller of that level to fight with.
void outfit(Role& role, u32 level);

// Makes of a new role what the story's end would leave: every function is open to him, and he has something
// of everything. The errands are left to do.
void makeVeteran(Role& role);

} // namespace Server
