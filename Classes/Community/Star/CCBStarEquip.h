// A role among his six seats for star stones, which open as he grows. Of each kind he wears one.
#pragma once

#include "Community/Control/ListBox.h"
#include "Community/Star/StarBag.h"
#include "Community/Star/StarStoneTips.h"
#include "Controlls/QzGroup.h"
#include "RoleData.h"
#include "engine/label.h"

class CCBStarEquip : public LayoutPanel<CCBStarEquip, StarPage> {
public:
    static constexpr auto layoutFile = "Star/StarEquip.ccbi";

    StarBagItem* seatAt(u32 place) const; // null unless it is one of the role that is shown
    void onItemClick(StarBagItem* square) override;

private:
    CCB_NODES(ListBox, Heads)
    CCB_NODES(Node, Plat)
    CCB_NODES(Label, LblLevel)
    CCB_NUMBERED(StarBagItem, Item, 0, 5)
    CCB_NODES(Layer, MaskLayer) // keeps the player to the seats while he chooses one
    CCB_SELECTORS(onOneConvert, onCalc, onCancelReplace)
    CCB_OBSERVE("ATTRBITECHANGE_NOTE", showSeats)
    CCB_OBSERVE("REPLACE_STAR_STONE_NOTE", replaceStarStone)

    void loadLayer() override;
    Node* createRoleItem(const RoleData* listed);
    void onHeadClick(Node* head);
    void showSeats();

    int placeOf(int index) const { return role ? role->roleId * 1000 + index + 1 : 0; }
    StarSeat getEmptyEquipSeatId() const;
    int getSameItemTypeId(u32 itemId) const; // the place of the worn stone of its kind, or 0
    void onStarBagItemClick(StarBagItem* seat);

    void replaceStarStone() { setReplacing(true); }
    void onCancelReplace() { setReplacing(false); }
    void setReplacing(bool on);
    void replaceWithSelected(int place);

    void onOneConvert();
    void onCalc() { onSwitchClick(); }

    const Ref<QzGroup> heads = QzGroup::create();
    Weak<RoleData> role;
};
