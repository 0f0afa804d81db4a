// The game's functions as the town shows them: each one's icon, button and panel, and which menus stay hidden
// because their function is not open yet. What the table lacks is empty or 0.
#pragma once

#include "Community/Control/PanelOpening.h"

#include <string>

class Node;

std::string getFuncImg(int funcId);
std::string getMenuImg(kUIMenuTag menu);

int getButtonTag(int funcId, kUIMenuTag& menu); // the button of the town's bar that leads to `menu`
kUIMenuTag getMenuTag(int funcId);
int getMenuFuncId(kUIMenuTag menu); // of several, the first

void addOpeningGlow(Node* button); // for five seconds, on that of a function which has just opened

bool isIgnorMenu(int menu);
void refreshIgnorMenu(); // after the player's level or tasks have changed
