// What another player has written (a name, a line of chat, a guild's notice) may hold anything.
#pragma once

#include <string>
#include <string_view>

// The text on one line and in whole characters, with nothing in it that a coloured text would obey. It is
// still only ever the argument of a format, never the format.
std::string fitToShow(std::string_view foreign);

// Blanks, commas and full stops, which no name may have.
bool hasIllegalSign(std::string_view name);
