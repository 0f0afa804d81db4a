// A player some hours into the game, for looking at screens without a server.
#pragma once

// Loads texts, tables and icon sheets, the first time; then gives the player a name, money, and something of
// everything.
void loadSamplePlayer();
