/*
 * Shows one existing hero with its zone and leads on to the game, to the creation of another hero,
 * or back. The zone's name is read from the settings on loading, but the hero comes only through
 * setUser(), which whoever opens the layer has to call.
 */
#include "LoginLayer/CCBSelectRoleLayer.h"

#include "Controlls/Placement.h"
#include "LoginLayer/HeroKind.h"
#include "LoginLayer/LoginController.h"
#include "LoginLayer/LoginSettings.h"
#include "LoginLayer/QzHttpLogin.h"
#include "Utility/FormatText.h"

CCB_PANEL(CCBSelectRoleLayer)

void CCBSelectRoleLayer::loadLayer() {
    touch(-20, -21);
    coverScreen(backdrop);
    LoginLayer::addLoginParticle(node_particle, 0, 0);
    LblServerName->text = LoginSettings::lastZoneName();
}

void CCBSelectRoleLayer::setUser(int roleType, int level, const std::string& nickname) {
    Role->setPicture(HeroKind::of(roleType).wholeBody);
    RoleType->setPicture(HeroKind::of(roleType).title);
    LblLv->text = formatText("Lv.%d", level);
    LblName->text = nickname;
}

// Takes no zone from this layer: QzHttpLogin must already have been given one.
void CCBSelectRoleLayer::onBegin() { QzHttpLogin::getInstance()->connectToSelected(); }
void CCBSelectRoleLayer::onCreate() {
    LoginController::sharedInstance()->pushLayer(LOGINLAYERTYPE::roleCreation);
}
void CCBSelectRoleLayer::onBack() { LoginController::sharedInstance()->popLayer(); }
