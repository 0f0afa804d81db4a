// A role on his stage, with the eight pieces that he wears around him.
#pragma once

#include "Community/Role/RoleView.h"
#include "Controlls/LayoutPanel.h"
#include "engine/label.h"
#include "engine/sprite.h"

struct item;

class CCBHeroInfoLayer : public LayoutPanel<CCBHeroInfoLayer, RoleView> {
public:
    static constexpr auto layoutFile = "CCBHeroResource/HeroInfoLayer.ccbi";

private:
    CCB_NODES(Sprite, Weapon, Hat, Clothes, Shoe, Wrist, Ring, Amulet, Reserve)
    CCB_NODES(Node, spriteHero)
    CCB_NODES(Label, lblName, lblRoleType, lbllevel)
    CCB_NODES(DigitLabel, lblFightPoint)
    CCB_SELECTORS(onHelp)
    CCB_OBSERVE("EQUIPCHANGE_NOTE", refreshHeroData)
    CCB_OBSERVE("ATTRBITECHANGE_NOTE", refreshHeroData)

    void show(RoleData& shown) override;
    void showAttrbuite(RoleData& shown);
    void createUserItem(const RoleData& shown);

    void onEquipInfo(Node* icon);   // its tag is the slot
    void onAddNewOne(Node* button); // likewise
    void offerBasicPiece(int slot);
    void onConfirmBuyOne(int slot, const item& piece);
    void onHelp();

    int figureId = 0;
};
