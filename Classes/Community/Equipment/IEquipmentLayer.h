// What the smithy's tabs have in common, and what they ask of its window. A tab shows and forwards: the
// window checks the price and sends, and the reply's handler changes the player's state.
#pragma once

#include "Community/Control/SlotButtons.h"
#include "Controlls/LayoutPanel.h"

struct EquipmentPartDelegate {
    virtual ~EquipmentPartDelegate() = default;

    // The tip of the selected piece as that item; and one that leads to where a material is found.
    virtual void onPartLayerItemClick(Node* icon, u32 itemId) = 0;
    virtual void onPartLayerMaterialClick(Node* icon, u32 itemId) = 0;

    virtual void onStrengthenPartLayerStrengthen() = 0;
    virtual void onStrengthenPartLayerOneStrengthen() = 0;
    virtual void onStrengthenPartLayerCancelCoolDown() = 0;
    virtual void onStrengthenPartLayerExtract() = 0;
    virtual void onUpgradePartLayerUpgrade() = 0;
    virtual void onWashPartLayerWash(u32 washMode) = 0;
    virtual void onConcisePartLayerUpgrade() = 0;
};

class IEquipmentLayer : public LayoutPanel<IEquipmentLayer, Node> {
public:
    Weak<EquipmentPartDelegate> delegate;

    // Called again after every change. The tab keeps a copy of the piece at most.
    virtual void setItem(const package_equipment_t& piece) = 0;
    virtual void setBusy(bool /*busy*/) {} // from a request until its refusal or its effect's end
    virtual void playAction();             // the effect of a success

    virtual Node* getLessonButton() const { return nullptr; } // the one that the tutorial's hand points at

protected:
    CCB_NODES(EquipmentButton, Item)

    void loadLayer() override;
    void showsPieceTip(EquipmentButton* button);
    void showsMaterialTip(MaterialButton* button);
};

// The first two kinds that the item brings by itself.
std::vector<u32> mainAttributesOf(u32 itemId, u32 strengthenLevel);

// "Health: 120" for each of them, from the first label on. The others are emptied.
void showMainAttributes(std::initializer_list<Label*> labels, u32 itemId, u32 strengthenLevel);

// The number, in red while the player has less.
void showSilverPrice(Label* label, u32 silver);
