// The four tabs in which the smith works on the selected piece itself.
#pragma once

#include "Community/Control/CountdownLabel.h"
#include "Community/Equipment/IEquipmentLayer.h"
#include "Controlls/QzSelectButton.h"

// One level more, for silver and whetstones. Each level heats the forge, and a forge that is too hot locks.
class CCBStrengthenPartLayer : public LayoutPanel<CCBStrengthenPartLayer, IEquipmentLayer> {
public:
    static constexpr auto layoutFile = "Equipment/StrengthenPartLayer.ccbi";

    void setItem(const package_equipment_t& piece) override;
    // The window passes true once a strengthening or cooling request has gone out, and false after
    // a refusal, after the cooling, or when the success effect ends.
    void setBusy(bool isBusy) override;
    Node* getLessonButton() const override { return BtnStrengthen; }

    // The window calls this with what a strengthening reply says, and with false and 0 once gold
    // has cooled the forge.
    void setCDTime(bool isLocked, u32 seconds);
    // The label's visibility is what counts as cooling down. The window asks again just before it
    // pays gold, so that a forge which has cooled in the meantime costs nothing.
    bool isCoolingDown() const { return CoolDown->visible; }

private:
    CCB_NODES(MaterialButton, strengthnSton)
    CCB_NODES(
        Label, FirstAttributeBefore, FirstAttributeAfter, SecondAttributeBefore, SecondAttributeAfter, Cost)
    CCB_NODES(CountdownLabel, CoolDown)
    CCB_NODES(ControlButton, BtnStrengthen, BtnOneStrengthen, BtnCancelCoolDown)
    CCB_SELECTORS(onStrengthen, onOneStrengthen, onCancelCoolDown, onBtnExtract)

    void showButtons();
    void onStrengthen();
    void onOneStrengthen();
    void onCancelCoolDown();
    void onBtnExtract();

    // Two flags, because both can hold at once: a reply may lock the forge while its success
    // effect still keeps the tab busy.
    bool busy = false, locked = false;
};

// The next grade, for silver, a pattern and ore.
class CCBUpgradePartLayer : public LayoutPanel<CCBUpgradePartLayer, IEquipmentLayer> {
public:
    static constexpr auto layoutFile = "Equipment/UpgradePartLayer.ccbi";

    void setItem(const package_equipment_t& piece) override;
    // The button that sends is off from the request on, so a second tap cannot order the same
    // upgrade again. The base playAction turns it back on when the fire is over.
    void setBusy(bool busy) override { BtnUpgrade->enabled = !busy; }
    Node* getLessonButton() const override { return BtnUpgrade; }

private:
    CCB_NODES(Node, Content, TopGrade)
    CCB_NODES(Label, FirstAttribute, SecondAttribute, NeedYxb, LevelLimit)
    CCB_NUMBERED(MaterialButton, Material, 1, 3)
    CCB_NODES(ControlButton, BtnUpgrade)
    CCB_SELECTORS(onUpgrade)

    void loadLayer() override;
    void onUpgrade();
};

// New extra attributes, which the player keeps or drops.
class CCBWashPartLayer : public LayoutPanel<CCBWashPartLayer, IEquipmentLayer> {
public:
    static constexpr auto layoutFile = "Equipment/WashPartLayer.ccbi";

    void setItem(const package_equipment_t& piece) override;
    // After a wash the buttons come back with the reply; only keeping the result goes through
    // playAction first.
    void setBusy(bool busy) override;

private:
    CCB_NODES(Node, PanelSelection, PanelResult, GoldChoice, NoAttributes, NoResult)
    CCB_NUMBERED(Node, AttrBefore, 1, 4)
    CCB_NUMBERED(Node, AttrAfter, 1, 4)
    CCB_NODES(QzSelectButton, OptMoney, OptGold)
    CCB_NODES(ControlButton, BtnMoneyText, BtnGoldText, BtnWash, BtnSave)
    CCB_SELECTORS(onMoneyText, onGoldText, onWash, onSave, onCancelWash)

    void loadLayer() override;
    // True chooses silver and false gold, so the two options exclude each other.
    void setOptionSelected(bool silver);
    void onMoneyText() { setOptionSelected(true); }
    void onGoldText() { setOptionSelected(false); }
    void onWash();
    void onSave();
    void onCancelWash();
};

// Refining: the same piece of the next series.
class CCBConcisePartLayer : public LayoutPanel<CCBConcisePartLayer, IEquipmentLayer> {
public:
    static constexpr auto layoutFile = "Equipment/ConcisePartLayer.ccbi";

    void setItem(const package_equipment_t& piece) override;
    void setBusy(bool busy) override { BtnUpgrade->enabled = !busy; }
    // The window's celebrate calls this and leaves the buttons to it, so an override has to end in
    // setBusy(false), as the base does when its fire is over.
    void playAction() override;

private:
    CCB_NODES(Node, Content, TopGrade)
    CCB_NODES(EquipmentButton, Item1)
    CCB_NODES(Label, NeedYxb)
    CCB_NUMBERED(MaterialButton, Material, 1, 2)
    CCB_NODES(ControlButton, BtnUpgrade)
    CCB_SELECTORS(onUpgrade)

    void loadLayer() override;
    void onUpgrade();
};
