/*
 * Writes a role's attributes into their labels whenever show runs, and supplies the hero's
 * portrait, which the fight point window uses as well.
 */
#include "Community/Role/CCBHeroDetailInfoLayer.h"

#include "UserData.h"
#include "Utility/FormatText.h"

void showHeroPortrait(Sprite* sprite) {
    constexpr int spearman = 3; // he looks the other way, at his equipment
    const int roleId = UserData::sharedInstance()->hero->roleId;
    sprite->setPicture(formatText("CCBLoginResource/role_%d_half.png", roleId));
    // Assigned for each role, so a sprite that was mirrored for role 3 turns back when another
    // role's picture is set.
    sprite->flipX = roleId == spearman;
}

void CCBHeroDetailInfoLayer::show(RoleData& shown) {
    showHeroPortrait(heroSprite);
    // The base attributes are refreshed before the getters below are read, so this call has to
    // stay ahead of them.
    shown.refreshBaseAttr();
    lblLifeNum->text = std::to_string(shown.getMaxHp());
    lblLifeRecoverNum->text = std::to_string(shown.getRecoverHP());
    lblOutAttackNum->text = std::to_string(shown.getOutAttack());
    lblOutDefenceNum->text = std::to_string(shown.getOutDefence());
    lblInnerAttackNum->text = std::to_string(shown.getInAttack());
    lblInnerDefenceNum->text = std::to_string(shown.getInDefence());
    lbCriticalNum->text = std::to_string(shown.getCrit());
    lblToughnessNum->text = std::to_string(shown.getToughness());
    lblAddHurtNum->text = std::to_string(shown.getAddhurt());
    lblReduceHurtNum->text = std::to_string(shown.getReduceHurt());
}
