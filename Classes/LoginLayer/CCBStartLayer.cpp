// What a player sees who has logged in: the zone last played on, and the button that goes there.
#include "AudioResource.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzLblButton.h"
#include "Global.h"
#include "LoginLayer/LoginController.h"
#include "LoginLayer/QzHttpLogin.h"
#include "ResourcesManager/EffectResource.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/device.h"
#include "platform/OcProxy.h"
#include "platform/SDKInterface.h"
#include "platform/ThirdPlatform.h"

class CCBStartLayer : public LayoutPanel<CCBStartLayer> {
public:
    static constexpr auto layoutFile = "CCBLoginResource/CCBStartLayer.ccbi";

private:
    CCB_AT(Sprite, backdrop, "248")
    CCB_NODES(Node, node_particle, StartGlow)
    CCB_NODES(Sprite, spr_icon, spr_lasted_sver) // the title; the band behind the zone's name
    CCB_NODES(ColorLayer, Curtain)
    CCB_SELECTORS(onStart, onBack)
    CCB_OBSERVE("START_GAME_NOTE", startGameCbk)

    void loadLayer() override;
    void onEnter() override;
    void onSelectSvr();
    void onStart();
    void onBack();
    void startGameCbk(); // fades out, and connects to the zone that is selected already
    void startNetWork();
};

CCB_PANEL(CCBStartLayer)

using LocalLanguage::getLocalString;

namespace {

// Given both to touch() and to the link that onEnter builds by hand, so that the two agree on the
// priority of buttons.
constexpr int buttonPriority = -11;
constexpr unsigned startEffect = 35;

LoginController* controller() { return LoginController::sharedInstance(); }

} // namespace

void CCBStartLayer::loadLayer() {
    touch(-10, buttonPriority);
    coverScreen(backdrop);
    LoginLayer::addLoginParticle(node_particle, 0, -150);
    StartGlow->addChild(EffectResource::spriteWithEffect({.id = startEffect, .loop = true, .speed = 2}));

    QzHttpBridge::getInstance()->getCfg();
    if (Global::_open_cdkey && !Global::_bulletin_url.empty())
        ThirdPlatform::getInstance()->onShowBulletin(this, Global::_bulletin_url, false);
}

// Also on the way back from the list, where the player may have chosen another zone.
void CCBStartLayer::onEnter() {
    TouchLayer::onEnter();
    // Null when no zone is known for the player; the link then asks him to choose one instead of
    // naming it.
    const ZoneEntry* const zone = controller()->getLastSvrInfo();
    const std::string text = zone ? LocalLanguage::formatLocalString("s_click_select_server", zone->name)
                                  : getLocalString("click_select_new_server");

    auto* const link = QzLblButton::create(text, Fonts::bold, 24, buttonPriority);
    link->name = "LinkZone";
    link->setColor(Colors::title);
    link->setLine(true, 3);
    link->onTouchEnd = {this, &CCBStartLayer::onSelectSvr};

    const Size band = spr_lasted_sver->getContentSize();
    // onEnter runs on each return to the stage, so the link of the last time must go first, or two
    // texts would lie on top of each other.
    spr_lasted_sver->removeAllChildren();
    shrinkInto(place(spr_lasted_sver, link, band.centre()), band * 0.8f);
}

void CCBStartLayer::onSelectSvr() { controller()->pushLayer(LOGINLAYERTYPE::zoneList); }

void CCBStartLayer::onStart() {
    AudioResource::shareAudioResource()->playEffect("music/start_click.mp3");

    // Without a last zone id, or in a zone where the player has no role, the list opens. A zone
    // with a role is selected at once. An id above 0 whose entry is not found, say 7 with a null
    // zone, only brings the message.
    const ZoneEntry* const zone = controller()->getLastSvrInfo();
    if (controller()->getLastedSver() <= 0 || (zone && !zone->hasRole())) onSelectSvr();
    else if (zone) QzHttpLogin::getInstance()->selectServer(*zone);
    else Device::showMessageBox(getLocalString("select_server_start_game"), getLocalString("word_tip"));
}

void CCBStartLayer::onBack() {
    // This is a copy, so the cleared flag counts only once setUserToken has taken it back.
    UserToken token = OcProxy::Inst()->getUserToken();
    token.flag = false;
    OcProxy::Inst()->setUserToken(token);

    // The pop comes before the push, so that the login page takes this panel's place and does not
    // lie above it. The lines from here on use singletons and no member of the panel.
    controller()->popLayer();
    controller()->pushLayer(LOGINLAYERTYPE::login);

    SDKInterface::getInstance()->setLoginState(false);
    SDKInterface::getInstance()->sdkLogout();
}

void CCBStartLayer::startGameCbk() {
    // Without a parent the panel is not on show and there is nothing to fade, so the connection
    // starts at once.
    if (!getParent()) return startNetWork();

    // The connection starts after 0.6 + 0.4 + 0.1 = 1.1 seconds, when the curtain is opaque and
    // the title's one second of fading and growing is over.
    Curtain->runAction(Act::sequence({Act::delay(0.6),
                                      Act::fadeTo(0.4, 255),
                                      Act::delay(0.1),
                                      Act::call(this, &CCBStartLayer::startNetWork)}));
    spr_icon->opacity = 255;
    spr_icon->runAction(Act::together({Act::fadeTo(1, 30), Act::scaleTo(1, 1.2f)}));
}

void CCBStartLayer::startNetWork() { QzHttpLogin::getInstance()->connectToSelected(); }
