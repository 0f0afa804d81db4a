// A role's ten attributes, beside the hero's picture.
#pragma once

#include "Community/Role/RoleView.h"
#include "Controlls/LayoutPanel.h"
#include "engine/label.h"
#include "engine/sprite.h"

class CCBHeroDetailInfoLayer : public LayoutPanel<CCBHeroDetailInfoLayer, RoleView> {
public:
    static constexpr auto layoutFile = "CCBHeroResource/HeroDetailInfo.ccbi";

private:
    CCB_NODES(Sprite, heroSprite)
    CCB_NODES(Label, lblLifeNum, lblOutAttackNum, lblInnerAttackNum, lbCriticalNum, lblAddHurtNum)
    CCB_NODES(
        Label, lblLifeRecoverNum, lblOutDefenceNum, lblInnerDefenceNum, lblToughnessNum, lblReduceHurtNum)
    CCB_OBSERVE("EQUIPCHANGE_NOTE", refreshHeroData)
    CCB_OBSERVE("ATTRBITECHANGE_NOTE", refreshHeroData)

    void show(RoleData& shown) override;
};

void showHeroPortrait(Sprite* sprite); // the player's own, whichever role is shown beside it
