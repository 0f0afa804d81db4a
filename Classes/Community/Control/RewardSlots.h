// Rewards side by side, each with its count and its tip. Where the box is too small they go on in further
// lines, or get smaller, and go without their names where those could not be read: none is left out.
//
//     <RewardSlots name="Rewards" at="20,10" size="400,82" align="left" named="false"/>
//     Rewards->showRecipe(recipeId);
#pragma once

#include "Controlls/ButtonHolder.h"
#include "Utility/Records.h"
#include "engine/label.h"

class RewardSlots : public ButtonHolder {
public:
    static RewardSlots* create(Size size, int priority);

    Align align = Align::left;
    bool named = false;
    bool opensGifts = false; // the tip of a gift lists what it holds
    int price = 0;           // in the tips; see QzTips::showItemTip

    // Each replaces what was shown. Unknown items and recipes are skipped.
    void show(const std::vector<item_unit_t>& items);
    void showRecipe(u32 recipeId); // what it gives or, if it draws lots, may give
};
