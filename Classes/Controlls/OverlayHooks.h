// Lets the rooms below the screens show tips, the waiting mark, rewards and boxes.
#pragma once

// Fills the top overlay's share of gameHooks(), networkHooks() and platformHooks().
void fillOverlayHooks();
