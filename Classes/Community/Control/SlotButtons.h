// Slots that say more than an ItemView: a name of two lines, whether they are chosen, and in the tip what one
// sells for. Layouts can contain all three; "captionWidth" is the room for the name, and 0 leaves it out.
//
//     <MaterialButton name="Ore" at="120,200"/>
//     Ore->setNeed({oreId, 4});                    shows "3/4" in red
#pragma once

#include "Community/Control/ItemView.h"
#include "Community/Control/QzTips.h"

class SlotButton : public ItemView {
public:
    SlotButton() { price = QzTips::salePrice; }
    static SlotButton* create() { return new SlotButton; }

    float captionWidth = 92;

    void showItem(u32 itemId, int count = 1); // unselected and in colour
    void showFollower(const follower_info_t& follower);
    void setCornerText(const std::string& text, Color textColor);
    void setSelected(bool selected);
    void setGray(bool gray);

    Node* inCell(); // a new node for a list, with room for the name

protected:
    class ItemSprite* getIcon() const; // null without an item

private:
    void addCaption();
};

// A piece of equipment, with its strengthen level.
class EquipmentButton : public SlotButton {
public:
    static EquipmentButton* create() { return new EquipmentButton; }

    void setPiece(const package_equipment_t& piece);
};

// Something that a deed uses up, with "have/need". It is grey while there is too little of it, and its tip
// tells how many the player has.
class MaterialButton : public SlotButton {
public:
    static MaterialButton* create() { return new MaterialButton; }

    void setNeed(item_unit_t need);
};

// "have/need", green when that is enough and else red.
void showHaveAndNeed(class Label* label, u64 have, u64 need);
