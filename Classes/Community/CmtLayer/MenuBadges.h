// What the town's buttons and the icons of its pop-up show of the things that wait behind them. A feature
// changes the player's state and posts "HAS_DAILY_NOTE"; it never calls the town.
#pragma once

#include "Community/Control/PanelOpening.h"

bool hasMenuDot(kUIMenuTag menu); // never for a menu that is hidden
int menuCount(kUIMenuTag menu);   // 0 for none
