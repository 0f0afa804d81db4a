// Lets panels, the router and the protocol talk to the tutorial.
#pragma once

// Fills the tutorial's share of panelHooks() and networkHooks().
void fillTutorialHooks();
