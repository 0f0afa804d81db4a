// The two tabs of the gems. Their deeds need no confirmation, so they send for themselves.
#pragma once

#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Equipment/IEquipmentLayer.h"

// The three sockets of the selected piece, and the player's gems that fit them.
class CCBInsetDiamondPartLayer : public LayoutPanel<CCBInsetDiamondPartLayer, IEquipmentLayer> {
public:
    static constexpr auto layoutFile = "Equipment/InsetDiamondPartLayer.ccbi";
    enum Lesson { step = 37, chooseGem = 2, setGem = 3 };

    static std::vector<u32> heldGemsFor(const package_equipment_t& piece);

    CCBInsetDiamondPartLayer();
    void setItem(const package_equipment_t& piece) override;
    Node* getLessonButton() const override { return firstGem; }

private:
    CCB_NUMBERED(SlotButton, diamond_Item, 1, 3)
    CCB_NODES(ListBox, list_node)
    CCB_SELECTORS(onOnceUnset)
    CCB_OBSERVE("PUNCH_EQUIPMENT_NOTE", openSlotCbk)

    void showSocket(u32 index);
    void showGems();
    void onGem(Node* button);
    void onSocket(Node* button);
    void inlay(u32 gemId);
    void onOnceUnset();
    void send(u32 mode, u32 socket = 0, u32 gemId = 0);
    void insetDiamondCbk(const Payload& news);
    void openSlotCbk();

    package_equipment_t shown;
    Weak<Node> firstGem;
    PendingRequest inlaying;
};

// What can be fused: whetstones, gems, and the runes that it takes. It stands in the place of the slots.
class DiamondBagPanel : public LayoutPanel<DiamondBagPanel, Node> {
public:
    static constexpr auto layoutFile = "Equipment/DiamondBagPanel.ccbi";

    Callback<u32> onDiamondItemSelect; // gets 0 when there is nothing to select

    void loadData(); // from the bag; selects what was selected, or what has taken its place

private:
    CCB_NODES(ListBox, Gems)
    CCB_NODES(Node, NoGems)
    CCB_SELECTORS(onMall)

    void select(u32 itemId);
    void onMall();

    std::vector<Weak<SlotButton>> buttons;
    u32 selectedId = 0;
};

// Two gems, or four whetstones, and some runes make a finer one.
class CCBSynthesisDiamondLayer : public LayoutPanel<CCBSynthesisDiamondLayer, Node> {
public:
    static constexpr auto layoutFile = "Equipment/SynthesisDiamondLayer.ccbi";

    CCBSynthesisDiamondLayer();
    void setItemUnit(u32 itemId); // 0: none

private:
    CCB_NODES(MaterialButton, spr_item1, spr_item0) // the material and the runes
    CCB_NODES(SlotButton, spr_item2)                // what they make
    CCB_NODES(Label, lbl_usage, TopGrade)
    CCB_NODES(ControlButton, btn_synthesis)
    CCB_SELECTORS(onSynthesisClick, onSynthesisAllClick)

    void onSynthesisClick() { compose(false); }
    void onSynthesisAllClick() { compose(true); }
    void compose(bool all);
    void playAction();

    u32 materialId = 0;
    PendingRequest composing, composingAll;
};
