// Where the rooms of the game are joined: every hook through which a lower room calls a higher one, and the
// root layer of every scene.
#pragma once

void wireGame(); // at launch; it loads nothing and shows nothing
