// An item's icon that remembers what it shows, for the item's tip. CommonUtility::createButton() dresses one.
#pragma once

#include "Controlls/QzBaseButton.h"

class ItemSprite : public QzBaseButton {
public:
    ItemSprite() { isHarmless = true; }

    static ItemSprite* create(const std::string& picture, int priority) {
        return made<ItemSprite>(picture, priority);
    }

    int itemId = 0;
    int count = 0;
    int price = 0; // in its tip; see QzTips::showItemTip
};
