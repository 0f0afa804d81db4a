// A slot that shows an item, a follower, or nothing. It is 82 × 82, and its name hangs below that.
//
//     <ItemView name="Prize" named="true" at="50%,120"/>
//     Prize->setItem(itemId, 3);
#pragma once

#include "Controlls/ButtonHolder.h"
#include "Utility/Records.h"

class ItemView : public ButtonHolder {
public:
    static constexpr float side = 82;

    ItemView();
    static ItemView* create(int priority, bool named = false);

    // These and isSwitch count from the next thing that it is given to show.
    float nameWidth = 0;   // a longer name shrinks; 0: no name
    Callback<Node*> onTap; // gets the view; without one, an item shows its tip
    int price = 0;         // in that tip; see QzTips::showItemTip

    void setItem(u32 itemId, int count = 1); // an unknown one leaves it empty; 0: the tip names no quantity
    void setFollower(const follower_info_t& follower);
    void clear();
    u32 getItemId() const { return itemId; } // of a follower, its card's

private:
    void show(class QzBaseButton* icon, u32 id);

    u32 itemId = 0;
};
