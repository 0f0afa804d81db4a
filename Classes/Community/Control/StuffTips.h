// The tip of any item but equipment: what it is, holds, needs and costs. Opened from the bag it has the
// buttons that act on the item; any other opener may give it one button of its own.
#pragma once

#include "Community/Control/QzTips.h"
#include "RoleData.h"
#include "engine/notifications.h"

struct SwapItem_t;
struct item;

// What the tip tells the popup in which chests are opened, which it knows only by name.
struct BoxOpenPopup { // "CCBBoxOpen"
    virtual ~BoxOpenPopup() = default;
    virtual void setContent(u32 bagKey, u32 boxId, u32 boxesHeld, u32 keysHeld) = 0;
};

class StuffTips : public QzTips {
public:
    static StuffTips* create() { return new StuffTips; }

    // The opener sets these before it fills the tip.
    Callback<const package_item_t&> sellAction; // gets the whole stack
    Callback<Node*> openerAction;               // gets its button, whose tag is the item's id
    std::string actionLabel;                    // of that button; empty for "Use"

    // A count of 0 is not mentioned. The price is what a shop asks, unless it is the `sellPrice`.
    void setStuffInfo(Node* icon, u32 itemId, int count, bool sellPrice, bool lotsOfItems, bool squareFrame);
    void setStuffInfo(RoleData* role, const package_item_t& stack, Node* icon); // from the bag

    Node* getTutorialButton() const { return tutorialButton; } // the opener's, or null

    static int getItemToBagCount(const std::vector<item_unit_t>& outputs); // those that take a cell

private:
    struct Button {
        const char* textKey = nullptr;
        void (StuffTips::*handler)() = nullptr;
    };

    void addContents();
    void addMaterials();
    void addPrice(bool sellPrice);
    void addRequirements();

    Button leftButton() const;
    Button rightButton() const;
    void addButtons(std::vector<Button> buttons);

    void Fun1();             // use
    void Fun2();             // sell
    void Fun3(Node* button); // the opener's
    void Fun4();             // combine seeds or sword shards
    void Fun5();             // socket a gem
    void Fun6();             // go where it is used
    void Fun7();             // extract a pattern
    void Fun8();             // upgrade the flying sword
    void Fun9();             // combine whetstones
    void Fun10();            // rename the hero or the guild

    bool hasIngredients() const; // a tip says what is lacking
    void openBox(u32 boxId);
    void onConfirmUse(Node* counted); // its tag is the quantity
    void use(u32 quantity);
    void swapComplete(const Payload& news);

    Weak<RoleData> role; // only from the bag
    package_item_t stack;
    const item* record = nullptr;
    const SwapItem_t* recipe = nullptr; // what using it takes and gives
    Node* tutorialButton = nullptr;

    Observer swaps{"SWAPCOMPLETE_NOTE", this, &StuffTips::swapComplete};
};
