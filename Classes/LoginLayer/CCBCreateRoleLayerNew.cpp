/*
 * Shows the kind of hero that the player picks and keeps its pictures, texts and suggested name in
 * step. A button sets roleType, and setTitle() then refreshes everything from it. displayedType
 * holds the kind shown before and is updated last, because the choice of a new name compares the
 * two.
 */
#include "LoginLayer/CCBCreateRoleLayerNew.h"

#include "Community/CmtLayer/CmtHero.h"
#include "Controlls/QzTopLayer.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/pictures.h"

CCB_PANEL(CCBCreateRoleLayerNew)

using LocalLanguage::getLocalString;

namespace {

constexpr int roleButtonTags = 300; // and the type
constexpr int figureTag = 500;

} // namespace

void CCBCreateRoleLayerNew::loadLayer() {
    RoleCreationPanel::loadLayer();
    setHeroAnima();
}

void CCBCreateRoleLayerNew::selectRole(Node* button) {
    // Tag 302 stands for type 2; a tag beyond the last kind only brings a tip.
    const int type = button->tag - roleButtonTags;
    if (type > HeroKind::spear) return showLocalTip("more_hero_please");
    // A press during the slide must be dropped: setHalfHeroAnima() would take the position halfway
    // for the picture's home.
    if (type == displayedType || halfImg->hasActions()) return;

    roleType = type;
    selectFrame->position = button->position;
    setTitle();
}

void CCBCreateRoleLayerNew::setTitle() {
    const HeroKind& kind = HeroKind::of(roleType);
    RoleType->setPicture(kind.title);
    equipDesc->text = getLocalString(kind.weapon);
    featureDesc->text = getLocalString(kind.feature);
    skillDesc->text = getLocalString(kind.skill);
    setHeroAnima();
    setHalfHeroAnima();

    // The two men can share a name, and all three the player's own.
    if (!hasOwnName() && (roleType == HeroKind::flower) != (displayedType == HeroKind::flower)) onDice();
    displayedType = roleType;
}

void CCBCreateRoleLayerNew::setHeroAnima() {
    Pictures::loadSheet(formatText("action/player_1/Role_stay_%d.plist", roleType));
    // The tag finds the former figure, so that figures do not pile up.
    removeChildByTag(figureTag);
    addChild(CmtHero::create(roleType, "", figurePlace->position, true), 0, figureTag);
}

void CCBCreateRoleLayerNew::setHalfHeroAnima() {
    const Point home = halfImg->position;
    halfImg->setPicture(HeroKind::of(roleType).halfBody);
    halfImg->position.y = -300;
    halfImg->runAction(Act::sequence({Act::moveTo(0.1, home - Point{0, 50}), Act::moveTo(0.1, home)}));
}
