// The tip of a piece of equipment: who may wear it, what it adds, its gems and its price.
#pragma once

#include "Community/Control/QzTips.h"
#include "RoleData.h"

struct item;

class EquipTips : public QzTips {
public:
    enum Mode {
        noButtons = -1,
        inBag,      // wear, sell
        wornChange, // strengthen, change
        wornUnload, // strengthen, take off
        forSale,    // sell
    };

    static EquipTips* create() { return new EquipTips; }

    Callback<const package_item_t&> sellAction; // gets the piece as a stack of one

    // The role is its wearer, or who would be; it may be null. With `showCost` the price is what the piece
    // sells for, else what a shop asks.
    void setEquipInfo(RoleData* role,
                      const package_equipment_t& piece,
                      Mode mode,
                      Node* icon,
                      bool showCost,
                      bool squareFrame);

    int getFightPoint() const;
    void setCompareEquip(int otherFightPoint); // shows the difference beside its own

    static std::string getDiamondDes(u32 slotValue);

private:
    void addButtons(Mode mode);
    void addPrice(bool showCost);
    void addGems();
    bool
    addAttributes(const char* headerKey, const std::vector<equipment_attach_attr_t>& attributes, Color color);
    void addWearer();

    void onUse();
    void onSell();
    void onStrong();
    void onUnload();
    void onChangeEquip();
    void changeEquipment(bool wear);

    Weak<RoleData> role;
    package_equipment_t equipment;
    const item* record = nullptr;
    Label* fightPointLabel = nullptr;
    Label* differenceLabel = nullptr;
};
